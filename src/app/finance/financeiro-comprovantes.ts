import { inject } from '@angular/core';
import {
  combineLatest,
  firstValueFrom,
  map,
  of,
  shareReplay,
  switchMap,
  type Observable,
} from 'rxjs';
import { onde, type PassoConsulta } from '../core/data/query';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { Memoizar } from '../core/utils/memoizar';
import {
  COMPROVANTE_NAO_SALVO,
  ComprovantesService,
  novoComprovante,
} from './comprovantes.service';
import { FinanceiroPacotes } from './financeiro-pacotes';
import type { Pagamento } from './pagamento.model';
import type {
  RegistrosPagaveis,
  RegistroValidacaoComprovante,
  TipoRegistro,
} from './registro-financeiro.model';
import { COLECOES_REGISTROS } from './registro-financeiro.rules';

/** A client's proof of a payment, as it is sent to the server. */
export interface EnvioComprovante {
  /** Of the record that is paid. */
  id: string;
  valor: number;
  pgto: Pagamento;
}

/** The part of `FinanceiroService` about payments that clients prove, receipts, and payments taken back. */
export abstract class FinanceiroComprovantes extends FinanceiroPacotes {
  protected readonly comprovantes = inject(ComprovantesService);

  /** A client has paid online. Rejects with the reason why the proof was not taken. */
  async enviarComprovantePagamentoOnline(
    tipo: TipoRegistro,
    info: EnvioComprovante,
  ): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const arquivo = novoComprovante(info.pgto);
    if (!e || !arquivo || !(tipo in COLECOES_REGISTROS)) throw new Error(COMPROVANTE_NAO_SALVO);
    const guardado = await this.comprovantes.guardarArquivo(arquivo, e, { tipo, id: info.id });
    const pgto = { ...info.pgto, comprovante: { arquivo: guardado } };
    return this.executar('salvarComprovantePagamentoOnline', { tipo, info: { ...info, pgto } });
  }

  /** Those that wait for the staff, the latest first. */
  @Memoizar()
  obterRegistrosValidacaoComprovante(): Observable<RegistroValidacaoComprovante[]> {
    const aguardando = onde('pgto.comprovante.validacao', '==', null);
    return this.permissoes.estabelecimento$.pipe(
      switchMap((e) =>
        combineLatest([
          this.listar(e, 'agendamento', aguardando),
          this.listar(e, 'lancamento', aguardando),
          this.listar(e, 'pedido', aguardando),
        ]),
      ),
      map((listas) =>
        listas.flat().sort((a, b) => (b.data?.getTime() ?? 0) - (a.data?.getTime() ?? 0)),
      ),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /** Rejects with the server's reason, as `desfazerPagamento`. */
  validarRejeitarComprovantePagamentoOnline(
    tipo: TipoRegistro,
    id: string,
    validar: boolean,
  ): Promise<unknown> {
    return this.executar('validarRejeitarComprovantePagamentoOnline', { tipo, id, validar });
  }

  desfazerPagamento(tipo: TipoRegistro, id: string): Promise<unknown> {
    return this.executar('desfazerPagamento', { tipo, id });
  }

  /** Where the receipt of an entry can be seen, by anybody who has the address. */
  obterUrlRecibo(lancamento: string | null | undefined): Observable<string | null> {
    if (!lancamento) return of(null);
    return combineLatest([
      this.permissoes.estabelecimento$,
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroReciboPagamentoClientes),
    ]).pipe(
      map(([e, habilitada]) =>
        e && habilitada ? this.bancoDados.obterUrlApi(`/recibos/${e}/${lancamento}`) : null,
      ),
    );
  }

  private listar<T extends TipoRegistro>(
    e: string | null,
    tipo: T,
    passo: PassoConsulta,
  ): Observable<RegistroValidacaoComprovante[]> {
    const colecao = e ? `/estabelecimentos/${e}/${COLECOES_REGISTROS[tipo]}` : null;
    return this.bancoDados.obterDocs<RegistrosPagaveis[T]>(colecao, [passo]).pipe(
      map((registros) =>
        (registros ?? []).map((registro) => ({
          tipo,
          data: this.formatar.anyToDate(registro.pgto?.comprovante?.data),
          registro,
        })),
      ),
    );
  }

  private async executar(funcao: string, params: object): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    return firstValueFrom(this.bancoDados.executarFuncao(funcao, { e, ...params }));
  }
}
