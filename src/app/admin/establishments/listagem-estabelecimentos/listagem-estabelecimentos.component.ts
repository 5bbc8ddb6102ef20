/*
 * Lists all establishments with a search box and a button for adding one. What is typed goes into
 * the buscar signal, which the template passes to the list together with the path of the field to
 * search, extras.infoBusca; the rows themselves come from the estabelecimentos signal, so typing
 * asks the service for nothing new. Each row is keyed by its valor and links to the edit address
 * ending in that same value. Rows whose extras are missing or not ativo are shown in the paler
 * colour and marked as inactive.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { addOutline, eyeOutline } from 'ionicons/icons';
import { UtilsLinhaDirective } from '../../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { InfoCategoriasComponent } from '../../../platform/widgets/info-categorias.component';
import { InfoCidadesComponent } from '../../../platform/widgets/info-cidades.component';

/** All establishments, for the platform's administrators. */
@Component({
  selector: 'app-listagem',
  imports: [
    InfoCategoriasComponent,
    InfoCidadesComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    IonSearchbar,
    IonToolbar,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Estabelecimentos">
      <ion-toolbar>
        <ion-searchbar
          placeholder="Buscar..."
          [debounce]="0"
          (ionInput)="buscar.set($event.detail.value ?? '')"
        />
      </ion-toolbar>
    </nav-cabecalho>
    <ion-content>
      <div class="coluna">
        <ion-button expand="block" navLink="/admin/e/adicionar">
          <ion-icon slot="start" name="add-outline" aria-hidden="true" />
          Adicionar
        </ion-button>
        <h2>Estabelecimentos cadastrados</h2>
        <utils-lista
          vazio="Nenhum estabelecimento cadastrado até o momento!"
          voltarAoTopo
          [busca]="buscar()"
          [camposBusca]="['extras.infoBusca']"
        >
          <ion-item
            *utilsLinha="let opcao of estabelecimentos(); chave: 'valor'"
            button
            [detail]="false"
            [navLink]="'/admin/e/' + opcao.valor"
          >
            <ion-label [color]="opcao.extras?.ativo ? 'dark' : 'medium'">
              <strong>{{ opcao.label }}</strong>
              @if (!opcao.extras?.ativo) {
                (inativo)
              }
              <p><app-info-cidades [cidades]="opcao.extras?.cidades" /></p>
              <p><app-info-categorias [categorias]="opcao.extras?.categorias" /></p>
            </ion-label>
            <ion-icon slot="end" name="eye-outline" aria-hidden="true" />
          </ion-item>
        </utils-lista>
      </div>
    </ion-content>
  `,
  styles: `
    h2 {
      margin: 8px 0 0;
      font-size: 1.125rem;
      font-weight: 600;
    }
  `,
})
export class ListagemEstabelecimentosComponent {
  /**
   * Set on each input event with no debounce. A null or undefined value from the search bar
   * becomes an empty string, so the signal always holds text.
   */
  protected readonly buscar = signal('');
  /**
   * Undefined until the service's stream first emits, as no initial value is given, so whoever
   * reads it must cope with that. toSignal has to run in an injection context, which a field
   * initialiser is, and it ends the subscription when the component is destroyed. An error in the
   * stream is thrown again wherever the signal is read.
   */
  protected readonly estabelecimentos = toSignal(
    inject(EstabelecimentosService).obterTodasOpcoesEstabelecimentos(),
  );

  /**
   * Ionicons finds an icon by name only after it has been registered.
   */
  constructor() {
    // The camel-case keys are registered in kebab case too, so addOutline answers to add-outline
    // in the template. An icon added to the template needs its entry here.
    addIcons({ addOutline, eyeOutline });
  }
}
