import type { Routes } from '@angular/router';

export type Transicao = 'raiz' | 'voltar' | 'avancar';

export interface Movimento {
  transicao: Transicao;
  historico: string[];
}

/** How a requested screen is entered, and the history it leaves; null when it is already the current one. */
export function proximoHistorico(
  historico: readonly string[],
  caminho: string,
  nivel?: number | null,
): Movimento | null {
  if (nivel !== 1 && historico.at(-1) === caminho) return null;

  let posicao = nivel ?? 0;
  if (posicao < 0) posicao = Math.max(0, historico.length + posicao + 1);
  if (posicao === 1) return { transicao: 'raiz', historico: [caminho] };

  const existente = historico.indexOf(caminho);
  if (existente >= 0) {
    return { transicao: 'voltar', historico: historico.slice(0, existente + 1) };
  }
  const abaixo = posicao ? historico.slice(0, posicao - 1) : historico;
  return { transicao: 'avancar', historico: [...abaixo, caminho] };
}

/** The words with which the app's own addresses begin: what else is called so cannot be reached by its name. */
export const primeirasPalavras = (rotas: Routes): string[] =>
  rotas.flatMap(({ path, children }) =>
    path ? path.split('/')[0] : primeirasPalavras(children ?? []),
  );

/** An address as the history has it: without the router's escapes. */
export function decodificarCaminho(url: string): string {
  try {
    return decodeURIComponent(url);
  } catch {
    return url;
  }
}

/** People write addresses as they say them, "salao.com.br"; a browser takes that for a page of ours. */
export function completarEndereco(digitado: string): string {
  const url = digitado.trim();
  return /^([a-z][a-z\d+-]*:|\/)/i.test(url) ? url : `https://${url}`;
}
