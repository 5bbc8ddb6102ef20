/*
 * Lays an option out in one line: the avatar where the list has pictures, a column of texts that
 * takes the remaining width, then whatever the parent puts between the tags. It holds no state and
 * reports nothing, so choosing is up to the parent.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormOpcaoAvatarComponent } from './form-opcao-avatar.component';

/** An option in a list to pick from: picture, label, further texts below it. */
@Component({
  selector: 'form-opcao-linha',
  imports: [FormOpcaoAvatarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (comAvatar()) {
      <form-opcao-avatar [opcao]="opcao()" [icone]="icone()" />
    }
    <span class="textos">
      {{ opcao().label }}
      @if (extra()) {
        <small>{{ extra() }}</small>
      }
    </span>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      width: 100%;
    }
    .textos {
      flex: 1;
      min-width: 0;
      overflow-wrap: anywhere;
    }
    small {
      display: block;
      margin-top: 2px;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
      white-space: pre-line;
    }
  `,
})
export class FormOpcaoLinhaComponent {
  readonly opcao = input.required<Opcao>();
  /** False in a list without any picture. */
  readonly comAvatar = input(true);
  /**
   * Handed on to the avatar, which shows it for an option without a picture. Without effect while
   * `comAvatar` is false.
   */
  readonly icone = input<string | null>();
  /**
   * Null or an empty text leaves the small line out; line breaks in it are kept.
   */
  readonly extra = input<string | null>();
}
