/*
 * Simulates a full device by making every IndexedDB `put` throw, then lets writes through again.
 */
import { conferirEspaco, semEspaco } from './espaco';

it('starts the app again once when the device is full, and keeps documents in memory until it has room', async () => {
  const recarregar = vi.fn();
  const gravar = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  });
  await conferirEspaco(recarregar);
  // The mark left in `sessionStorage` by the first call stops a second reload, which would
  // otherwise loop.
  await conferirEspaco(recarregar);
  expect([recarregar.mock.calls.length, semEspaco()]).toEqual([1, true]);
  gravar.mockRestore();
  // A write that succeeds clears the mark without reloading.
  await conferirEspaco(recarregar);
  expect([recarregar.mock.calls.length, semEspaco()]).toEqual([1, false]);
});
