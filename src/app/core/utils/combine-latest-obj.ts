import {
  combineLatest,
  concat,
  debounceTime,
  distinctUntilChanged,
  map,
  NEVER,
  of,
  retry,
  startWith,
  switchMap,
  timer,
  type Observable,
  type ObservedValueOf,
} from 'rxjs';
import { compartilhar } from './fluxos';

const PRIMEIRA_NOVA_TENTATIVA = 5_000;
/** Browsers fire a longer timer at once. */
const MAIOR_TIMER = 2 ** 31 - 1;
const TOLERANCIA_TELA_FORA = 500;

export type Fontes = Record<string, Observable<unknown>>;

/** One value for each stream: null until it has delivered. In the empty record {} every key reads undefined. */
export type ValoresDe<T extends Fontes> = { [K in keyof T]: ObservedValueOf<T[K]> | null };

export interface ConfigVisao {
  /** One value for each burst of deliveries, this many milliseconds after the last of them. */
  pausa: number;
  /** While false, the streams rest and the result is {}. Without it they run, and the result begins with {}. */
  telaViva$?: Observable<boolean>;
  aoFalhar: (erro: unknown, falha: { combineLatestObj: string[]; key: string }) => void;
}

/**
 * The view model of a screen: the latest values of named streams in one record. Screens get it from `FormUtils`,
 * which knows the current screen.
 */
export function combineLatestObj<T extends Fontes>(
  fontes: T,
  { pausa, telaViva$, aoFalhar }: ConfigVisao,
): Observable<ValoresDe<T>> {
  const chaves = Object.keys(fontes);
  // One delay for the whole view model: a screen whose sources all fail must not hammer the server.
  let espera = PRIMEIRA_NOVA_TENTATIVA;

  const protegidas = chaves.map((key) =>
    fontes[key].pipe(
      startWith(null),
      retry({
        delay: (erro) => {
          aoFalhar(erro, { combineLatestObj: chaves, key });
          const novaTentativa = timer(espera);
          espera = Math.min(espera * 2, MAIOR_TIMER);
          return novaTentativa;
        },
      }),
    ),
  );

  // NEVER: when all sources are complete, the debounce would let the first value out at once.
  const valores$ = concat(combineLatest(protegidas), NEVER).pipe(
    debounceTime(pausa),
    map((valores) => Object.fromEntries(chaves.map((key, i) => [key, valores[i]])) as ValoresDe<T>),
    compartilhar(),
  );

  const vazio = {} as ValoresDe<T>;
  if (!telaViva$) {
    return valores$.pipe(startWith(vazio));
  }
  return telaViva$.pipe(
    distinctUntilChanged(),
    switchMap((viva) => (viva ? of(true) : timer(TOLERANCIA_TELA_FORA).pipe(map(() => false)))),
    switchMap((viva) => (viva ? valores$ : of(vazio))),
  );
}
