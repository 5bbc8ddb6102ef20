import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { somarDuracao } from '../../core/format/durations';
import { compararPor } from '../../core/utils/comparar';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import { idExcecao } from '../../scheduling/agendamentos.rules';
import type { HorarioAgenda } from '../../scheduling/horario.model';

/** Where the free slots from the start on end. */
export const sugestoesTermino = (
  horarios: readonly HorarioAgenda[],
  inicio: string | null,
  fator: string,
): string[] =>
  inicio
    ? horarios
        .filter(({ horario }) => horario >= inicio)
        .map(({ horario }) => somarDuracao(horario, fator))
    : [];

/** The days after this one, "yyyy-MM-dd". */
export const proximosDias = (data: string, quantidade = 30): string[] =>
  Array.from({ length: quantidade }, (_, i) =>
    format(addDays(parseISO(data), i + 1), 'yyyy-MM-dd'),
  );

const porHorario = compararPor<ExcecaoAgenda>('data', 'inicio');

/** Those to come of one kind, without the one being changed. */
export const proximasExcecoes = (
  excecoes: readonly ExcecaoAgenda[],
  disponivel: boolean,
  atual?: ExcecaoAgenda | null,
): ExcecaoAgenda[] =>
  excecoes
    .filter((excecao) => excecao.disponivel === disponivel && excecao.id !== atual?.id)
    .sort(porHorario);

/** The exception on its own day, and a copy on each other day. */
export function excecoesDosDias(
  excecao: Omit<ExcecaoAgenda, 'id'> & { id?: string | null },
  outrosDias: readonly string[],
): ExcecaoAgenda[] {
  return [
    { ...excecao, id: excecao.id || idExcecao(excecao) },
    ...outrosDias.map((data) => ({ ...excecao, data, id: idExcecao({ ...excecao, data }) })),
  ];
}

/** One that was moved keeps the id of its first start: a new one at that start gets another, and both stand. */
export const aoLadoDasMovidas = (
  novas: readonly ExcecaoAgenda[],
  existentes: readonly ExcecaoAgenda[],
  atual?: ExcecaoAgenda | null,
): ExcecaoAgenda[] =>
  novas.map((nova) => {
    const movida = (id: string) =>
      existentes.some((uma) => uma.id === id && id !== atual?.id && uma.inicio !== nova.inicio);
    let { id } = nova;
    while (movida(id)) id += '+';
    return { ...nova, id };
  });

/**
 * Those that would be lost unnoticed. One of the same kind and start is meant to be replaced; what opens hours is not by
 * what blocks them, nor one that was moved to another start since, nor what somebody else has meanwhile made of the one
 * being changed.
 *
 * @param atual the one being changed, as it was read
 */
export const trocariam = (
  novas: readonly ExcecaoAgenda[],
  existentes: readonly ExcecaoAgenda[],
  atual?: ExcecaoAgenda | null,
): ExcecaoAgenda[] =>
  existentes.filter(({ id, inicio, termino, disponivel }) => {
    const nova = novas.find((uma) => uma.id === id);
    if (!nova) return false;
    return id === atual?.id
      ? inicio !== atual.inicio || termino !== atual.termino
      : inicio !== nova.inicio || disponivel !== nova.disponivel;
  });
