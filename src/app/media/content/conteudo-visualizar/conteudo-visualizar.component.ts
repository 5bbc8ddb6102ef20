/*
 * Displays a list of blocks, a single HTML text, or both, the blocks first. Each block is drawn by
 * its tipo: text goes through conteudoHtml, a picture through the pipe that finds its address.
 * Both results arrive later, so the div of a text stands empty until the cleaning is done, and a
 * picture has no img until its address is there. Whatever reaches innerHTML has come out of
 * conteudoHtml.
 */
import { AsyncPipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import {
  TipoConteudo,
  type BlocoConteudo,
  type Conteudo,
} from '../../../core/content/bloco-conteudo.model';
import { CapitalizarPipe } from '../../../core/display/capitalizar.pipe';
import { EnderecoImagemPipe } from '../../files/endereco-imagem.pipe';
import { ArqZoomDirective } from '../../files/zoom/arq-zoom.directive';
import { ConteudoArrayPipe } from '../conteudo-array.pipe';
import { ConteudoHtmlPipe } from '../conteudo-html.pipe';

/** Shows what somebody has written: blocks of text and pictures, or one text. */
@Component({
  selector: 'conteudo-visualizar',
  imports: [
    ArqZoomDirective,
    AsyncPipe,
    CapitalizarPipe,
    ConteudoArrayPipe,
    ConteudoHtmlPipe,
    EnderecoImagemPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (bloco of conteudo() | conteudoArray; track bloco.index) {
      @if (numeracao()) {
        <p>{{ bloco.index + 1 }}) Tipo: {{ bloco.tipo | capitalizar }}</p>
      }
      @switch (bloco.tipo) {
        @case (Tipo.HTML) {
          <div [innerHTML]="bloco | conteudoHtml | async"></div>
        }
        @case (Tipo.IMAGEM) {
          @if (bloco.imagem | enderecoImagem | async; as endereco) {
            <img arqZoom alt="" loading="lazy" [src]="endereco" />
          }
        }
      }
    }
    @if (html(); as html) {
      <div [innerHTML]="html | conteudoHtml | async"></div>
    }
  `,
  styles: `
    :host {
      display: block;
      /* Texts bring styles of their own: none may lie over the rest of the app. */
      contain: paint;
      max-height: var(--conteudo-visualizar-max-height);
      overflow: hidden auto;
      overflow-wrap: anywhere;
    }
    img {
      display: block;
      max-width: 100%;
      margin: 8px auto;
      border-radius: var(--raio);
    }
  `,
})
export class ConteudoVisualizarComponent {
  /**
   * Independent of html below: neither input hides the other.
   */
  readonly conteudo = input<Conteudo | null>();
  /**
   * Null or an empty string leaves no div behind.
   */
  readonly html = input<string | BlocoConteudo | null>();
  /**
   * The bare attribute is enough to turn it on. Numbers start at one: the block with index 0 is
   * headed "1)".
   */
  readonly numeracao = input(false, { transform: booleanAttribute });

  protected readonly Tipo = TipoConteudo;
}
