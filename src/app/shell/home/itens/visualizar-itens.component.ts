/*
 * Lists the whole group that a directory card has put into the store, each establishment linking
 * to its own page. The group travels through the store and not through the route, so the address
 * alone cannot restore it. `GrupoItensComponent` therefore stores the group before it navigates
 * here, and without one this screen goes back to the home.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { EstabelecimentosState } from '../../states/estabelecimentos.state';
import { corDoGrupo } from '../diretorio.rules';
import { EstabelecimentoItemComponent } from '../estabelecimento-item/estabelecimento-item.component';

/** All establishments of the group that the directory has opened. */
@Component({
  selector: 'app-visualizar-itens',
  imports: [EstabelecimentoItemComponent, IonContent, NavCabecalhoComponent, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho [titulo]="grupo()?.categoria?.label" />
    <ion-content>
      @if (grupo(); as grupo) {
        <div class="quadro" [style.--clara]="cor().clara" [style.--escura]="cor().escura">
          @for (estabelecimento of grupo.estabelecimentos; track estabelecimento.valor) {
            <app-estabelecimento-item
              [estabelecimento]="estabelecimento"
              [navLink]="'/e/' + estabelecimento.valor"
            />
          }
        </div>
      }
    </ion-content>
  `,
  styles: `
    .quadro {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(280px, 100%), 1fr));
      gap: 8px;
      box-sizing: border-box;
      max-width: calc(var(--largura) - 2 * var(--espaco));
      margin: var(--espaco) auto;
      padding: 8px;
      background: var(--clara);
      border: 1px solid color-mix(in srgb, var(--escura) 35%, transparent);
      border-radius: var(--raio);
    }
    @media (max-width: 751px) {
      .quadro {
        margin-inline: var(--espaco);
      }
    }
    app-estabelecimento-item {
      min-height: 64px;
      padding: 8px 12px;
      background: var(--ion-item-background);
      border-radius: 8px;
    }
  `,
})
export class VisualizarItensComponent {
  private readonly store = inject(Store);

  protected readonly grupo = this.store.selectSignal(EstabelecimentosState.visualizarGrupoItens);
  /**
   * Uses the same rule as the card, so the colours carry over from it. A category without a colour
   * gets the grey default, and a missing category the blue one.
   */
  protected readonly cor = computed(() => corDoGrupo(this.grupo()?.categoria));

  /**
   * The check runs once, at construction; a group set later does not undo the navigation.
   */
  constructor() {
    // The app was opened here: no group has been chosen yet.
    if (!this.grupo()) this.store.dispatch(new NavegarPara({ caminho: '/', nivel: 1 }));
  }
}
