/*
 * Turns a picture into an address for an image element. Stored pictures go to the image service;
 * for new ones a content kept in memory comes before the text form, and without either the item's
 * own address is used.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { Observable, of } from 'rxjs';
import { type Arquivo, ehArquivoNovo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { ImagensService } from '../../core/files/imagens.service';
import { Arquivos } from './arquivos';

/**
 * Where to find a picture that was just picked, is on its way, or is stored:
 * `<img [src]="imagem | enderecoImagem | async" />`.
 */
@Pipe({ name: 'enderecoImagem' })
export class EnderecoImagemPipe implements PipeTransform {
  private readonly arquivos = inject(Arquivos);
  private readonly imagens = inject(ImagensService);

  transform(imagem: Arquivo | Imagem | null | undefined): Observable<string> {
    if (!imagem || !ehArquivoNovo(imagem)) return this.imagens.obterUrlImagem(imagem);
    const conteudo = this.arquivos.obterConteudo(imagem);
    return conteudo ? enderecoTemporario(conteudo) : of(imagem.base64 ?? imagem.url ?? '');
  }
}

/**
 * Does not complete, because completing would run the teardown and revoke the address while the
 * picture is still shown. It is released on unsubscribing.
 */
const enderecoTemporario = (conteudo: Blob) =>
  new Observable<string>((observador) => {
    const endereco = URL.createObjectURL(conteudo);
    observador.next(endereco);
    return () => URL.revokeObjectURL(endereco);
  });
