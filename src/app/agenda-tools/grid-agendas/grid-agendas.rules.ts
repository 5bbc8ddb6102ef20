import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import { iguais } from '../../core/utils/diff-objetos';
import type { RegistroAgenda } from '../../scheduling/horario.model';
import type { Comanda } from '../../tabs/comanda.model';

/** What stands in a cell: a row of the agenda's day, an open tab that waits for the agenda, or below all the way to more. */
export type ItemGrade =
  | RegistroAgenda
  | { id: string; tipo: 'comanda'; horario: string; registro: Comanda }
  | { id: 'extra'; tipo: 'extra'; horario: '' };

/** One agenda on one day. */
export interface ColunaAgenda {
  /** Tells the columns apart. */
  id: string;
  agenda: string;
  /** "yyyy-MM-dd" */
  data: string;
  label: string;
}

/** A time of day, with what each column has then. */
export interface LinhaGrade {
  horario: string;
  itens: Record<string, ItemGrade[]>;
}

export interface Grade {
  colunas: ColunaAgenda[];
  linhas: LinhaGrade[];
}

const DIAS_DE_UMA_AGENDA = 7;

/** True stands for all agendas: it goes with a specific choice, or takes its place, and comes back when nothing is left. */
export function normalizarEscolha(
  escolhidas: readonly (string | true)[] | null,
): (string | true)[] {
  if (!escolhidas?.length) return [true];
  if (escolhidas.length === 1 || !escolhidas.includes(true)) return [...escolhidas];
  return escolhidas[0] === true ? escolhidas.slice(1) : [true];
}

/**
 * Several agendas side by side for the day, or a single one for the seven days from it.
 *
 * @param escolhidas none, or true, for all
 * @param diaSemana the day as it stands above a column
 */
export function colunasEscolhidas(
  opcoes: readonly OpcaoAgenda[],
  escolhidas: readonly (string | true)[] | null,
  data: string,
  diaSemana: (data: string) => string,
): ColunaAgenda[] {
  const todas = !escolhidas?.length || escolhidas.includes(true);
  const agendas = (todas ? opcoes.map(({ valor }) => valor) : escolhidas).filter(
    (valor) => valor !== true,
  );
  const nome = (agenda: string) => opcoes.find(({ valor }) => valor === agenda)?.label ?? '';
  const coluna = (agenda: string, dia: string, label: string): ColunaAgenda => ({
    id: `${agenda} ${dia}`,
    agenda,
    data: dia,
    label,
  });
  if (agendas.length !== 1) return agendas.map((agenda) => coluna(agenda, data, nome(agenda)));
  const [agenda] = agendas;
  return Array.from({ length: DIAS_DE_UMA_AGENDA }, (_, i) => {
    const dia = format(addDays(parseISO(data), i), 'yyyy-MM-dd');
    return coluna(agenda, dia, `${diaSemana(dia)} - ${nome(agenda)}`);
  });
}

/**
 * A row for each time at which something is. Columns with nothing are left out.
 *
 * @param itens of each column; null while they are on their way, which makes the whole grid wait
 */
export function montarGrade(
  colunas: readonly ColunaAgenda[],
  itens: readonly (readonly ItemGrade[] | null)[],
): Grade | null {
  if (itens.includes(null)) return null;
  const linhas = new Map<string, LinhaGrade>();
  for (const [i, { id }] of colunas.entries()) {
    for (const item of itens[i]!) {
      const { horario } = item;
      const linha = linhas.get(horario) ?? { horario, itens: {} };
      linhas.set(horario, linha);
      (linha.itens[id] ??= []).push(item);
    }
  }
  return {
    colunas: colunas.filter((_, i) => itens[i]!.length),
    linhas: [...linhas.values()].sort((a, b) => (a.horario < b.horario ? -1 : 1)),
  };
}

/** The last row, from which more is booked or blocked than the agenda offers. */
export const rodape = (colunas: readonly ColunaAgenda[]): LinhaGrade => ({
  horario: '',
  itens: Object.fromEntries(
    colunas.map(({ id }) => [id, [{ id: 'extra', tipo: 'extra', horario: '' }]]),
  ),
});

/** Whether a cell would look the same. An entry of the cash book brings its client as a stream, a new one each time. */
export const mesmosItens = (a: ItemGrade[] | undefined, b: ItemGrade[] | undefined): boolean =>
  iguais(a?.map(comparavel), b?.map(comparavel));

const comparavel = (item: ItemGrade) =>
  item.tipo === 'entrada-saida'
    ? { ...item, registro: { ...item.registro, cliente$: null } }
    : item;

const ALTURA_ITEM = 38;

/** In pixels; every item of the fullest cell has its button. */
export const alturaLinha = ({ itens }: LinhaGrade): number =>
  2 + ALTURA_ITEM * Math.max(1, ...Object.values(itens).map(({ length }) => length));
