import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehArquivoNovo, type Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import type { Pagamento } from './pagamento.model';
import type { ReferenciaRegistro } from './registro-financeiro.model';
import { caminhoRegistro } from './registro-financeiro.rules';

export const COMPROVANTE_NAO_SALVO = 'Não foi possível salvar este comprovante!';

/** Keeps proofs of payment in the establishment's own bucket. */
@Injectable({ providedIn: 'root' })
export class ComprovantesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);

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
