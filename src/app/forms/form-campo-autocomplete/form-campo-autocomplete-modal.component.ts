/*
 * Wraps the search page in a dialog that ends by handing one option, or null, to the close
 * function it was given. Inputs pass through to the search page, and its events come back here.
 * Picking a result and tapping the current option both run through the same method, the latter
 * with null. Going back closes without any result, so the caller can tell it from a removal.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { obterLabelExtra } from '../../core/utils/opcoes';
import {
  type FnBusca,
  FormBuscaOpcoesComponent,
} from '../form-busca-opcoes/form-busca-opcoes.component';
import { FormOpcaoLinhaComponent } from '../form-opcao/form-opcao-linha.component';

/** Looks up one option; the one chosen before stands on top, where a tap drops it. */
@Component({
  selector: 'form-campo-autocomplete-modal',
  imports: [FormBuscaOpcoesComponent, FormOpcaoLinhaComponent, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-busca-opcoes
      [fnBusca]="fnBusca()"
      [nrCaracteresBusca]="nrCaracteresBusca()"
      [icone]="iconeAvatarPadrao()"
      [labelExtra]="labelExtra()"
      (voltar)="fechar()()"
      (selecionar)="selecionar($event)"
    >
      @if (op(); as op) {
        <h2>Item selecionado:</h2>
        <button type="button" class="selecionada" (click)="selecionar(null)">
          <form-opcao-linha
            [opcao]="op"
            [comAvatar]="!!(op.avatar || iconeAvatarPadrao())"
            [icone]="iconeAvatarPadrao()"
            [extra]="labelExtra()(op)"
          >
            <ion-icon name="trash-outline" color="danger" aria-label="Remover" />
          </form-opcao-linha>
        </button>
        <h2>Resultado da busca:</h2>
      }
    </form-busca-opcoes>
  `,
  styles: `
    h2 {
      margin: 0;
      padding: 12px 16px 8px;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
      font-weight: 600;
    }
    button {
      width: 100%;
      padding: 12px 16px;
      color: inherit;
      background: var(--ion-item-background);
      border: 0;
      border-block: 1px solid var(--ion-border-color);
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
    ion-icon {
      font-size: 1.25rem;
    }
  `,
})
export class FormCampoAutocompleteModalComponent {
  static readonly classeModal = 'alto';

  readonly fnBusca = input.required<FnBusca>();
  /**
   * With null or no option the whole upper block is left out, both headings included.
   */
  readonly op = input<Opcao | null>();
  readonly nrCaracteresBusca = input(3);
  readonly labelsExtras = input<string[] | null>();
  readonly iconeAvatarPadrao = input<string | null>();
  readonly fechar = input.required<FecharModal>();

  /**
   * The function is rebuilt only when the names change, so the rows get a stable input. Without
   * names it works with an empty list.
   */
  protected readonly labelExtra = computed(() => {
    const nomes = this.labelsExtras() ?? [];
    return (opcao: Opcao) => obterLabelExtra(opcao, nomes);
  });

  constructor() {
    addIcons({ trashOutline });
  }

  /**
   * The role is what marks a deliberate choice: the autocomplete field ignores a close without it.
   * Null as data therefore means "clear the field", not "nothing happened".
   */
  protected selecionar(opcao: Opcao | null): void {
    void this.fechar()({ role: 'selecionar', data: opcao });
  }
}
