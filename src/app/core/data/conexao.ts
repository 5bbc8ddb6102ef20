import { DestroyRef, Injectable, Injector, inject } from '@angular/core';
import {
  disableNetwork,
  doc,
  enableNetwork,
  runTransaction,
  type Firestore,
  type Transaction,
} from 'firebase/firestore';
import {
  BehaviorSubject,
  EMPTY,
  distinctUntilChanged,
  exhaustMap,
  filter,
  firstValueFrom,
  from,
  fromEvent,
  ignoreElements,
  map,
  merge,
  race,
  switchMap,
  timer,
  type Observable,
} from 'rxjs';
import { comLimite } from '../utils/com-limite';
import { Firebase } from './firebase';
import { semResposta } from './writes';

const LIMITE_RESPOSTA = 2_000;
/** A request on a dead line may hang while a new one comes through. */
const LIMITE_PERGUNTA = 5_000;
/** What a request may take before anybody asks. */
const DEMORA = 5_000;
const INTERVALO_TENTATIVAS = 3_000;
const INTERVALO_VIGIA = 10_000;

/**
 * The one place that knows whether the server answers. A browser calls the device online as long as it has a network, also
 * when nothing comes through.
 *
 * While all is well nobody asks. Who waits long for an answer does (`responde`), and so does a screen on which a dead line
 * looks like "nothing new" (`vigiar`). A question without an answer is repeated until there is one.
 */
@Injectable({ providedIn: 'root' })
export class Conexao {
  private readonly injector = inject(Injector);
  private readonly perdida$ = new BehaviorSubject(false);
  private readonly cortada$ = new BehaviorSubject(false);
  private desligada = false;
  private pergunta: Promise<boolean> | null = null;

  readonly online$: Observable<boolean> = merge(
    this.perdida$,
    fromEvent(window, 'online'),
    fromEvent(window, 'offline'),
  ).pipe(
    map(() => this.online),
    distinctUntilChanged(),
  );
  /** Emits once the server is out of reach. */
  readonly offline$ = this.online$.pipe(filter((online) => !online));
  /** Emits once the app has cut itself off: what the device holds is then all there is. */
  readonly semVolta$ = this.cortada$.pipe(filter(Boolean));

  constructor() {
    const tentativas = this.perdida$
      .pipe(
        switchMap((perdida) =>
          perdida ? timer(INTERVALO_TENTATIVAS, INTERVALO_TENTATIVAS) : EMPTY,
        ),
        exhaustMap(() => this.perguntar()),
      )
      .subscribe();
    inject(DestroyRef).onDestroy(() => tentativas.unsubscribe());
  }

  /** Begun with the first question: who only wants to know has no need of it. */
  private get db(): Firestore {
    return this.injector.get(Firebase).db;
  }

  get online(): boolean {
    return navigator.onLine && !this.perdida$.value;
  }

  /** Whether the server answers soon. Without an answer the device counts as offline until there is one. */
  async responde(): Promise<boolean> {
    if (!navigator.onLine) return false;
    const responde = await comLimite(this.perguntar(), LIMITE_RESPOSTA, false);
    if (!responde) this.perder();
    return responde;
  }

  /** For who has waited in vain for an answer of the server. */
  perder(): void {
    if (navigator.onLine && !this.perdida$.value) this.perdida$.next(true);
  }

  /** Gives up on a request that a dead line would let wait for ever. One that takes long is waited for. */
  esperar<T>(resposta: Promise<T>, falha: () => Error): Promise<T> {
    const silencio$ = timer(this.online ? DEMORA : 0, DEMORA).pipe(
      exhaustMap(() => this.perguntar()),
      filter((responde) => !responde),
      map(() => {
        this.perder();
        throw falha();
      }),
    );
    return firstValueFrom(race(from(resposta), silencio$));
  }

  /** Asks now and then, while somebody looks at the screen that subscribes to it. */
  vigiar(): Observable<never> {
    return timer(INTERVALO_VIGIA, INTERVALO_VIGIA).pipe(
      filter(() => this.online && !document.hidden),
      exhaustMap(() => this.responde()),
      ignoreElements(),
    );
  }

  /** With true, takes the database offline until somebody calls it with false. */
  async cortar(cortada: boolean): Promise<void> {
    await (cortada ? disableNetwork(this.db) : enableNetwork(this.db));
    this.cortada$.next(cortada);
  }

  /** The live reads connect again by themselves, but after a while only now and then. */
  async reconectar(): Promise<void> {
    if (this.cortada$.value) return;
    await disableNetwork(this.db);
    await enableNetwork(this.db);
  }

  /** Who asks meanwhile gets the same answer. */
  private perguntar(): Promise<boolean> {
    return (this.pergunta ??= comLimite(this.lerAlgo(), LIMITE_PERGUNTA, false)
      .then(async (responde) => {
        if (!this.cortada$.value) await this.ligar(responde);
        if (responde && this.perdida$.value) this.perdida$.next(false);
        return responde;
      })
      .finally(() => (this.pergunta = null)));
  }

  /**
   * On a line that has gone silent the database client waits for ever, also with what the device could tell. Off the
   * network it gives that at once, and connects anew afterwards.
   */
  private async ligar(responde: boolean): Promise<void> {
    if (responde === !this.desligada) return;
    this.desligada = !responde;
    await (responde ? enableNetwork(this.db) : disableNetwork(this.db));
  }

  /**
   * Looks for a document that everybody may read and that does not exist, by a request of its own: the stream of the live
   * reads may be busy, or waiting for its next try. A refusal is an answer too.
   */
  private async lerAlgo(): Promise<boolean> {
    if (this.cortada$.value) return false;
    const ler = async (transacao: Transaction) => {
      await transacao.get(doc(this.db, 'cidades/-'));
      throw new Error('There is nothing to be written.');
    };
    return runTransaction(this.db, ler, { maxAttempts: 1 }).catch((erro) => !semResposta(erro));
  }
}
