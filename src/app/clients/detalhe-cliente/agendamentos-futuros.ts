import { inject, signal } from '@angular/core';
import {
  BehaviorSubject,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  firstValueFrom,
  scan,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { abrirGerarAgendamentos } from '../../agenda-tools/modals';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { Conexao } from '../../core/data/conexao';
import { RecordService } from '../../core/data/record-service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { iguais } from '../../core/utils/diff-objetos';
import { compartilhar } from '../../core/utils/fluxos';
import type { Lancamento } from '../../finance/lancamento.model';
import type { Agendamento, AgendamentosFuturosCliente } from '../../scheduling/agendamento.model';
import { ConsultasAgendamentosService } from '../../scheduling/consultas-agendamentos.service';
import { PagamentosExcluidosService } from '../../scheduling/pagamentos-excluidos.service';
import { ClientesService } from '../clientes.service';
import {
  conferirSelecao,
  marcar,
  registrosSelecionados,
  type Selecao,
  type TipoLinha,
} from './agendamentos-futuros.rules';

/** Milliseconds within which the server's list follows a change. */
const ESPERA_SINCRONIZAR = 10_000;

/** A file comes from the device, and a moment later from the server. */
const RAJADA = 50;

/**
 * A client's bookings of this month and later: which are ticked, and what is done with them in one go. Whoever shows
 * them makes one, while it is created itself.
 */
export class AgendamentosFuturos {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly conexao = inject(Conexao);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly comLoading = comLoading();
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  private readonly lancamentos = new RecordService<Lancamento>('lancamentos');
  private readonly consultas = inject(ConsultasAgendamentosService);
  private readonly pagamentos = inject(PagamentosExcluidosService);
  private readonly atualizar$ = new BehaviorSubject<unknown>(null);

  readonly selecao = signal<Selecao>(null);
  /** Closed at first, open once something was done. */
  readonly aberto = signal(false);
  /** Null until the list was read. */
  readonly futuros$: Observable<AgendamentosFuturosCliente | null>;

  constructor(private readonly cliente$: Observable<string | null>) {
    this.futuros$ = combineLatest([cliente$.pipe(distinctUntilChanged()), this.atualizar$]).pipe(
      switchMap(([cliente]) => this.consultar(cliente)),
      tap((futuros) => this.selecao.update((selecao) => conferirSelecao(selecao, futuros))),
      compartilhar(),
    );
  }

  /** Again when the client's file has changed, and when the connection is back. Until then what is there stays. */
  private consultar(cliente: string | null): Observable<AgendamentosFuturosCliente | null> {
    return combineLatest([this.clientes.obterCliente(cliente), this.conexao.online$]).pipe(
      debounceTime(RAJADA),
      switchMap(() => this.consultas.consultarAgendamentosFuturosCliente(cliente)),
      scan((antes: AgendamentosFuturosCliente | null, agora) => agora ?? antes, null),
      distinctUntilChanged<AgendamentosFuturosCliente | null>(iguais),
    );
  }

  atualizar(): void {
    this.aberto.set(true);
    this.atualizar$.next(null);
  }

  async marcar(tipo: TipoLinha, chave: string, marcado: boolean): Promise<void> {
    const futuros = await firstValueFrom(this.futuros$);
    this.selecao.update((selecao) => marcar(selecao, futuros, tipo, chave, marcado));
  }

  /** All of them or none; what could not be deleted stays ticked. */
  async excluirSelecionados(): Promise<void> {
    const futuros = await firstValueFrom(this.futuros$);
    const registros = registrosSelecionados(this.selecao(), futuros);
    const excluir = registros.map(({ tipo, id }) =>
      tipo === 'lancamento' ? this.lancamentos.paraExcluir(id) : this.agendamentos.paraExcluir(id),
    );
    const pacotes = registros.filter(({ tipo }) => tipo === 'lancamento').map(({ id }) => id);
    // A month also holds the visits that took place, whose payments are stored with them.
    const visitas = registros.filter(({ tipo }) => tipo === 'agendamento').map(({ id }) => id);
    const lidos = await this.comLoading('Consultando pagamentos...', () =>
      Promise.all([this.obterAvisoPacotes(pacotes), this.pagamentos.consultar(visitas)]),
    );
    if (!lidos) return;
    const [avisoPacotes, { aviso, aoExcluir }] = lidos;
    const excluidos = await this.executar(
      'Você tem certeza que deseja excluir os registros selecionados?' + avisoPacotes + aviso,
      'Excluindo selecionados...',
      () => this.bancoDados.gravarTudo(excluir, { aoExcluir }),
    );
    if (!excluidos) return;
    this.selecao.set(null);
    await this.sincronizar();
  }

  /** The series end with the bookings that they have by now. */
  async cancelarRegraContinua(): Promise<void> {
    const continuos = (await firstValueFrom(this.futuros$))?.continuos ?? [];
    const desativados = await this.executar(
      'Você tem certeza que deseja desativar a regras dos registros contínuos?',
      'Desativando registros contínuos...',
      () =>
        this.bancoDados.conferirEGravar<Agendamento[]>(
          continuos.map((id) => this.agendamentos.caminhoAtual(id)!),
          (guardados) =>
            guardados.flatMap((agendamento, i) =>
              agendamento?.replica
                ? this.agendamentos.paraAtualizar(continuos[i], {
                    replica: { ...agendamento.replica, automatico: false },
                  })
                : [],
            ),
        ),
    );
    if (desativados) await this.sincronizar();
  }

  /** Whatever came of it: what the dialog made before it was closed is read, too. */
  async gerarEmMassa(): Promise<void> {
    const [estabelecimento, cliente] = await firstValueFrom(
      combineLatest([this.permissoes.estabelecimento$, this.cliente$]),
    );
    if (!estabelecimento || !cliente) return;
    await abrirGerarAgendamentos(this.modais, { estabelecimento, usuario: [cliente] });
    await this.sincronizar();
  }

  /** Waits until the server's list has followed, and reads it again. */
  async sincronizar(): Promise<void> {
    await this.comLoading('Sincronizando alterações...', async () => {
      await new Promise((pronto) => setTimeout(pronto, ESPERA_SINCRONIZAR));
      this.atualizar();
    });
  }

  private async executar(pergunta: string, mensagem: string, gravar: () => Promise<true | null>) {
    const sim = await this.modais.confirmacao(pergunta, 'Atenção');
    return sim ? this.comLoading(mensagem, gravar) : null;
  }

  /** A package is ticked along with its last booking: who only wants to book other days would lose what was paid for it. */
  private async obterAvisoPacotes(ids: readonly string[]): Promise<string> {
    if (!ids.length) return '';
    const pacotes = await Promise.all(
      ids.map((id) =>
        this.bancoDados.obterDocServer<Lancamento>(this.lancamentos.caminhoAtual(id)),
      ),
    );
    const aviso =
      ids.length > 1
        ? `\n\n${ids.length} pacotes também serão excluídos, com o que foi pago por eles!`
        : '\n\nO pacote também será excluído, com o que foi pago por ele!';
    return pacotes.some((pacote) => pacote?.valorPendente)
      ? `${aviso} Os lançamentos que pagam o restante continuam.`
      : aviso;
  }
}
