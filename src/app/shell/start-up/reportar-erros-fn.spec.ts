/*
 * Checks on a fake clock that the window's error handler and the returned function share one
 * throttle, and what each report carries.
 */
import { TestBed } from '@angular/core/testing';
import { Store } from '@ngxs/store';
import { criarReportarErrosFn } from './reportar-erros-fn';

it('reports an uncaught error with its place, and the next only after a while', () => {
  vi.useFakeTimers();
  const dispatch = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: Store, useValue: { dispatch } }] });
  const anterior = window.onerror;
  const reportar = TestBed.runInInjectionContext(criarReportarErrosFn);

  expect(window.onerror?.('Uncaught', '/main.js', 12, 1, new Error('quebrou'))).toBe(false);
  // Falls within the ten seconds that the first report opened, so it is dropped, not delayed.
  reportar('logo depois');
  vi.advanceTimersByTime(10_000);
  reportar('mais tarde', { job: 'design' });

  const local = 'reportarErrosFn';
  expect(dispatch.mock.calls.map(([{ payload }]) => payload)).toEqual([
    { local, erro: 'quebrou', info: { url: '/main.js', lineNumber: 12 } },
    { local, erro: 'mais tarde', info: { job: 'design' } },
  ]);
  // The handler is global and would outlive this test.
  window.onerror = anterior;
  vi.useRealTimers();
});
