/*
 * Works out which services end with an agenda and words the questions asked before something is
 * switched off. servicosSemAgenda yields the services that perguntaDesativar names, and both
 * questions share visitasMarcadas for the count of visits. The functions keep no state and do no
 * reading, so callers bring the data.
 */
import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { etapaSemAgendas } from '../../../core/establishment/servico.rules';
import { obterTodasOpcoes } from '../../../core/utils/opcoes';

/** The services that nobody could do any more without this agenda. */
export function servicosSemAgenda(
  agenda: string,
  ativas: readonly string[],
  opcoes: OpcaoServico[],
): OpcaoServico[] {
  // The agenda is taken out here, so callers may pass the active ones with or without it.
  const restam = ativas.filter((id) => id !== agenda);
  // Groups with children are skipped because their children are judged instead. A service that did
  // not use this agenda is left out, even if nobody does it already. One with agendas left still
  // counts when a step of it can no longer be done.
  return obterTodasOpcoes(opcoes).filter(
    ({ filhos, extras }) =>
      !filhos?.length &&
      extras?.agendas?.includes(agenda) &&
      (!extras.agendas.some((id) => restam.includes(id)) ||
        etapaSemAgendas(extras.etapas, (id) => restam.includes(id))),
  );
}

/** @param visitas how many are still to come */
export function perguntaDesativar(servicos: readonly OpcaoServico[], visitas: number): string {
  // An empty labelCompleto falls back to label as well.
  const nomes = servicos.map(({ label, labelCompleto }) => labelCompleto || label);
  // No services gives 0 and no visits gives null; the filter drops both, so no blank paragraphs
  // remain.
  return [
    'Você tem certeza que deseja desativar esta Agenda?',
    nomes.length && `Sem ela ninguém mais atende: ${nomes.join(', ')}!`,
    visitasMarcadas('Ela', visitas),
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** @param visitas how many are still to come; null when nobody can say */
export function perguntaInativar(visitas: number | null): string {
  // Null and 0 differ: null warns that the check failed, while 0 leaves the visits out.
  return [
    'Com "Ativo: Não" os clientes não encontram mais este estabelecimento.',
    visitas === null
      ? 'Não foi possível verificar se ele ainda tem agendamentos futuros!'
      : visitasMarcadas('Ele', visitas),
    'Deseja continuar?',
  ]
    .filter(Boolean)
    .join('\n\n');
}

/**
 * The pronoun must agree with the noun in the question: "Ela" for agenda, "Ele" for
 * estabelecimento.
 */
function visitasMarcadas(quem: 'Ele' | 'Ela', visitas: number): string | null {
  if (!visitas) return null;
  return visitas === 1
    ? `${quem} ainda tem 1 agendamento futuro, que continua marcado!`
    : `${quem} ainda tem ${visitas} agendamentos futuros, que continuam marcados!`;
}
