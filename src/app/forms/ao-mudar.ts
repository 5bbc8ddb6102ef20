import { effect, untracked } from '@angular/core';

/**
 * Does something to a form whenever a value of signals is another one; in the constructor of a screen or control.
 *
 *     aoMudar(this.podeEditar, (pode) => (pode ? campo.enable() : campo.disable()));
 *
 * Who hears of a changed field reads signals of its own. A plain `effect` would follow those, too, and can run for ever.
 */
export function aoMudar<V>(
  valor: () => V,
  agir: (atual: V, anterior: V | undefined) => void,
): void {
  let anterior: V | undefined;
  effect(() => {
    const atual = valor();
    untracked(() => agir(atual, anterior));
    anterior = atual;
  });
}
