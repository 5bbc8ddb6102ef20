import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { obterTodasOpcoes } from '../../../core/utils/opcoes';

/** The services that nobody could do any more without this agenda. */
export const servicosSemAgenda = (
  agenda: string,
  ativas: readonly string[],
  opcoes: OpcaoServico[],
): OpcaoServico[] =>
  obterTodasOpcoes(opcoes).filter(
    ({ filhos, extras }) =>
      !filhos?.length &&
      extras?.agendas?.includes(agenda) &&
      !extras.agendas.some((id) => id !== agenda && ativas.includes(id)),
  );

/** @param visitas how many are still to come */
export function perguntaDesativar(servicos: readonly OpcaoServico[], visitas: number): string {
  const nomes = servicos.map(({ label, labelCompleto }) => labelCompleto || label);
  return [
    'Você tem certeza que deseja desativar esta Agenda?',
    nomes.length && `Sem ela ninguém mais atende: ${nomes.join(', ')}!`,
    visitas === 1 && 'Ela ainda tem 1 agendamento futuro, que continua marcado!',
    visitas > 1 && `Ela ainda tem ${visitas} agendamentos futuros, que continuam marcados!`,
  ]
    .filter(Boolean)
    .join('\n\n');
}
