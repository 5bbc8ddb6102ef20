/*
 * Renders one establishment as an avatar beside its name, with the city below when it is wanted
 * and known. It only displays: clicks and navigation belong to the parent that hosts it. A parent
 * can also set the class `compacto` on the host, which cuts the name to one line if a city stands
 * under it; a name on its own keeps its two lines.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { storefrontOutline } from '../../../core/display/first-icons';
import type { OpcaoEstabelecimento } from '../../../core/establishment/estabelecimento.model';
import { FormOpcaoAvatarComponent } from '../../../forms/form-opcao/form-opcao-avatar.component';

/** An establishment as the directory shows it everywhere: logo, name, city. */
@Component({
  selector: 'app-estabelecimento-item',
  imports: [FormOpcaoAvatarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-opcao-avatar [opcao]="estabelecimento()" icone="storefront-outline" />
    <span class="textos">
      <strong>{{ estabelecimento().label }}</strong>
      @if (mostrarCidade() && estabelecimento().extras?.nomeCidade; as cidade) {
        <small>{{ cidade }}</small>
      }
    </span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      min-width: 0;
      text-align: start;
    }
    .textos {
      min-width: 0;
      line-height: 1.2;
    }
    strong {
      display: -webkit-box;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
      overflow: hidden;
      overflow-wrap: anywhere;
      font-weight: 600;
    }
    :host(.compacto) :is(strong:not(:only-child), small) {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    small {
      display: block;
      color: var(--ion-color-medium);
      font-size: 0.8125rem;
    }
  `,
})
export class EstabelecimentoItemComponent {
  readonly estabelecimento = input.required<OpcaoEstabelecimento>();
  /**
   * Even when true, an establishment without `nomeCidade` gets no second line.
   */
  readonly mostrarCidade = input(true);

  constructor() {
    // Ionicons finds an icon by name only once it is registered; `storefrontOutline` answers to
    // `storefront-outline` in the template.
    addIcons({ storefrontOutline });
  }
}
