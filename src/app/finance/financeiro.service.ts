import { inject, Injectable } from '@angular/core';
import { combineLatest, firstValueFrom, map, of, type Observable } from 'rxjs';
import { ClientesService } from '../clients/clientes.service';
import type { Cliente } from '../clients/cliente.model';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import {
  BancoDadosService,
  type Gravado,
  type OpcoesGravacao,
} from '../core/data/banco-dados.service';
import { onde, ordenar, type PassoConsulta } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { SemServidor, type Escrita } from '../core/data/writes';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { PermissoesService } from '../core/identity/permissoes.service';
import { I18N } from '../core/tokens';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import { ComprovantesService } from './comprovantes.service';
import type { Lancamento } from './lancamento.model';
import { datarLancamento } from './lancamento.rules';
import type { TipoRegistro } from './registro-financeiro.model';
import { pendente } from './quem-deve.rules';
import { pagamentoMudou, PAGO_POR_OUTRA_PESSOA } from './registro-financeiro.rules';

type Id = string | null | undefined;

const ACABOU_DE_SER_PAGO =
  'Este lançamento acabou de ser pago, nada foi excluído! Exclua novamente, se ainda quiser.';

export type LancamentoComCliente = Lancamento & { cliente$: Observable<Cliente | null> };

/** The cash book of the current establishment. Payments are registered by `PagamentosService`. */
@Injectable({ providedIn: 'root' })
export class FinanceiroService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly clientes = inject(ClientesService);
  private readonly comprovantes = inject(ComprovantesService);
  private readonly i18n = inject(I18N);
  private readonly permissoes = inject(PermissoesService);

  private readonly lancamentos = new RecordService<Lancamento>('lancamentos');

  readonly estabelecimento$ = this.permissoes.estabelecimento$;

  obterLancamento(id: Id, comCliente?: false): Observable<Lancamento | null>;
  obterLancamento(id: Id, comCliente: true): Observable<LancamentoComCliente | null>;
  @Memoizar()
  obterLancamento(id: Id, comCliente = false): Observable<Lancamento | null> {
    const lancamento$ = this.lancamentos.obter(id);
    return comCliente
      ? lancamento$.pipe(
          map((lancamento) => lancamento && this.comCliente(lancamento)),
          compartilhar(),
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

  /** Those that were paid for a booking, by itself or with others, or sold along with it. */
  obterLancamentosAgendamento(agendamento: string): Observable<Lancamento[]> {
    return this.lancamentos.obterTodos(onde('agendamentos', 'array-contains', agendamento));
  }

  /** The payout that has deducted an advance. */
  obterAcertosDoVale(vale: string): Observable<Lancamento[]> {
    return this.lancamentos.obterTodos(onde('pagamento.vales', 'array-contains', vale));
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

  /** What was received goes along: only what somebody saw when asked. Without a server the device keeps it. */
  async excluirLancamento(
    visto: Pick<Lancamento, 'id' | 'situacaoPagamento'>,
  ): Promise<true | null> {
    const { id } = visto;
    try {
      return await this.bancoDados.conferirEGravar<[Lancamento]>(
        [this.lancamentos.caminhoAtual(id)!],
        ([atual]) =>
          atual && !pendente(atual) && pendente(visto)
            ? ACABOU_DE_SER_PAGO
            : [this.lancamentos.paraExcluir(id)],
        { lancarSemServidor: true },
      );
    } catch (erro) {
      if (!(erro instanceof SemServidor)) throw erro;
      return this.lancamentos.excluir(id);
    }
  }

  /** Of a booking, an entry or an order, which is then open again. Rejects with the server's reason. */
  async desfazerPagamento(tipo: TipoRegistro, id: string): Promise<true> {
    await this.api.executar('desfazerPagamento', { tipo, id });
    return true;
  }

  /** Where the receipt of an entry can be seen, by anybody who has the address. */
  obterUrlRecibo(lancamento: string | null | undefined): Observable<string | null> {
    if (!lancamento) return of(null);
    return combineLatest([
      this.estabelecimento$,
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroReciboPagamentoClientes),
    ]).pipe(
      map(([e, habilitada]) =>
        e && habilitada ? this.bancoDados.obterUrlApi(`/recibos/${e}/${lancamento}`) : null,
      ),
    );
  }

  private async autoria(): Promise<Pick<Lancamento, 'usuario' | 'dataCadastro'>> {
    return {
      usuario: await this.permissoes.obterIdUsuarioLogin(),
      dataCadastro: this.bancoDados.dataServidor(),
    };
  }

  private doDia(data: Id, ...passos: PassoConsulta[]): Observable<LancamentoComCliente[] | null> {
    if (!data) return of(null);
    return this.lancamentos.obterTodos(onde('data', '==', data), ...passos).pipe(
      map((lancamentos) => lancamentos.map((lancamento) => this.comCliente(lancamento))),
      compartilhar(),
    );
  }

  private comCliente(lancamento: Lancamento): LancamentoComCliente {
    return { ...lancamento, cliente$: this.clientes.obterContato(lancamento.cliente) };
  }
}

/** Its instalments exist already, and are not those that are to be stored. */
const parceladoDeOutroModo = (atual: Lancamento, { valorPendente }: Editado<Lancamento>): boolean =>
  !!valorPendente && !!atual.valorPendente && atual.valorPendente !== valorPendente;
