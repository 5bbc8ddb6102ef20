/*
 * Runs the permission question through a table: the system's state, the stored answer and the
 * user's reply go in, the step that follows and the value left in storage come out. Bridge and
 * dialog are mocks.
 */
import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LocalStorage } from '../device/local-storage';
import { PONTE_NATIVA } from '../device/ponte-nativa';
import { ModaisService } from '../dialogs/modais.service';
import { PermissaoNotificacoesService } from './permissao-notificacoes.service';

/**
 * Has to match the key inside the service, which does not export it.
 */
const CHAVE = 'HABILITAR_NOTIFICACOES';

it.each<
  [
    caso: string,
    habilitado: boolean,
    guardado: boolean | null,
    resposta: boolean | null,
    feito: 'pede' | 'abre os ajustes' | 'pergunta' | 'nada',
    depois: boolean | null,
  ]
>([
  ['accepted for the first time', false, null, true, 'pede', true],
  ['accepted before, still off', false, true, true, 'abre os ajustes', true],
  ['skipped', false, null, false, 'pergunta', false],
  ['closed without an answer', false, null, null, 'pergunta', null],
  ['skipped before', false, false, true, 'nada', false],
  ['already allowed', true, false, true, 'nada', null],
])('permission %s', async (_caso, habilitado, guardado, resposta, feito, depois) => {
  const ponte = {
    permissaoNotificacoes: vi.fn(async () => ({ habilitado })),
    abrirTelaConfiguracoes: vi.fn(async () => undefined),
  };
  const confirmacao = vi.fn(async () => resposta);
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: PONTE_NATIVA, useValue: ponte },
      { provide: ModaisService, useValue: { confirmacao } },
    ],
  });
  const storage = TestBed.inject(LocalStorage);
  // Null means no key at all; removing it keeps the value of an earlier row out of this one.
  await (guardado === null ? storage.remove(CHAVE) : storage.set(CHAVE, guardado));

  const permissao = TestBed.inject(PermissaoNotificacoesService);
  // The second call must share the first one's run, hence at most one dialog below.
  await Promise.all([permissao.perguntar(), permissao.perguntar()]);

  expect(confirmacao).toHaveBeenCalledTimes(feito === 'nada' ? 0 : 1);
  // The state is first read without asking; only a first acceptance adds the call that asks the
  // system.
  expect(ponte.permissaoNotificacoes.mock.calls).toEqual([
    [{ habilitar: false }],
    ...(feito === 'pede' ? [[{ habilitar: true }]] : []),
  ]);
  expect(ponte.abrirTelaConfiguracoes).toHaveBeenCalledTimes(feito === 'abre os ajustes' ? 1 : 0);
  expect(await storage.get(CHAVE)).toBe(depois);
});
