/*
 * Drives the selection functions with short tick scripts against one fixed list of six bookings in
 * three groups. marcar folds each script into a selection, which then goes to
 * registrosSelecionados or conferirSelecao. Keys are compared in order as well as by presence,
 * since a selection keeps the order of ticking.
 */
import {
  conferirSelecao,
  marcar,
  registrosSelecionados,
  type Selecao,
  type TipoLinha,
} from './agendamentos-futuros.rules';

const futuros = {
  quantidade: 6,
  continuos: [],
  grupos: [
    { mes: '2027-01', agendamentos: ['a', 'b'] },
    { pacote: 'p', agendamentos: ['c', 'd', 'e'] },
    { mes: '2027-02', agendamentos: ['f'] },
  ],
};
/** "+a" ticks a row, "-a" clears it. */
const marcarTudo = (passos: string) =>
  passos.split(' ').reduce<Selecao>((selecao, passo) => {
    const chave = passo.slice(1);
    // Rows are told apart by their key alone, so booking ids in these scripts must stay one letter
    // long and differ from "p".
    const tipo: TipoLinha = chave === 'p' ? 'pacote' : chave.length > 1 ? 'mes' : 'agendamento';
    return marcar(selecao, futuros, tipo, chave, passo.startsWith('+'));
  }, null);

it.each([
  ['a month with all its bookings', '+2027-01', '2027-01 a b', 'a b'],
  ['no month any more once a booking is cleared', '+2027-01 -a', 'b', 'b'],
  ['a package with its last booking', '+c +d +e', 'c d e p', 'c d e P'],
  ['a package before its bookings', '+p', 'p c d e', 'P c d e'],
  ['not a package that lacks one', '+c +d', 'c d', 'c d'],
  ['a group of one with its booking', '+f', 'f 2027-02', 'f'],
  ['a booking that is in no group', '+x', 'x', 'x'],
])('selects %s', (_caso, passos, selecionados, excluidos) => {
  const selecao = marcarTudo(passos);
  expect(Object.keys(selecao!).join(' ')).toBe(selecionados);
  // Capitals mark a package: "+p" gives "P c d e", while a month key adds nothing.
  const registros = registrosSelecionados(selecao, futuros).map(({ tipo, id }) =>
    tipo === 'lancamento' ? id.toUpperCase() : id,
  );
  expect(registros.join(' ')).toBe(excluidos);
});

it('has no selection once the last row is cleared', () => {
  expect(marcarTudo('+2027-01 -a -b')).toBeNull();
  expect(marcarTudo('+p -p')).toBeNull();
});

it('keeps a package to which a booking has come from being deleted with the others', () => {
  const selecao = marcarTudo('+p +a');
  expect(conferirSelecao(selecao, futuros)).toEqual(selecao);
  const [janeiro, pacote] = futuros.grupos;
  const agora = { ...pacote, agendamentos: [...pacote.agendamentos, 'novo'] };
  // With "novo" unticked, p drops out, yet c, d and e stay ticked as single bookings.
  const depois = conferirSelecao(selecao, { ...futuros, grupos: [janeiro, agora] });
  expect(Object.keys(depois!)).toEqual(['c', 'd', 'e', 'a']);
});
