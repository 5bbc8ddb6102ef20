/*
 * Lays the items out as cards in rows, with as many columns as the element's width allows. A
 * ResizeObserver feeds largura, from which colunas follows, and fileiras cuts the items of the
 * base class into rows of that length. The list component thus gets whole rows, not single cards.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
} from '@angular/core';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { ItemCardapioComponent } from './item-cardapio.component';
import { ItensCardapio } from './itens-cardapio';
import { emFileiras } from './itens-cardapio.rules';

/**
 * These three values repeat numbers from the styles below, so a change there has to be made here
 * too.
 */
const DUAS_COLUNAS = matchMedia('(max-width: 940px)');
const LARGURA_CARTAO = 300;
const ENTRE_CARTOES = 16;

@Component({
  selector: 'app-cardapio-grid-itens',
  imports: [ItemCardapioComponent, UtilsLinhaDirective, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista class="soltas" [alturaLinha]="280">
      <div *utilsLinha="let fileira of fileiras()" class="fileira">
        @for (item of fileira.itens; track item.id) {
          <app-item-cardapio class="cartao" [item]="item" />
        }
      </div>
    </utils-lista>
  `,
  styles: `
    :host {
      display: block;
    }
    .fileira {
      display: flex;
      gap: 16px;
      padding-bottom: 16px;
    }
    app-item-cardapio {
      width: 300px;
    }
    @media (max-width: 940px) {
      .fileira {
        gap: 10px;
        padding-bottom: 10px;
      }
      /* One that stands alone keeps the width of the others. */
      app-item-cardapio {
        width: calc(50% - 5px);
      }
    }
  `,
})
export class CardapioGridItensComponent extends ItensCardapio {
  /**
   * The window's width is a first guess until the observer reports the element's own.
   */
  private readonly largura = signal(innerWidth);
  /**
   * A row of n cards needs n * 300 + (n - 1) * 16 pixels, so one gap is added before dividing:
   * 1000 gives 1016 / 316, hence 3. Reading largura first matters, since the media query is no
   * signal and a resize would otherwise recompute nothing.
   */
  private readonly colunas = computed(() =>
    this.largura() && DUAS_COLUNAS.matches
      ? 2
      : Math.max(
          1,
          Math.floor((this.largura() + ENTRE_CARTOES) / (LARGURA_CARTAO + ENTRE_CARTOES)),
        ),
  );
  protected readonly fileiras = computed(() => emFileiras(this.vistos(), this.colunas()));

  constructor() {
    super();
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    const tamanho = new ResizeObserver(([{ contentRect }]) => this.largura.set(contentRect.width));
    tamanho.observe(nativeElement);
    inject(DestroyRef).onDestroy(() => tamanho.disconnect());
  }
}
