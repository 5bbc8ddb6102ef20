import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
} from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { traduzirNomes } from '../../display/traduzir-nomes';
import { CABECALHO_ACOES } from '../../tokens';
import { NavBotaoVoltarComponent } from '../nav-botao-voltar.component';

/**
 * The top of every screen: menu, back, title, the screen's own buttons, and what the shell places there (bell,
 * account). Further toolbars (a search, a segment) go in as they are.
 *
 * <nav-cabecalho titulo="Clientes">
 *   <ion-button acoes>...</ion-button>
 *   <ion-toolbar>...</ion-toolbar>
 * </nav-cabecalho>
 */
@Component({
  selector: 'nav-cabecalho',
  imports: [
    IonButtons,
    IonHeader,
    IonMenuButton,
    IonTitle,
    IonToolbar,
    NavBotaoVoltarComponent,
    NgComponentOutlet,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './nav-cabecalho.component.html',
  styleUrl: './nav-cabecalho.component.css',
})
export class NavCabecalhoComponent {
  readonly titulo = input<string | null>();
  /** Edit screens and dialogs leave the menu out: back is the only way on. */
  readonly menu = input(true, { transform: booleanAttribute });
  /** Without bell and account, for screens on which they make no sense (login, maintenance). */
  readonly semAcoesDoApp = input(false, { transform: booleanAttribute });

  protected readonly acoesDoApp = inject(CABECALHO_ACOES, { optional: true }) ?? [];

  constructor() {
    // The search of a list stands here.
    traduzirNomes(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  }
}
