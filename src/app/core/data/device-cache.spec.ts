/*
 * Checks what signing out leaves in the browser's store of the database client: nothing when all
 * was sent, everything while another holder has the lock, and otherwise the unsent writes without
 * what was read. The helpers look into the store directly, by the name that the current `Firebase`
 * gives it, because the client itself has been terminated by then.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Conexao } from './conexao';
import { Firebase } from './firebase';
import { FirestoreService } from './firestore.service';

const guardado = async () => {
  const { cache } = TestBed.inject(Firebase);
  return (await indexedDB.databases()).some(({ name }) => name === cache);
};

/** Everything in the database client's store, as text. */
async function conteudo(): Promise<string> {
  const aguardar = <T>(pedido: IDBRequest<T>) =>
    new Promise<T>((resolve) => (pedido.onsuccess = () => resolve(pedido.result)));
  const banco = await aguardar(indexedDB.open(TestBed.inject(Firebase).cache));
  const tabelas = [...banco.objectStoreNames].map(async (nome) => {
    const tabela = banco.transaction(nome).objectStore(nome);
    // The second request follows at once on the first one's answer; any longer wait between them
    // would let the transaction end. Keys are read too, as document paths may lie in them.
    return [await aguardar(tabela.getAllKeys()), await aguardar(tabela.getAll())];
  });
  const texto = JSON.stringify(await Promise.all(tabelas));
  // A connection left open would block a later deletion of the store.
  banco.close();
  return texto;
}

it('forgets the documents of who signs out', async () => {
  const { banco, entrar } = montarNucleo({ cachePersistente: true });
  await entrar({ administradorGeral: true });
  void banco.setarValor('/cidades/a', { nome: 'Assis' });
  await TestBed.inject(FirestoreService).aguardarGuardado('/cidades/a');
  expect(await guardado()).toBe(true);
  await banco.encerrar();
  expect(await guardado()).toBe(false);
});

it('keeps them while the app is open in another tab', async () => {
  const { banco } = montarNucleo({ cachePersistente: true });
  await banco.obterDocServer('/cidades/a');
  const { cache } = TestBed.inject(Firebase);
  let fechar!: () => void;
  const aberta = new Promise<void>((resolve) => (fechar = resolve));
  // Plays the other tab: a shared lock under the store's name, held until `fechar` is called.
  // `estadoCache` finds it and answers 'em uso'.
  void navigator.locks.request(cache, { mode: 'shared' }, () => aberta);
  await banco.encerrar();
  expect(await guardado()).toBe(true);
  fechar();
});

it('keeps what is unsent and nothing that was read, also when somebody else used the device meanwhile', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ cachePersistente: true });
  const firestore = TestBed.inject(FirestoreService);
  await entrar({ administradorGeral: true }, '+5511999990001');
  await semear(ambiente, { '/usuarios/+5511977770000': { nome: 'Bia Lopes' } });
  await firstValueFrom(banco.obterDoc('/usuarios/+5511977770000'));
  await vi.waitFor(async () => expect(await conteudo()).toContain('Bia Lopes'));
  await TestBed.inject(Conexao).cortar(true);
  // The database client's own clocks go on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  // Not awaited, since the save is only answered once the server has taken it, and the network is
  // off.
  const salvo = banco.setarValor('/cidades/a', { nome: 'Assis' });
  await firestore.aguardarGuardado('/cidades/a');

  // The write belongs to the first number, so the client no longer counts it as pending for this
  // one. Only the look into the store itself finds it and gives 'a enviar'.
  await entrar({}, '+5511999990002');
  await TestBed.inject(Conexao).cortar(false);
  await banco.encerrar();
  expect(await conteudo()).toContain('Assis');
  // The digits are part of the read document's path, which must be gone from the keys as well as
  // the record.
  expect(await conteudo()).not.toMatch(/Bia Lopes|97777/);
  // The save still waited for its answer.
  vi.advanceTimersByTime(15_000);
  expect(await salvo).toMatchObject({ id: 'a' });
  vi.useRealTimers();

  TestBed.resetTestingModule();
  const depois = montarNucleo({ ambiente, cachePersistente: true });
  await depois.entrar({ administradorGeral: true }, '+5511999990001');
  // Asks the server, not the device: only a write that was really sent can satisfy this.
  await vi.waitFor(
    async () =>
      expect(await depois.banco.obterDocServer('/cidades/a')).toMatchObject({ nome: 'Assis' }),
    { interval: 200 },
  );
});
