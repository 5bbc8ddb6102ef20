export interface ConsultaHorario {
  /** Device clock before the question and after the answer. */
  enviado: number;
  recebido: number;
  /** Server clock, and how far it was ahead of `enviado`. */
  time: number;
  diff: number;
}

/** Server clock minus device clock: the way back takes its share of the round trip. NaN for an unusable answer. */
export function diferencaHorario({ enviado, recebido, time, diff }: ConsultaHorario): number {
  const volta = Math.abs(recebido - time);
  const total = Math.abs(diff) + volta;
  const parte = total === 0 ? 0 : Math.round((volta * (recebido - enviado)) / total);
  return time + parte - recebido;
}
