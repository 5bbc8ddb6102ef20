/*
 * Draws a single icon button for the present payment situation and hands each press to the payment
 * service. Icon, color and label are derived from the record through computed signals, so a new
 * record redraws the button. It stores nothing itself.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { receipt } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { OpcoesSituacoesPagamento } from '../../core/enums/financeiro';
import { comprovanteAguardando } from '../../finance/comprovante.rules';
import { type RegistroPagavel } from '../situacao-pagamento.rules';
import { SituacaoPagamentoService } from '../situacao-pagamento.service';

// The template asks for this icon by name, which works only once it is registered.
addIcons({ receipt });

/** How a booking or an entry is paid; a press changes it. */
@Component({
  selector: 'app-botao-pagamento',
  imports: [BotaoIconeDirective, IonIcon, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (situacao(); as situacao) {
      <button
        [class]="'acao ion-color-' + situacao.extras?.['cor']"
        [icone]="situacao.extras?.['icone']"
        [nome]="'Pagamento: ' + situacao.label"
        [disabled]="desabilitado()"
        (utilsClick)="servico.atualizarSituacaoPagamento($event, registro(), pode())"
      >
        @if (aguardando()) {
          <ion-icon class="aviso" name="receipt" aria-label="Comprovante aguardando validação" />
        }
      </button>
    }
  `,
  styleUrl: '../../core/display/acoes.css',
  styles: ':host { display: flex; flex: none; }',
})
export class BotaoPagamentoComponent {
  protected readonly servico = inject(SituacaoPagamentoService);

  readonly registro = input.required<RegistroPagavel>();
  /** Whether the person may change payments. */
  readonly pode = input(false);
  readonly desabilitado = input(false);

  /**
   * A situation that is not among the options gives undefined, and the template then draws no
   * button.
   */
  protected readonly situacao = computed(() =>
    OpcoesSituacoesPagamento.find(({ valor }) => valor === this.registro().situacaoPagamento),
  );
  /**
   * The service makes the same test first on a press, so the mark shows when that press will lead
   * to the validation.
   */
  protected readonly aguardando = computed(() => comprovanteAguardando(this.registro().pgto));
}
