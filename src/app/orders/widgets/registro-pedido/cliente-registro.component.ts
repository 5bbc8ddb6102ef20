/*
 * Shows who an order is for, in one of two ways. If a client is passed in, a link to that client
 * is shown and the guest's data on the order is not looked at. Otherwise the guest named on the
 * order becomes a button that gets the phone number and a message ready to send. With neither,
 * nothing is shown.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { logoWhatsapp, personRemove } from 'ionicons/icons';
import { LinkClienteComponent } from '../../../agenda/widgets/link-cliente.component';
import type { OpcaoCliente } from '../../../clients/cliente.model';
import { UtilsMascaraPipe } from '../../../core/display/utils-mascara.pipe';
import { formatarValor } from '../../../core/format/numbers';
import { NavAbrirWhatsappDirective } from '../../../core/navigation/nav-abrir-whatsapp.directive';
import type { Pedido } from '../../../restaurant/pedido.model';

/** For whom an order is: a press opens the client's file, or a chat with a guest. */
@Component({
  selector: 'app-cliente-registro',
  imports: [IonIcon, LinkClienteComponent, NavAbrirWhatsappDirective, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (cliente(); as cliente) {
      <app-link-cliente [cliente]="cliente" [estabelecimento]="estabelecimento()" />
    } @else if (pedido().clienteNaoCadastrado; as visitante) {
      <button
        type="button"
        class="visitante"
        [navAbrirWhatsapp]="visitante.telefone"
        [msgWhatsapp]="msgPedido()"
      >
        @if (visitante.telefone) {
          <ion-icon name="logo-whatsapp" color="success" aria-label="WhatsApp" />
        } @else {
          <ion-icon name="person-remove" color="danger" aria-label="Sem cadastro" />
        }
        <span>
          <strong>{{ visitante.nome }}</strong>
          @if (visitante.telefone) {
            <span>{{ visitante.telefone | utilsMascara: 'celular' }}</span>
          }
        </span>
      </button>
    }
  `,
  styles: `
    .visitante {
      display: flex;
      gap: 8px;
      align-items: center;
      min-height: 44px;
      padding: 0;
      color: inherit;
      background: none;
      border: 0;
      font-size: inherit;
      text-align: start;
    }
    ion-icon {
      flex: 0 0 32px;
      font-size: 1.5rem;
    }
    span span {
      display: block;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
      white-space: nowrap;
    }
    strong {
      font-size: 1rem;
      font-weight: 600;
    }
  `,
})
export class ClienteRegistroComponent {
  /**
   * Gives the guest's name and phone, and the price for the message; the client with a file comes
   * through its own input.
   */
  readonly pedido = input.required<Pedido>();
  /** Who has a file. */
  readonly cliente = input<OpcaoCliente | null>();
  /**
   * Needed for the link to a client; the guest's button does not use it.
   */
  readonly estabelecimento = input.required<string>();

  /**
   * Read by the guest's button alone, so it is not computed while a client is shown. It follows
   * the order: a new price gives a new message.
   */
  protected readonly msgPedido = computed(() => {
    const { clienteNaoCadastrado, valor } = this.pedido();
    // An order without a price is written as 0, so the sentence still holds a number.
    const total = formatarValor(valor ?? 0, 'valor');
    // The parts are joined by two line breaks, which puts an empty line between the paragraphs of
    // the message. The currency sign is in the text, so the formatted number must come without
    // one.
    return [
      `Olá ${clienteNaoCadastrado?.nome ?? ''}!`,
      `Você acabou de realizar um pedido através do Aplicativo, no valor de R$ ${total}!`,
      'Podemos Confirmar o seu Pedido?',
    ].join('\n\n');
  });

  constructor() {
    // ion-icon finds icons by registered name, and addIcons makes logoWhatsapp available as
    // logo-whatsapp. Without this, the two names used in the template would have no picture.
    addIcons({ logoWhatsapp, personRemove });
  }
}
