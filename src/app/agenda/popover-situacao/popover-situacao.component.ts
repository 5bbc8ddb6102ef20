/*
 * Renders a list of options as buttons and closes with the value of the one pressed. It saves
 * nothing: the value goes back through `fechar` to whoever opened the popover. Options are tracked
 * by `valor`, which therefore has to be unique among them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';

/** The situations that a record can be given, with what else its button offers. */
@Component({
  selector: 'app-popover-situacao',
  imports: [IonIcon, IonItem, IonLabel, IonList],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-list lines="none">
      @for (opcao of situacoes(); track opcao.valor) {
        @let atual = opcao.valor === situacao();
        <ion-item
          button
          [detail]="false"
          [color]="atual ? 'light' : undefined"
          [attr.aria-current]="atual || null"
          (click)="fechar()({ role: 'situacao', data: opcao.valor })"
        >
          @if (opcao.extras?.['icone']; as icone) {
            <ion-icon
              slot="start"
              aria-hidden="true"
              [src]="icone"
              [color]="opcao.extras?.['cor']"
            />
          }
          <ion-label [color]="opcao.extras?.['cor']">
            {{ situacoesCobranca()?.includes($any(opcao.valor)) ? '$ ' : '' }}{{ opcao.label }}
          </ion-label>
        </ion-item>
      }
    </ion-list>
  `,
  styles: `
    ion-item {
      --min-height: 44px;
    }
    ion-icon {
      margin-inline-end: 12px;
    }
  `,
})
export class PopoverSituacaoComponent {
  /**
   * The option with this value is shaded and gets `aria-current`; for the others the attribute is
   * null, which makes Angular leave it out.
   */
  readonly situacao = input<string | null>();
  readonly situacoes = input.required<readonly Opcao[]>();
  /**
   * Options whose value is in here get "$ " before their label; null or undefined marks none.
   */
  readonly situacoesCobranca = input<readonly string[] | null>();
  /**
   * Called with role "situacao" on a press. `escolherSituacao` takes the data under that role
   * alone and turns another outcome into null.
   */
  readonly fechar = input.required<FecharModal>();
}
