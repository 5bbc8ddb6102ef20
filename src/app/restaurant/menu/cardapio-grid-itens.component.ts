import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  signal,
} from '@angular/core';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { DetalhesItemComponent } from './detalhes-item.component';
import { ItensCardapio } from './itens-cardapio';
import { emFileiras } from './itens-cardapio.rules';

const DUAS_COLUNAS = matchMedia('(max-width: 940px)');
const LARGURA_CARTAO = 300;
const ENTRE_CARTOES = 16;

@Component({
  selector: 'app-cardapio-grid-itens',
  imports: [
    DetalhesItemComponent,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista class="soltas" [alturaLinha]="280">
      <div *utilsLinha="let fileira of fileiras()" class="fileira">
        @for (item of fileira.itens; track item.id) {
          <button type="button" [class.privado]="!item.publico" (utilsClick)="adicionar(item.no)">
            @if (item.foto; as foto) {
              <img alt="" loading="lazy" decoding="async" [src]="foto" />
            }
            <span class="textos">
              <strong>{{ item.no.label }}</strong>
              <app-detalhes-item [item]="item" />
            </span>
            @if (item.preco; as preco) {
              <span class="preco">
                @if (preco.inicial) {
                  <small>a partir de</small>
                }
                {{ preco.valor | utilsFormatarValor: 'valor' : 'R$ ' }}
              </span>
            }
            @if (comCarrinho()) {
              <span class="carrinho"></span>
            }
          </button>
        }
      </div>
    </utils-lista>
  `,
  styleUrls: ['./itens-cardapio.css', './cardapio-grid-itens.component.css'],
})
export class CardapioGridItensComponent extends ItensCardapio {
  private readonly largura = signal(innerWidth);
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
