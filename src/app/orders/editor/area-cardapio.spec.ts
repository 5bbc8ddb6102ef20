import { computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { CARDAPIO } from '../../../testing/cardapio';
import type { NoCardapio, NoItem } from '../../restaurant/cardapio-publicado.model';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { AreaCardapioComponent } from './area-cardapio.component';
import { itensDoCardapio } from './busca-itens.rules';
import { ProdutosPedido } from './produtos-pedido';

it('a code that is scanned before the menu has arrived adds its item all the same', async () => {
  const suco = CARDAPIO.get('suco') as NoItem;
  const categorias = signal<NoCardapio[] | undefined>(undefined);
  const produtos = {
    categorias,
    cardapio: signal(CARDAPIO),
    oferecidos: computed(() => itensDoCardapio(categorias())),
    adicionado$: new Subject<void>(),
    adicionar: vi.fn(async () => undefined),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: ProdutosPedido, useValue: produtos },
      { provide: RestaurantesService, useValue: { obterLabelCardapio: () => of('Cardápio') } },
    ],
  });
  const area = TestBed.createComponent(AreaCardapioComponent).componentInstance;
  const campo = document.createElement('input');
  campo.addEventListener('keydown', (evento) => area['confirmar'](evento));
  campo.value = '789';
  campo.dispatchEvent(new Event('keydown'));
  // A reader is faster than the field.
  area['digitar']('789');
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(produtos.adicionar).not.toHaveBeenCalled();

  const comCodigo = { ...suco, extras: { ...suco.extras, codigo: '789' } };
  categorias.set([comCodigo]);
  TestBed.tick();
  await vi.waitFor(() => expect(produtos.adicionar).toHaveBeenCalledWith(comCodigo));
});
