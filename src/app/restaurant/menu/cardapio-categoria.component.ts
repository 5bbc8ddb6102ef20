/*
 * Shows one category of the menu by splitting its children into subcategories and items, and opens
 * one of the subcategories. Everything is derived from the two inputs, the layout setting and
 * escolhida, the one value here that a choice changes. A new category flows through filhos into
 * both lists and resets the choice.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormsModule } from '@angular/forms';
import { Store } from '@ngxs/store';
import { map } from 'rxjs';
import { LayoutCardapio } from '../../core/enums/restaurante';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { CadastroState } from '../../shell/states/cadastro.state';
import type { NoCategoria, NoItem } from '../cardapio-publicado.model';
import { RestaurantesService } from '../restaurantes.service';
import { CardapioGridItensComponent } from './cardapio-grid-itens.component';
import { CardapioListaItensComponent } from './cardapio-lista-itens.component';
import { categoriaDoTopo } from './itens-cardapio.rules';

/** A category of the menu: the categories below it, to any depth, or its items. */
@Component({
  selector: 'app-cardapio-categoria',
  imports: [
    CardapioGridItensComponent,
    CardapioListaItensComponent,
    ExibirTextoLinksComponent,
    FormCampoSegmentosComponent,
    FormsModule,
    ImagemComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.grid]': 'grid()' },
  templateUrl: './cardapio-categoria.component.html',
  styleUrl: './cardapio-categoria.component.css',
})
export class CardapioCategoriaComponent {
  readonly categoriaSelecionada = input<NoCategoria | null>();
  /** Id of a category below it to begin with, at any depth. */
  readonly inicial = input<string>();

  /**
   * Undefined until the settings arrive, which counts as no grid, so the host has no grid class at
   * first.
   */
  protected readonly grid = toSignal(
    inject(RestaurantesService)
      .obterConfiguracoes()
      .pipe(map((config) => config?.layoutCardapio === LayoutCardapio.Grid)),
  );
  protected readonly revisao = inject(Store).selectSignal(CadastroState.revisaoApple);

  private readonly filhos = computed(() => this.categoriaSelecionada()?.filhos ?? []);
  /**
   * The filter tells the compiler nothing about the type, so the cast rests on extras.tipo alone.
   * A child of any other kind lands in neither list.
   */
  protected readonly subcategorias = computed(
    () => this.filhos().filter((no) => no.extras.tipo === 'categoria') as NoCategoria[],
  );
  protected readonly itens = computed(
    () => this.filhos().filter((no) => no.extras.tipo === 'item') as NoItem[],
  );
  /** Id of the one that was chosen; another category begins anew. */
  protected readonly escolhida = linkedSignal({
    source: () => this.categoriaSelecionada()?.valor,
    // Read inside the computation, so a new inicial also replaces what was chosen by hand.
    computation: () => this.inicial(),
  });
  /**
   * The chosen id may lie several levels down, while only direct subcategories can be opened here,
   * so it is first resolved against those.
   */
  protected readonly subcategoria = computed(() =>
    categoriaDoTopo(this.subcategorias(), this.escolhida()),
  );
  /**
   * A plain address is wrapped, so "a.png" becomes { url: "a.png" }; an avatar that is already an
   * object passes through unchanged.
   */
  protected readonly foto = computed(() => {
    const avatar = this.categoriaSelecionada()?.avatar;
    return typeof avatar === 'string' ? { url: avatar } : avatar;
  });
}
