/*
 * Sends the browser's offline and online events to a store with this state and checks its
 * selectors after each.
 */
import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngxs/store';
import { InternetState } from './internet.state';

it('follows the connection', () => {
  TestBed.configureTestingModule({ providers: [provideStore([InternetState])] });
  const store = TestBed.inject(Store);
  const ligado = () => store.selectSnapshot(InternetState.online);
  expect(ligado()).toBe(true);
  // Faked before the event, so that both the getter and the event tell of a lost connection.
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  expect([ligado(), store.selectSnapshot(InternetState.offline)]).toEqual([false, true]);
  rede.mockRestore();
  window.dispatchEvent(new Event('online'));
  expect(ligado()).toBe(true);
});
