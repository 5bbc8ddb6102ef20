import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, of, shareReplay, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import type { Cliente } from '../clients/cliente.model';
import type { Gravado, OpcoesGravacao } from '../core/data/banco-dados.service';
import { onde, ordenar, type PassoConsulta } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import type { Escrita } from '../core/data/writes';
import type { TipoLancamento } from '../core/enums/financeiro';
import { I18N } from '../core/tokens';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import { FinanceiroComprovantes } from './financeiro-comprovantes';
import type { CategoriaLancamento, Lancamento, OpcaoCategoria } from './lancamento.model';
import { datarLancamento } from './lancamento.rules';
import { pagamentoMudou, PAGO_POR_OUTRA_PESSOA } from './registro-financeiro.rules';

type Id = string | null | undefined;

export type LancamentoComCliente = Lancamento & { cliente$: Observable<Cliente | null> };

/**
 * The money of the current establishment: the one name under which all of it is used.
 *
 * Here stands the cash book: its entries and their categories. The rest comes from below, each part resting on the next:
 *
 * - `FinanceiroComprovantes`: payments that clients prove, receipts, and payments taken back
 * - `FinanceiroPacotes`: what clients paid in advance
 * - `FinanceiroFormasPagamento`: how one can pay
 * - `FinanceiroFaturas`: the platform's invoices
 * - `FinanceiroConsultas`: what the server works out
 *
 * Payments themselves are registered by `PagamentosService`.
 */
@Injectable({ providedIn: 'root' })
export class FinanceiroService extends FinanceiroComprovantes {
  private readonly clientes = inject(ClientesService);
  private readonly i18n = inject(I18N);

  private readonly categorias = new RecordService<CategoriaLancamento>('categoriasLancamentos', {
    ordem: compararPor('tipo', 'nome'),
  });

  readonly estabelecimento$ = this.permissoes.estabelecimento$;

  // Entries

  obterLancamento(id: Id, comCliente?: false): Observable<Lancamento | null>;
  obterLancamento(id: Id, comCliente: true): Observable<LancamentoComCliente | null>;
  @Memoizar()
  obterLancamento(id: Id, comCliente = false): Observable<Lancamento | null> {
    const lancamento$ = this.lancamentos.obter(id);
    return comCliente
      ? lancamento$.pipe(
          map((lancamento) => lancamento && this.comCliente(lancamento)),
          shareReplay({ bufferSize: 1, refCount: true }),
        )
      : lancamento$;
  }

  /** Those of one day, by the time for which they count. */
  @Memoizar()
  obterLancamentos(data: Id): Observable<LancamentoComCliente[] | null> {
    return this.doDia(data, ordenar('dataLancamento'));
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
    if (!agenda) return of(null);
    return this.doDia(data, ...(agenda === true ? [] : [onde('agendaDestino', '==', agenda)]));
  }

  /**
   * A new entry, or the given fields of one that has an id. Resolves with what was written, or with null when it was not
   * saved. Rejects when there is no place for its new proof.
   */
  async salvarLancamento(
    lancamento: Editado<Lancamento>,
  ): Promise<Gravado<Editado<Lancamento>> | null> {
    const { pgto } = lancamento;
    const id = lancamento.id || this.bancoDados.gerarNovoId();
    const registro = { tipo: 'lancamento' as const, id };
    const e = (await firstValueFrom(this.estabelecimento$)) ?? '';
    return this.lancamentos.salvar({
      ...(!lancamento.id && (await this.autoria())),
      ...datarLancamento(lancamento, this.i18n),
      id,
      ...(pgto && { pgto: await this.comprovantes.guardarComprovante(pgto, e, registro) }),
    });
  }

  /**
   * An entry, and those that belong to it, such as its instalments: all or none. Each has its id before the first press,
   * so pressing again after a lost answer doubles nothing. Refused when somebody else paid the first one since it was
   * shown.
   *
   * @param vista the payment situation that it had then; none for a new one
   */
  async salvarLancamentos(
    lancamentos: (Editado<Lancamento> & Pick<Lancamento, 'id'>)[],
    vista?: string | null,
    opcoes?: OpcoesGravacao,
  ): Promise<true | null> {
    const autoria = await this.autoria();
    return this.bancoDados.conferirEGravar<Lancamento[]>(
      lancamentos.map(({ id }) => this.lancamentos.caminhoAtual(id)!),
      (atuais) =>
        atuais[0] &&
        (pagamentoMudou(atuais[0], vista, lancamentos[0]) ||
          parceladoDeOutroModo(atuais[0], lancamentos[0]))
          ? PAGO_POR_OUTRA_PESSOA
          : lancamentos.map((lancamento, i) =>
              this.lancamentos.paraSalvar(lancamento.id, {
                ...(!atuais[i] && autoria),
                ...datarLancamento(lancamento, this.i18n),
              }),
            ),
      opcoes,
    );
  }

  /** New entries, each with its id already, as writes for `gravarTudo`. */
  async paraCriar(
    lancamentos: readonly (Editado<Lancamento> & Pick<Lancamento, 'id'>)[],
  ): Promise<Escrita[]> {
    const autoria = await this.autoria();
    return lancamentos.map((lancamento) =>
      this.lancamentos.paraSalvar(lancamento.id, {
        ...autoria,
        ...datarLancamento(lancamento, this.i18n),
      }),
    );
  }

  excluirLancamento(id: Id): Promise<true | null> {
    return this.lancamentos.excluir(id);
  }

  // Categories

  @Memoizar()
  obterCategorias(tipo?: TipoLancamento | null): Observable<CategoriaLancamento[]> {
    return this.categorias.obterTodos(...this.categoriasAtivas(tipo));
  }

  @Memoizar()
  obterOpcoesCategorias(tipo?: TipoLancamento | null): Observable<OpcaoCategoria[]> {
    return this.obterCategorias(tipo).pipe(
      map((categorias) => categorias.map((categoria) => this.opcaoCategoria(categoria))),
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

  opcaoCategoria({ id, nome, tipo, valor }: CategoriaLancamento): OpcaoCategoria {
    return { valor: id, label: nome, extras: { tipo, valor } };
  }

  private async autoria(): Promise<Pick<Lancamento, 'usuario' | 'dataCadastro'>> {
    return {
      usuario: await this.permissoes.obterIdUsuarioLogin(),
      dataCadastro: this.bancoDados.dataServidor(),
    };
  }

  private categoriasAtivas(tipo: TipoLancamento | null | undefined): PassoConsulta[] {
    return [onde('ativa', '==', true), ...(tipo ? [onde('tipo', '==', tipo)] : [])];
  }

  private doDia(data: Id, ...passos: PassoConsulta[]): Observable<LancamentoComCliente[] | null> {
    if (!data) return of(null);
    return this.lancamentos.obterTodos(onde('data', '==', data), ...passos).pipe(
      map((lancamentos) => lancamentos.map((lancamento) => this.comCliente(lancamento))),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  private comCliente(lancamento: Lancamento): LancamentoComCliente {
    return { ...lancamento, cliente$: this.clientes.obterCliente(lancamento.cliente) };
  }
}

/** Its instalments exist already, and are not those that are to be stored. */
const parceladoDeOutroModo = (atual: Lancamento, { valorPendente }: Editado<Lancamento>): boolean =>
  !!valorPendente && !!atual.valorPendente && atual.valorPendente !== valorPendente;
