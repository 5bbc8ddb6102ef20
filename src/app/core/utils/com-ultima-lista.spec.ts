/*
 * Subscribes three times over one storage key, each with its own source, to show when the stored
 * list is replayed.
 */
import { Subject } from 'rxjs';
import { LocalStorage } from '../device/local-storage';
import { comUltimaLista } from './com-ultima-lista';

it('begins with the last list only while the source has given none', async () => {
  const storage = new LocalStorage();
  const ler = () => {
    const fonte$ = new Subject<string[]>();
    const lidos: string[] = [];
    fonte$.pipe(comUltimaLista(storage, 'teste')).subscribe((lista) => lidos.push(lista.join()));
    return { fonte$, lidos };
  };
  const primeira = ler();
  primeira.fonte$.next(['a', 'b']);
  // Delivered to the reader but not stored, so the poll still finds the earlier list.
  primeira.fonte$.next([]);
  await expect.poll(() => storage.get('teste')).toEqual(['a', 'b']);

  const lenta = ler();
  await expect.poll(() => lenta.lidos).toEqual(['a,b']);
  const rapida = ler();
  // Arrives before the storage read resolves, so the old list is dropped.
  rapida.fonte$.next(['c']);
  await expect.poll(() => storage.get('teste')).toEqual(['c']);
  expect(rapida.lidos).toEqual(['c']);
});
