/*
 * Draws a button with a client's loyalty balance and opens the statement behind it. The feature
 * switch, the client id and the `releituras$` subject of `FidelizacaoService` are combined, and a
 * new value from any of them queries the statement again. The button waits for the settings as
 * well as the statement, so an amount of money is not shown first as points. Once the modal is
 * done, the button itself emits on `releituras$`, which brings its own balance up to date.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { giftOutline } from 'ionicons/icons';
import { combineLatest, switchMap } from 'rxjs';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import { FormatoFidelizacao } from '../../../core/enums/fidelizacao';
import { formatarValor } from '../../../core/format/numbers';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { FidelizacaoService } from '../../fidelizacao.service';

/**
 * A client's balance, which opens the statement. Made to float over a screen, which gives it its place; not there
 * without a loyalty programme.
 */
@Component({
  selector: 'app-btn-fidelizacao-pontos',
  imports: [IonIcon, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (config() !== undefined && extrato()) {
      <button
        type="button"
        class="botao-flutuante"
        [attr.aria-label]="rotulo()"
        (utilsClick)="abrirExtrato()"
      >
        @if (cashback()) {
          <ion-icon aria-hidden="true" src="assets/situacao-pagamento-dinheiro.svg" />
        } @else {
          <ion-icon aria-hidden="true" name="gift-outline" />
        }
        @if (saldo(); as saldo) {
          <span class="saldo">{{ saldo }}</span>
        }
      </button>
    }
  `,
  styleUrl: '../../../core/display/floating-button.css',
  styles: `
    button {
      position: relative;
    }
    .saldo {
      position: absolute;
      inset-block-start: -8px;
      inset-inline-end: -8px;
      padding: 3px 8px;
      color: var(--ion-text-color);
      background: var(--ion-item-background);
      border: 1px solid var(--ion-border-color);
      border-radius: 12px;
      font-size: 0.8125rem;
      font-weight: 600;
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
  `,
})
export class BtnFidelizacaoPontosComponent {
  private readonly fidelizacao = inject(FidelizacaoService);
  private readonly modais = inject(ModaisService);

  /** Id of the client. */
  readonly cliente = input<string | null>();

  /** Null where there is nothing to show. */
  protected readonly extrato = toSignal(
    combineLatest([
      inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.fidelizacao),
      toObservable(this.cliente),
      this.fidelizacao.releituras$,
    ]).pipe(
      switchMap(([habilitada, cliente]) =>
        this.fidelizacao.consultarPontuacaoCliente(habilitada ? cliente : null, true),
      ),
    ),
  );
  /** The balance is money or points by it. Null where nobody has saved any settings: then it is points. */
  protected readonly config = toSignal(this.fidelizacao.obterConfigFidelizacao());
  /**
   * Null settings make this false, so the balance is then written as points.
   */
  protected readonly cashback = computed(
    () => this.config()?.formato === FormatoFidelizacao.Cashback,
  );
  /**
   * The balance is the `saldo` of the last entry, so this relies on the statement being in order.
   * A missing or zero balance passes through unformatted, and the template then leaves the badge
   * out. With 12.5 the text is "12,50" for cashback and "12.5" for points.
   */
  protected readonly saldo = computed(() => {
    const saldo = this.extrato()?.at(-1)?.saldo;
    return saldo && (this.cashback() ? formatarValor(saldo, 'valor') : String(saldo));
  });
  /**
   * Filtering out an empty balance avoids a trailing space: the label is "Cashback 12,50" with a
   * balance and just "Cashback" without one.
   */
  protected readonly rotulo = computed(() =>
    [this.cashback() ? 'Cashback' : 'Fidelização / Pontos', this.saldo()].filter(Boolean).join(' '),
  );

  constructor() {
    // The camel case key is also registered as `gift-outline`, the name the template asks for.
    addIcons({ giftOutline });
  }

  protected async abrirExtrato(): Promise<void> {
    // The dynamic import keeps the modal out of this component's own bundle until somebody opens
    // it.
    const carregar = () =>
      import('./modal-fidelizacao-pontos.component').then((m) => m.ModalFidelizacaoPontosComponent);
    await this.modais.abrirModal(carregar, { cliente: this.cliente() });
    // Reached only after `abrirModal` has resolved. It makes `extrato` query again although the
    // client is still the same.
    this.fidelizacao.releituras$.next();
  }
}
