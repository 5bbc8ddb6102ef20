import {
  afterRenderEffect,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';

let proximo = 0;

/**
 * What every dialog with a title has: the title, a way out, the content, and its actions at the bottom. The sizes stand
 * in dialogs.css.
 *
 * <nav-modal titulo="Endereço Completo" (sair)="fechar()()">
 *   <form>...</form>
 *   <ion-button acao (click)="salvar()">Salvar</ion-button>
 * </nav-modal>
 */
@Component({
  selector: 'nav-modal',
  imports: [IonButton, IonButtons, IonContent, IonFooter, IonHeader, IonIcon, IonTitle, IonToolbar],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>
          <h1 [id]="idTitulo">{{ titulo() }}</h1>
        </ion-title>
        @if (!semSair()) {
          <ion-buttons slot="end">
            <ion-button (click)="sair.emit()">
              <ion-icon slot="start" name="close" aria-hidden="true" />
              Fechar
            </ion-button>
          </ion-buttons>
        }
      </ion-toolbar>
    </ion-header>
    <ion-content [scrollY]="!fixo()"><ng-content /></ion-content>
    <ion-footer>
      <ion-toolbar>
        <div class="acoes"><ng-content select="[acao]" /></div>
      </ion-toolbar>
    </ion-footer>
  `,
})
export class NavModalComponent {
  /** Also what a screen reader calls the dialog. */
  readonly titulo = input.required<string>();
  /** The actions have a way out of their own. */
  readonly semSair = input(false, { transform: booleanAttribute });
  /** The content fills the dialog and moves by itself, such as a map. */
  readonly fixo = input(false, { transform: booleanAttribute });
  readonly sair = output<void>();

  /** For a field that has no label but the title. */
  readonly idTitulo = `modal-titulo-${proximo++}`;

  constructor() {
    addIcons({ close });
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    afterRenderEffect(() => {
      const dialogo = nativeElement.closest('ion-modal')?.shadowRoot;
      dialogo?.querySelector('[role=dialog]')?.setAttribute('aria-label', this.titulo());
    });
  }
}
