/*
 * Shows one category of the menu and, through filhas$, draws itself again for each category below
 * it. Unlike the rows of services there is nothing to open: the async pipe subscribes as soon as a
 * row is drawn, so the whole branch is read level by level. Each row builds its own links from url
 * and its id, and passes url down unchanged.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';
import type { CategoriaComFilhas } from '../../../restaurant/cardapio.service';
import { InfoVariacoesComponent } from '../../../restaurant/widgets/info-variacoes.component';
import { BotaoLinhaComponent } from '../botao-linha.component';

/** A category of the menu, with those below it. */
@Component({
  selector: 'app-linha-categoria',
  imports: [
    AsyncPipe,
    BotaoLinhaComponent,
    ImagemComponent,
    InfoVariacoesComponent,
    NavLinkDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let c = categoria();
    @let caminho = url() + '/r/cardapio/categorias/' + c.id;
    <div class="linha">
      <app-imagem class="thumb" iconePadrao="assets/lanches.svg" [imagem]="c.foto" />
      <a class="texto" [navLink]="caminho">
        <strong [class.apagado]="c.publica === false" [class.riscado]="c.ativa === false">
          {{ c.nome }}
        </strong>
        <app-info-variacoes [categoria]="c.id" [variacoes]="c.variacoes" />
      </a>
      <div class="acoes">
        <app-botao-linha
          icone="git-branch-outline"
          nome="Adicionar categoria filha"
          [caminho]="caminho + '/filha'"
        />
        <app-botao-linha icone="pencil" nome="Editar" [caminho]="caminho" />
      </div>
    </div>
    @if (c.filhas$ | async; as filhas) {
      <div class="filhos">
        @for (filha of filhas; track filha.id) {
          <app-linha-categoria [categoria]="filha" [url]="url()" />
        }
      </div>
    }
  `,
  styleUrl: '../painel.css',
  styles: `
    :host {
      display: block;
    }
  `,
})
export class LinhaCategoriaComponent {
  /**
   * Brings its children as a stream, so they can change without a new category from the parent.
   * Before the first list arrives the pipe gives null and no block is drawn. The styles test for
   * exactly false, so a category without publica or ativa looks like a public, active one.
   */
  readonly categoria = input.required<CategoriaComFilhas>();
  /**
   * Same value at every depth; the level of a category does not show in its address.
   */
  readonly url = input.required<string>();
}
