/*
 * Exercises the generation rules as plain functions, without Angular: templates go into
 * montarResumo, and its lines go on into montarRegistros to check the records made from them.
 * Small builders supply a valid template and form, and each case overrides what matters to it. The
 * fixed lists, with one holiday and a fixed today, make the expected dates and cents exact.
 */
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import {
  type CadastrosGeracao,
  type ConfigPacote,
  type DadosGeracao,
  montarResumo,
  sugerirPacote,
} from './geracao.rules';
import { montarRegistros } from './registros-gerados.rules';

/**
 * The agenda of size zero tells a stored 0 from a missing size, and the single holiday falls on a
 * Wednesday, the weekday of most templates below.
 */
const CADASTROS: CadastrosGeracao = {
  clientes: { ana: { label: 'Ana' }, bia: { label: 'Bia' } },
  servicos: { corte: { label: 'Corte' }, barba: { label: 'Barba', labelCompleto: 'Rosto Barba' } },
  agendas: { a: { nome: 'Agenda A', tamanhoAgenda: 30 }, zero: { nome: 'Z', tamanhoAgenda: 0 } },
  feriados: { '2024-03-20': {} },
  hoje: '2024-03-05',
};
const SEM_PACOTE: ConfigPacote = {
  gerar: false,
  tipo: 'Quantidade Sessões',
  regraValorMensal: 'Valor Proporcional',
  sessoes: null,
  limitePacotes: null,
  categorias: null,
  descricao: 'Pacote',
  valor: null,
};

const receita = (data: string, campos: Partial<ReceitaAgendamento> = {}): ReceitaAgendamento => ({
  estabelecimento: 'e',
  data,
  inicio: '10:00',
  termino: '10:30',
  duracao: '00:30',
  agendas: ['a'],
  servicos: ['corte'],
  valores: { corte: 30 },
  valor: 30,
  usuario: ['ana'],
  ...campos,
});
const dados = (
  servicos: ReceitaAgendamento[],
  replicar: Partial<DadosGeracao['replicar']>,
  pacote: Partial<ConfigPacote> = {},
): DadosGeracao => ({
  servicos,
  replicar: { forma: 'Mensal', meses: null, ...replicar },
  pacote: { ...SEM_PACOTE, ...pacote },
});
/**
 * Month and day of the generated lines, in the order of the summary.
 */
const dias = (geracao: DadosGeracao) =>
  montarResumo(geracao, CADASTROS).linhas.map(({ horario }) => horario.data.slice(5));

it('repeats templates by the week: through the chosen months, or as far as the agenda is open', () => {
  // Given out of order to show that the months are sorted before dates are made.
  const meses = ['2024-04', '2024-03'];
  expect(dias(dados([receita('2024-03-06')], { meses }))).toEqual(
    ['03-06', '03-13', '03-27', '04-03', '04-10', '04-17', '04-24'], // without the holiday
  );
  // A template dated after a chosen month adds nothing to it, so March stays empty and April
  // begins on the 10th, not on its first Wednesday.
  expect(dias(dados([receita('2024-04-10')], { meses }))).toEqual(['04-10', '04-17', '04-24']);
  // Without repetition the template's own day is kept, even on a holiday.
  expect(dias(dados([receita('2024-03-20')], { forma: 'Sem Replicação' }))).toEqual(['03-20']);

  const continua = dados([receita('2024-03-06'), receita('2024-03-05', { agendas: ['zero'] })], {
    forma: 'Contínua',
  });
  const { linhas } = montarResumo(continua, CADASTROS);
  // Thirty days from 2024-03-05 reach 2024-04-04, so the weekly dates end on 04-03. Size zero
  // closes the window on today itself. The last date of each template carries the automatic
  // series.
  expect(linhas.map(({ horario }) => [horario.data, horario.replica?.automatico])).toEqual([
    ['2024-03-05', true],
    ['2024-03-06', undefined],
    ['2024-03-13', undefined],
    ['2024-03-27', undefined],
    ['2024-04-03', true],
  ]);
});

// Cents that do not divide go to the last booking: 200.00 in three gives 66.66 twice and 66.68.
it.each<[number, number, number[]]>([
  [250, 3, [83.33, 83.33, 83.34]],
  [200, 3, [66.66, 66.66, 66.68]],
  [100, 4, [25, 25, 25, 25]],
])('a package of %d is shared by %i bookings to the cent', (valor, sessoes, valores) => {
  // April 2024 has five Mondays, so one package of three or four fits and the remaining dates are
  // dropped.
  const geracao = dados(
    [receita('2024-04-01')],
    { meses: ['2024-04'] },
    { gerar: true, sessoes, valor },
  );
  const { linhas } = montarResumo(geracao, CADASTROS);
  expect(linhas.map(({ horario }) => horario.valor)).toEqual(valores);
});

it('packages are whole or not made, each client gets his own, and the same run makes the same records', () => {
  // Clients are given as bia, ana to show that they come out sorted, and the pacote of the
  // template must give way to the generated one.
  const duplo = receita('2024-03-06', {
    servicos: ['corte', 'barba'],
    valores: { corte: 30, barba: 20 },
    valor: 50,
    usuario: ['bia', 'ana'],
    pacote: 'de-outro',
  });
  const geracao = dados(
    [duplo],
    { meses: ['2024-03', '2024-04', '2024-05'] },
    { gerar: true, sessoes: 5, valor: 125, categorias: ['c'] },
  );
  // 12 dates: two packages of five, and two dates that make none.
  const resumo = montarResumo(geracao, CADASTROS);
  // registros counts a booking for each client: 10 lines for two clients make 20.
  expect(resumo.totalizadores).toEqual({
    agendamentos: 10,
    pacotes: 2,
    clientes: 2,
    dsClientes: '(Ana, Bia)',
    registros: 20,
  });
  // 125 over five bookings is 25, and the services split it as 30 to 20, which gives 15 and 10.
  expect(resumo.linhas[0]).toMatchObject({
    pacote: 'Pacote 1',
    servicos: 'Corte & Rosto Barba',
    horario: { valor: 25, valores: { corte: 15, barba: 10 } },
  });
  const limitado = dados([duplo], geracao.replicar, { ...geracao.pacote, limitePacotes: 1 });
  expect(montarResumo(limitado, CADASTROS).linhas).toHaveLength(5);

  const ids: string[] = [];
  // Stands in for the id generator: a key seen before gets its old id, so the number of ids shows
  // how many different keys were asked for.
  const idDe = (chave: string) => {
    if (!ids.includes(chave)) ids.push(chave);
    return `id${ids.indexOf(chave)}`;
  };
  const registrar = () => montarRegistros(resumo.linhas, geracao.pacote, '2024-03-06', idDe);
  const grupos = registrar();
  expect(registrar()).toEqual(grupos);
  // Two packages for two clients need 4 package ids, and the bookings need 20. Calling registrar
  // twice added none.
  expect(ids).toHaveLength(4 + 20);
  expect(grupos.map(({ pacote }) => [pacote?.cliente, pacote?.valor])).toEqual([
    ['ana', 125],
    ['bia', 125],
    ['ana', 125],
    ['bia', 125],
  ]);
  // Who presses again after a failure may have taken somebody out.
  const semBia = geracao.servicos!.map((uma) => ({ ...uma, usuario: ['ana'] }));
  const { linhas } = montarResumo({ ...geracao, servicos: semBia }, CADASTROS);
  expect(montarRegistros(linhas, geracao.pacote, '2024-03-06', idDe)).toEqual(
    grupos.filter(({ pacote }) => pacote?.cliente === 'ana'),
  );
  const [{ pacote, agendamentos }] = grupos;
  // The package runs from its first to its fifth date, with the holiday skipped. With two
  // services, servico stays null.
  expect(pacote?.pacote).toEqual({
    inicio: '2024-03-06',
    termino: '2024-04-10',
    servico: null,
    sessoes: 5,
    valorSessao: null,
  });
  // The day passed as today already counts as Realizado; the week after is Confirmado.
  expect(agendamentos.slice(0, 2)).toMatchObject([
    { usuario: 'ana', pacote: pacote!.id, data: '2024-03-06', situacao: 'Realizado' },
    { usuario: 'ana', pacote: pacote!.id, data: '2024-03-13', situacao: 'Confirmado' },
  ]);
});

it('monthly packages take the whole month, and may leave the values of the bookings as they are', () => {
  const geracao = dados(
    [receita('2024-03-06'), receita('2024-03-07', { usuario: ['bia'] })],
    { meses: ['2024-03', '2024-04'] },
    { gerar: true, tipo: 'Mensal', regraValorMensal: 'Sem Valor', valor: 100 },
  );
  // Wednesdays of ana and Thursdays of bia alternate, so the summary has to be in date order
  // across both clients.
  const { linhas } = montarResumo(geracao, CADASTROS);
  expect(linhas.map(({ horario }) => horario.data)).toEqual(
    linhas.map(({ horario }) => horario.data).sort(),
  );
  expect(linhas.every(({ horario }) => horario.valor === 30)).toBe(true);
  // String as the id function makes each key its own id. The last group is bia's April, with four
  // Thursdays, and its period is the calendar month, not the first and last booking.
  const [abril] = montarRegistros(linhas, geracao.pacote, '2024-03-06', String).slice(-1);
  expect(abril.pacote).toMatchObject({
    cliente: 'bia',
    pacote: { inicio: '2024-04-01', termino: '2024-04-30', sessoes: 4, servico: 'corte' },
  });
});

it('the templates suggest the name of a package and what it costs', () => {
  const receitas = [
    receita('2024-03-06'),
    receita('2024-03-07', { servicos: ['barba'], valor: 20 }),
  ];
  const sugerir = (tipo: ConfigPacote['tipo'], sessoes: number | null) =>
    sugerirPacote(receitas, { tipo, sessoes }, CADASTROS.servicos);
  // The templates cost 30 and 20, on average 25, and four sessions make 100.
  expect(sugerir('Quantidade Sessões', 4)).toEqual({
    descricao: 'Pacote com 4 sessões: Corte & Rosto Barba',
    valor: 100,
  });
  expect(sugerir('Mensal', null)?.descricao).toBe('Pacote Mensal: Corte & Rosto Barba');
  expect(sugerir('Quantidade Sessões', null)).toBeNull();
});
