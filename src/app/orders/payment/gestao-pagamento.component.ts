/*
 * Lists the unpaid items that match a filter, so that they can be chosen and paid. The filter form
 * belongs to ContaPagamento and is read into a signal; client and days decide what is loaded,
 * while table and order numbers only narrow down what is already there. Orders with chosen items
 * keep their table in between, even if they are moved. An order handed over through the store is
 * turned into a filter and goes the same way. When the last item found by a filter is gone, the
 * filter is emptied.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { Store } from '@ngxs/store';
import { combineLatest, filter, map, switchMap, timer } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { InfoClienteComponent } from '../../clients/widgets/info-cliente.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { iguais } from '../../core/utils/diff-objetos';
import { mudanca } from '../../core/utils/mudanca';
import { InfoFidelizacaoComponent } from '../../finance/widgets/info-fidelizacao/info-fidelizacao.component';
import { aoMudar } from '../../forms/ao-mudar';
import { valoresGravados } from '../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { MesasService } from '../../restaurant/mesas.service';
import type { Pedido } from '../../restaurant/pedido.model';
import { momentoPrevisto, type ItemEmAberto } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import { SetarPedidoPagamento } from '../../shell/states/pedidos.actions';
import { PedidosState } from '../../shell/states/pedidos.state';
import { InfoTeleEntregaComponent } from '../widgets/info-tele-entrega.component';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';
import { ContaPagamento } from './conta-pagamento';
import { DividirContaComponent } from './dividir-conta.component';
import {
  filtrarRegistros,
  filtroDoPedido,
  manterNaMesa,
  numeroRepetido,
  type FiltroPagamento,
} from './filtro-pagamento.rules';

/** Until the page has drawn what was handed over. */
const ESPERA_ROLAGEM = 500;
const DURACAO_ROLAGEM = 300;

/** Unpaid items are chosen, split among those who pay, and paid one person at a time. */
@Component({
  selector: 'app-gestao-pagamento',
  imports: [
    DividirContaComponent,
    FormCampoAutocompleteComponent,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    IMPORTS_FORMULARIO,
    InfoClienteComponent,
    InfoFidelizacaoComponent,
    InfoTeleEntregaComponent,
    IonInput,
    ItemPedidoComponent,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao-pagamento.component.html',
  styleUrl: './gestao-pagamento.component.css',
})
export class GestaoPagamentoComponent {
  /** The day of the orders, and the one before it while the screen is open over midnight. */
  readonly filtro = input.required<{ data: string | null; anterior?: string | null }>();

  /**
   * Needed for subscriptions that start after construction, where `takeUntilDestroyed` cannot find
   * it by itself.
   */
  private readonly destroyRef = inject(DestroyRef);
  private readonly pedidos = inject(PedidosService);
  private readonly store = inject(Store);
  /**
   * Outside of an `IonContent` there is just no scrolling.
   */
  private readonly pagina = inject(IonContent, { optional: true });
  protected readonly conta = inject(ContaPagamento);
  protected readonly buscarCliente = inject(ClientesService).buscaClientes();

  protected readonly formulario = this.conta.lista;
  /**
   * The whole filter is read again on a change. The initial value is read right here, so
   * `formulario` has to be declared above.
   */
  private readonly valores = toSignal(
    mudanca(this.formulario, true, false, false).pipe(map(() => this.lerFiltro())),
    { initialValue: this.lerFiltro() },
  );

  /** A client pays what is left of every day; what was handed over is listed until somebody filters otherwise. */
  private readonly consulta = computed(
    () => {
      // A client is looked up without a day, which is what the null stands for. What was handed
      // over counts only while the filter is still the one set for it: typing another table or
      // number brings back the days of the screen, two of them when `anterior` is given.
      const { mesa, cliente, pedidos } = this.valores();
      const { data, anterior } = this.filtro();
      const entregue = this.conta.entregue();
      if (cliente) return { cliente, dias: [null] };
      // Table and numbers are read here too, so they make this run again; the comparison below
      // keeps that from loading the same client and days once more.
      return entregue && iguais(entregue.filtro, { mesa, cliente, pedidos })
        ? { cliente, dias: [entregue.data] }
        : { cliente, dias: [data, ...(anterior ? [anterior] : [])] };
    },
    { equal: (a, b) => a.cliente === b.cliente && a.dias.join() === b.dias.join() },
  );
  /**
   * One live list per day, joined into one once every day has answered. Another query drops the
   * lists of the one before, but its items stay visible until the new ones arrive.
   */
  private readonly carregados = toSignal(
    toObservable(this.consulta).pipe(
      switchMap(({ cliente, dias }) =>
        combineLatest(dias.map((dia) => this.pedidos.obterRegistrosPagamento(dia, null, cliente))),
      ),
      map((listas) => listas.flat()),
    ),
  );
  /**
   * Comes before the filter: an order that was moved would otherwise drop out of the list of the
   * table while it is being paid.
   */
  private readonly porMesa = computed(() => {
    const carregados = this.carregados();
    return carregados && manterNaMesa(carregados, this.conta.registros(), this.valores().mesa);
  });
  /** Undefined until they are there. */
  protected readonly registros = computed(() => {
    const porMesa = this.porMesa();
    return porMesa && filtrarRegistros(porMesa, this.valores());
  });
  /**
   * Looks at the filtered list, so only orders that the typed numbers found can clash.
   */
  protected readonly umPorUm = computed(() =>
    numeroRepetido(this.registros() ?? [], this.valores()),
  );
  /**
   * Made from what was loaded, not from what is listed: it knows orders that the filter hides, and
   * shows the table where an order is now.
   */
  protected readonly porPedido = computed(
    () => new Map((this.carregados() ?? []).map(({ pedido }) => [pedido.id, pedido])),
  );

  private readonly todasMesas = toSignal(inject(MesasService).obterOpcoesMesas());
  /**
   * Tables with unpaid items among those loaded, whatever table is selected, so another one can
   * still be picked. It builds on `porMesa`, which keeps a table on offer when its chosen order
   * has been moved away.
   */
  protected readonly mesas = computed(() => {
    const usadas = new Set((this.porMesa() ?? []).map(({ pedido }) => pedido.mesa));
    return (this.todasMesas() ?? []).filter(({ valor }) => usadas.has(valor));
  });
  protected readonly momentoPrevisto = momentoPrevisto;
  protected readonly pedidoDoItem = ({ pedido }: ItemEmAberto) => pedido.id;

  constructor() {
    effect(() => {
      // Once the last table has paid there is nothing left to choose from, nor to take the choice back with.
      const { mesa } = this.formulario.controls;
      // Both must have arrived, or the selected table would be cleared while they load. An empty
      // list is truthy and counts as arrived.
      const carregadas = this.carregados() && this.todasMesas();
      if (carregadas && !this.mesas().length && mesa.value) mesa.setValue(null);
    });
    // Whoever was asked for has paid all: the next one is waiting.
    aoMudar(
      () => {
        // The filter goes along with the count, to tell a paid bill from a filter that finds
        // nothing.
        const { mesa, cliente, pedidos } = this.valores();
        return { filtro: { mesa, cliente, pedidos }, listados: this.registros()?.length };
      },
      ({ filtro, listados }, antes) => {
        // Going from 3 items to 0 under the same filter empties it. Switching from a table with 3
        // items to one with none does not, and neither does a first load that is empty.
        if (listados === 0 && antes?.listados && iguais(filtro, antes.filtro)) {
          this.formulario.patchValue({ mesa: null, cliente: null, pedidos: null });
        }
      },
    );
    // Waits for loaded items, because the other orders of a guest without registration are found
    // among them by name. An empty list passes as well.
    combineLatest([
      this.store.select(PedidosState.pedidoPagamento),
      toObservable(this.carregados).pipe(filter((carregados) => !!carregados)),
    ])
      .pipe(takeUntilDestroyed())
      .subscribe(([pedido, registros]) => {
        if (pedido) this.buscarPedidoPagamento(pedido, registros!);
      });
  }

  /**
   * Undefined for an unknown table and until the tables are there.
   */
  protected nomeMesa(id: string | null | undefined): string | undefined {
    return this.todasMesas()?.find(({ valor }) => valor === id)?.label;
  }

  private lerFiltro(): FiltroPagamento {
    return valoresGravados(this.formulario) as unknown as FiltroPagamento;
  }

  /** Another screen hands over what is to be paid. */
  private buscarPedidoPagamento(pedido: Partial<Pedido>, registros: ItemEmAberto[]): void {
    // The day is stored before the form changes, so that `consulta` can match the new filter with
    // it. Without a day of its own, the order is looked for on the days of the screen.
    const filtro = filtroDoPedido(pedido, registros);
    this.conta.entregue.set(pedido.data ? { data: pedido.data, filtro } : null);
    this.formulario.patchValue(filtro);
    // Taken out of the store once it is used. Otherwise the next change of the loaded items would
    // set the filter again, over whatever has been typed since.
    this.store.dispatch(new SetarPedidoPagamento(null));
    // Leaving the screen cancels the wait, and a scroll that fails is ignored, since nothing
    // depends on it.
    timer(ESPERA_ROLAGEM)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.pagina?.scrollToBottom(DURACAO_ROLAGEM).catch(() => undefined));
  }
}
