import type { Tabela } from '../enums/opcoes-enum';

const TEMPO = 10_000;

/**
 * Icons that are files come when they are first shown, and one that could not come then stays away. Those of what opens
 * later, perhaps without a connection, come now.
 */
export function prepararIcones(...icones: Tabela[]): void {
  const caixa = document.createElement('div');
  caixa.hidden = true;
  for (const src of icones.flatMap((tabela) => Object.values(tabela))) {
    caixa.append(Object.assign(document.createElement('ion-icon'), { src }));
  }
  document.body.append(caixa);
  setTimeout(() => caixa.remove(), TEMPO);
}
