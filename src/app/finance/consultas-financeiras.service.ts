import { inject, Injectable } from '@angular/core';
import { map, merge, of, Subject, switchMap, timer, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import type { Opcao } from '../core/utils/opcao.model';
import type {
  LinhaRankingClientes,
  LinhaRelatorioLancamentos,
  RelatorioFinanceiro,
  RelatorioMensal,
  VisaoFinanceira,
} from '../reports/relatorios.model';
import type { TotalizadorDiario } from '../reports/totalizador-diario.model';
import type {
  ClientesPendentes,
  MesEntradasSaidas,
  OpcoesMeses,
  SituacaoFinanceiraCliente,
} from './consultas-financeiras.model';
import type { ExtratoPgtoAgendas, FiltroExtratoAgendas } from './extrato-agendas.model';

type Id = string | null | undefined;

/** For what others take in, and what falls due. */
const RENOVAR_PENDENTES = 15 * 60_000;

/**
 * What the server works out about money: who owes what, statements, reports. Null until the answer is there, and when
 * there is none; those marked so fail with the server's reason instead.
 */
@Injectable({ providedIn: 'root' })
export class ConsultasFinanceirasService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);

  /** Emits when a payment was registered here. */
  readonly pago$ = new Subject<void>();

  // The cash book

  /** Fails with the server's reason. */
  consultarDadosListagemEntradasSaidas(): Observable<MesEntradasSaidas[] | null> {
    return this.api.carregar('/financeiro/entradas-saidas', { lancarErro: true });
  }

  /** The ids of the entries that pay a booking or an entry. Fails with the server's reason. */
  consultarLancamentosAssociados(
    tipo: 'agendamento' | 'lancamento',
    id: Id,
  ): Observable<string[] | null> {
    return this.api.consultar('/financeiro/lancamentos', {
      parametros: [tipo, id],
      lancarErro: true,
    });
  }

  // Clients

  /** Fails with the server's reason. */
  consultarDadosCliente(cliente: Id): Observable<SituacaoFinanceiraCliente | null> {
    return this.api.carregar('/financeiro/cliente', { parametros: [cliente], lancarErro: true });
  }

  /** Goes on: who has just paid no longer owes. */
  consultarClientesPendentes(): Observable<ClientesPendentes | null> {
    return merge(timer(0, RENOVAR_PENDENTES), this.pago$).pipe(
      switchMap(() =>
        this.api.carregar<ClientesPendentes>('/financeiro/clientes/pendentes', {
          estabelecimento$: this.permissoes.estabelecimento$,
        }),
      ),
    );
  }

  /** Fails with the server's reason, as all reports. */
  consultarRankingClientes(filtro: RelatorioMensal): Observable<LinhaRankingClientes[] | null> {
    return this.relatorio('/financeiro/clientes/ranking', filtro);
  }

  // Agendas

  /** Fails with the server's reason. */
  obterTotalizadorDiario(data: Id): Observable<TotalizadorDiario | null> {
    return this.api.consultar('/financeiro/diario', { parametros: [data], lancarErro: true });
  }

  /** Asks nothing without an agenda, and a month or both ends of a period. Fails with the server's reason. */
  obterDadosExtratoPagamentoAgendas(
    filtro: FiltroExtratoAgendas | RelatorioMensal,
  ): Observable<ExtratoPgtoAgendas | null> {
    const { agenda, mes, periodo } = filtro;
    return agenda && (mes || (periodo?.inicio && periodo.termino))
      ? this.api.carregar('/financeiro/extrato/agendas', { body: filtro, lancarErro: true })
      : of(null);
  }

  // Reports

  obterOpcoesMesesRelatorioMensal(): Observable<OpcoesMeses | null> {
    return this.api
      .consultar<Omit<OpcoesMeses, 'opcoes'> & { meses: string[] }>('/financeiro/mensal', {
        parametros: ['opcoes-meses'],
        lancarErro: true,
        comAnterior: true,
      })
      .pipe(
        map((resposta) => {
          if (!resposta) return null;
          const { meses, ...resto } = resposta;
          const opcoes = meses.map((valor): Opcao<string> => ({
            valor,
            label: this.formatar.formatarData(valor, 'MMM / yy'),
          }));
          return { ...resto, opcoes };
        }),
      );
  }

  obterDadosLancamentosRelatorioMensal(
    filtro: RelatorioMensal,
  ): Observable<LinhaRelatorioLancamentos[] | null> {
    return this.relatorio('/financeiro/mensal/lancamentos', filtro);
  }

  /** By the day of the service, by that of the money, or by client. */
  obterDadosRelatorioMensal(filtro: RelatorioMensal): Observable<RelatorioFinanceiro | null> {
    const caminhos: Record<string, string> = {
      lancamento: '/financeiro/mensal',
      caixa: '/financeiro/mensal/caixa',
      cliente: '/financeiro/mensal/cliente',
    };
    const caminho = caminhos[filtro.agrupamento ?? ''];
    return caminho ? this.relatorio(caminho, filtro) : of(null, null);
  }

  obterDadosVisaoFinanceira(filtro: RelatorioMensal): Observable<VisaoFinanceira | null> {
    return this.relatorio('/financeiro/mensal/visao-financeira', filtro);
  }

  private relatorio<T>(caminho: string, filtro: RelatorioMensal): Observable<T | null> {
    return this.api.carregar(caminho, { body: filtro, lancarErro: true });
  }
}
