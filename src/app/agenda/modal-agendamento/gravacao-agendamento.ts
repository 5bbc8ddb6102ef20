/*
 * Writes, changes and deletes the booking the dialog edits. Creating and updating first collect
 * the times that must still be free, then pass the sending service a callback that ends in one
 * private write method. If a time was taken meanwhile, that method asks, and a yes repeats the
 * same write without the time check. An update sends just the differences, after the linked
 * entries have been consulted. Null travels up through these steps and means that nothing is known
 * to be written.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { LancamentosLigadosService } from '../../finance/lancamentos-ligados.service';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { mesmoHorario } from '../../scheduling/agendamentos.rules';
import {
  HorarioOcupado,
  INDISPONIVEL,
  type Conferencia,
  type OfertaHorario,
} from '../../scheduling/visita.rules';
import { abrirAgendamento, type AgendamentoInicial } from '../modals';
import { EnvioAgendamentoService } from '../envio-agendamento.service';
import { FormularioAgendamento } from './formulario-agendamento';
import { HorariosLivres } from './horarios-livres';
import { mudancasAgendamento, mudancasPagamento } from './montar-agendamento.rules';

/**
 * Starts with a space because it is glued to the end of another sentence.
 */
const MESMO_ASSIM = ' Agendar mesmo assim?';

type Salvo = Pick<Agendamento, 'id' | 'estabelecimento'>;

/** Stores and deletes the booking of the dialog. A time that somebody else has taken since is asked about first. */
@Injectable()
export class GravacaoAgendamento {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly envio = inject(EnvioAgendamentoService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly ligados = inject(LancamentosLigadosService);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly form = inject(FormularioAgendamento);
  private readonly horarios = inject(HorariosLivres);
  private readonly comLoading = comLoading();

  /** The same with each press on "Salvar", so that a lost answer doubles nothing. */
  private readonly novoId = this.bancoDados.gerarNovoId();
  /**
   * Set before the first attempt and not reset, so a second press counts as a repeat even when the
   * first seemed to fail.
   */
  private enviado = false;

  /** Null when nothing was saved: the person knows why, and may go on. */
  async criar(registro: AgendamentoInicial): Promise<Salvo | null> {
    // An empty list is truthy and goes on to the write; null alone stops here.
    const ofertas = await this.conferirHorario(registro);
    if (!ofertas) return null;
    // Read before the flag is set: the first press sends false, later ones true.
    const repetido = this.enviado;
    this.enviado = true;
    const abrir = () => abrirAgendamento(this.modais, registro);
    const salvo = await this.envio.salvar(registro, abrir, () =>
      this.enviar(registro, { ofertas, novoId: this.novoId, repetido }),
    );
    // Not awaited, so the dialog can close at once; the method catches its own errors, which keeps
    // the dropped promise from rejecting unhandled.
    if (salvo) void this.avisarProfissionais(salvo);
    return salvo;
  }

  /** Writes what differs from the stored booking. Null as above. */
  async atualizar(
    registro: AgendamentoInicial,
    guardado: AgendamentoInicial,
  ): Promise<Salvo | null> {
    const { id, estabelecimento, situacao } = guardado;
    const mudancas = mudancasAgendamento(registro, guardado);
    const pagamento = mudancasPagamento(this.form.valores(), guardado, (data) =>
      this.formatar.formatarData(data, 'yyyy-MM-dd HH:mm'),
    ) as Partial<Agendamento>;
    // Asked with field and payment changes together, and before the question about the time, so a
    // no here spares the person the second one.
    const aceita = await this.ligados.aceitaMudanca(guardado, { ...mudancas, ...pagamento });
    if (!aceita) return null;
    // Later spreads win: what was typed covers the stored booking, and the payment covers both.
    const mudado = { ...guardado, ...registro, ...pagamento };
    const abrir = () => abrirAgendamento(this.modais, mudado, guardado);
    // With the time unchanged nothing has to be free, and the empty list lets the save go on
    // without a question.
    const ofertas = mesmoHorario(mudancas, guardado) ? [] : await this.conferirHorario(registro);
    if (!ofertas) return null;
    return this.envio.salvar(guardado, abrir, () =>
      this.enviar(
        {
          ...mudancas,
          ...pagamento,
          // Tells when the booking was last looked after.
          ...(situacao && { dataSituacao: this.bancoDados.dataServidor() }),
          id,
          estabelecimento,
        },
        { visto: guardado, ofertas },
      ),
    );
  }

  excluir(visto: AgendamentoInicial): Promise<true | null> {
    return this.comLoading('Excluindo...', () =>
      this.agendamentos.excluirAgendamento(visto as Agendamento),
    );
  }

  private async enviar(
    agendamento: AgendamentoInicial,
    conferencia: Conferencia,
  ): Promise<Salvo | null> {
    // The taken time is turned into a plain result inside the loading call, so the question below
    // comes after it has ended. Other errors still reject.
    const salvo = await this.comLoading('Salvando...', () =>
      this.agendamentos
        .salvarAgendamento(agendamento, !!agendamento.situacao, conferencia)
        .catch((erro) => {
          if (erro instanceof HorarioOcupado) return erro;
          throw erro;
        }),
    );
    if (!(salvo instanceof HorarioOcupado)) {
      return salvo && { id: salvo.id, estabelecimento: agendamento.estabelecimento };
    }
    // Just the offers are emptied. The id, the repeat flag and the version that was seen stay, so
    // the second write still concerns the same booking.
    return (await this.modais.confirmacao(salvo.message + MESMO_ASSIM))
      ? this.enviar(agendamento, { ...conferencia, ofertas: [] })
      : null;
  }

  /** What must be free when it is written; null for who gives up a time that was never on offer. */
  private async conferirHorario({
    data,
    inicio,
    comanda,
  }: AgendamentoInicial): Promise<OfertaHorario[] | null> {
    // None when the start was not on offer or the stages were rearranged.
    const oferta = this.horarios.oferta();
    const ofertas = oferta ? [oferta] : [];
    const comeco = this.formatar.parseDate(`${data} ${inicio}`);
    const passou = !!comeco && comeco < this.i18n.obterHorarioAtual();
    // A visit on a tab, one whose start has passed or one already warned about gets no question
    // here; an offer, if there is one, is still checked at the write.
    if (this.permissoes.cache || comanda || passou || this.horarios.avisado()) return ofertas;
    ofertas.push(...this.horarios.partes());
    // A start at 10:15 that was not on offer leaves the list empty, so the question comes here;
    // otherwise the write itself does the checking.
    return ofertas.length || (await this.modais.confirmacao(INDISPONIVEL + MESMO_ASSIM))
      ? ofertas
      : null;
  }

  /** Nobody waits for it, nor is told when it fails. */
  private async avisarProfissionais(salvo: Salvo): Promise<void> {
    try {
      const estabelecimento = await firstValueFrom(
        this.estabelecimentos.obterEstabelecimento(salvo.estabelecimento),
      );
      if (!estabelecimento?.agendamentos?.notificarProfissionaisInternamente) return;
      await this.agendamentos.enviarNotificacaoProfissionais(salvo);
    } catch (erro) {
      console.warn('enviarNotificacaoProfissionais', erro);
    }
  }
}
