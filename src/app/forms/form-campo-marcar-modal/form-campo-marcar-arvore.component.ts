/*
 * Shows options as a tree with check boxes and reports the result only when the user confirms. An
 * inner form control holds the marks while the user works: it is filled from the `valor` input at
 * the start, and its value goes out through `concluir`. Going back emits `voltar` without a value,
 * so the host hears nothing of changed marks.
 */
import { ChangeDetectionStrategy, Component, input, type OnInit, output } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowBack, checkmark } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoTreeviewComponent } from '../form-campo-treeview/form-campo-treeview.component';

/** The options as a tree with check boxes: what is marked at "Concluir" is the new choice. */
@Component({
  selector: 'form-campo-marcar-arvore',
  imports: [
    BotaoIconeDirective,
    FormCampoTreeviewComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonToolbar,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button icone="arrow-back" nome="Voltar" (click)="voltar.emit()" />
        </ion-buttons>
        <ion-buttons slot="end">
          <ion-button color="primary" (click)="concluir.emit(cCampoTreeview.value)">
            <ion-icon slot="start" name="checkmark" aria-hidden="true" />
            Concluir
          </ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content>
      <ng-content />
      <form-campo-treeview
        labelMarcarTodos="Todas"
        [formControl]="cCampoTreeview"
        [camposBusca]="['label']"
        [itemSize]="44"
        [opcoes]="opcoes()"
      >
        <ng-template #tplItem let-item="item">{{ item.label }}</ng-template>
        <ng-template #tplNenhumItem let-regrasFiltro="regrasFiltro">
          {{
            regrasFiltro
              ? 'Nenhuma opcao econtrada, para os critérios de busca selicionados!'
              : 'Nenhuma opcao econtrada!'
          }}
        </ng-template>
      </form-campo-treeview>
    </ion-content>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      height: 100%;
    }
    ion-content {
      --padding-start: 16px;
      --padding-end: 16px;
      --padding-top: 8px;
    }
    /* What the search, the filters in two lines and the header leave of the dialog: one thing scrolls, not two. */
    form-campo-treeview {
      --conteudo-max-height: calc(95vh - 216px);
    }
  `,
})
export class FormCampoMarcarArvoreComponent implements OnInit {
  readonly opcoes = input<Opcao[] | null>();
  /**
   * The starting marks. They are read once in `ngOnInit`, so a later change of this input does not
   * reach the tree.
   */
  readonly valor = input<Opcao[] | null>();

  readonly voltar = output<void>();
  /**
   * Carries the complete choice, not the difference from `valor`. An option that was marked before
   * but is missing here counts as unmarked for a host that replaces its value with this list.
   */
  readonly concluir = output<Opcao[] | null>();

  /**
   * Working copy of the choice, kept apart from the host's value until "Concluir" is pressed.
   */
  protected readonly cCampoTreeview = new FormControl<Opcao[] | null>(null);

  constructor() {
    // The template names both icons as text, so they have to be registered before it is drawn.
    addIcons({ arrowBack, checkmark });
  }

  /**
   * Inputs are not set yet in the constructor, so the starting value can be taken here at the
   * earliest.
   */
  ngOnInit(): void {
    // At once: a quick "Concluir" must not lose what was chosen.
    this.cCampoTreeview.setValue(this.valor() ?? null);
  }
}
