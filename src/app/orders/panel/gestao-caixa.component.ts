/*
 * Stacks the lists of the till, the order search and the payment section in one view. The filter
 * handed in goes on to the lists and the payment section, while the search gets none and so works
 * apart from it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { FiltroGestao } from '../management/filtro-gestao.rules';
import { GestaoPagamentoComponent } from '../payment/gestao-pagamento.component';
import { BuscaPedidosComponent } from './busca-pedidos.component';
import { ListaGestaoComponent } from './lista-gestao.component';
import { LISTAS_CAIXA } from './listas-gestao.rules';

/** For the person at the till: what comes in, what is still to be paid, and paying it. */
@Component({
  selector: 'app-gestao-caixa',
  imports: [BuscaPedidosComponent, GestaoPagamentoComponent, ListaGestaoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (lista of listas; track lista.titulo) {
      <app-lista-gestao [lista]="lista" [filtro]="filtro()" />
    }
    <app-busca-pedidos />
    <app-gestao-pagamento [filtro]="filtro()" />
  `,
  styleUrl: './listas.css',
})
export class GestaoCaixaComponent {
  readonly filtro = input.required<FiltroGestao>();

  /**
   * The template tracks lists by titulo, so the titles have to differ from one another.
   */
  protected readonly listas = LISTAS_CAIXA;
}
