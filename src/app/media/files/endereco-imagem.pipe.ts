import { inject, Pipe, type PipeTransform } from '@angular/core';
import { type Observable, of } from 'rxjs';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { ImagensService } from '../../core/files/imagens.service';

/**
 * Where to find a picture that was just picked, is on its way, or is stored:
 * `<img [src]="imagem | enderecoImagem | async" />`.
 */
@Pipe({ name: 'enderecoImagem' })
export class EnderecoImagemPipe implements PipeTransform {
  private readonly imagens = inject(ImagensService);

  transform(imagem: Arquivo | Imagem | null | undefined): Observable<string> {
    const base64 = imagem && 'base64' in imagem && imagem.base64;
    return base64 ? of(base64) : this.imagens.obterUrlImagem(imagem as Imagem);
  }
}
