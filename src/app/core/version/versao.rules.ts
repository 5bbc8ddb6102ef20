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

/** "0.17.5" as "001705": two digits for each part of the version. */
export const codigoVersao = (versao?: string | null): string =>
  versao
    ? versao
        .split('.')
        .map((parte) => parte.replace(/\D/, '').padStart(2, '0').slice(-2))
        .join('')
    : '';

/** Versions compare as these numbers do. */
export const nrCodigoVersao = (versao?: string | null): number => Number(codigoVersao(versao));
