/*
 * Renders an item, an item list and the delivery details in one host component and compares the
 * text on the screen. A test calls montar, sets signals on tela and then awaits ver, which reads
 * the text once the view has settled. Stubs stand in for the two services and answer at once with
 * fixed data.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { CategoriaTeleEntrega, SeparacaoItens } from '../../../core/enums/pedido';
import { CardapioService } from '../../../restaurant/cardapio.service';
import type { ItemPedido, Pedido } from '../../../restaurant/pedido.model';
import { RestaurantesService } from '../../../restaurant/restaurantes.service';
import { InfoItensPedidoComponent } from '../info-itens-pedido.component';
import { InfoTeleEntregaComponent } from '../info-tele-entrega.component';
import { ItemPedidoComponent } from './item-pedido.component';

/**
 * The host binds its signals to the inputs, so a test can change them as a parent component would.
 * The delivery widget needs an order, so it gets an empty object in place of null.
 */
@Component({
  selector: 'app-teste',
  imports: [InfoItensPedidoComponent, InfoTeleEntregaComponent, ItemPedidoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-item-pedido
      [itemPedido]="item()"
      [simplificado]="simplificado()"
      [valorPagamento]="valorPagamento()"
    />
    <app-info-itens-pedido [pedido]="pedido()" />
    <app-info-tele-entrega [pedido]="pedido() ?? {}" />
  `,
})
class TesteComponent {
  readonly item = signal<Partial<ItemPedido>>({});
  readonly simplificado = signal(false);
  readonly valorPagamento = signal<number | null>(null);
  readonly pedido = signal<Partial<Pedido> | null>(null);
}

/**
 * The argument is the one setting that the stubbed configuration carries; without it, flavours
 * stay in one line.
 */
function montar(separacaoSabores?: SeparacaoItens) {
  TestBed.configureTestingModule({
    providers: [
      {
        provide: RestaurantesService,
        useValue: { obterConfiguracoes: () => of({ separacaoSabores }) },
      },
      {
        provide: CardapioService,
        useValue: { obterOpcaoCombo: () => of({ valor: 'c', label: 'Pizza e refrigerante' }) },
      },
    ],
  });
  // The providers must be set before this, as the components inject their services when they are
  // created.
  const fixture = TestBed.createComponent(TesteComponent);
  // Line breaks and runs of spaces are folded into one space, so the expected texts do not depend
  // on the layout. A selector that finds nothing throws.
  const texto = (seletor: string) =>
    fixture.nativeElement.querySelector(seletor).innerText.replace(/\s+/g, ' ').trim();
  return {
    tela: fixture.componentInstance,
    // Signals reach the page with the next change detection; read before that, the text would
    // still be the old one.
    ver: async (seletor: string) => {
      await fixture.whenStable();
      return texto(seletor);
    },
  };
}

// The total, where there is one, wins over the unit price: 30 less 10 paid leaves 20. A price of 0
// counts as paid only if valorPago is a number, which is what tells the last two rows apart.
it.each<[string, Partial<ItemPedido>, string]>([
  ['nothing paid', { valor: 15, total: 30 }, 'R$ 30,00'],
  ['partly paid', { valor: 15, total: 30, valorPago: 10 }, 'R$ 30,00 R$ 20,00'],
  ['paid', { valor: 15, valorPago: 15 }, 'R$ 15,00 PAGO'],
  ['free', { valor: 0 }, ''],
  ['part of a combo', { valor: 0, itemCombo: '1' }, 'COMBO'],
  ['paid part of a combo', { valor: 0, valorPago: 0, itemCombo: '1' }, 'COMBO PAGO'],
])('shows what an item costs: %s', async (_, item, esperado) => {
  const { tela, ver } = montar();
  tela.item.set(item);
  expect(await ver('.valores')).toBe(esperado);
  // A payment of 0 is shown, as null is what means no payment. The trim is for the free item,
  // whose empty text would leave a space in front.
  tela.valorPagamento.set(0);
  expect(await ver('.valores')).toBe(`${esperado} - 0,00`.trim());
});

it('tells what was chosen, in short without ingredients and flavours', async () => {
  const { tela, ver } = montar();
  const ingrediente = (nome: string, quantidade: number) => ({
    id: nome,
    nome,
    quantidade,
    valor: 0,
  });
  // The menu has one of each ingredient here: Bacon with 3 is two extra, Cebola with 0 was
  // removed. An upgrade counts in full, so Ovo with 2 gives 2x. Milho is missing from one flavour,
  // so it is named beside Frango.
  tela.item.set({
    nome: 'Pizza',
    quantidade: 2,
    variacao: { Tamanho: 'Grande', Massa: 'Fina' },
    ingredientes: [ingrediente('Queijo', 1), ingrediente('Bacon', 3), ingrediente('Cebola', 0)],
    upgrades: [ingrediente('Ovo', 2)],
    sabores: [
      { id: 'a', nome: 'Calabresa' },
      { id: 'b', nome: 'Frango', ingredientes: [ingrediente('Milho', 0)] },
    ],
    combo: 'c',
    observacoes: 'Bem passada',
  });
  expect(await ver('.nome')).toBe('(2x) Pizza (Tamanho: Grande, Massa: Fina)');
  expect(await ver('.detalhes')).toBe(
    'Ingredientes: Queijo, Bacon Itens Extra: (2x) Bacon, (2x) Ovo Itens Removidos: Cebola ' +
      'Calabresa & Frango (Itens Removidos: Milho) Combo: Pizza e refrigerante Obs: Bem passada',
  );
  // The combo and the remarks must survive the short form.
  tela.simplificado.set(true);
  expect(await ver('.detalhes')).toBe('Combo: Pizza e refrigerante Obs: Bem passada');
});

it('gives each flavour a line where the establishment wants it', async () => {
  const { tela, ver } = montar(SeparacaoItens.QuebraLinha);
  tela.item.set({
    sabores: [
      { id: 'a', nome: 'Calabresa' },
      { id: 'b', nome: 'Frango' },
    ],
  });
  expect(await ver('.detalhes')).toBe('- Calabresa - Frango');
});

it('lists an order with a combo once, its fee without a number, and its delivery with the change', async () => {
  const { tela, ver } = montar();
  // Item 2 belongs to the combo in item 1, so it gets no line. The fee would be number 2 but must
  // show none.
  tela.pedido.set({
    valor: 52.5,
    valorPago: 10,
    itens: {
      2: { id: '2', nome: 'Refrigerante', itemCombo: '1' },
      1: { id: '1', nome: 'Pizza', valor: 52.5 },
      3: { id: '3', nome: 'Centro', categoria: CategoriaTeleEntrega },
    },
    teleEntrega: { formaPagamento: 'Dinheiro', valorDinheiro: 50 },
  });
  expect(await ver('app-info-itens-pedido')).toBe('1 Pizza R$ 52,50 Centro');
  expect(await ver('app-info-tele-entrega')).toBe(
    'Forma Pagamento: Dinheiro Valor em Dinheiro: R$ 50,00 (Troco: R$ 7,50)',
  );
  // Now 52.50 less 52.50 leaves nothing open, so the cashback of 10 is what counts as paid before
  // the cash: 50 less 42.50 is 7.50 as before.
  tela.pedido.update((pedido) => ({
    ...pedido,
    valorPago: 52.5,
    fidelizacao: { pontos: -10 },
  }));
  expect(await ver('app-info-tele-entrega')).toContain('(Troco: R$ 7,50)');
  // While it is read anew.
  tela.pedido.set(null);
  expect(await ver('app-info-itens-pedido')).toBe('1 Pizza R$ 52,50 Centro');
});
