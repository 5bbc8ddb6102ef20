import { Injector, runInInjectionContext } from '@angular/core';
import { defer, merge, retry, timer, type Observable } from 'rxjs';
import { FN_REPORTAR_ERROS } from '../../core/tokens';

/** Work that goes on behind the screens for the life of the app. Runs where `inject` does. */
export type Job = () => Observable<unknown>;

const PRIMEIRA_NOVA_TENTATIVA = 5_000;
const MAIOR_ESPERA = 60 * 60_000;

/** Runs all of them side by side. One that fails is reported and starts again by itself, each time later. */
export function runJobs(injector: Injector, jobs: Record<string, Job>): Observable<unknown> {
  const reportarErro = injector.get(FN_REPORTAR_ERROS);

  const protegidos = Object.entries(jobs).map(([nome, job]) =>
    defer(() => runInInjectionContext(injector, job)).pipe(
      retry({
        delay: (erro, falhas) => {
          console.error(nome, erro);
          reportarErro(erro, { job: nome });
          return timer(Math.min(PRIMEIRA_NOVA_TENTATIVA * 2 ** (falhas - 1), MAIOR_ESPERA));
        },
      }),
    ),
  );
  return merge(...protegidos);
}
