/*
 * Checks the rules that turn a day's figures into commissions, panel rows, agenda rows, short
 * names and detail lists. The cases share two fixtures, `figuras` and `agendamentos`, and spread
 * them to change single fields, so a new number in either shifts expected values in several tests.
 */
import { RegraTotalizadores } from '../core/enums/agendamento';
import type { TotalizadorAgendamentos, TotalizadorDiario } from './totalizador-diario.model';
import {
  calcularComissao,
  detalhar,
  linhasTotalizador,
  palavrasDoNome,
  totaisPorAgenda,
} from './totalizador-diario.rules';

const { Caixa, Total } = RegraTotalizadores;
const figuras = { vlTotal: 200, vlPago: 100, vlPacote: null, vlCaixa: 90 };
const agendamentos = {
  ...figuras,
  agenda: 'bia',
  nmAgenda: 'Bia Souza',
  vlTotalAgenda: 120,
  vlPagoAgenda: 70,
  vlPacoteAgenda: 30,
  vlCaixaAgenda: 50,
  vlTotalEstabelecimento: 80,
} as TotalizadorAgendamentos;

// The agenda's part counts, not the whole: 30 of packages plus 120 forecast gives 150, and with
// `Caixa` 30 plus 50 gives 80. A null rule counts like `Total`. An undefined forecast adds
// nothing, which leaves the 30.
it.each([
  [Total, {}, 150],
  [Caixa, {}, 80],
  [null, {}, 150],
  [Caixa, { vlPacoteAgenda: null }, 50],
  // Only null stands for an agenda without a commission.
  [Total, { vlTotalAgenda: null }, undefined],
  [Total, { vlTotalAgenda: undefined }, 30],
])('the commission under the rule %s with %o is %s', (regra, campos, valor) => {
  expect(calcularComissao(regra, { ...agendamentos, ...campos })?.valor).toBe(valor);
});

it('shows each figure to those who may see it', () => {
  const tudo = {
    Agendamentos: agendamentos,
    Pagamentos: figuras,
    RestoComissao: { ...figuras, vlTotal: 20 },
    Entradas: figuras,
    Receita: { ...figuras, vlTotal: 400 },
    Saidas: figuras,
    Resultado: figuras,
  };
  // A row without a label that sums up others shows as "=", so the order of rows and sums can be
  // compared at once.
  const rotulos = (relMensais: boolean, totalizador = tudo) =>
    linhasTotalizador(totalizador, relMensais).map(({ rotulo, soma }) => rotulo ?? (soma && '='));
  expect(rotulos(true)).toEqual(
    ['Estab.', 'Bia', '=', 'Pagamentos', '=', 'Entradas', '=', 'Saídas', '='], // prettier-ignore
  );
  // Without the monthly reports the sum after "Bia" goes too, and the rows end after the payments.
  expect(rotulos(false)).toEqual(['Bia', 'Pagamentos', '=']);
  // The result now equals the sum already standing under "Entradas", so it isn't repeated.
  const semSaidas = { ...tudo, Saidas: undefined, Resultado: tudo.Receita };
  expect(rotulos(true, semSaidas as never).slice(-2)).toEqual(['Entradas', '=']);
  const semComissao = { Agendamentos: { ...agendamentos, vlTotalAgenda: null } };
  expect(rotulos(true, semComissao as never)).toEqual(['Estab.']);
});

it('lists the agendas in the order of the person, without what the server did not tell', () => {
  // `true` is no agenda id, "leo" has no bookings and "ana" is unknown to the server: only "bia"
  // gets a row.
  const consulta = { agendas: { total: {}, bia: { Agendamentos: agendamentos }, leo: {} } };
  const opcoes = [true, 'leo', 'bia', 'ana'].map((valor) => ({ valor, label: '' }));
  expect(
    totaisPorAgenda(consulta as unknown as TotalizadorDiario, opcoes as never, Caixa),
  ).toMatchObject([{ agenda: 'bia', vlTotalizador: 90, comissao: { valor: 80 } }]);
});

it('shows as many words of an agenda as tell it from the others', () => {
  const nomes = [
    'Dra. Ana Sato',
    'Dra. Ana Lima',
    'Dra. Eva',
    'Dra.',
    'Leo Dias',
    'Sala 1',
    'Sala 1',
  ];
  // The first name goes under "total", which is no rival to the others; the rest get the ids "1"
  // to "7".
  const agendas = Object.fromEntries(
    ['Dra. Eva', ...nomes].map((nmAgenda, i) => [
      i ? `${i}` : 'total',
      { Agendamentos: { ...agendamentos, nmAgenda } },
    ]),
  );
  const consulta = { agendas } as unknown as TotalizadorDiario;
  const mostrados = nomes.map((nome, i) =>
    nome
      .split(' ')
      .slice(0, palavrasDoNome(consulta, `${i + 1}`))
      .join(' '),
  );
  // "Dra. Ana Sato" and "Dra. Ana Lima" part at the third word, so both stay whole. Equal names
  // can't be told apart and are shown in full.
  expect(mostrados).toEqual([...nomes.slice(0, 4), 'Leo', 'Sala 1', 'Sala 1']);
});

it('names the records behind a column', () => {
  const registros = [
    { ...figuras, agenda: 'bia', agendamento: 'a', nmCliente: 'Rui', nmServico: 'Corte' },
    { ...figuras, agenda: 'leo', lancamento: 'b', vlCaixa: 0 },
    { ...figuras, agenda: 'leo', lancamento: 'c' },
  ];
  // The record with 0 in the column is left out, and one without names gets an empty label.
  expect(detalhar(registros, true, 'vlCaixa')).toMatchObject([
    { agendamento: 'a', label: 'Rui - Corte', valor: 90 },
    { lancamento: 'c', label: '' },
  ]);
  expect(detalhar(registros, 'leo', 'vlPago')).toHaveLength(2);
  expect(detalhar(registros, true, 'vlPacote')).toEqual([]);
});
