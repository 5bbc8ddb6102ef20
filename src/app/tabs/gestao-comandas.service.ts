import { inject, Injectable } from '@angular/core';
import { combineLatest, firstValueFrom, map, of, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { SEM_CONEXAO, type Escrita } from '../core/data/writes';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesComanda } from '../core/enums/comanda';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { HojeService } from '../core/time/hoje.service';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { RegistroFinanceiro } from '../finance/registro-financeiro.model';
import { registroFinanceiro } from '../finance/registro-financeiro.rules';
import type { Pedido } from '../restaurant/pedido.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import { historicoComAtual } from '../scheduling/agendamentos.rules';
import type { Comanda } from './comanda.model';
import { aRealizar, devido, filasPorAgenda, opcaoComanda, type FilaAgenda } from './comandas.rules';

type Id = string | null | undefined;

export interface FiltroComandas {
  /** "yyyy-MM-dd" */
  data: Id;
  situacao?: SituacoesComanda | null;
  /** True, or none, for all. */
  agenda?: string | true | null;
}

/** The tabs of the current establishment. */
@Injectable({ providedIn: 'root' })
export class GestaoComandasService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly dias = inject(HojeService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);

  private readonly comandas = new RecordService<Comanda>('comandas', {
    ordem: compararPor('numero'),
  });
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');

  obterComanda(id: Id): Observable<Comanda | null> {
    return this.comandas.obter(id);
  }

  obterComandasDia({ data, situacao, agenda }: FiltroComandas): Observable<Comanda[]> {
    if (!data) return of([]);
    const passos = [onde('data', '==', data)];
    if (situacao) passos.push(onde('situacao', '==', situacao));
    if (typeof agenda === 'string') passos.push(onde('agendas', 'array-contains', agenda));
    return this.comandas.obterTodos(...passos);
  }

  /** The same; today with those of yesterday that nobody has closed yet. */
  obterComandasEmUso(filtro: FiltroComandas): Observable<Comanda[]> {
    const doDia$ = this.obterComandasDia(filtro);
    const { Aberta } = SituacoesComanda;
    if (filtro.data !== this.dias.hoje() || (filtro.situacao ?? Aberta) !== Aberta) return doDia$;
    const deOntem = { ...filtro, data: this.dias.ontem(), situacao: Aberta };
    return combineLatest([this.obterComandasDia(deOntem), doDia$]).pipe(
      map((listas) => listas.flat()),
    );
  }

  /**
   * The tabs for a record of a day, "yyyy-MM-dd", also closed ones.
   *
   * @param registro as it is stored: on its day it finds the tab that it is on, which may be of the day before
   */
  obterOpcoesComandasDia(
    data: Id,
    registro?: { data?: Id; comanda?: Id } | null,
  ): Observable<Opcao[]> {
    if (!data) return of([]);
    const atual = registro?.data === data ? registro.comanda : null;
    return combineLatest([this.obterComandasEmUso({ data }), this.comandas.obter(atual)]).pipe(
      map(([comandas, dela]) => {
        const falta = dela && !comandas.some(({ id }) => id === dela.id);
        const ontem = this.dias.ontem();
        return [...(falta ? [dela] : []), ...comandas].map((um) => opcaoComanda(um, data, ontem));
      }),
    );
  }

  @Memoizar()
  obterFilasPorAgendaDia(data: Id): Observable<FilaAgenda> {
    if (!data) return of({});
    return combineLatest([
      this.obterComandasDia({ data, situacao: SituacoesComanda.Aberta }),
      this.agendamentos.obterTodos(
        onde('data', '==', data),
        onde('situacao', 'in', [SituacoesAgendamento.Confirmado]),
      ),
    ]).pipe(
      map(([comandas, agendamentos]) => filasPorAgenda(comandas, agendamentos)),
      compartilhar(),
    );
  }

  /**
   * What is on a tab, by time, then the most expensive first.
   *
   * @param quitado only what is settled, or only what is owed. What is left of a visit paid in part stands in the
   *   client's entries, so the visit is not open here.
   */
  @Memoizar()
  obterRegistrosComanda(id: Id, quitado?: boolean): Observable<RegistroFinanceiro[]> {
    if (!id) return of([]);
    const passos = [onde('comanda', '==', id)];
    if (quitado !== undefined) passos.push(onde('quitado', '==', quitado));
    const momento = ({ data }: RegistroFinanceiro) =>
      this.formatar.anyToDate(data)?.getTime() ?? Infinity;
    const pendente = SituacoesPagamento.Pendente;
    return combineLatest([
      this.agendamentos.obterTodos(...passos),
      this.pedidos.obterTodos(...passos),
    ]).pipe(
      map(([agendamentos, pedidos]) =>
        [
          ...agendamentos
            .filter((um) => quitado !== false || (um.situacaoPagamento ?? pendente) === pendente)
            .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
          ...pedidos.map((registro) => registroFinanceiro({ tipo: 'pedido', registro })),
        ]
          .filter(({ registro }) => quitado !== false || devido(registro as Agendamento | Pedido))
          .sort((a, b) => {
            const [deA, deB] = [momento(a), momento(b)];
            return deA === deB ? b.valor - a.valor : deA - deB;
          }),
      ),
      compartilhar(),
    );
  }

  /** Opens a tab, or changes the given fields of one that has an id. Null when it was not saved. */
  async salvarComanda(comanda: Partial<Comanda>) {
    if (comanda.id) return this.comandas.atualizar(comanda.id, comanda);
    const agora = this.bancoDados.dataServidor();
    return this.comandas.salvar({
      ...comanda,
      situacao: SituacoesComanda.Aberta,
      dataSituacao: agora,
      dataCadastro: agora,
      usuarioCadastro: await this.permissoes.obterIdUsuarioLogin(),
    });
  }

  /** Its bookings and orders stay. */
  excluirComanda(id: string): Promise<true | null> {
    return this.comandas.excluir(id);
  }

  /**
   * Closes an open tab, and with it what was still to be done on it: all or nothing. Null when it was not closed, which
   * the person has read.
   */
  async fecharComanda(id: string): Promise<true | null> {
    // What the device never read of it would keep the person waiting.
    if (this.permissoes.cache) throw new Error(SEM_CONEXAO);
    const [registros, comHistorico] = await Promise.all([
      firstValueFrom(this.obterRegistrosComanda(id)),
      firstValueFrom(
        this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentosHistoricoSituacoes),
      ),
    ]);
    const agora = this.bancoDados.dataServidor();
    const caminhos = [
      this.comandas.caminhoAtual(id)!,
      ...registros.map((um) =>
        (um.tipo === 'pedido' ? this.pedidos : this.agendamentos).caminhoAtual(um.id)!,
      ),
    ];
    return this.bancoDados.conferirEGravar<(Comanda | Agendamento | Pedido)[]>(
      caminhos,
      ([comanda, ...atuais]) => {
        if (comanda?.situacao !== SituacoesComanda.Aberta)
          return 'Esta comanda já não está aberta!';
        const realizados = atuais.flatMap((atual, i): Escrita[] => {
          if (!aRealizar(atual)) return [];
          const situacao = SituacoesAgendamento.Realizado;
          const historico = comHistorico &&
            registros[i].tipo === 'agendamento' && {
              historicoSituacoes: historicoComAtual(atual as Agendamento),
            };
          const valor = { situacao, dataSituacao: agora, ...historico };
          return [{ operacao: 'atualizar', caminho: caminhos[i + 1], valor }];
        });
        return [
          ...realizados,
          this.comandas.paraAtualizar(id, {
            situacao: SituacoesComanda.Fechada,
            dataSituacao: agora,
          }),
        ];
      },
    );
  }
}
