/*
 * Form control for the content of a page: it shows the content and lets a modal change it. The
 * modal works on a sorted array and gives back blocks whose old positions no longer count. This
 * component numbers them again, turns them back into an object and reports that to the form. Until
 * the modal is saved the form's value stays as it is.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import type { BlocoConteudo, Conteudo } from '../../../core/content/bloco-conteudo.model';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { ValueControl } from '../../../forms/value-control';
import { listarBlocos } from '../conteudo-array.pipe';
import { ConteudoVisualizarComponent } from '../conteudo-visualizar/conteudo-visualizar.component';

/** A page of texts and pictures, as it will be shown; its editor opens on the whole screen. */
@Component({
  selector: 'conteudo-campo-conteudo',
  imports: [ConteudoVisualizarComponent, IonButton, IonIcon, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-template #botao>
      <ion-button expand="block" fill="outline" (click)="abrirModal()">
        <ion-icon slot="start" name="create-outline" aria-hidden="true" />
        Adicionar / Editar o Conteúdo
      </ion-button>
    </ng-template>
    @if (valor(); as conteudo) {
      @if (!desabilitado()) {
        <ng-container [ngTemplateOutlet]="botao" />
      }
      <conteudo-visualizar [conteudo]="conteudo" />
    }
    @if (!desabilitado()) {
      <ng-container [ngTemplateOutlet]="botao" />
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class ConteudoCampoConteudoComponent extends ValueControl<Conteudo> {
  private readonly modais = inject(ModaisService);

  readonly titulo = input('');

  constructor() {
    super();
    addIcons({ createOutline });
  }

  /**
   * The editor is imported when it is opened, which keeps it out of the code that is needed just
   * to show a page. A click on the backdrop does not close it, so unsaved work is not lost that
   * way.
   */
  protected async abrirModal(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<BlocoConteudo[]>(
      () =>
        import('./conteudo-campo-conteudo-modal.component').then(
          (m) => m.ConteudoCampoConteudoModalComponent,
        ),
      { titulo: this.titulo(), valor: listarBlocos(this.valor()) },
      { backdropDismiss: false },
    );
    // Cancelling, or closing in some other way, leaves the value alone.
    if (role !== 'salvar') return;
    // The place in the array overrides any old index: blocks that came in as 0, 2 and 5 leave as
    // 0, 1 and 2.
    const blocos = (data ?? []).map((bloco, index) => ({ ...bloco, index }));
    // The entries of an array are pairs of position and block, so each key equals the index of its
    // block. No blocks at all become null: an empty object would count as a value and keep the
    // preview on screen.
    this.mudar(blocos.length ? Object.fromEntries(blocos.entries()) : null);
  }
}
