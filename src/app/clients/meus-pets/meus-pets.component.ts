/*
 * Shows the signed-in customer's pets with links to add or edit one, or asks for a login when
 * nobody is signed in. Three streams of `PetshopService` are joined into the single object
 * `dados$`, which the template reads once through `async`; until it has a value there is nothing
 * below the header. When the person changes, `obterMeusPets` switches to the pets of the new one,
 * and the choice between login and list follows from the same source.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { addIcons } from 'ionicons';
import { addOutline, createOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormUtils } from '../../core/utils/form-utils';
import { PetshopService } from '../petshop.service';
import { LinhaPetComponent } from '../widgets/linha-pet.component';

/** The signed-in customer's own pets. */
@Component({
  selector: 'app-meus-pets',
  imports: [
    AsyncPipe,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    LinhaPetComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Meus Pets" />
    <ion-content>
      @if (dados$ | async; as dados) {
        @let url = '/e/' + dados.e + '/pets/';
        <div class="coluna">
          @if (dados.solicitarLogin) {
            <p>Para visualizar seus pets você deve estar cadastrado e acessando a sua conta!</p>
            <ion-button expand="block" size="large" navLink="/cadastro/login">
              Login / Cadastro
            </ion-button>
          } @else {
            <ion-button expand="block" [navLink]="url + 'adicionar'">
              <ion-icon slot="start" name="add-outline" aria-hidden="true" />
              Adicionar
            </ion-button>
            <h2 class="titulo-lista">Pets cadastrados</h2>
            <utils-lista vazio="Nenhum pet cadastrado até o momento!">
              <ion-item *utilsLinha="let pet of dados.pets" button [navLink]="url + pet.id">
                <app-linha-pet [pet]="pet">{{ pet.raca }}</app-linha-pet>
                <ion-icon slot="end" name="create-outline" aria-hidden="true" />
              </ion-item>
            </utils-lista>
          }
        </div>
      }
    </ion-content>
  `,
})
export class MeusPetsComponent {
  private readonly petshop = inject(PetshopService);

  /**
   * `estabelecimento$` lets no empty id through, so the links have a real one: for establishment
   * 'x' and pet '7' the row leads to '/e/x/pets/7', and the button to '/e/x/pets/adicionar'.
   * Without a user `pets` is null instead of silent, so the login branch need not wait for a list.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    pets: this.petshop.obterMeusPets(),
    e: this.petshop.estabelecimento$,
    solicitarLogin: this.petshop.usuario$.pipe(map((usuario) => !usuario)),
  });

  constructor() {
    // The template asks for icons by their names in kebab case: `addOutline` is registered as
    // 'add-outline'. An icon that is added to the template has to be added here too.
    addIcons({ addOutline, createOutline });
  }
}
