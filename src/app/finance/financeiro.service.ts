import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, of, shareReplay, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import type { Cliente } from '../clients/cliente.model';
import { BancoDadosService, type Gravado } from '../core/data/banco-dados.service';
import { onde, ordenar, type PassoConsulta } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import type { TipoLancamento } from '../core/enums/financeiro';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import { ComprovantesService } from './comprovantes.service';
import { ConsultasFinanceirasService } from './consultas-financeiras.service';
import { FaturasService } from './faturas.service';
import { FormasPagamentoService } from './formas-pagamento.service';
import type { CategoriaLancamento, Lancamento, OpcaoCategoria } from './lancamento.model';
import { datarLancamento } from './lancamento.rules';
import { PacotesService } from './pacotes.service';
import { pagamentoMudou } from './registro-financeiro.rules';

type Id = string | null | undefined;

export type LancamentoComCliente = Lancamento & { cliente$: Observable<Cliente | null> };

/**
 * The cash book of the current establishment: its entries and their categories. What belongs to them has services of its
 * own, which callers reach through this one.
 */
@Injectable({ providedIn: 'root' })
export class FinanceiroService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly clientes = inject(ClientesService);
  private readonly i18n = inject(I18N);

  private readonly lancamentos = new RecordService<Lancamento>('lancamentos');
  private readonly categorias = new RecordService<CategoriaLancamento>('categoriasLancamentos', {
    ordem: compararPor('tipo', 'nome'),
  });

  readonly estabelecimento$ = this.permissoes.estabelecimento$;

  private readonly pacotes = inject(PacotesService);
  readonly consultarPacotesCliente = this.pacotes.consultarPacotesCliente.bind(this.pacotes);
  readonly obterOpcoesPacotesCliente = this.pacotes.obterOpcoesPacotesCliente.bind(this.pacotes);
  readonly obterOpcaoPacoteCliente = this.pacotes.obterOpcaoPacoteCliente.bind(this.pacotes);
  readonly opcaoPacote = this.pacotes.opcaoPacote.bind(this.pacotes);

  private readonly formas = inject(FormasPagamentoService);
  readonly obterFormasPagamento = this.formas.obterFormasPagamento.bind(this.formas);
  readonly obterFormaPagamento = this.formas.obterFormaPagamento.bind(this.formas);
  readonly salvarFormaPagamento = this.formas.salvarFormaPagamento.bind(this.formas);
  readonly inativarFormaPagamento = this.formas.inativarFormaPagamento.bind(this.formas);
  readonly obterOpcoesFormasPagamento = this.formas.obterOpcoesFormasPagamento.bind(this.formas);
  readonly obterOpcoesSituacaoPagamento = this.formas.obterOpcoesSituacaoPagamento.bind(
    this.formas,
  );
  readonly podeEnviarComprovante = this.formas.podeEnviarComprovante.bind(this.formas);

  private readonly comprovantes = inject(ComprovantesService);
  readonly enviarComprovantePagamentoOnline =
    this.comprovantes.enviarComprovantePagamentoOnline.bind(this.comprovantes);
  readonly obterRegistrosValidacaoComprovante =
    this.comprovantes.obterRegistrosValidacaoComprovante.bind(this.comprovantes);
  readonly validarRejeitarComprovantePagamentoOnline =
    this.comprovantes.validarRejeitarComprovantePagamentoOnline.bind(this.comprovantes);
  readonly desfazerPagamento = this.comprovantes.desfazerPagamento.bind(this.comprovantes);
  readonly obterUrlRecibo = this.comprovantes.obterUrlRecibo.bind(this.comprovantes);

  private readonly consultas = inject(ConsultasFinanceirasService);
  readonly consultarDadosListagemEntradasSaidas =
    this.consultas.consultarDadosListagemEntradasSaidas.bind(this.consultas);
  readonly consultarLancamentosAssociados = this.consultas.consultarLancamentosAssociados.bind(
    this.consultas,
  );
  readonly consultarDadosCliente = this.consultas.consultarDadosCliente.bind(this.consultas);
  readonly consultarClientesPendentes = this.consultas.consultarClientesPendentes.bind(
    this.consultas,
  );
  readonly consultarRankingClientes = this.consultas.consultarRankingClientes.bind(this.consultas);
  readonly obterTotalizadorDiario = this.consultas.obterTotalizadorDiario.bind(this.consultas);
  readonly obterDadosExtratoPagamentoAgendas =
    this.consultas.obterDadosExtratoPagamentoAgendas.bind(this.consultas);
  readonly obterOpcoesMesesRelatorioMensal = this.consultas.obterOpcoesMesesRelatorioMensal.bind(
    this.consultas,
  );
  readonly obterDadosLancamentosRelatorioMensal =
    this.consultas.obterDadosLancamentosRelatorioMensal.bind(this.consultas);
  readonly obterDadosRelatorioMensal = this.consultas.obterDadosRelatorioMensal.bind(
    this.consultas,
  );
  readonly obterDadosVisaoFinanceira = this.consultas.obterDadosVisaoFinanceira.bind(
    this.consultas,
  );

  private readonly faturas = inject(FaturasService);
  readonly consultarFaturas = this.faturas.consultarFaturas.bind(this.faturas);
  readonly pagamentoFaturas = this.faturas.pagamentoFaturas.bind(this.faturas);
  readonly cancelarTransacao = this.faturas.cancelarTransacao.bind(this.faturas);
  readonly atualizarFaturas$ = this.faturas.atualizarFaturas$;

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
    return this.listar(data, ordenar('dataLancamento'));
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
    return this.listar(data, ...(agenda === true ? [] : [onde('agendaDestino', '==', agenda)]));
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
  ): Promise<true | null> {
    const autoria = await this.autoria();
    return this.bancoDados.conferirEGravar<Lancamento[]>(
      lancamentos.map(({ id }) => this.lancamentos.caminhoAtual(id)!),
      (atuais) =>
        atuais[0] && pagamentoMudou(atuais[0], vista, lancamentos[0])
          ? 'Nada foi registrado, pois o pagamento já foi alterado por outra pessoa!'
          : lancamentos.map((lancamento, i) =>
              this.lancamentos.paraSalvar(lancamento.id, {
                ...(!atuais[i] && autoria),
                ...datarLancamento(lancamento, this.i18n),
              }),
            ),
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

  private listar(data: Id, ...passos: PassoConsulta[]): Observable<LancamentoComCliente[] | null> {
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
