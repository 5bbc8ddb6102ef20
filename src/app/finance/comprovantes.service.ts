import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  firstValueFrom,
  map,
  of,
  shareReplay,
  switchMap,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde, type PassoConsulta } from '../core/data/query';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehArquivoNovo, type Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { Memoizar } from '../core/utils/memoizar';
import type { Pagamento, RegistroValidacaoComprovante } from './pagamento.model';
import type {
  ReferenciaRegistro,
  RegistrosPagaveis,
  TipoRegistro,
} from './registro-financeiro.model';
import { caminhoRegistro, COLECOES_REGISTROS } from './registro-financeiro.rules';

const NAO_SALVO = 'Não foi possível salvar este comprovante!';

/** A client's proof of a payment, as it is sent to the server. */
export interface EnvioComprovante {
  /** Of the record that is paid. */
  id: string;
  valor: number;
  pgto: Pagamento;
}

/** Proofs of payment, receipts, and payments taken back. Screens reach them through `FinanceiroService`. */
@Injectable({ providedIn: 'root' })
export class ComprovantesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);

  /**
   * Proofs are kept in the establishment's own bucket. Without one a new proof is refused: ask before anything is
   * written.
   */
  async conferirBucket(pgto: Pagamento | null | undefined, estabelecimento: string): Promise<void> {
    if (novoComprovante(pgto)) await this.obterBucket(estabelecimento);
  }

  /** What to store with a record that the staff gives a new proof, which counts as checked. Anything else stays. */
  async guardarComprovante<P extends Pagamento | null | undefined>(
    pgto: P,
    estabelecimento: string,
    registro: ReferenciaRegistro,
  ): Promise<P | Pagamento> {
    const arquivo = novoComprovante(pgto);
    if (!arquivo) return pgto;
    const guardado = await this.guardarArquivo(arquivo, estabelecimento, registro);
    const usuario = await this.permissoes.obterIdUsuarioLogin();
    const validacao = { data: this.bancoDados.dataServidor(), usuario };
    return { ...pgto, comprovante: { arquivo: guardado, validacao } };
  }

  /** A client has paid online. Rejects with the reason why the proof was not taken. */
  async enviarComprovantePagamentoOnline(
    tipo: TipoRegistro,
    info: EnvioComprovante,
  ): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const arquivo = novoComprovante(info.pgto);
    if (!e || !arquivo || !(tipo in COLECOES_REGISTROS)) throw new Error(NAO_SALVO);
    const guardado = await this.guardarArquivo(arquivo, e, { tipo, id: info.id });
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

  private async guardarArquivo(
    arquivo: Arquivo,
    estabelecimento: string,
    registro: ReferenciaRegistro,
  ): Promise<Imagem | null> {
    const bucketAmazonS3 = await this.obterBucket(estabelecimento);
    return this.imagens.salvarImagem(caminhoRegistro(estabelecimento, registro), {
      ...arquivo,
      extras: { bucketAmazonS3 },
    });
  }

  private async obterBucket(estabelecimento: string): Promise<string> {
    const { bucketAmazonS3 } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento))) ?? {};
    if (!bucketAmazonS3) throw new Error(NAO_SALVO);
    return bucketAmazonS3;
  }

  private async executar(funcao: string, params: object): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    return firstValueFrom(this.bancoDados.executarFuncao(funcao, { e, ...params }));
  }
}

/** The file of a proof that is not stored yet. */
export function novoComprovante(pgto: Pagamento | null | undefined): Arquivo | null {
  const arquivo = pgto?.comprovante?.arquivo;
  return arquivo && ehArquivoNovo(arquivo) ? arquivo : null;
}
