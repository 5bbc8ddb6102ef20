/*
 * Shows one list of orders, filtered by day and area, in an accordion. The two inputs feed a
 * computed observable with the orders of all areas, from which one stream takes those of the
 * chosen area and another counts the rest. The template shows that count only where the list is
 * empty, and a count of 0 shows nothing. A list that alerts also shows a notice while sound is
 * blocked.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { volumeMute } from 'ionicons/icons';
import { combineLatest, map, type Observable } from 'rxjs';
import { AlertaSonoroService } from '../../core/device/alerta-sonoro.service';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import type { Pedido } from '../../restaurant/pedido.model';
import { daArea } from '../../restaurant/pedido.rules';
import { PedidosService } from '../../restaurant/pedidos.service';
import type { FiltroGestao } from '../management/filtro-gestao.rules';
import { RegistroPedidoComponent } from '../widgets/registro-pedido/registro-pedido.component';
import { AvisoPedidosDirective } from './aviso-pedidos.directive';
import type { ListaGestao } from './listas-gestao.rules';

/** One list of orders of the panel or the cash desk, as its row in the table says. */
@Component({
  selector: 'app-lista-gestao',
  imports: [
    AsyncPipe,
    AvisoPedidosDirective,
    ConteudoAccordionComponent,
    IonIcon,
    RegistroPedidoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let esta = lista();
    @if (esta.avisa && semSom()) {
      <p role="status">
        <ion-icon name="volume-mute" aria-hidden="true" />
        O aviso sonoro de novos pedidos está desligado. Toque na tela para ligá-lo.
      </p>
    }
    <conteudo-accordion
      trackId="id"
      iconeApenas
      [appAvisoPedidos]="!!esta.avisa"
      [itens$]="pedidos$()"
      [aberto]="!esta.fechada"
      [paginacao]="paginacao()"
    >
      <ng-template #accCabecalho>
        <strong>{{ esta.titulo }}</strong>
      </ng-template>
      <ng-template #accItem let-item="item"><app-registro-pedido [pedido]="item" /></ng-template>
      <ng-template #accNenhumItem>
        {{ esta.vazio }}
        @if (emOutrasAreas$() | async; as outros) {
          <strong>Em outras áreas: {{ outros }}</strong>
        }
      </ng-template>
    </conteudo-accordion>
  `,
  styleUrl: './lista.css',
  styles: `
    /* Above the page: the orders must not move under the finger when the first touch takes it away. */
    p {
      position: fixed;
      inset: auto var(--espaco) calc(var(--espaco) + var(--ion-safe-area-bottom, 0px));
      z-index: 2;
      display: flex;
      gap: 8px;
      align-items: center;
      justify-content: center;
      margin: 0;
      padding: 12px var(--espaco);
      color: var(--ion-color-warning-contrast);
      background: var(--ion-color-warning);
      border-radius: var(--raio);
    }
    @media print {
      p {
        display: none;
      }
    }
    ion-icon {
      flex: none;
      font-size: 1.375rem;
    }
  `,
})
export class ListaGestaoComponent {
  readonly lista = input.required<ListaGestao>();
  readonly filtro = input.required<FiltroGestao>();
  /** Orders on a page; all without it. */
  readonly paginacao = input<number>(0);

  private readonly pedidos = inject(PedidosService);
  protected readonly semSom = inject(AlertaSonoroService).bloqueado;

  /** Of all areas. */
  private readonly todos$ = computed(() => {
    // Without quitado the service gets null, that is no condition; a false from the table is kept,
    // since the default replaces only undefined.
    const { todosDias, ontem, quitado = null } = this.lista();
    const { data, anterior } = this.filtro();
    const doDia$ = this.consultar(todosDias ? null : data, quitado);
    // Yesterday is added only when the filter names an earlier day and the list keeps some of its
    // orders.
    if (!anterior || !ontem) return doDia$;
    // 'aPagar' overrules quitado for yesterday alone: REALIZADOS on the panel shows today's orders
    // paid or not, but of yesterday only the unpaid.
    const deOntem$ = this.consultar(anterior, ontem === 'aPagar' ? false : quitado);
    // combineLatest emits once both days have answered, so the list does not fill by halves.
    // Yesterday goes first, which fits the ascending order: no list in the table has both ontem
    // and recentes.
    return combineLatest([deOntem$, doDia$]).pipe(map((listas) => listas.flat()));
  });
  protected readonly pedidos$ = computed(() => {
    const { area } = this.filtro();
    return this.todos$().pipe(map((todos) => todos.filter((pedido) => daArea(pedido, area))));
  });
  protected readonly emOutrasAreas$ = computed(() => {
    const { area } = this.filtro();
    return this.todos$().pipe(map((todos) => todos.filter((um) => !daArea(um, area)).length));
  });

  constructor() {
    // Registers the icon that the template asks for by the name volume-mute; the notice would lack
    // it otherwise.
    addIcons({ volumeMute });
  }

  private consultar(data: string | null, quitado: boolean | null): Observable<Pedido[]> {
    // Read within the computed that calls this, so a new list also makes a new query. Pedidos
    // Pagos has no situacao and passes undefined.
    const { situacao, recentes } = this.lista();
    const ordem = recentes ? 'desc' : 'asc';
    return this.pedidos.obterPedidosSituacao(data, situacao, null, quitado, ordem);
  }
}
