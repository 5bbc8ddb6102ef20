/** Times of day and durations are "HH:mm" texts; in between they are whole minutes. */

const DIA = 24 * 60;

export function minutosDoHorario(horario: string): number {
  const [horas, minutos] = horario.split(':').map(Number);
  return horas * 60 + (minutos || 0);
}

/** On a clock of 24 hours: it wraps past midnight. */
export function horarioDosMinutos(minutos: number): string {
  const noDia = ((minutos % DIA) + DIA) % DIA;
  return [Math.floor(noDia / 60), noDia % 60].map((n) => String(n).padStart(2, '0')).join(':');
}

/** That time on 1 January 2000 by the device's clock. */
export const horarioToDate = (horario: string): Date =>
  new Date(2000, 0, 1, 0, minutosDoHorario(horario));

/** A date counts with its time on the device's clock. */
export function somarDuracao(inicio: string | Date, duracao: string): string {
  const minutos =
    inicio instanceof Date
      ? inicio.getHours() * 60 + inicio.getMinutes()
      : minutosDoHorario(inicio);
  return horarioDosMinutos(minutos + minutosDoHorario(duracao));
}

/** An end before the start lies on the next day. */
export const calcularDuracao = (inicio: string, termino: string): string =>
  horarioDosMinutos(minutosDoHorario(termino) - minutosDoHorario(inicio));

/** The times from `inicio` on, every `passo`, before `termino` (or at it, with `incluirTermino`). */
export function quebrarHorarios(
  inicio: string,
  termino: string,
  passo: string,
  incluirTermino = false,
): string[] {
  const fim = minutosDoHorario(termino) + (incluirTermino ? 1 : 0);
  const intervalo = minutosDoHorario(passo);
  const horarios: string[] = [];
  if (termino <= inicio) {
    return horarios;
  }
  let atual = minutosDoHorario(inicio);
  do {
    horarios.push(horarioDosMinutos(atual));
    atual += intervalo;
  } while (intervalo > 0 && atual < fim && atual < DIA);
  return horarios;
}
