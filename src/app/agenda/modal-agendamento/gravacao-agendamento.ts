import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { recebido } from '../../scheduling/permissoes-agendamento.rules';
import { HorarioOcupado, type Conferencia } from '../../scheduling/visita.rules';
import { abrirAgendamento, type AgendamentoInicial } from '../modals';
import { EnvioAgendamentoService } from '../envio-agendamento.service';
import { FormularioAgendamento } from './formulario-agendamento';
import { HorariosLivres } from './horarios-livres';
import { mudancasAgendamento, mudancasPagamento, mudouHorario } from './montar-agendamento.rules';

const JA_PAGO =
  'Este horário já foi pago, e o novo valor também contará como pago. Deseja alterar o valor?';
const OCUPADO = 'Este horário acabou de ser ocupado. Agendar mesmo assim?';

type Salvo = Pick<Agendamento, 'id' | 'estabelecimento'>;

/** Stores and deletes the booking of the dialog. A time that somebody else has taken since is asked about first. */
@Injectable()
export class GravacaoAgendamento {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly envio = inject(EnvioAgendamentoService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly form = inject(FormularioAgendamento);
  private readonly horarios = inject(HorariosLivres);
  private readonly comLoading = comLoading();

  /** The same with each press on "Salvar", so that a lost answer doubles nothing. */
  private readonly novoId = this.bancoDados.gerarNovoId();
  private enviado = false;

  /** Null when nothing was saved: the person knows why, and may go on. */
  async criar(registro: AgendamentoInicial): Promise<Salvo | null> {
    const repetido = this.enviado;
    this.enviado = true;
    const oferta = this.horarios.oferta();
    const abrir = () => abrirAgendamento(this.modais, registro);
    const salvo = await this.envio.salvar(registro, abrir, () =>
      this.enviar(registro, { oferta, novoId: this.novoId, repetido }),
    );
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
    const outroValor = 'valor' in mudancas && (mudancas.valor ?? 0) !== (guardado.valor ?? 0);
    if (outroValor && recebido(guardado) && !(await this.modais.confirmacao(JA_PAGO))) return null;
    const pagamento = mudancasPagamento(this.form.valores(), guardado, (data) =>
      this.formatar.formatarData(data, 'yyyy-MM-dd HH:mm'),
    );
    const mudado = { ...guardado, ...registro, ...(pagamento as Partial<Agendamento>) };
    const abrir = () => abrirAgendamento(this.modais, mudado, guardado);
    const oferta = mudouHorario(mudancas) ? this.horarios.oferta() : undefined;
    return this.envio.salvar(guardado, abrir, () =>
      this.enviar(
        {
          ...mudancas,
          ...(pagamento as Partial<Agendamento>),
          // Tells when the booking was last looked after.
          ...(situacao && { dataSituacao: this.bancoDados.dataServidor() }),
          id,
          estabelecimento,
        },
        { visto: guardado, oferta },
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
    const salvo = await this.comLoading('Salvando...', () =>
      this.agendamentos
        .salvarAgendamento(agendamento, !!agendamento.situacao, conferencia)
        .catch((erro) => {
          if (erro instanceof HorarioOcupado) return 'ocupado' as const;
          throw erro;
        }),
    );
    if (salvo !== 'ocupado') {
      return salvo && { id: salvo.id, estabelecimento: agendamento.estabelecimento };
    }
    return (await this.modais.confirmacao(OCUPADO))
      ? this.enviar(agendamento, { ...conferencia, oferta: undefined })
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
