import type { Observable } from 'rxjs';

/** The latest value of a stream that stays open. */
export function seguir<T>(fluxo$: Observable<T>) {
  const recebido: { valor?: T } = {};
  fluxo$.subscribe((valor) => (recebido.valor = valor));
  return recebido;
}
