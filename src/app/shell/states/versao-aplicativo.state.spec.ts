/*
 * Checks that an expired version stops writes while a valid one does not, and how an update runs
 * on a phone in three variants. Each test goes through montar, which seeds the record of version
 * 0.17.5, builds the core with the state under test and returns it together with a reader of the
 * state's snapshot.
 */
import { Capacitor } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { ambienteDeTeste, semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { ATUALIZACAO_NATIVA, type AtualizacaoNativa } from '../../core/version/atualizacao-nativa';
import { BLOQUEAR_BD_SELECTOR } from '../../core/tokens';
import { VerificarSugerirAtualizacao } from './versao-aplicativo.actions';
import { VersaoAplicativoState, type VersaoAplicativoStateModel } from './versao-aplicativo.state';

const HORA = 3_600_000;

async function montar(registro: object, production = false, nativa?: Partial<AtualizacaoNativa>) {
  const ambiente = ambienteDeTeste({ production });
  // Seeded before the core is built, as the state starts to read the installed version while it
  // initialises.
  await semear(ambiente, { '/versoesAplicativo/0.17.5': { versao: '0.17.5', ...registro } });
  const nucleo = montarNucleo({
    ambiente,
    estados: [VersaoAplicativoState],
    providers: [
      { provide: BLOQUEAR_BD_SELECTOR, useValue: VersaoAplicativoState.bloquearAlteracoes },
      { provide: ATUALIZACAO_NATIVA, useValue: nativa ?? null },
    ],
  });
  const { store } = nucleo;
  return {
    ...nucleo,
    estado: (): VersaoAplicativoStateModel =>
      store.selectSnapshot((todos) => todos.VersaoAplicativoState),
  };
}

it('writes nothing any more once the installed version has expired', async () => {
  const { banco, estado } = await montar({ validade: new Date(Date.now() - HORA) });
  // The state checks the validity only after an await and a subscription, so the flag may still be
  // false when montar returns.
  await vi.waitFor(() => expect(estado().bloquearAlteracoes).toBe(true));
  await expect(firstValueFrom(banco.executarFuncao('x', {}))).rejects.toThrow(
    'Operação não pode ser realizada, atualize seu aplicativo!',
  );
});

it('lets a version write that is still valid', async () => {
  const log = vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const { estado } = await montar({ validade: new Date(Date.now() + HORA) });
  // Waiting for the log proves that the check has run. The flag is false by default, so the
  // expectation below would also pass before any check.
  await vi.waitFor(() =>
    expect(log).toHaveBeenCalledWith('Versão instalada 0.17.5 válida!', expect.any(Date)),
  );
  expect(estado().bloquearAlteracoes).toBe(false);
});

describe('on a phone', () => {
  const progresso: (number | null | undefined)[] = [];
  // A plugin in memory that runs v1 and offers v2. The order of calls counts: baixar reports 60
  // through the listener that addListener has stored, and would fail without one.
  const nativa = (sucesso = true) => {
    let relatar!: (evento: { percentual: number }) => void;
    return {
      obterVersaoAtual: async () => ({ versionId: 'v1' }),
      obterVersoes: async () => ({ versoes: [{ versionId: 'v1' }] }),
      verificar: async () => ({ available: true, snapshot: 'v2', deviceId: 'd' }),
      addListener: async (_: 'progresso', ouvinte: typeof relatar) => {
        relatar = ouvinte;
        return { remove: async () => undefined };
      },
      baixar: vi.fn(async () => relatar({ percentual: 60 })),
      extrair: async () => ({ sucesso }),
    };
  };
  beforeEach(() => {
    // The array is shared by the cases, so it is emptied in place before each of them.
    progresso.length = 0;
    vi.spyOn(console, 'log').mockImplementation(() => undefined);
    // Leads the action to the phone's branch instead of the browser's.
    vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true);
  });
  afterEach(() => vi.restoreAllMocks());

  // The columns after the title are production, whether the extraction succeeds, and how many
  // questions are expected.
  it.each([
    ['gets the new version and leaves the choice to the person', true, true, 1],
    ['asks nothing when the new version is broken', true, false, 0],
    ['only looks, in a build for tests', false, true, 0],
  ])('%s', async (_, production, sucesso, perguntas) => {
    const plugin = nativa(sucesso);
    const { estado, modais, store } = await montar({}, production, plugin);
    // Subscribed before the dispatch, so that the list starts with the null from before the
    // download.
    store
      .select(VersaoAplicativoState.percentualAtualizacao)
      .subscribe((percentual) => progresso.push(percentual));
    await firstValueFrom(store.dispatch(new VerificarSugerirAtualizacao()));

    expect(estado()).toMatchObject({ versaoInstalada: 'v1', deviceId: 'd' });
    expect(store.selectSnapshot(VersaoAplicativoState.versaoDisponivel)).toBe('v2');
    expect(modais.alertas).toHaveLength(perguntas);
    expect(plugin.baixar).toHaveBeenCalledTimes(production ? 1 : 0);
    // Broken files give the same list: the percentage is cleared before the extraction, and the
    // second null from the error path is no change, so select does not emit it.
    expect(progresso).toEqual(production ? [null, 0, 60, null] : [null]);
  });
});
