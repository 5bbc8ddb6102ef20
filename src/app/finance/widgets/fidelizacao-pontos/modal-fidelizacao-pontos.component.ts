/*
 * Holds the state of the loyalty statement: the entries of one client, the last of them, and
 * whether amounts are money or points. Each new client or emission of `ler$` first sets `extrato`
 * back to undefined and then queries, so old entries don't stay on show while the next ones load.
 * That keeps loading (undefined) apart from failure (null). The same cashback flag steers both
 * text methods.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { addIcons } from 'ionicons';
import { addOutline } from 'ionicons/icons';
import { BehaviorSubject, combineLatest, concat, of, switchMap } from 'rxjs';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { FormatoFidelizacao } from '../../../core/enums/fidelizacao';
import { formatarValor } from '../../../core/format/numbers';
import { ConteudoVisualizarComponent } from '../../../media/content/conteudo-visualizar/conteudo-visualizar.component';
import { FidelizacaoService } from '../../fidelizacao.service';

/** What a client has earned and spent, and how the programme works. */
@Component({
  selector: 'app-modal-fidelizacao-pontos',
  imports: [
    ConteudoVisualizarComponent,
    IonIcon,
    IonItem,
    IonLabel,
    IonList,
    IonSpinner,
    NavModalComponent,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-fidelizacao-pontos.component.html',
  styleUrl: './modal-fidelizacao-pontos.component.css',
})
export class ModalFidelizacaoPontosComponent {
  static readonly classeModal = 'modal-fidelizacao-pontos';

  private readonly fidelizacao = inject(FidelizacaoService);

  readonly cliente = input<string | null>();
  /**
   * The loyalty button passes only `cliente`, so whatever opens the modal has to supply this;
   * reading a required input that was never set throws.
   */
  readonly fechar = input.required<FecharModal>();

  /**
   * A `BehaviorSubject`, because `combineLatest` waits for a value from each source: with a plain
   * `Subject` the first query would not start by itself. Another `next()` repeats the query for
   * the current client.
   */
  protected readonly ler$ = new BehaviorSubject<void>(undefined);
  /** Null after a failure. */
  protected readonly extrato = toSignal(
    combineLatest([toObservable(this.cliente), this.ler$]).pipe(
      switchMap(([cliente]) =>
        concat(of(undefined), this.fidelizacao.consultarPontuacaoCliente(cliente)),
      ),
    ),
  );
  /**
   * Undefined while reading, after a failure and for an empty statement alike.
   */
  protected readonly ultimo = computed(() => this.extrato()?.at(-1));
  protected readonly config = toSignal(this.fidelizacao.obterConfigFidelizacao());
  /**
   * Also false while the settings are still loading, so amounts formatted before then come out as
   * points.
   */
  protected readonly cashback = computed(
    () => this.config()?.formato === FormatoFidelizacao.Cashback,
  );

  constructor() {
    addIcons({ addOutline });
  }

  protected valor(pontos: number): string {
    return this.cashback() ? formatarValor(pontos, 'valor') : String(pontos);
  }

  /**
   * Adds the currency sign that `valor` leaves out: 12.5 becomes "R$ 12,50" with cashback and
   * stays "12.5" with points.
   */
  protected saldo(pontos: number): string {
    return (this.cashback() ? 'R$ ' : '') + this.valor(pontos);
  }
}
