/*
 * Drives observarDatas against a seeded backend, subscribed to as a page would be. The form first
 * gets a whole cart in one patch, then goes from Local to Mesa and back, while the test watches
 * the date and time controls that the streams write to.
 */
import { TestBed } from '@angular/core/testing';
import { merge } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { FormaRetirada } from '../../core/enums/pedido';
import { observarDatas } from './datas-carrinho';
import { criarFormularioCarrinho } from './formulario-carrinho';

const R = '/estabelecimentos/e/restaurante';
const DIA = '2099-03-01';
const HORARIOS = [{ valor: '12:00', label: '12:00' }];

it('a cart that arrives keeps its date; one for a table has none, until it is fetched after all', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'e' } });
  const publicar = (opcoes: object[]) => ({ opcoes: JSON.stringify(opcoes) });
  const extras = { inicio: '11:00', termino: '22:00', horarios: HORARIOS };
  // Awaited before the next seeding, so that the dates written there are the ones that stay.
  await semear(ambiente, {
    '/estabelecimentos/e': { funcionalidades: [] },
    [`${R}/configuracoes`]: { quantidadeOpcoesProximosDias: 5 },
    [`${R}/cardapio`]: publicar([{ valor: 'massas', extras: { tipo: 'categoria' } }]),
  });
  // The server works the dates out from the settings.
  await semear(ambiente, {
    [`${R}/horarios`]: publicar([{ valor: DIA, label: 'Domingo', extras }]),
  });
  await entrar();
  const formulario = criarFormularioCarrinho();
  const { data, horario, formaRetirada } = formulario.controls;
  const { datas, horarios } = TestBed.runInInjectionContext(() => observarDatas(formulario));
  const vistos: unknown[] = [];
  // The required and clearing steps sit inside the streams, so nothing would touch the form
  // without this subscription.
  merge(datas, horarios).subscribe((visto) => vistos.push(visto));
  await new Promise((resolve) => setTimeout(resolve, 300));

  // The category matches the seeded menu; observarDatas lets nothing through while the items give
  // no category.
  formulario.patchValue({ itens: { 1: { id: '1', categoria: 'massas' } } });
  formulario.patchValue({ formaRetirada: FormaRetirada.Local, data: DIA, horario: '12:00' });
  await vi.waitFor(() => expect(vistos).toContainEqual(HORARIOS));
  expect([data.value, horario.value]).toEqual([DIA, '12:00']);

  formaRetirada.setValue(FormaRetirada.Mesa);
  await vi.waitFor(() => expect([data.value, horario.value]).toEqual([null, null]));

  formaRetirada.setValue(FormaRetirada.Local);
  await vi.waitFor(() => expect([data.value, horario.value]).toEqual([DIA, '12:00']));
  // waitFor stops at the first match, so a clearing that came later would go unseen; hence the
  // pause and second look.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([data.value, horario.value]).toEqual([DIA, '12:00']);
});
