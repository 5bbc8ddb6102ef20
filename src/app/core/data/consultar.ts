import type { Signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, filter, map, of, startWith, Subject, switchMap, type Observable } from 'rxjs';

export interface Resposta<T> {
  /** Null while it is on its way, and when there is none. */
  dados: T | null;
  falhou: boolean;
}

export interface Consulta<T> {
  resposta: Signal<Resposta<T>>;
  /** Asks once more. */
  repetir: () => void;
  /** The same, while the last answer stays until there is a new one. */
  atualizar: () => void;
}

/**
 * The server's answer to a question that changes; only the latest one counts. Call it while the component is created.
 *
 * @param pergunta null asks nothing
 */
export function consultar<P, T>(
  pergunta: Signal<P | null | undefined>,
  responder: (pergunta: P) => Observable<T | null>,
): Consulta<T> {
  const nada: Resposta<T> = { dados: null, falhou: false };
  const deNovo$ = new Subject<{ manter: boolean }>();
  const perguntar = (atual: P, manter: boolean) =>
    responder(atual).pipe(
      map((dados) => ({ dados, falhou: false })),
      catchError(() => of({ dados: null, falhou: true })),
      filter(({ dados }) => !manter || dados !== null),
    );
  const resposta$ = toObservable(pergunta).pipe(
    switchMap((atual) =>
      atual === null || atual === undefined
        ? of(nada)
        : deNovo$.pipe(
            startWith({ manter: false }),
            switchMap(({ manter }) => perguntar(atual, manter)),
          ),
    ),
  );
  return {
    resposta: toSignal(resposta$, { initialValue: nada }),
    repetir: () => deNovo$.next({ manter: false }),
    atualizar: () => deNovo$.next({ manter: true }),
  };
}
