import type { Plataforma, VersaoAplicativo } from './versao-aplicativo.model';

export interface Sistema {
  plataforma: Plataforma;
  /** Version of the operating system, as the browser tells it. */
  versao: string;
}

export function sistemaDoNavegador(userAgent: string): Sistema {
  const android = /Android\s+([\d.]+)/.exec(userAgent);
  if (android) {
    return { plataforma: 'android', versao: android[1] };
  }
  const ios = /iPhone\s+OS\s+([\d_]+)/.exec(userAgent);
  return ios ? { plataforma: 'ios', versao: ios[1] } : { plataforma: 'web', versao: '' };
}

/** An expired version is offered no update: it is blocked instead. */
export function deveAtualizar(
  { atual }: VersaoAplicativo,
  plataforma: Plataforma,
  validade: Date | null,
  agora: Date,
): boolean {
  return atual?.[plataforma] !== true && (!validade || validade >= agora);
}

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
