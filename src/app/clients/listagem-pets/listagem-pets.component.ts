/*
 * Shows the pets of an establishment while they may still be coming in. The listing carries the
 * pets known so far and a flag, completa, that tells whether these are all. Until it is set, the
 * total reads "..." and not a number that would soon be wrong, an empty search says
 * "Procurando..." instead of claiming there is no pet, and a second list without rows stands below
 * the first. With twelve pets the total changes from "..." to 12 once the flag is set; with none,
 * the line is left out.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { addOutline } from 'ionicons/icons';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormUtils } from '../../core/utils/form-utils';
import { PetshopService } from '../petshop.service';
import { LinhaPetComponent } from '../widgets/linha-pet.component';

/** All pets of the establishment's clients, for its staff. */
@Component({
  selector: 'app-listagem',
  imports: [
    AsyncPipe,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonSearchbar,
    IonToolbar,
    LinhaPetComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsLinhaDirective,
    UtilsListaComponent,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Pets">
      <ion-toolbar>
        <ion-searchbar
          placeholder="Buscar..."
          [debounce]="0"
          (ionInput)="buscar.set($event.detail.value ?? '')"
        />
      </ion-toolbar>
    </nav-cabecalho>
    <ion-content>
      @if (dados$ | async; as dados) {
        @let url = '/e/' + dados.e + '/pets/';
        <div class="coluna">
          @let listagem = dados.listagem;
          @let pets = listagem?.pets;
          @let completa = !!listagem?.completa;
          @if (pets?.length; as total) {
            <div>
              <strong>Total de Pets:</strong>
              {{ completa ? (total | utilsMascara: 'inteiro') : '...' }}
            </div>
          }
          <ion-button expand="block" [navLink]="url + 'adicionar'">
            <ion-icon slot="start" name="add-outline" aria-hidden="true" />
            Adicionar
          </ion-button>
          <h2 class="titulo-lista">Pets cadastrados</h2>
          <utils-lista
            vazio="Nenhum pet cadastrado até o momento!"
            [busca]="buscar()"
            [camposBusca]="['nome', 'raca', 'nomeResponsaveis']"
            [semResultado]="completa ? undefined : 'Procurando...'"
          >
            <ion-item *utilsLinha="let pet of pets" button [navLink]="url + pet.id">
              <app-linha-pet comRaca [pet]="pet">{{ pet.nomeResponsaveis }}</app-linha-pet>
            </ion-item>
          </utils-lista>
          @if (pets && !completa) {
            <utils-lista />
          }
        </div>
      }
    </ion-content>
  `,
})
export class ListagemPetsComponent {
  /**
   * Source of both the listing and the establishment's id, from which the template builds the
   * links. It must stay above dados$, whose initialiser already uses it.
   */
  private readonly petshop = inject(PetshopService);

  /**
   * Set by the search bar on every input, as its debounce is 0, with a missing value taken as
   * empty text. utils-lista gets it along with the fields nome, raca and nomeResponsaveis, so a
   * pet can also be found by who looks after it. The search works on the pets already here and
   * asks the server for nothing.
   */
  protected readonly buscar = signal('');
  /** Without a pause: what the device has is drawn before the server's answer keeps it busy. */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    { listagem: this.petshop.obterListagemPets(), e: this.petshop.estabelecimento$ },
    true,
    0,
  );

  /**
   * The template asks for the icon as "add-outline"; Ionicons registers addOutline under that
   * spelling too. Another icon used by name in the template has to be added here.
   */
  constructor() {
    addIcons({ addOutline });
  }
}
