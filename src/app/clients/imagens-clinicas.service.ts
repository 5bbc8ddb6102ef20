import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehArquivoNovo, type Arquivo } from '../core/files/arquivo.model';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { PermissoesService } from '../core/identity/permissoes.service';

/** Pictures as a record keeps them: by their position. */
export type ImagensClinicas = Record<string, Imagem> | null;

/** A record as forms give it: its pictures in a list, with new ones among them. */
export type ComImagens<T> = Partial<Omit<T, 'imagens'>> & {
  imagens?: readonly (Imagem | Arquivo)[] | ImagensClinicas;
};

/** The pictures of service records and assessments, which establishments keep in a bucket of their own. */
@Injectable({ providedIn: 'root' })
export class ImagensClinicasService {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);

  /**
   * What the record is to keep; undefined when no pictures were given, so that the stored ones stay. Rejects when a
   * picture could not be taken: then nothing may be written. Without a bucket they are kept as they were given.
   *
   * @param caminho of the record, below the establishment
   */
  async guardar(
    caminho: string,
    imagens: ComImagens<object>['imagens'],
  ): Promise<ImagensClinicas | undefined> {
    if (imagens === undefined) return undefined;
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const { bucketAmazonS3, funcionalidades } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(e))) ?? {};
    if (!bucketAmazonS3 || !funcionalidades?.includes(Funcionalidades.amazonS3)) {
      return imagens as ImagensClinicas;
    }
    const guardadas: Record<string, Imagem> = {};
    for (const [chave, imagem] of Object.entries(imagens ?? {})) {
      const guardada = await this.imagens.salvarImagem(
        `/estabelecimentos/${e}/${caminho}`,
        ehArquivoNovo(imagem) ? { ...imagem, extras: { bucketAmazonS3 } } : imagem,
      );
      if (guardada) guardadas[chave] = guardada;
    }
    return Object.keys(guardadas).length ? guardadas : null;
  }
}
