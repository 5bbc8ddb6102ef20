import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehArquivoNovo, type Arquivo } from '../core/files/arquivo.model';
import { type Galeria, galeriaDoRegistro } from '../core/files/galeria.rules';
import type { Imagem } from '../core/files/imagem.model';
import { ImagensService } from '../core/files/imagens.service';
import { PermissoesService } from '../core/identity/permissoes.service';

/** Pictures as a record keeps them. */
export type ImagensClinicas = Galeria | null;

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
  /** New pictures, with the ids under which they were sent. */
  private readonly enviadas = new WeakMap<object, string[]>();

  /**
   * What the record is to keep; undefined when no pictures were given, so that the stored ones stay. Rejects when a
   * picture could not be taken: then nothing may be written. Without a bucket they are kept as they were given.
   *
   * @param caminho of the record, below the establishment
   * @param registro as it is stored by now; without it the pictures take the place of all others
   */
  async guardar(
    caminho: string,
    imagens: ComImagens<object>['imagens'],
    registro?: { imagens?: ImagensClinicas } | null,
  ): Promise<ImagensClinicas | undefined> {
    if (imagens === undefined) return undefined;
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    const { bucketAmazonS3, funcionalidades } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(e))) ?? {};
    if (!bucketAmazonS3 || !funcionalidades?.includes(Funcionalidades.amazonS3)) {
      return imagens as ImagensClinicas;
    }
    const guardadas: Imagem[] = [];
    for (const imagem of Object.values(imagens ?? {})) {
      const guardada = await this.imagens.salvarImagem(
        `/estabelecimentos/${e}/${caminho}`,
        ehArquivoNovo(imagem) ? { ...imagem, extras: { bucketAmazonS3 } } : imagem,
      );
      if (guardada) guardadas.push(guardada);
      if (guardada && ehArquivoNovo(imagem)) {
        this.enviadas.set(imagem, [...this.idsEnviados([imagem]), guardada.id]);
      }
    }
    return galeriaDoRegistro(guardadas, registro);
  }

  /** Under which the new ones among these may be stored already, when an answer got lost. */
  idsEnviados(imagens: readonly object[]): string[] {
    return imagens.flatMap((imagem) => this.enviadas.get(imagem) ?? []);
  }
}
