/*
 * Draws a client as a button with picture, name and nickname that links to the client's file. What
 * it shows comes from its inputs, and content given by the parent goes below the nickname.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { person } from 'ionicons/icons';
import type { OpcaoCliente } from '../../clients/cliente.model';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';

// Registered for the picture's default icon, which is given by name.
addIcons({ person });

/** A client in a row; a press opens the file. */
@Component({
  selector: 'app-link-cliente',
  imports: [ImagemComponent, IonIcon, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let extras = cliente().extras;
    <button
      type="button"
      class="pessoa"
      [navLink]="'/e/' + estabelecimento() + '/clientes/' + cliente().valor"
    >
      <app-imagem
        class="avatar"
        iconePadrao="person"
        [imagem]="$any(cliente().avatar)"
        [iconeCor]="extras?.cadastrado ? 'medium' : 'warning'"
      />
      <span>
        <strong>
          {{ pendente() ? '*' : '' }}{{ cliente().label }}
          @if (aniversario()) {
            <ion-icon src="assets/aniversario.svg" color="secondary" aria-label="Aniversário" />
          }
        </strong>
        <span>{{ extras?.apelido }}</span>
        <ng-content />
      </span>
    </button>
  `,
  styleUrl: './link-cliente.css',
})
export class LinkClienteComponent {
  /**
   * Its `valor` ends the link: client `c1` at `salao` opens `/e/salao/clientes/c1`. Without
   * `cadastrado` in the extras the icon takes the warning color.
   */
  readonly cliente = input.required<OpcaoCliente>();
  readonly estabelecimento = input.required<string | null>();
  /** Something is still to be paid. */
  readonly pendente = input(false);
  /**
   * Only switches the icon on; the parent compares the dates.
   */
  readonly aniversario = input(false);
}
