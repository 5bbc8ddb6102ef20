import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cartOutline } from 'ionicons/icons';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { FormOpcaoAvatarComponent } from '../../forms/form-opcao/form-opcao-avatar.component';
import { DetalhesItemComponent } from './detalhes-item.component';
import { ItensCardapio } from './itens-cardapio';

@Component({
  selector: 'app-cardapio-lista-itens',
  imports: [
    DetalhesItemComponent,
    FormOpcaoAvatarComponent,
    IonIcon,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <utils-lista>
      <button
        *utilsLinha="let item of vistos()"
        type="button"
        [class.privado]="!item.publico"
        (utilsClick)="adicionar(item.no)"
      >
        @if (item.no.avatar) {
          <form-opcao-avatar [opcao]="item.no" />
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
            <span class="carrinho"><ion-icon name="cart-outline" aria-hidden="true" /></span>
          }
        </span>
      </button>
    </utils-lista>
  `,
  styleUrl: './cardapio-lista-itens.component.css',
})
export class CardapioListaItensComponent extends ItensCardapio {
  constructor() {
    super();
    addIcons({ cartOutline });
  }
}
