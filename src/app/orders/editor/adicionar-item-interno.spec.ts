/*
 * Mounts the item row alone, clicks its name, sets a number in the quantity field and collects
 * what the row emits through adicionar.
 */
import { TestBed } from '@angular/core/testing';
import type { NoItem } from '../../restaurant/cardapio-publicado.model';
import {
  AdicionarItemInternoComponent,
  type ItemAdicionado,
} from './adicionar-item-interno.component';

/**
 * The price of one is 10 plus 2 for the only size, so 12. The stock of 1 is there to be read on
 * the screen.
 */
const no = {
  valor: 'cafe',
  label: 'Café',
  extras: {
    tipo: 'item',
    publico: true,
    categoria: 'bebidas',
    nomeCategoria: 'Bebidas',
    valor: 10,
    quantidadeEstoque: 1,
    variacoes: [{ valor: 'duplo', label: 'Duplo', extras: { valor: 2 } }],
  },
} satisfies NoItem;

it('hands over the chosen size and number at the price of one, once nobody can have meant another row', async () => {
  const tela = TestBed.createComponent(AdicionarItemInternoComponent);
  const elemento: HTMLElement = tela.nativeElement;
  const adicionados: ItemAdicionado[] = [];
  tela.componentRef.setInput('opcaoItem', no);
  tela.componentInstance.adicionar.subscribe((item) => adicionados.push(item));
  tela.autoDetectChanges();
  const nome = elemento.querySelector<HTMLElement>('.info')!;
  nome.click();
  // The click by itself emits nothing; the row first shows its price and stock.
  expect(adicionados).toEqual([]);

  await vi.waitFor(() => expect(elemento.textContent).toMatch(/R\$\s12,00/));
  expect(elemento.textContent).toMatch(/Disponível:\s+1 unidade\s/);
  tela.componentInstance['cQuantidade'].setValue(3);
  await vi.waitUntil(() => tela.componentInstance['habilitado']());
  // Three are handed over although the screen tells of 1 in stock, and valor stays 12, not 36.
  tela.componentInstance['adicionarItem']();
  expect(adicionados).toMatchObject([
    { modalAdicao: false, item: { item: 'cafe', variacao: 'duplo', quantidade: 3, valor: 12 } },
  ]);
});
