/*
 * Checks the exact wording of the questions asked before an agenda is deactivated or an
 * establishment is made inactive. The first test runs servicosSemAgenda and feeds its result to
 * perguntaDesativar, so the choice of services and the text are tested together.
 */
import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { perguntaDesativar, perguntaInativar, servicosSemAgenda } from './agendas.rules';

/**
 * Builds an option with just the parts the rules read; the cast covers the rest.
 */
const servico = (valor: string, agendas: string[], filhos: OpcaoServico[] | null = null) =>
  ({ valor, label: valor, filhos, extras: { agendas } }) as OpcaoServico;

it('says what ends with an agenda, before it is deactivated', () => {
  const dupla = { duracao: '00:30', ocupa: 2, agendas: ['a', 'b'] };
  const emDupla = servico('Massagem', ['a', 'b']);
  // This step occupies two agendas at once, so 'b' alone cannot do it although the service itself
  // still lists 'b'.
  emDupla.extras!.etapas = [{ valor: 'e', label: 'A quatro mãos', extras: dupla }];
  const opcoes = [
    servico('Corte', ['a', 'b'], [servico('Tesoura', ['a']), servico('Máquina', ['a', 'b'])]),
    servico('Barba', ['a', 'inativa']),
    servico('Pilates', ['b']),
    emDupla,
  ];
  // Without 'a' only 'b' remains. Tesoura has nobody left, and Barba has just 'inativa', which is
  // not active. Máquina keeps 'b', Pilates never used 'a', and Corte is a group, judged by its
  // children.
  const semAgenda = servicosSemAgenda('a', ['a', 'b'], opcoes);
  expect(perguntaDesativar(semAgenda, 2)).toBe(
    'Você tem certeza que deseja desativar esta Agenda?\n\nSem ela ninguém mais atende: Barba, Massagem, Tesoura!\n\nEla ainda tem 2 agendamentos futuros, que continuam marcados!',
  );
  expect(perguntaDesativar([], 0)).toBe('Você tem certeza que deseja desativar esta Agenda?');
});

it.each([
  [0, /estabelecimento\.\n\nDeseja continuar\?$/],
  [1, /Ele ainda tem 1 agendamento futuro, que continua marcado!/],
  [7, /Ele ainda tem 7 agendamentos futuros, que continuam marcados!/],
  [null, /Não foi possível verificar/],
])('who closes a house that expects %s visits reads so', (visitas, esperado) => {
  // The row for 0 is anchored at its end, which proves that no empty paragraph is left where the
  // visits would stand.
  expect(perguntaInativar(visitas)).toMatch(esperado);
});
