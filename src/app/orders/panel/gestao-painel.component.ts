/*
 * Stacks the order lists of the panel, the highlighted orders, the day's totals and the order
 * search. The filter goes to each list, and its date alone decides which totals are read.
 * Highlighted orders come from a stream of their own that the filter does not touch, and their
 * section stands right after the first list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map, of } from 'rxjs';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { blocoCategorias, blocosFormas } from '../../reports/tabela-totais.rules';
import { TabelaTotaisComponent } from '../../reports/widgets/tabela-totais.component';
import { PedidosService } from '../../restaurant/pedidos.service';
import type { TotalizadorDiarioPedidos } from '../../restaurant/totalizador-pedidos.model';
import type { FiltroGestao } from '../management/filtro-gestao.rules';
import { RegistroPedidoComponent } from '../widgets/registro-pedido/registro-pedido.component';
import { BuscaPedidosComponent } from './busca-pedidos.component';
import { ListaGestaoComponent } from './lista-gestao.component';
import { LISTAS_PAINEL } from './listas-gestao.rules';

/**
 * Page size for the order lists and the highlighted orders; the search section sets its own in its
 * template.
 */
const POR_PAGINA = 10;

/** All orders that need attention, by their situation. */
@Component({
  selector: 'app-gestao-painel',
  imports: [
    BuscaPedidosComponent,
    ConteudoAccordionComponent,
    ListaGestaoComponent,
    RegistroPedidoComponent,
    TabelaTotaisComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (lista of listas; track lista.titulo) {
      <app-lista-gestao [lista]="lista" [filtro]="filtro()" [paginacao]="porPagina" />
      @if ($first && emDestaque()?.length) {
        <conteudo-accordion
          aberto
          iconeApenas
          trackId="id"
          [itens]="emDestaque()"
          [paginacao]="porPagina"
        >
          <ng-template #accCabecalho><strong>Em Destaque</strong></ng-template>
          <ng-template #accItem let-item="item">
            <app-registro-pedido [pedido]="item" />
          </ng-template>
        </conteudo-accordion>
      }
    }
    <conteudo-accordion iconeApenas [itens$]="totais$()">
      <ng-template #accCabecalho><strong>Totalizadores</strong></ng-template>
      <ng-template #accItem let-item="item"><app-tabela-totais [blocos]="item" /></ng-template>
      <ng-template #accNenhumItem> Nenhum pedido encontrado nesta data até o momento! </ng-template>
    </conteudo-accordion>
    <app-busca-pedidos />
  `,
  styleUrls: ['./lista.css', './listas.css'],
})
export class GestaoPainelComponent {
  readonly filtro = input.required<FiltroGestao>();

  private readonly pedidos = inject(PedidosService);

  protected readonly listas = LISTAS_PAINEL;
  protected readonly porPagina = POR_PAGINA;
  /**
   * Undefined until the first answer; the template hides the whole section then, as it does for an
   * empty list.
   */
  protected readonly emDestaque = toSignal(this.pedidos.obterPedidosEmDestaque());
  /** One table, or none on a day without orders. */
  protected readonly totais$ = computed(() => {
    const { data } = this.filtro();
    // Without a date there is no day to total, so an empty list is given and the service is not
    // asked.
    if (!data) return of([]);
    // The accordion expects a list, so all blocks of the day are wrapped as its single item. If
    // there are no blocks, [[]] is filtered down to [] and the text for no orders can appear. For
    // example, two item lines and no payment blocks give an empty list, while five item lines give
    // one table that includes the item block. A missing total is passed on unchanged.
    return this.pedidos
      .obterTotalizadorDiario(data, null, true)
      .pipe(map((totais) => totais && [blocosDoDia(totais)].filter(({ length }) => length)));
  });
}

/** The server closes the items with two lines of its own. */
const blocosDoDia = (totais: TotalizadorDiarioPedidos) => [
  ...(totais.itensPedidos?.length > 2
    ? [blocoCategorias('ITENS PEDIDOS', totais.itensPedidos)]
    : []),
  ...blocosFormas(totais),
];
