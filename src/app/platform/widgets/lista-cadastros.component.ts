/*
 * Draws a list page from its inputs alone: a header, a button that leads to the form for a new
 * entry, and a row for each option that leads to its own form. It loads nothing itself; whoever
 * uses it hands over the texts, the base address and the options. Rows are keyed by `valor`, which
 * also ends their address, so it has to be unique within the list. A colour sample with the light
 * and the dark shade appears only for options that carry `extras.cor`.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { addOutline, createOutline } from 'ionicons/icons';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import type { OpcaoCategoria } from '../categorias.service';
import type { OpcaoCidade } from '../cidades.service';
import { AmostraCorComponent } from './amostra-cor.component';

/** The page that lists the platform's categories, or its cities; each leads to its form below the same address. */
@Component({
  selector: 'app-lista-cadastros',
  imports: [
    AmostraCorComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho [titulo]="titulo()" />
    <ion-content>
      <div class="coluna">
        <ion-button expand="block" [navLink]="caminho() + '/adicionar'">
          <ion-icon slot="start" name="add-outline" aria-hidden="true" />
          Adicionar
        </ion-button>
        <h2>{{ divisor() }}</h2>
        <utils-lista [vazio]="vazio()">
          <ion-item
            *utilsLinha="let opcao of opcoes(); chave: 'valor'"
            button
            [detail]="false"
            [navLink]="caminho() + '/' + opcao.valor"
          >
            @if (opcao.extras?.cor; as cor) {
              <app-amostra-cor slot="start" [cores]="[cor.clara, cor.escura]" />
            }
            <ion-label>{{ opcao.label }}</ion-label>
            <ion-icon slot="end" name="create-outline" aria-hidden="true" />
          </ion-item>
        </utils-lista>
      </div>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    h2 {
      margin: 8px 0 0;
      font-size: 1.125rem;
      font-weight: 600;
    }
  `,
})
export class ListaCadastrosComponent {
  readonly titulo = input.required<string>();
  /**
   * The heading between the button for a new entry and the list.
   */
  readonly divisor = input.required<string>();
  /**
   * Handed to the list as its text for when there are no rows.
   */
  readonly vazio = input.required<string>();
  /** Where the page lies. */
  readonly caminho = input.required<string>();
  /**
   * Required, yet it may be undefined, so a parent can bind it before its options are there; the
   * value goes on to the row directive as it is. The element type joins both kinds of option, so
   * that one template can read `valor`, `label` and `extras` of either.
   */
  readonly opcoes = input.required<(OpcaoCategoria & OpcaoCidade)[] | undefined>();

  /**
   * The template names its icons by text, and Ionicons draws from the bundle only those registered
   * here. `addOutline` is found as "add-outline"; a new icon in the template needs its entry here
   * too.
   */
  constructor() {
    addIcons({ addOutline, createOutline });
  }
}
