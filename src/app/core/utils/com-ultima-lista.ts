import {
  defer,
  distinctUntilChanged,
  filter,
  from,
  merge,
  tap,
  type MonoTypeOperatorFunction,
} from 'rxjs';
import type { LocalStorage } from '../device/local-storage';
import { iguais } from './diff-objetos';

/**
 * Begins with the list of the app's last run, unless the source is quicker. For the first screen: the database gives
 * what it keeps on the device only once the sign-in has been confirmed, and a slow network may take long over that.
 */
export function comUltimaLista<T>(
  storage: LocalStorage,
  chave: string,
): MonoTypeOperatorFunction<T[]> {
  return (fonte$) =>
    defer(() => {
      let chegou = false;
      const atual$ = fonte$.pipe(
        tap((lista) => {
          chegou = true;
          // An empty one may only mean that nothing could be read.
          if (lista.length) void storage.set(chave, lista).catch(() => null);
        }),
      );
      const ultima$ = from(storage.get<T[]>(chave).catch(() => null)).pipe(
        filter((lista): lista is T[] => !!lista && !chegou),
      );
      // Most often nothing has changed since, and nothing needs to be drawn again.
      return merge(atual$, ultima$).pipe(distinctUntilChanged<T[]>(iguais));
    });
}
