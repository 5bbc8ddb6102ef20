import { ChangeDetectionStrategy, Component } from '@angular/core';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { DetalhesItemComponent } from './detalhes-item.component';
import { ItensCardapio } from './itens-cardapio';

@Component({
  selector: 'app-cardapio-lista-itens',
  imports: [
    DetalhesItemComponent,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista [alturaLinha]="100">
      <button
        *utilsLinha="let item of vistos()"
        type="button"
        [class.privado]="!item.publico"
        (utilsClick)="adicionar(item.no)"
      >
        @if (item.foto; as foto) {
          <img alt="" loading="lazy" decoding="async" [src]="foto" />
        }
        <span class="textos">
          <strong>{{ item.no.label }}</strong>
          <app-detalhes-item [item]="item" />
        </span>
        <span class="preco">
          @if (item.preco; as preco) {
            @if (preco.inicial) {
              <small>a partir de</small>
            }
            {{ preco.valor | utilsFormatarValor: 'valor' : 'R$ ' }}
          }
          @if (comCarrinho()) {
            <span class="carrinho"></span>
          }
        </span>
      </button>
    </utils-lista>
  `,
  styleUrls: ['./itens-cardapio.css', './cardapio-lista-itens.component.css'],
})
export class CardapioListaItensComponent extends ItensCardapio {}
