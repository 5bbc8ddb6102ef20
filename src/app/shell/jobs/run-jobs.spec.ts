/*
 * Runs a steady and a failing job side by side on a fake clock and counts how often each one
 * starts.
 */
import { Injector } from '@angular/core';
import { concat, defer, NEVER, of, throwError } from 'rxjs';
import { FN_REPORTAR_ERROS } from '../../core/tokens';
import { runJobs } from './run-jobs';

it('starts a failed job again by itself, each time later', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const reportar = vi.fn();
  const injector = Injector.create({
    providers: [{ provide: FN_REPORTAR_ERROS, useValue: reportar }],
  });
  const inicios = { firme: 0, fraco: 0 };
  // `fraco` emits a value before each failure, which shows that an emission does not shorten the
  // waits again.
  const trabalhos = runJobs(injector, {
    firme: () => defer(() => (inicios.firme++, NEVER)),
    fraco: () =>
      concat(
        of(1),
        defer(() => (inicios.fraco++, throwError(() => new Error('x')))),
      ),
  }).subscribe();

  // The steps add up to 0, 5, 14, 15 and 35 seconds. The waits are 5, 10 and 20, so starts fall at
  // 0, 5, 15 and 35, and at 14 nothing new has happened.
  const aposSegundos = [0, 5, 9, 1, 20].map((segundos) => {
    vi.advanceTimersByTime(segundos * 1000);
    return inicios.fraco;
  });
  expect(aposSegundos).toEqual([1, 2, 2, 3, 4]);
  expect(inicios.firme).toBe(1);
  expect(reportar).toHaveBeenLastCalledWith(new Error('x'), { job: 'fraco' });

  trabalhos.unsubscribe();
  vi.useRealTimers();
});
