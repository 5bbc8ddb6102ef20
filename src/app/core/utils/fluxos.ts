import { distinctUntilChanged, ReplaySubject, share, shareReplay, timer } from 'rxjs';
import { iguais } from './diff-objetos';

/** One subscription for all readers, as long as there are any; late ones get the last value. */
export const compartilhar = <T>() => shareReplay<T>({ bufferSize: 1, refCount: true });

const ABERTO_SEM_LEITOR = 60_000;

/** The same for what one screen after the other needs: it stays open for a while without a reader. */
export const compartilharEntreTelas = <T>() =>
  share<T>({
    connector: () => new ReplaySubject(1),
    resetOnRefCountZero: () => timer(ABERTO_SEM_LEITOR),
  });

/** Records and lists count by what they hold. */
export const distintos = <T>() => distinctUntilChanged<T>(iguais);
