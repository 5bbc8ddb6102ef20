import { inject, Injectable } from '@angular/core';
import { map, of, shareReplay, switchMap, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import type { Cliente } from '../clients/cliente.model';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { onde } from '../core/data/query';
import { type Editado, RecordService } from '../core/data/record-service';
import { TipoLancamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { CategoriaLancamento, Lancamento, PacoteLancamento } from './lancamento.model';
import type { FormaPagamento } from './pagamento.model';

type Id = string | null | undefined;

/** By client id: who still owes something. */
export type ClientesPendentes = Record<string, unknown>;

export type LancamentoComCliente = Lancamento & { cliente$: Observable<Cliente | null> };

export type OpcaoPacote = Opcao<
  string,
  Omit<PacoteLancamento, 'inicio' | 'termino'> & {
    valorTotal?: number | null;
    /** Its period, or when it was bought. */
    dataLancamento: string;
  }
>;

/** The cash book of the current establishment. */
@Injectable({ providedIn: 'root' })
export class FinanceiroService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly permissoes = inject(PermissoesService);
  private readonly clientes = inject(ClientesService);
  private readonly formatar = inject(FormatarDados);

  private readonly lancamentos = new RecordService<Lancamento>('lancamentos');
  private readonly categorias = new RecordService<CategoriaLancamento>('categoriasLancamentos');

  private readonly formasPagamento = new RecordService<FormaPagamento>('formasPagamento');

  obterLancamento(id: Id): Observable<Lancamento | null> {
    return this.lancamentos.obter(id);
  }

  /**
   * Those of one day.
   *
   * @param agenda true for all
   */
  @Memoizar()
  obterLancamentosAgenda(
    agenda: string | true | null | undefined,
    data: Id,
  ): Observable<LancamentoComCliente[] | null> {
    if (!agenda || !data) return of(null);
    const daAgenda = agenda === true ? [] : [onde('agendaDestino', '==', agenda)];
    return this.lancamentos.obterTodos(onde('data', '==', data), ...daAgenda).pipe(
      map((lancamentos) =>
        lancamentos.map((lancamento) => ({
          ...lancamento,
          cliente$: this.clientes.obterCliente(lancamento.cliente),
        })),
      ),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  obterCategoria(id: Id): Observable<CategoriaLancamento | null> {
    return this.categorias.obter(id);
  }

  salvarCategoria(categoria: Editado<CategoriaLancamento>) {
    return this.categorias.salvar(categoria);
  }

  inativarCategoria(id: string) {
    return this.categorias.atualizar(id, { ativa: false });
  }

  obterFormaPagamento(id: Id): Observable<FormaPagamento | null> {
    return this.formasPagamento.obter(id);
  }

  salvarFormaPagamento(forma: Editado<FormaPagamento>) {
    return this.formasPagamento.salvar(forma);
  }

  inativarFormaPagamento(id: string) {
    return this.formasPagamento.atualizar(id, { ativa: false });
  }

  /**
   * The packages that a client has bought, the oldest first. Without a client those of the signed-in person, who may
   * only use packages of one service.
   */
  @Memoizar()
  obterOpcoesPacotesCliente(cliente?: Id, comSaldo = false): Observable<OpcaoPacote[]> {
    const cliente$ = cliente ? of(cliente) : this.permissoes.idUsuario$;
    return cliente$.pipe(
      switchMap((id) => this.pacotes(id)),
      map((pacotes) =>
        pacotes
          .filter(({ pacote }) => cliente || pacote?.servico)
          .filter(
            ({ pacote }) => !comSaldo || pacote?.sessoesSaldo || (pacote?.valorSaldo ?? 0) > 0,
          )
          .map((pacote) => this.opcaoPacote(pacote)),
      ),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /** Null until the server has answered, and when it could not. */
  consultarClientesPendentes(): Observable<ClientesPendentes | null> {
    return this.api.carregar<ClientesPendentes>('/financeiro/clientes/pendentes', {
      estabelecimento$: this.permissoes.estabelecimento$,
    });
  }

  private pacotes(cliente: Id): Observable<Lancamento[]> {
    if (!cliente) return of([]);
    const momento = ({ dataLancamento }: Lancamento) =>
      this.formatar.anyToDate(dataLancamento)?.getTime() ?? 0;
    return this.lancamentos
      .obterTodos(onde('cliente', '==', cliente), onde('tipo', '==', TipoLancamento.Pacote))
      .pipe(map((pacotes) => [...pacotes].sort((a, b) => momento(a) - momento(b))));
  }

  private opcaoPacote({ id, descricao, valor, dataLancamento, pacote }: Lancamento): OpcaoPacote {
    const { inicio, termino, ...extras } = pacote ?? {};
    const dia = (data: Id) => this.formatar.formatarData(data, 'dd/MMMM/yy');
    const periodo = inicio && [dia(inicio), dia(termino)].filter(Boolean).join(' à ');
    return {
      valor: id,
      label: descricao ?? '',
      extras: {
        ...extras,
        valorTotal: valor,
        dataLancamento: periodo || this.formatar.formatarData(dataLancamento, 'dd/MMM/yy HH:mm'),
      },
    };
  }
}
