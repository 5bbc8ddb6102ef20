import { catchError, map, of, type Observable } from 'rxjs';

/** What a screen knows of the server's answer: neither while it loads. */
export interface Consulta<T> {
  resposta: T | null;
  falhou: boolean;
}

/** The failure becomes a value: the screen says so, and its stream lives on to be asked again. */
export const comFalha = <T>(consulta$: Observable<T | null>): Observable<Consulta<T>> =>
  consulta$.pipe(
    map((resposta) => ({ resposta, falhou: false })),
    catchError(() => of({ resposta: null, falhou: true })),
  );
