import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  map,
  of,
  switchMap,
  type Observable,
} from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde, type PassoConsulta } from '../core/data/query';
import { ModaisService } from '../core/dialogs/modais.service';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { PermissoesProfissional } from '../core/enums/profissional';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { ehArquivoNovo, type Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { NavegarPara } from '../core/navigation/navegacao.actions';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import { aceitaComprovante, formasParaClientes } from './formas-pagamento.rules';
import { FormasPagamentoService } from './formas-pagamento.service';
import type { Pagamento } from './pagamento.model';
import type {
  ReferenciaRegistro,
  RegistrosPagaveis,
  RegistroValidacaoComprovante,
  TipoRegistro,
} from './registro-financeiro.model';
import { caminhoRegistro, COLECOES_REGISTROS } from './registro-financeiro.rules';

const COMPROVANTE_NAO_SALVO = 'Não foi possível salvar este comprovante!';

/** A client's proof of a payment, as it is sent to the server. */
export interface EnvioComprovante {
  /** Of the record that is paid. */
  id: string;
  valor: number;
  pgto: Pagamento;
}

/** Proofs of payment: pictures in the establishment's own bucket, which clients send and the staff checks. */
@Injectable({ providedIn: 'root' })
export class ComprovantesService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly formatar = inject(FormatarDados);
  private readonly imagens = inject(ImagensService);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly store = inject(Store);

  /** Without a bucket a new proof is refused: ask before anything is written. */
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

  /** Queues the picture; its transfer is not waited for. */
  async guardarArquivo(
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

  /** Whether a payment of this situation can be proved with a picture. */
  @Memoizar()
  podeEnviarComprovante(situacao: string | null | undefined): Observable<boolean> {
    if (!aceitaComprovante(situacao)) return of(false);
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada([
        Funcionalidades.amazonS3,
        Funcionalidades.financeiroEnvioComprovantes,
      ]),
      this.formasPagamento.obterOpcoesFormasPagamento(),
    ]).pipe(
      map(([habilitada, formas]) => habilitada && formasParaClientes(formas).length > 0),
      distinctUntilChanged(),
      compartilhar(),
    );
  }

  /** A client has paid online. Rejects with the reason why the proof was not taken. */
  async enviarComprovantePagamentoOnline(
    tipo: TipoRegistro,
    info: EnvioComprovante,
  ): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const arquivo = novoComprovante(info.pgto);
    if (!e || !arquivo || !(tipo in COLECOES_REGISTROS)) throw new Error(COMPROVANTE_NAO_SALVO);
    const guardado = await this.guardarArquivo(arquivo, e, { tipo, id: info.id });
    const pgto = { ...info.pgto, comprovante: { arquivo: guardado } };
    return this.api.executar('salvarComprovantePagamentoOnline', { tipo, info: { ...info, pgto } });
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
      compartilhar(),
    );
  }

  /** To the page where the staff decides about them; who doesn't reads why the payment waits. */
  async abrirValidacao(): Promise<void> {
    const valida$ = this.profissionais.possuiPermissao(
      PermissoesProfissional.financeiroValidarComprovantes,
    );
    if (!(await firstValueFrom(valida$))) {
      return this.modais.alerta(
        'O cliente enviou um comprovante deste pagamento, que aguarda a validação por quem tem esta permissão.',
        'Comprovante',
      );
    }
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const tela = new NavegarPara({ caminho: `/e/${e}/financeiro/comprovantes` });
    await firstValueFrom(this.store.dispatch(tela));
  }

  /** The staff has looked at it. Rejects with the server's reason. */
  validarRejeitarComprovantePagamentoOnline(
    tipo: TipoRegistro,
    id: string,
    validar: boolean,
  ): Promise<unknown> {
    return this.api.executar('validarRejeitarComprovantePagamentoOnline', { tipo, id, validar });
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

  private async obterBucket(estabelecimento: string): Promise<string> {
    const { bucketAmazonS3 } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento))) ?? {};
    if (!bucketAmazonS3) throw new Error(COMPROVANTE_NAO_SALVO);
    return bucketAmazonS3;
  }
}

/** The file of a proof that is not stored yet. */
export function novoComprovante(pgto: Pagamento | null | undefined): Arquivo | null {
  const arquivo = pgto?.comprovante?.arquivo;
  return arquivo && ehArquivoNovo(arquivo) ? arquivo : null;
}
