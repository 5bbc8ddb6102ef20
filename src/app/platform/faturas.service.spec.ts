/*
 * Checks that a failed question about open invoices gives null without being kept, while a good
 * answer serves the next caller without the network.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { FaturasService } from './faturas.service';

it('a question about open invoices that failed is asked again, an answer is kept for a while', async () => {
  const { ambiente, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(ambiente, {
    '/estabelecimentos/operadora': { funcionalidades: [Funcionalidades.movrel] },
    '/estabelecimentos/operadora/lancamentos/f': {
      valor: 10,
      dataLancamento: new Date(),
      fatura: { estabelecimento: 'salao' },
    },
  });
  const faturas = TestBed.inject(FaturasService);
  const abertas = () => firstValueFrom(faturas.consultarFaturas(true));
  // Skips the null that stands for a missing establishment or token, so the questions below start
  // with both present.
  await firstValueFrom(faturas.consultarFaturas().pipe(filter(Boolean)));

  // Only the next request fails; later ones reach the test's backend again.
  const rede = vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError());
  expect(await abertas()).toBeNull();
  expect(await abertas()).toMatchObject({ emAberto: { abertas: 1 } });
  // Forgets the requests so far, so the last expectation counts only the third question.
  rede.mockClear();
  expect(await abertas()).toMatchObject({ emAberto: { abertas: 1 } });
  expect(rede).not.toHaveBeenCalled();
});
