import { inject } from '@angular/core';
import type { Route, Routes } from '@angular/router';
import { take } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { ROTAS_APP } from '../app.routes';
import { obterEstabelecimentoFixo } from '../tenant/host-page';

/**
 * The screen that the page was opened for. The router fetches its code only once the guards have let the person in, and
 * its records are asked for only when it runs: begun before, both are there by then. What fails is simply tried again.
 */
const ROTAS = rotasDe(ROTAS_APP, location.pathname.split('/').filter(Boolean)) ?? [];

export function buscarCodigo(): void {
  for (const { loadComponent } of ROTAS) {
    Promise.resolve(loadComponent?.()).catch(() => undefined);
  }
}

/** The establishment, and what `ConfigRotas.ler` names. */
export function buscarRegistros(): void {
  const bancoDados = inject(BancoDadosService);
  const id = /^\/e\/([\w-]+)/.exec(location.pathname)?.[1] ?? obterEstabelecimentoFixo();
  if (!id) return;
  const casa = `/estabelecimentos/${id}`;
  const listas = ROTAS.flatMap(({ data }): string[] => data?.['ler'] ?? []);
  // Who reads them next shares these streams, which stay open for a while.
  bancoDados.obterDoc(casa).pipe(take(1)).subscribe();
  for (const lista of listas) {
    bancoDados.obterDoc(`${casa}/${lista}`, true, true).pipe(take(1)).subscribe();
  }
}

/** From the outermost to the screen's own; null when no screen has this address, or its table isn't there yet. */
export function rotasDe(rotas: Routes, partes: string[]): Route[] | null {
  for (const rota of rotas) {
    const nomes = rota.path ? rota.path.split('/') : [];
    if (!nomes.every((nome, i) => nome === partes[i] || (nome[0] === ':' && partes[i]))) continue;
    const resto = partes.slice(nomes.length);
    if (!resto.length && !rota.children?.length) return [rota];
    const dentro = rotasDe(rota.children ?? [], resto);
    if (dentro) return [rota, ...dentro];
  }
  return null;
}
