/*
 * Checks the exception rules as plain functions, without a test bed. The later cases vary one
 * blocked morning, so each expectation turns on the one field that was changed.
 */
import { expect, it } from 'vitest';
import {
  aoLadoDasMovidas,
  excecoesDosDias,
  proximasExcecoes,
  proximosDias,
  sugestoesTermino,
  trocariam,
} from './excecoes.rules';

const bloqueio = {
  id: '2027-01-04T09:00',
  data: '2027-01-04',
  inicio: '09:00',
  termino: '12:00',
  disponivel: false,
};

it('suggests where the free slots end', () => {
  const livres = ['08:30', '09:00', '09:30'].map((horario) => ({ horario }));
  // 08:30 lies before the start and drops out; 09:00 and 09:30 plus 00:30 give the two ends.
  expect(sugestoesTermino(livres, '09:00', '00:30')).toEqual(['09:30', '10:00']);
  expect(sugestoesTermino(livres, null, '00:30')).toEqual([]);
});

it('offers the next days over the end of a month', () => {
  expect(proximosDias('2027-01-30', 3)).toEqual(['2027-01-31', '2027-02-01', '2027-02-02']);
});

it('copies an exception to other days, and finds those whose place it would take', () => {
  const mudada = { ...bloqueio, inicio: '10:00' };
  const novas = excecoesDosDias(mudada, ['2027-01-05']);
  expect(novas.map(({ id, data }) => [id, data])).toEqual([
    ['2027-01-04T09:00', '2027-01-04'],
    ['2027-01-05T10:00', '2027-01-05'],
  ]);
  // The second has the id and start of the copy but the opposite kind, so it alone is reported.
  const existentes = [bloqueio, { ...novas[1], disponivel: true }];
  expect(trocariam(novas, existentes, bloqueio)).toEqual([existentes[1]]);
  // Moved to 10:00, it stands beside a new one at its old start.
  const outroId = { ...bloqueio, id: '2027-01-04T09:00+' };
  // The moved one still holds the 09:00 id while starting at 10:00, so the new one gets a plus.
  expect(aoLadoDasMovidas([bloqueio], [mudada])).toEqual([outroId]);
  const ambas = [mudada, { ...mudada, id: outroId.id }];
  expect(aoLadoDasMovidas([bloqueio], ambas)).toEqual([{ ...outroId, id: `${outroId.id}+` }]);
  expect(aoLadoDasMovidas([bloqueio], [mudada], mudada), 'moved back').toEqual([bloqueio]);
  const maior = { ...bloqueio, termino: '18:00' };
  // Without the one being changed, a different end alone is not reported.
  expect(trocariam([bloqueio], [maior])).toEqual([]);
  // Somebody else made it longer while it was being changed.
  expect(trocariam([mudada], [maior], bloqueio)).toEqual([maior]);
});

it('lists the others of the same kind in order', () => {
  const outra = { ...bloqueio, id: 'b', inicio: '08:00' };
  const depois = { ...bloqueio, id: 'c', data: '2027-01-05', inicio: '07:00' };
  const aberta = { ...bloqueio, id: 'd', disponivel: true };
  // The date is compared before the start, so 08:00 on the 4th precedes 07:00 on the 5th.
  const lista = proximasExcecoes([depois, aberta, outra, bloqueio], false, bloqueio);
  expect(lista.map(({ id }) => id)).toEqual(['b', 'c']);
});
