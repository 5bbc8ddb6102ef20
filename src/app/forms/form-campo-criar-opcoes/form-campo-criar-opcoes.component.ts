import { booleanAttribute, ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { pencil } from 'ionicons/icons';
import { FICAR_ABERTO, ModaisService } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { ValueControl } from '../value-control';

/** A short list of pairs, an identifier and a text, written by hand in a dialog. Null when it is empty. */
@Component({
  selector: 'form-campo-criar-opcoes',
  imports: [IonButton, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (opcao of valor() ?? []; track $index) {
      <p>
        @if (!somenteLabel()) {
          <strong>{{ opcao.valor }}</strong>
        }
        {{ opcao.label }}
      </p>
    }
    <ion-button expand="block" fill="outline" [disabled]="desabilitado()" (click)="abrirModal()">
      <ion-icon slot="start" name="pencil" aria-hidden="true" />
      Adicionar / Editar
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0 0 8px;
      overflow-wrap: anywhere;
    }
  `,
})
export class FormCampoCriarOpcoesComponent extends ValueControl<Opcao<string>[]> {
  private readonly modais = inject(ModaisService);

  readonly titulo = input('Opções');
  /** Headings of the identifiers and of the texts. */
  readonly labels = input<readonly [string, string]>(['Identificação', 'Conteúdo']);
  /** Empty rows offered while there is no value. */
  readonly quantidade = input(0);
  /** Only texts are written; each is its own identifier. */
  readonly somenteLabel = input(false, { transform: booleanAttribute });

  constructor() {
    super();
    addIcons({ pencil });
  }

  protected async abrirModal(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<Opcao<string>[] | null>(
      () =>
        import('./form-campo-criar-opcoes-modal.component').then(
          (m) => m.FormCampoCriarOpcoesModalComponent,
        ),
      {
        valor: this.valor(),
        quantidade: this.quantidade(),
        somenteLabel: this.somenteLabel(),
        titulo: this.titulo(),
        labels: this.labels(),
      },
      FICAR_ABERTO,
    );
    if (role === 'salvar') this.mudar(data ?? null);
  }
}
