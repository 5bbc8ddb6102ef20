/*
 * Drives combineLatestObj on fake timers and compares each record with the millisecond at which it
 * arrived. The helper supplies a 200 ms pause and a living screen unless a test overrides them.
 * The cases cover the pause, sharing among readers, the common retry delay, and the rest while the
 * screen is away.
 */
import { BehaviorSubject, defer, map, NEVER, of, throwError, timer, type Observable } from 'rxjs';
import { combineLatestObj, type ConfigVisao, type Fontes } from './combine-latest-obj';

describe('combineLatestObj', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  /** Subscribes and notes each value with its time. */
  function observar(fontes: Fontes, config: Partial<ConfigVisao> = {}) {
    const inicio = Date.now();
    const recebidos: [number, unknown][] = [];
    const aoFalhar = vi.fn();
    const visao$ = combineLatestObj(fontes, {
      pausa: 200,
      telaViva$: of(true),
      aoFalhar,
      ...config,
    });
    const inscricao = visao$.subscribe((v) => recebidos.push([Date.now() - inicio, v]));
    return { visao$, inscricao, recebidos, aoFalhar };
  }

  it('gives the first value one pause after the subscription, null where nothing came yet', () => {
    // Source b delivers at 1000, and the pause then puts the second record at 1200. Key order
    // follows the record of sources.
    const { recebidos } = observar({ b: timer(1000).pipe(map(() => 'B')), a: of('A') });
    expect(recebidos).toEqual([]);
    vi.advanceTimersByTime(5000);
    expect(recebidos).toEqual([
      [200, { b: null, a: 'A' }],
      [1200, { b: 'B', a: 'A' }],
    ]);
  });

  // debounceTime flushes its pending value on completion, so the combined stream must be kept open
  // for the pause to hold.
  it('waits the pause even when every source has ended', () => {
    const { recebidos } = observar({ a: of(1) });
    expect(recebidos).toEqual([]);
    vi.advanceTimersByTime(200);
    expect(recebidos).toEqual([[200, { a: 1 }]]);
  });

  it('subscribes each source once for all readers, and lets go with the last', () => {
    let abertas = 0;
    const fonte: Observable<number> = defer(() => {
      abertas++;
      return NEVER;
    });
    const { visao$, inscricao } = observar({ fonte });
    vi.advanceTimersByTime(200);
    // A late reader gets the latest record at once, without a new pause or a second subscription
    // to the source.
    const tardio = vi.fn();
    const segunda = visao$.subscribe(tardio);
    expect(tardio).toHaveBeenCalledExactlyOnceWith({ fonte: null });
    expect(abertas).toBe(1);

    inscricao.unsubscribe();
    segunda.unsubscribe();
    visao$.subscribe();
    expect(abertas).toBe(2);
  });

  // The delay doubles with each failure of either source. At 0, a fails and waits 5000, then b
  // waits 10,000; a fails again at 5000 and waits 20,000, which puts its third attempt at 25,000.
  it('reports failures and retries with one growing delay for all sources', () => {
    const tentativas: string[] = [];
    const inicio = Date.now();
    const falha = (key: string) =>
      defer(() => {
        tentativas.push(`${key} ${Date.now() - inicio}`);
        return throwError(() => new Error(key));
      });
    const { aoFalhar, recebidos } = observar({ a: falha('a'), b: falha('b'), c: of(1) });

    vi.advanceTimersByTime(24_999);
    expect(tentativas).toEqual(['a 0', 'b 0', 'a 5000', 'b 10000']);
    vi.advanceTimersByTime(1);
    expect(tentativas.at(-1)).toBe('a 25000');
    expect(aoFalhar).toHaveBeenCalledWith(new Error('b'), {
      combineLatestObj: ['a', 'b', 'c'],
      key: 'b',
    });
    // A failing source holds its starting null, so it does not keep c's value from the screen.
    expect(recebidos[0]).toEqual([200, { a: null, b: null, c: 1 }]);
  });

  // The shortest delay is 5000 ms, so by 4999 each of the 30 sources has been tried just once.
  it('never retries in a loop, however many sources fail together', () => {
    let tentativas = 0;
    const falha = defer(() => {
      tentativas++;
      return throwError(() => new Error());
    });
    observar(Object.fromEntries(Array.from({ length: 30 }, (_, i) => [`f${i}`, falha])));
    vi.advanceTimersByTime(4999);
    expect(tentativas).toBe(30);
  });

  it('rests 500 ms after its screen was left, and starts over when it is back', () => {
    const telaViva$ = new BehaviorSubject(true);
    let abertas = 0;
    const fonte = defer(() => of(++abertas));
    const { recebidos } = observar({ fonte }, { telaViva$ });
    vi.advanceTimersByTime(1000);

    telaViva$.next(false);
    // One millisecond short of the tolerance, so no empty record comes out. The return at 1499
    // still subscribes the source anew, and its second value follows one pause later, at 1699.
    vi.advanceTimersByTime(499);
    telaViva$.next(true);
    vi.advanceTimersByTime(501);
    expect(recebidos).toEqual([
      [200, { fonte: 1 }],
      [1699, { fonte: 2 }],
    ]);

    // Left at 2000 and back no more: the empty record comes at 2500, and nothing after it.
    telaViva$.next(false);
    vi.advanceTimersByTime(10_000);
    expect(recebidos.slice(2)).toEqual([[2500, {}]]);
  });

  it('begins with an empty record when it follows no screen', () => {
    const { recebidos } = observar({ a: of(1) }, { telaViva$: undefined });
    vi.advanceTimersByTime(200);
    expect(recebidos).toEqual([
      [0, {}],
      [200, { a: 1 }],
    ]);
  });
});
