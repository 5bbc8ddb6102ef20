/*
 * Checks how the rows of the payment dialog get their names, and what remains to be paid after
 * points, using plain objects without Angular.
 */
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import type { EtapaAgendamento } from '../../scheduling/agendamento.model';
import { linhasServicos, valorAposPontos } from './valores-pagamento.rules';

const servicos = {
  corte: { label: 'Corte' } as OpcaoServico,
  barba: { label: 'Barba' } as OpcaoServico,
};
const agendas: OpcaoAgenda[] = [
  { valor: 'ana', label: 'Ana' },
  { valor: 'bia', label: 'Bia (Gramado)' },
];

it('names agenda and service of each amount', () => {
  const ids = { servicos: ['barba', 'corte', 'outro'], agendas: ['bia', 'ana'] };
  expect(linhasServicos(ids, servicos, agendas)).toEqual([
    { id: 'barba', servico: 'Barba', agenda: 'Bia (Gramado)' },
    { id: 'corte', servico: 'Corte', agenda: 'Bia (Gramado)' },
    { id: 'outro', servico: '', agenda: 'Bia (Gramado)' },
  ]);
  // The same service in two stages gives one row, named by the first stage. The stages also
  // replace the list of services, so barba and outro vanish.
  const etapas = [
    { servico: 'corte', agenda: 'ana' },
    { servico: 'corte', agenda: 'bia' },
  ] as EtapaAgendamento[];
  expect(linhasServicos({ ...ids, etapas }, servicos, agendas)).toEqual([
    { id: 'corte', servico: 'Corte', agenda: 'Ana' },
  ]);
});

// Amounts by service come first: 60 and 40 less 30 leave 70. An empty record sums to 0 and falls
// back to the single amount. Points that are not negative, or a base of 0, give null.
it.each([
  [{ corte: 60, barba: 40 }, 0, -30, 70],
  [{}, 100, -30, 70],
  [{}, 100, 30, null],
  [{}, 0, -30, null],
  [{}, 100, null, null],
])('of %j or %d, points of %s leave %s', (valores, valor, pontos, resto) => {
  expect(valorAposPontos({ valores, valor, fidelizacao: { pontos } })).toBe(resto);
});
