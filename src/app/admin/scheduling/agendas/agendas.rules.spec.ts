import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { perguntaDesativar, servicosSemAgenda } from './agendas.rules';

const servico = (valor: string, agendas: string[], filhos: OpcaoServico[] | null = null) =>
  ({ valor, label: valor, filhos, extras: { agendas } }) as OpcaoServico;

it('says what ends with an agenda, before it is deactivated', () => {
  const opcoes = [
    servico('Corte', ['a', 'b'], [servico('Tesoura', ['a']), servico('Máquina', ['a', 'b'])]),
    servico('Barba', ['a', 'inativa']),
    servico('Pilates', ['b']),
  ];
  const semAgenda = servicosSemAgenda('a', ['a', 'b'], opcoes);
  expect(perguntaDesativar(semAgenda, 2)).toBe(
    'Você tem certeza que deseja desativar esta Agenda?\n\nSem ela ninguém mais atende: Barba, Tesoura!\n\nEla ainda tem 2 agendamentos futuros, que continuam marcados!',
  );
  expect(perguntaDesativar([], 0)).toBe('Você tem certeza que deseja desativar esta Agenda?');
});
