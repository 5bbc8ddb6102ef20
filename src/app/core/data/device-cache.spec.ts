import { TestBed } from '@angular/core/testing';
import { montarNucleo } from '../../../testing/nucleo';
import { Firebase } from './firebase';
import { FirestoreService } from './firestore.service';

const guardado = async () => {
  const { cache } = TestBed.inject(Firebase);
  return (await indexedDB.databases()).some(({ name }) => name === cache);
};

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
  void navigator.locks.request(cache, { mode: 'shared' }, () => aberta);
  await banco.encerrar();
  expect(await guardado()).toBe(true);
  fechar();
});

it('keeps what is unsent, also when somebody else used the device meanwhile', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ cachePersistente: true });
  const firestore = TestBed.inject(FirestoreService);
  await entrar({ administradorGeral: true }, '+5511999990001');
  await firestore.desconectar(true);
  // The database client's own clocks go on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const salvo = banco.setarValor('/cidades/a', { nome: 'Assis' });
  await firestore.aguardarGuardado('/cidades/a');

  await entrar({}, '+5511999990002');
  await firestore.desconectar(false);
  await banco.encerrar();
  expect(await guardado()).toBe(true);
  // The save still waited for its answer.
  vi.advanceTimersByTime(15_000);
  expect(await salvo).toMatchObject({ id: 'a' });
  vi.useRealTimers();

  TestBed.resetTestingModule();
  const depois = montarNucleo({ ambiente, cachePersistente: true });
  await depois.entrar({ administradorGeral: true }, '+5511999990001');
  await vi.waitFor(
    async () =>
      expect(await depois.banco.obterDocServer('/cidades/a')).toMatchObject({ nome: 'Assis' }),
    { interval: 200 },
  );
});
