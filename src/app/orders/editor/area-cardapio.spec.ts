/*
 * Drives the search area through DOM events as a code reader would, with ProdutosPedido replaced
 * by a small stub. What counts is which items reach adicionar, and what is left in the field
 * afterwards.
 */
import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { CARDAPIO } from '../../../testing/cardapio';
import type { NoCardapio, NoItem } from '../../restaurant/cardapio-publicado.model';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { AreaCardapioComponent } from './area-cardapio.component';
import { itensDoCardapio } from './busca-itens.rules';
import { ProdutosPedido } from './produtos-pedido';

const suco = CARDAPIO.get('suco') as NoItem;
const comCodigo = { ...suco, extras: { ...suco.extras, codigo: '789' } };

function montar(categorias: NoCardapio[] | undefined) {
  // Setting categorias is enough to make an item findable, as oferecidos is computed from it. The
  // stub's adicionar emits adicionado$ at once, which is what makes the component empty its field.
  const produtos = {
    categorias: signal(categorias),
    cardapio: signal(CARDAPIO),
    oferecidos: computed((): NoItem[] => itensDoCardapio(produtos.categorias())),
    adicionado$: new Subject<void>(),
    adicionar: vi.fn(async () => produtos.adicionado$.next()),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ProdutosPedido, useValue: produtos },
      { provide: RestaurantesService, useValue: { obterLabelCardapio: () => of('Cardápio') } },
    ],
  });
  const tela = TestBed.createComponent(AreaCardapioComponent);
  tela.autoDetectChanges();
  return { produtos, elemento: tela.nativeElement as HTMLElement };
}

/** As a code reader does it: each key at once after the other. */
function escanear(campo: HTMLInputElement, codigo: string) {
  for (const tecla of codigo) {
    // Writes over the selection, as a real key does. After Enter the component selects what stands
    // in the field, so the first key of the next code replaces the old one instead of being
    // appended to it.
    campo.setRangeText(tecla, campo.selectionStart!, campo.selectionEnd!, 'end');
    campo.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }
  campo.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
}

it('codes that follow at once add an item each, also after one that nothing has', async () => {
  const { produtos, elemento } = montar([comCodigo]);
  const campo = await vi.waitUntil(() =>
    elemento.querySelector<HTMLInputElement>('.searchbar-input'),
  );
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Four codes give three items: 555 matches nothing and stays selected in the field, and the 7 of
  // the last 789 takes its place.
  for (const codigo of ['789', '789', '555', '789']) escanear(campo, codigo);
  expect(produtos.adicionar.mock.calls).toEqual([[comCodigo], [comCodigo], [comCodigo]]);
  expect(campo.value).toBe('');
});

it('a code that is scanned before the menu has arrived adds its item all the same', async () => {
  const { produtos, elemento } = montar(undefined);
  const campo = await vi.waitUntil(() =>
    elemento.querySelector<HTMLInputElement>('.searchbar-input'),
  );
  escanear(campo, '789');
  await new Promise((resolve) => setTimeout(resolve, 400));
  // The confirmed code is held back while categorias is undefined, and it is not reported as a
  // search without a result.
  expect(produtos.adicionar).not.toHaveBeenCalled();

  produtos.categorias.set([comCodigo]);
  await vi.waitFor(() => expect(produtos.adicionar).toHaveBeenCalledWith(comCodigo));
});
