import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  first,
  firstValueFrom,
  from,
  map,
  of,
  race,
  switchMap,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, onde, ordenar } from '../core/data/query';
import { ErroRequisicao } from '../core/data/request';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import { FormatarDados } from '../core/format/formatar-dados';
import { timestampToDate } from '../core/format/timestamps';
import { PermissoesService } from '../core/identity/permissoes.service';
import { HojeService } from '../core/time/hoje.service';
import { I18N } from '../core/tokens';
import { comLimite } from '../core/utils/com-limite';
import { FidelizacaoService } from '../finance/fidelizacao.service';
import type { Agendamento } from './agendamento.model';
import { colecaoAgendamentos, compararHorarios } from './agendamentos.rules';
import { avisoHorarioMudou, clienteEsperado } from './cancelamento.rules';
import { respostasDoTitular } from './informativos.rules';
import { atendePedido, type PedidoAgendamento } from './pedido-agendamento.rules';
import { AgendamentoExistente, PedidosAbertos } from './pedidos-abertos';

type Id = string | null | undefined;

/** A customer's booking as the form sends it; the server reads more of it. */
export interface SolicitacaoCliente extends PedidoAgendamento {
  estabelecimento: string;
  informativos?: RespostaInformativo[] | null;
}

/** The question whether the client will be there, as the notification brings it. */
export interface PerguntaPresenca {
  titulo: string;
  conteudo: string;
  estabelecimento: string;
  info: { id: string };
  /** The start of the visit that it asks about. */
  dataValidade?: unknown;
}

export interface ConfirmacaoPresenca {
  id: string;
  estabelecimento: string;
  /** What was asked about, as an ISO text: a visit that was moved since has not been answered. */
  dataHoraInicio?: string;
  /** "Cancelado" when the client will not come. */
  situacao?: SituacoesAgendamento;
  motivoCancelamento?: string;
}

const LIMITE_MEUS_HORARIOS = 15;
/** For the stored booking to come, or what was done to show up in it before a lost answer counts as a failure. */
const ESPERA_CONFERIR = 2_000;

/** The signed-in customer's own bookings. What he asks for, the server checks and writes. */
@Injectable({ providedIn: 'root' })
export class MeusHorariosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly formatar = inject(FormatarDados);
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosAbertos);
  private readonly permissoes = inject(PermissoesService);
  private readonly comLoading = comLoading();

  /** A booking of the signed-in customer as the server has it; null when it is nobody's, or somebody else's. */
  obterMeuAgendamento(estabelecimento: Id, id: Id): Observable<Agendamento | null> {
    return this.permissoes.idUsuario$.pipe(
      switchMap((usuario) =>
        this.bancoDados.obterDocs<Agendamento>(
          usuario && id ? colecaoAgendamentos(estabelecimento) : null,
          [onde('usuario', '==', usuario), onde('id', '==', id)],
          false,
        ),
      ),
      map((achados) => achados?.[0] ?? null),
    );
  }

  /** Those of the signed-in customer from today on, or the latest before today. Null while nobody is signed in. */
  obterMeusHorarios(passados = false, estabelecimento?: Id): Observable<Agendamento[] | null> {
    if (!estabelecimento) return of([]);
    return combineLatest([this.permissoes.idUsuario$, this.hoje$]).pipe(
      switchMap(([usuario, hoje]) =>
        usuario
          ? this.bancoDados.obterDocs<Agendamento>(colecaoAgendamentos(estabelecimento), [
              onde('usuario', '==', usuario),
              onde('dataHoraInicio', passados ? '<' : '>=', this.formatar.anyToDate(hoje)),
              ordenar('dataHoraInicio', passados ? 'desc' : 'asc'),
              limitar(LIMITE_MEUS_HORARIOS),
            ])
          : of(null),
      ),
      map((agendamentos) => {
        const ordenados = agendamentos && [...agendamentos].sort(compararHorarios);
        return passados ? (ordenados?.reverse() ?? null) : ordenados;
      }),
    );
  }

  /**
   * Books once, however often it is sent. Rejects with the server's reason, to be shown to the customer, and with
   * `AgendamentoExistente` when an earlier request got booked instead.
   */
  async realizarAgendamento(solicitacao: SolicitacaoCliente): Promise<void> {
    const { estabelecimento } = solicitacao;
    const usuario = await this.permissoes.obterIdUsuarioLogin();
    // The booking neither waits for it nor fails with it.
    this.clientes
      .atualizarCamposCadastroClienteInformativos(usuario, respostasDoTitular(solicitacao))
      .catch((erro) => console.error('atualizarCamposCadastroClienteInformativos', erro));
    const id = await this.pedidos.abrir(estabelecimento, usuario);
    try {
      await this.executar('realizarAgendamento', { ...solicitacao, id });
    } catch (erro) {
      // Refused for what was booked before, or booked although no answer came.
      const semResposta = erro instanceof ErroRequisicao;
      const feito = await this.conferir(estabelecimento, id, (achado) => !!achado || !semResposta);
      if (!feito) throw erro;
      await this.pedidos.encerrar(estabelecimento, usuario);
      if (!atendePedido(feito, solicitacao)) throw new AgendamentoExistente(feito);
      return;
    }
    await this.pedidos.encerrar(estabelecimento, usuario);
  }

  /** After a request without an answer: delivers its booking as soon as it is known to be made. */
  aguardarAgendamento(estabelecimento: string): Observable<Agendamento | null> {
    return from(this.permissoes.obterIdUsuarioLogin()).pipe(
      switchMap((usuario) =>
        from(this.pedidos.abrir(estabelecimento, usuario)).pipe(
          switchMap((id) => this.obterMeuAgendamento(estabelecimento, id)),
          first((agendamento) => !!agendamento),
          tap(() => this.pedidos.encerrar(estabelecimento, usuario)),
        ),
      ),
    );
  }

  async cancelarAgendamento(estabelecimento: string, id: string): Promise<void> {
    await this.mudar(
      'cancelarAgendamento',
      { estabelecimento, id },
      ({ situacao }) => situacao === SituacoesAgendamento.Cancelado,
    );
  }

  async atualizarAgendamentoConfirmacaoPresenca(confirmacao: ConfirmacaoPresenca): Promise<void> {
    await this.mudar(
      'atualizarAgendamentoConfirmacaoPresenca',
      confirmacao,
      ({ situacao, dataConfirmacaoPresenca }) =>
        !!dataConfirmacaoPresenca && situacao === (confirmacao.situacao ?? situacao),
    );
  }

  /**
   * Asks the client and sends the answer. Rejects while there is none that the server has taken. A visit that is over, was
   * cancelled or is gone needs none; of one that was moved the client reads the new time instead.
   */
  async confirmarPresencaAgendamento(pergunta: PerguntaPresenca): Promise<void> {
    const { titulo, conteudo, estabelecimento, info } = pergunta;
    const lido = firstValueFrom(this.obterMeuAgendamento(estabelecimento, info.id));
    const agendamento = await comLimite(lido, ESPERA_CONFERIR, undefined);
    if (agendamento === null || (agendamento && !this.esperaResposta(agendamento))) return;
    const inicio = timestampToDate(agendamento?.dataHoraInicio);
    const perguntado = this.formatar.anyToDate(pergunta.dataValidade) ?? inicio;
    if (agendamento && inicio?.getTime() !== perguntado?.getTime()) {
      return this.modais.alerta(avisoHorarioMudou(agendamento), titulo);
    }
    const vem = await this.modais.confirmacao(
      `${conteudo}\n\nVocê confirma que estará presente?`,
      titulo,
    );
    if (vem === null) throw new Error('Opção inválida');

    const recusa = vem
      ? {}
      : {
          situacao: SituacoesAgendamento.Cancelado,
          motivoCancelamento: await this.perguntarMotivo(),
        };
    const enviada = await this.comLoading('Atualizando confirmação...', async () => {
      const dataHoraInicio = perguntado?.toISOString();
      const confirmacao = { id: info.id, estabelecimento, dataHoraInicio, ...recusa };
      await this.atualizarAgendamentoConfirmacaoPresenca(confirmacao);
      return true;
    });
    // Without a message: the reason has been shown.
    if (!enviada) throw new Error();
  }

  private esperaResposta(agendamento: Agendamento): boolean {
    const inicio = timestampToDate(agendamento.dataHoraInicio);
    const passou = !!inicio && inicio <= this.i18n.obterHorarioAtual();
    return clienteEsperado(agendamento) && !passou;
  }

  private async perguntarMotivo(): Promise<string | undefined> {
    const dialogo = await this.modais.alertCustom({
      header: 'Motivo / Justificativa',
      inputs: [{ name: 'motivo', type: 'text', placeholder: 'Deixe um recado...' }],
      buttons: ['Enviar'],
    });
    const { data } = await dialogo.onDidDismiss<{ values?: { motivo?: string } }>();
    return data?.values?.motivo;
  }

  /** A change that was made is no failure, even when its answer was lost. */
  private async mudar(
    funcao: string,
    dados: { estabelecimento: string; id: string },
    feita: (agendamento: Agendamento) => boolean,
  ): Promise<void> {
    try {
      await this.executar(funcao, dados);
    } catch (erro) {
      const { estabelecimento, id } = dados;
      const mudou =
        erro instanceof ErroRequisicao &&
        (await this.conferir(estabelecimento, id, (achado) => !!achado && feita(achado)));
      if (!mudou) throw erro;
    }
  }

  /** The booking as the server has it, once it is what is waited for; null when that takes too long. */
  private conferir(
    estabelecimento: string,
    id: string,
    serve: (agendamento: Agendamento | null) => boolean,
  ): Promise<Agendamento | null> {
    const desistir$ = timer(ESPERA_CONFERIR).pipe(map(() => null));
    return firstValueFrom(
      race(this.obterMeuAgendamento(estabelecimento, id).pipe(first(serve)), desistir$),
    );
  }

  private async executar(funcao: string, dados: unknown): Promise<void> {
    try {
      await firstValueFrom(this.bancoDados.executarFuncao(funcao, dados));
    } finally {
      void this.fidelizacao.esquecerExtrato();
    }
  }
}
