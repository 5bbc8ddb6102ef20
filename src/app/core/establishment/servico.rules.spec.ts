/*
 * Runs the service rules on small hand-made data. One fixed tree of options, `arvore`, feeds both
 * the filter and the replacement cases, and `resumir` turns a filtered tree into one line so that
 * its whole shape compares as a string. The other cases build their own literals, some cast
 * because they hold only the fields that the rule reads.
 */
import type { InformativoServico, OpcaoServico, Servico } from './servico.model';
import {
  compararServicos,
  escolherInformativos,
  etapaSemAgendas,
  filtrarOpcoesServicos,
  opcaoEtapa,
  opcaoInformativo,
  somarDuracaoServicos,
  trocarPorEspecializacoes,
} from './servico.rules';

/**
 * A leaf gets no `filhos` key at all: `trocarPorEspecializacoes` keeps only options whose `filhos`
 * is falsy, so an empty list here would make it pass over the leaf.
 */
const servico = (valor: string, agendas: string[], publico = true, filhos?: OpcaoServico[]) => ({
  valor,
  label: valor,
  extras: { agendas, publico, duracao: '00:30', duracaoCliente: '00:30' },
  ...(filhos && { filhos }),
});
const arvore: OpcaoServico[] = [
  servico('corte', ['ana', 'bia'], true, [
    servico('corte-curto', ['ana']),
    servico('corte-equipe', ['bia'], false),
  ]),
  servico('barba', ['caio'], false),
];
/** "corte(corte-curto) barba" */
const resumir = (opcoes?: OpcaoServico[] | null): string =>
  (opcoes ?? []).map((o) => (o.filhos ? `${o.valor}(${resumir(o.filhos)})` : o.valor)).join(' ');

// An empty `agendas` filters nothing, unlike one that matches no service. With "bia" and "caio",
// "corte" stays through "bia" but loses "corte-curto", which only "ana" performs.
it.each([
  [{ todos: true }, 'corte(corte-curto corte-equipe) barba'],
  [{ todos: false }, 'corte(corte-curto)'],
  [{ todos: true, agendas: [] }, 'corte(corte-curto corte-equipe) barba'],
  [{ todos: true, agendas: ['bia', 'caio'] }, 'corte(corte-equipe) barba'],
  // A parent stays for its own agendas, without children.
  [{ todos: false, agendas: ['bia'] }, 'corte'],
  [{ todos: true, agendas: ['outra'] }, ''],
])('filtrarOpcoesServicos %j', (filtro, esperado) => {
  // All rows share the tree, so a filter that changed it in place would spoil the rows after it.
  const antes = structuredClone(arvore);
  expect(resumir(filtrarOpcoesServicos(arvore, filtro))).toBe(esperado);
  expect(arvore).toEqual(antes);
});

it('puts the specialisations in the place of a chosen service that has some by now', () => {
  // Only the top level is keyed: "corte-curto" finds no option and stands for itself, just as
  // "extinto" does. It comes up twice, once from "corte" and once on its own, and is kept once.
  const opcoes = Object.fromEntries(arvore.map((opcao) => [opcao.valor, opcao]));
  expect(trocarPorEspecializacoes(['barba', 'corte', 'corte-curto', 'extinto'], opcoes)).toEqual([
    'barba',
    'corte-curto',
    'corte-equipe',
    'extinto',
  ]);
  expect(trocarPorEspecializacoes([], opcoes)).toBeNull();
});

// `sem` is the id of the step reported as short of agendas. "inativa" does not count as existing,
// which leaves 1 of the 2 needed; a missing list counts as 0.
it.each([
  [1, ['ana'], undefined],
  [2, ['ana', 'bia'], undefined],
  [2, ['ana'], 'x'],
  [2, ['ana', 'inativa'], 'x'],
  [1, null, 'x'],
  // An interval.
  [0, null, undefined],
])('a step that takes %i of the agendas %j', (ocupa, agendas, sem) => {
  const etapas = [{ valor: 'x', label: 'x', extras: { duracao: '00:30', ocupa, agendas } }];
  expect(etapaSemAgendas(etapas, (id) => id !== 'inativa')?.valor).toBe(sem);
});

// An `ordem` of 0 is a number like the others and comes first, while null and a missing one are
// equal. Names compare without regard to case.
it('sorts services by number, those without one last, then by name', () => {
  const nomes = [
    { ordem: 10, nome: 'dez' },
    { nome: 'Sem B' },
    { ordem: null, nome: 'sem a' },
    { ordem: 2, nome: 'Dois B' },
    { ordem: 2, nome: 'dois a' },
    { ordem: 0, nome: 'zero' },
  ] as Servico[];
  expect(nomes.sort(compararServicos).map(({ nome }) => nome)).toEqual([
    'zero',
    'dois a',
    'Dois B',
    'dez',
    'sem a',
    'Sem B',
  ]);
});

// No list gives no durations, an empty one gives zeros. In the third row customers see 01:00 plus
// the 00:30 that the last service falls back to; in the fourth, 24:30 wraps to 00:30.
it.each([
  [null, {}],
  [[], { duracao: '00:00', duracaoCliente: '00:00' }],
  [
    [
      { extras: { duracao: '00:45', duracaoCliente: '01:00' } },
      {},
      { extras: { duracao: '00:30' } },
    ],
    { duracao: '01:15', duracaoCliente: '01:30' },
  ],
  [
    [{ extras: { duracao: '23:30', duracaoCliente: '00:10' } }, { extras: { duracao: '01:00' } }],
    { duracao: '00:30', duracaoCliente: '01:10' },
  ],
])('somarDuracaoServicos %j', (servicos, esperado) => {
  expect(somarDuracaoServicos(servicos as OpcaoServico[] | null)).toEqual(esperado);
});

it('describes stages and fields as options', () => {
  const etapa = { id: 'l', nome: 'Lavagem', duracao: '00:30', ocupaQuantasAgendas: 1 };
  expect(opcaoEtapa(etapa).label).toBe('Lavagem (00:30 - 1 agendas)');

  const campo = { id: 'c', titulo: 'Alergias' };
  expect(opcaoInformativo(campo).extras).toMatchObject({ tipo: 'Texto Informativo' });
  expect(opcaoInformativo({ ...campo, campoPreenchimento: true }).extras).toMatchObject({
    tipo: 'Campo p/ Preenchimento (Opcional)',
  });
});

// "apagado" matches no field and adds nothing, not even a gap.
it('picks fields in the order asked for', () => {
  const campos = ['a', 'b', 'c'].map((id) => ({ id }) as InformativoServico);
  expect(escolherInformativos(campos, ['b', 'apagado', 'a']).map(({ id }) => id)).toEqual([
    'b',
    'a',
  ]);
});
