/*
 * Draws one chat message as a bubble with the sender's avatar, an optional reference to an order
 * or booking, the text and its time. The view derives from two signal inputs: the message, and
 * whether it is the reader's own. The second sets a host class that reverses the row and changes
 * the bubble's colour, and it also decides whether the status icon is drawn. The sender arrives as
 * an observable inside the message, so the avatar's title stays empty until that emits.
 */
import { AsyncPipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, checkmarkDone, timeOutline } from 'ionicons/icons';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { StatusMensagem } from '../../core/enums/cliente';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import type { MensagemChat } from '../mensagem.model';
import { ReferenciaComponent } from './referencia.component';

/**
 * Typed as a full Record, so a status added to the enum does not compile until it has an icon
 * here.
 */
const ICONES: Record<StatusMensagem, string> = {
  [StatusMensagem.Enviando]: 'time-outline',
  [StatusMensagem.Enviada]: 'checkmark',
  [StatusMensagem.Lida]: 'checkmark-done',
};

/** One message: the own ones on the right, with how far they have come. */
@Component({
  selector: 'app-mensagem',
  imports: [
    AsyncPipe,
    ExibirTextoLinksComponent,
    ImagemComponent,
    IonIcon,
    ReferenciaComponent,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let usuario = mensagem().usuario$ | async;
    <app-imagem
      class="avatar"
      iconePadrao="assets/contato.svg"
      [imagem]="$any(usuario?.avatar)"
      [title]="usuario?.label ?? ''"
    />
    <div class="balao">
      @if (mensagem().ref; as ref) {
        <app-referencia [ref]="ref" />
      }
      <app-exibir-texto-links [texto]="mensagem().mensagem" />
      <small>
        {{ mensagem().dataCadastro | utilsFormatarData: 'distancia' }}
        @if (propria()) {
          <ion-icon
            role="img"
            [attr.aria-label]="mensagem().status"
            [color]="mensagem().status === 'Lida' ? 'success' : 'medium'"
            [name]="icones[mensagem().status]"
          />
        }
      </small>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
      align-items: end;
    }
    :host(.propria) {
      flex-direction: row-reverse;
    }
    app-imagem {
      --imagem-width: 32px;
      --imagem-height: 32px;
    }
    .balao {
      min-width: 0;
      max-width: 80%;
      padding: 10px 14px;
      overflow-wrap: anywhere;
      background: var(--ion-item-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
    }
    :host(.propria) .balao {
      background: var(--ion-color-light);
    }
    app-referencia {
      margin-bottom: 8px;
    }
    small {
      display: flex;
      gap: 4px;
      align-items: center;
      justify-content: end;
      margin-top: 4px;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
    }
    ion-icon {
      font-size: 1.125rem;
    }
  `,
  host: { '[class.propria]': 'propria()' },
})
export class MensagemComponent {
  /**
   * Bind a new object when the status changes: the signal compares by identity, so a change made
   * in place does not by itself refresh this OnPush view.
   */
  readonly mensagem = input.required<MensagemChat>();
  /** From the reader's own side. */
  readonly propria = input(false, { transform: booleanAttribute });

  /**
   * A template reaches only members of its class, hence this field for the constant.
   */
  protected readonly icones = ICONES;

  constructor() {
    // Registered names are also found in kebab case, so checkmarkDone answers to 'checkmark-done'.
    // An icon added to ICONES has to be registered here too, or nothing is drawn for it.
    addIcons({ checkmark, checkmarkDone, timeOutline });
  }
}
