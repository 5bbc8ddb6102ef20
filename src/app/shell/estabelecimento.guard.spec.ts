/*
 * Drives the guard through real navigations: montar builds a core with three establishments and a
 * small route table, and abrir dispatches NavegarPara and returns the history as one string. Each
 * test compares that string and the current establishment with what the address should lead to.
 * Whether staff get pinned to an establishment shows in the calls of recarregar, which is replaced
 * by a spy for the whole file.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Actions } from '@ngxs/store';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { LocalStorage } from '../core/device/local-storage';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { NavegarPara } from '../core/navigation/navegacao.actions';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR } from '../core/tokens';
import { EstabelecimentoGuard } from './estabelecimento.guard';
import { SetarEstabelecimentoFilial } from './states/estabelecimentos.actions';
import { EstabelecimentosState } from './states/estabelecimentos.state';

/**
 * Private in the state, hence the cast. The spy sits on the prototype, so it also holds for the
 * instance that each test creates later.
 */
const recarregar = vi
  .spyOn(EstabelecimentosState.prototype as unknown as { recarregar(): void }, 'recarregar')
  .mockImplementation(() => undefined);
/**
 * One screen for bookings with anything below it, one for the restaurant, and one whose own guard
 * refuses everybody, to show what happens when the establishment was accepted but the screen was
 * not.
 */
const TELAS = [
  { path: 'a', children: [{ path: '**', children: [] }] },
  { path: 'r/inicio', children: [] },
  { path: 'equipe', canActivate: [() => false], children: [] },
];

/** An app with a salon (booking) and a restaurant, pinned to one of them or open. */
async function montar(fixado: string | null = null) {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  // The spy outlives a test, and its calls would add up from one to the next.
  recarregar.mockClear();
  // A pin left by the test before would turn an open app into a pinned one. The new pin is written
  // before the core is built, so that it is there when the state starts.
  const local = new LocalStorage();
  await local.clear();
  if (fixado) await local.set('ESTABELECIMENTO_TARVO', fixado);

  const { ambiente, store, entrar } = montarNucleo({
    estados: [EstabelecimentosState],
    providers: [
      { provide: ESTABELECIMENTO_SELECTOR, useValue: EstabelecimentosState.estabelecimento },
    ],
  });
  // Only s1 has bookings, so its home is "/a"; r1 and f1 list no features and get "/r/inicio". f1
  // is a branch of s1, while r1 is a house of its own.
  await semear(ambiente, {
    '/estabelecimentos/s1': {
      nome: 'Salão',
      admin: { nome: 'salao' },
      filiais: [{ valor: 'f1', label: 'Filial' }],
      funcionalidades: [Funcionalidades.agendamentos],
    },
    '/estabelecimentos/r1': { admin: { nome: 'bistro' } },
    '/estabelecimentos/f1': { admin: { nome: 'filial' } },
  });
  const canActivate = [EstabelecimentoGuard];
  TestBed.inject(Router).resetConfig([
    { path: '', pathMatch: 'full', canActivate, children: [] },
    { path: 'e/:estabelecimento', canActivate, children: TELAS },
    { path: ':estabelecimento', canActivate, children: TELAS },
  ]);
  // The guard reads the establishment of the app as a snapshot and does not wait for it, so no
  // navigation may start before the state has loaded.
  await firstValueFrom(store.select(EstabelecimentosState.carregou).pipe(filter(Boolean)));
  // Navigations under way. The guard dispatches its redirect before it refuses the first
  // navigation, so the count goes 1, 2, 1, 0 and cannot touch zero between the two.
  let emCurso = 0;
  TestBed.inject(Actions)
    .pipe(filter(({ action }) => action instanceof NavegarPara))
    .subscribe(({ status }) => (emCurso += status === 'DISPATCHED' ? 1 : -1));
  return {
    entrar,
    // Changes the current establishment without any navigation.
    irParaFilial: (id: string) =>
      firstValueFrom(store.dispatch(new SetarEstabelecimentoFilial(id))),
    atual: () => store.selectSnapshot(EstabelecimentosState.estabelecimento),
    abrir: async (caminho: string, nivel?: number) => {
      await firstValueFrom(store.dispatch(new NavegarPara({ caminho, nivel })));
      // A redirect waits for the navigation that it refused.
      await vi.waitUntil(() => !emCurso);
      // Oldest first: "/ /e/s1/a" is the directory with the salon's bookings on top.
      return store.selectSnapshot(NavegacaoState.historico).join(' ');
    },
  };
}

it.each([
  ['/e/s1', '/ /e/s1/a', 's1'],
  ['/e/r1', '/ /e/r1/r/inicio', 'r1'],
  ['/salao', '/ /salao/a', 's1'],
  ['/s1', '/ /e/s1/a', 's1'],
  ['/e/s1/a/agende-agora', '/ /e/s1/a/agende-agora', 's1'],
  ['/salao/a', '/ /salao/a', 's1'],
  ['/nada', '/', 'nada'],
  // The page that says that it is gone.
  ['/e/nada', '/ /e/nada/a', 'nada'],
  ['/nada/r/inicio', '/ /e/nada/a', 'nada'],
])('opens %s as "%s"', async (caminho, historico, estabelecimento) => {
  // "/nada" is refused, yet "nada" has become current by then, as the guard sets the establishment
  // before it judges the address. "/nada/r/inicio" goes to "/e/nada/a" instead, since a restaurant
  // page of an unknown house would be empty.
  const { abrir, atual } = await montar();
  expect(await abrir(caminho)).toBe(historico);
  expect(atual()).toBe(estabelecimento);
  // Back in the directory no establishment is current.
  if (historico !== '/') {
    expect(await abrir('/', 1)).toBe('/');
    expect(atual()).toBeNull();
  }
});

it.each(['/e/__id__/a', '/__id__', '/e/a%2Fb/a', `/e/${'x'.repeat(1600)}/a`])(
  'asks the database for nothing that cannot be an establishment: %.20s',
  async (caminho) => {
    // The names fail by their double underscores, by the slash that "%2F" decodes to, and by their
    // length of 1600 where 100 is the limit.
    const { abrir, atual } = await montar();
    expect(await abrir(caminho)).toBe('/');
    expect(atual()).toBeNull();
  },
);

it('leaves the establishment as it is for whom a screen refuses', async () => {
  const { abrir, atual } = await montar();
  await abrir('/e/s1/a');
  expect(await abrir('/e/r1/equipe')).toBe('/ /e/s1/a');
  // The guard had already switched to r1 when the screen refused; the switch back follows the
  // cancelled navigation and is not part of what abrir waits for.
  await vi.waitUntil(() => atual() === 's1');
});

it.each([
  ['an app of its own', null, 's1'],
  ['one that staff pinned, which also shows the link of another house', 's1', 'r1'],
])('has no directory in %s', async (_qual, fixado, outro) => {
  if (!fixado) vi.stubGlobal('ESTABELECIMENTO', 's1');
  const { abrir, atual } = await montar(fixado);
  // The global is needed only while the app is assembled; the navigations run without it.
  vi.unstubAllGlobals();
  expect(await abrir('/', 1)).toBe('/e/s1/a');
  // The foreign house opens in both apps, but becomes current only in the pinned one.
  expect(await abrir('/e/r1/r/inicio')).toBe('/e/s1/a /e/r1/r/inicio');
  expect(atual()).toBe(outro);
  await abrir('/e/f1/r/inicio');
  expect(atual()).toBe('f1');
  await abrir('/', 1);
  expect(atual()).toBe('s1');
});

it('leads back from a branch to the establishment of the app, unless its screen refuses', async () => {
  const { abrir, atual, irParaFilial } = await montar('s1');
  await irParaFilial('r1');
  expect(await abrir('/e/r1', 1)).toBe('/e/r1/r/inicio');
  await abrir('/e/s1/equipe');
  // Back to r1, the branch that was current before the refusal, and not to the app's own s1.
  await vi.waitUntil(() => atual() === 'r1');
  expect(await abrir('/', 1)).toBe('/e/s1/a');
  expect(atual()).toBe('s1');
});

it('goes where somebody wants to go while the home is still being found, with the home below', async () => {
  const { abrir } = await montar('s1');
  // Left running on purpose, so that the second navigation is asked for during the first. The
  // shared count makes the second call wait for both.
  void abrir('/', 1);
  expect(await abrir('/e/s1/a/meus-horarios')).toBe('/e/s1/a /e/s1/a/meus-horarios');
});

it.each([
  ['its professional', { estabelecimentos: { s1: { profissional: true } } }, 1],
  ['its customer', { estabelecimentos: { s1: { cliente: true } } }, 0],
  ['the staff of another one', { estabelecimentos: { r1: { administrador: true } } }, 0],
  ['a platform administrator', { administradorGeral: true }, 0],
])('keeps %s in an establishment, or not', async (_quem, papeis, vezes) => {
  const { abrir, entrar } = await montar();
  await entrar(papeis);
  await abrir('/e/s1/a');
  // One call means pinned. A platform administrator counts as staff nowhere here, or every
  // establishment he looks at would keep him.
  expect(recarregar).toHaveBeenCalledTimes(vezes);
});

it.each([
  ['a branch', '/e/f1/a', 0],
  ['another house', '/e/r1/r/inicio', 1],
])('moves who works at both to %s, or shows it within the own one', async (_qual, tela, vezes) => {
  const { abrir, atual, entrar } = await montar('s1');
  const papel = { administrador: true };
  await entrar({ estabelecimentos: { s1: papel, f1: papel, r1: papel } });
  await abrir('/e/s1/a');
  await abrir(tela);
  // The third part of the address is the id: "/e/f1/a" splits into "", "e", "f1" and "a".
  expect(atual()).toBe(tela.split('/')[2]);
  expect(recarregar).toHaveBeenCalledTimes(vezes);
});
