/*
 * Shows the orders that an area has to prepare and lets the staff mark their items as done. The
 * filter input drives the list: a new value drops the queries still running, sets the list to null
 * and asks the service for the chosen day and, if there is one, the day before. The cards derive
 * from that list, and the expected times from the cards plus a tick once a minute. A confirmed
 * mark goes to the service; nothing here changes the list by hand.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, checkmarkDone } from 'ionicons/icons';
import { combineLatest, interval, map, startWith, switchMap } from 'rxjs';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { FormatarDados } from '../../core/format/formatar-dados';
import { GeoEnderecoComponent } from '../../media/maps/geo-endereco/geo-endereco.component';
import type { Pedido } from '../../restaurant/pedido.model';
import { momentoPrevisto } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { itensEmOrdem } from '../../restaurant/precos.rules';
import { DadosPedidosService } from '../dados-pedidos.service';
import type { FiltroGestao } from '../management/filtro-gestao.rules';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';

/**
 * In milliseconds, as interval expects it.
 */
const MINUTO = 60_000;

/** What an area, such as the kitchen or the bar, has to prepare. */
@Component({
  selector: 'app-gestao-execucao-pedidos',
  imports: [
    GeoEnderecoComponent,
    InfoClienteComponent,
    IonButton,
    IonCard,
    IonIcon,
    ItemPedidoComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsListaComponent,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao-execucao-pedidos.component.html',
  styleUrl: './gestao-execucao-pedidos.component.css',
})
export class GestaoExecucaoPedidosComponent {
  /**
   * With data "2027-01-15" and anterior "2027-01-14" two queries run, and their orders stand in
   * one list with the 14th first; nothing shows until both have answered. Without anterior there
   * is one query. A required input cannot be read while the fields are being set up, which is why
   * it goes through toObservable, which reads it later.
   */
  readonly filtro = input.required<FiltroGestao>();

  /**
   * On the right stands the imported function, not this field; what it returns is kept for the
   * call in itemPronto.
   */
  private readonly comLoading = comLoading();
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);

  protected readonly dados = toSignal(inject(DadosPedidosService).dados$);
  /** Null while they are on their way. */
  protected readonly lista = toSignal(
    toObservable(this.filtro).pipe(
      switchMap(({ data, anterior, area }) =>
        combineLatest(
          [...(anterior ? [anterior] : []), data].map((dia) =>
            this.pedidos.obterPedidosExcecucao(dia, area),
          ),
        ).pipe(
          map((dias) => dias.flat()),
          startWith(null),
        ),
      ),
    ),
  );
  /**
   * Null and undefined both give no cards. The expected moment is worked out here, once per list,
   * so that the tick below only has to format it again.
   */
  protected readonly cartoes = computed(() =>
    (this.lista() ?? []).map((pedido) => ({
      pedido,
      itens: itensEmOrdem(pedido.itens),
      previsto: momentoPrevisto(pedido),
    })),
  );

  /**
   * Undefined at first, 0 after one minute, 1 after two: the value differs at each tick, and that
   * is what makes it count as a change.
   */
  private readonly minutos = toSignal(interval(MINUTO));
  /** How soon an order is expected, also on a screen that nobody touches. */
  protected readonly previsoes = computed(() => {
    // Read only to depend on it. Without this line the texts would stay as they were until the
    // orders change, since passing time is no signal.
    this.minutos();
    // Keyed by the id of the order, so a card finds its text without being rebuilt itself.
    return new Map(
      this.cartoes().map(({ pedido, previsto }) => [
        pedido.id,
        this.formatar.formatarDistanciaData(previsto),
      ]),
    );
  });

  constructor() {
    addIcons({ checkmark, checkmarkDone });
  }

  /** The marks arrive with the order. Without an item, all those of the area are done. */
  protected async itemPronto(pedido: Pedido, item: string | null, area?: string): Promise<void> {
    // The question has to match what is written below: null for the item means the whole order.
    const pergunta = item
      ? 'Você confirma que este item foi realizado?'
      : 'Você confirma que todos os itens deste pedido foram realizados?';
    // A refusal ends here, before anything is sent.
    if (!(await this.modais.confirmacao(pergunta))) return;
    await this.comLoading(
      'Atualizando situação do item...',
      // What was ordered since the press is still to be cooked.
      () => this.pedidos.itemPedidoProntoRealizado(pedido, item, area),
    );
  }
}
