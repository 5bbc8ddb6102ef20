/*
 * Checks the rules of the monthly report form without rendering anything. A full context and an
 * untouched form serve as the base, and each test overrides only what it is about. Most go through
 * a helper that applies the proposed adjustments until the form settles, while one calls the rules
 * directly to compare the very first answer with the settled one.
 */
import { telaMensal, type Contexto, type Escolhas } from './tela-mensal.rules';

/**
 * Every permission is on and `true` is among the agendas, so a test takes away what it wants to
 * see missing.
 */
const tudo: Contexto = {
  relatorios: true,
  agendamentos: true,
  agendamentosContinuos: true,
  restaurantes: true,
  entradasSaidas: true,
  extratoAgendas: true,
  agendas: [
    { valor: true, label: 'Todas' },
    { valor: 'bia', label: 'Bia' },
  ],
  meses: ['2026-12', '2027-01'],
  mesAtual: '2027-01',
};
const inicio: Escolhas = {
  tipo: null,
  agenda: 'bia',
  filtros: ['mensal'],
  mes: null,
  periodo: { inicio: null, termino: null },
  servico: null,
  produto: null,
  cliente: null,
  situacaoPagamento: null,
  tipoLancamento: null,
  categorias: null,
  agrupamento: null,
};

/** As the page does it: the form follows until nothing is left to adjust. */
function abrir(escolhas: Partial<Escolhas> = {}, contexto: Partial<Contexto> = {}) {
  // The untouched form settles in the second round: the first proposes `tipo` "agendamentos" and
  // `mes` "2027-01", the second proposes nothing. Adjustments that kept undoing each other would
  // use up the five rounds and throw.
  let atuais = { ...inicio, ...escolhas };
  for (let vez = 0; vez < 5; vez++) {
    const tela = telaMensal(atuais, { ...tudo, ...contexto });
    if (!tela.ajustes) return tela;
    atuais = { ...atuais, ...tela.ajustes };
  }
  throw new Error('The form never comes to rest');
}
const valores = (opcoes: { valor: string }[]) => opcoes.map(({ valor }) => valor).join(' ');

it('opens on the first report, the present month and one agenda', () => {
  const { relatorios, pedido } = abrir();
  expect(relatorios).toHaveLength(8);
  expect(pedido).toMatchObject({
    tipo: 'agendamentos',
    agenda: 'bia',
    mes: '2027-01',
    atualizar: false,
  });
});

it('offers a professional what he may see', () => {
  // Without these two rights only the booking reports are left, since they depend on flags of
  // their own.
  const contexto = { relatorios: false, extratoAgendas: false };
  expect(valores(abrir({}, contexto).relatorios)).toBe('agendamentos agendamentos-continuos');
  const nada = { ...contexto, agendamentos: false, agendamentosContinuos: false };
  expect(abrir({}, nada)).toMatchObject({ relatorios: [], pedido: null });
});

it.each<[string, string]>([
  ['pedidos', 'mensal periodo produto cliente situacaoPagamento'],
  ['extrato-agendas', 'mensal periodo servico cliente situacaoPagamento'],
  ['lancamentos', 'mensal periodo cliente situacaoPagamento tipoLancamento categorias'],
  ['financeiro', 'mensal periodo servico produto cliente situacaoPagamento'],
])('%s is filtered by %s', (tipo, filtros) => {
  expect(valores(abrir({ tipo }).filtros)).toBe(filtros);
});

// Null and a list without a time filter both gain "mensal". Where both time filters are present,
// the earlier in the list goes.
it.each<[string[] | null, string[]]>([
  [null, ['mensal']],
  [['cliente'], ['mensal', 'cliente']],
  [
    ['mensal', 'cliente', 'periodo'],
    ['cliente', 'periodo'],
  ],
  [['periodo', 'mensal'], ['mensal']],
  // Not offered for bookings; what was entered travels nevertheless.
  [['mensal', 'categorias'], ['mensal']],
])('of the filters %j it keeps %j', (filtros, certos) => {
  const periodo = { inicio: '2026-01-01', termino: '2026-01-31' };
  // Period and client are filled in so that the request is not null for the cases that filter by
  // them.
  const { pedido } = abrir({ filtros, periodo, cliente: 'c', categorias: ['x'] });
  expect(pedido).toMatchObject({ filtros: certos, categorias: ['x'] });
});

it('shows the same report from the start, while the form follows', () => {
  const { pedido } = abrir();
  const aberta = { ...inicio, tipo: 'agendamentos', mes: '2027-01' };
  expect(telaMensal(inicio, tudo).pedido).toEqual(pedido);
  // Emptying a field that the rules fill in must not make the request null or different for a
  // moment.
  for (const mudou of [{ mes: null }, { filtros: null }]) {
    expect(telaMensal({ ...aberta, ...mudou }, tudo).pedido).toEqual(pedido);
  }
});

it('asks for nothing before all is filled in', () => {
  expect(abrir({ filtros: ['mensal', 'cliente'] }).pedido).toBeNull();
  const periodo = { inicio: '2026-01-01', termino: null };
  expect(abrir({ filtros: ['periodo'], periodo }).pedido).toBeNull();
  // With no current month to fall back on, the "mensal" filter stays unfilled.
  expect(abrir({}, { meses: [], mesAtual: null }).pedido).toBeNull();
});

it('means all agendas without a choice, for those who may see them', () => {
  expect(abrir({ agenda: null }).pedido?.agenda).toBe(true);
  // An empty agenda list leaves nothing to put in, so the request still falls back to true.
  expect(abrir({ agenda: null }, { agendas: [] }).pedido?.agenda).toBe(true);
  const agendas = [{ valor: 'bia', label: 'Bia' }];
  expect(abrir({ agenda: null }, { agendas }).pedido?.agenda).toBe('bia');
});

// "cliente" is no grouping of visao-financeira, so it falls to "caixa", not to the "lancamento"
// that an empty choice gets. A report without groupings leaves the value alone.
it.each<[string, string | null, string | null]>([
  ['financeiro', null, 'caixa'],
  ['visao-financeira', null, 'lancamento'],
  ['visao-financeira', 'cliente', 'caixa'],
  ['financeiro', 'cliente', 'cliente'],
  ['agendamentos', 'cliente', 'cliente'],
])('%s with the grouping %s is grouped by %s', (tipo, agrupamento, certo) => {
  expect(abrir({ tipo, agrupamento }).pedido?.agrupamento).toBe(certo);
});
