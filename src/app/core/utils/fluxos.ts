import { distinctUntilChanged, shareReplay } from 'rxjs';
import { iguais } from './diff-objetos';

/** One subscription for all blocks of the screen; late ones get the last value. */
export const compartilhar = <T>() => shareReplay<T>({ bufferSize: 1, refCount: true });

/** Records and lists count by what they hold. */
export const distintos = <T>() => distinctUntilChanged<T>(iguais);
