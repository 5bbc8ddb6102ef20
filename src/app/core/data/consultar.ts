import { type Signal, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, combineLatest, map, of, switchMap, type Observable } from 'rxjs';

export interface Resposta<T> {
  /** Null while it is on its way, and when there is none. */
  dados: T | null;
  falhou: boolean;
}

export interface Consulta<T> {
  resposta: Signal<Resposta<T>>;
  /** Asks once more. */
  repetir: () => void;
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
  const vezes = signal(0);
  const nada: Resposta<T> = { dados: null, falhou: false };
  const resposta$ = combineLatest([toObservable(pergunta), toObservable(vezes)]).pipe(
    switchMap(([atual]) =>
      atual === null || atual === undefined
        ? of(nada)
        : responder(atual).pipe(
            map((dados) => ({ dados, falhou: false })),
            catchError(() => of({ dados: null, falhou: true })),
          ),
    ),
  );
  return {
    resposta: toSignal(resposta$, { initialValue: nada }),
    repetir: () => vezes.update((antes) => antes + 1),
  };
}
