import { TestBed } from '@angular/core/testing';
import { provideStore, Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { LocalStorage } from '../../core/device/local-storage';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ModaisDeTeste } from '../../../testing/modais';
import {
  ConectarDispositivo,
  ConsultarDispositivos,
  DesconectarDispositivo,
  HabilitarModulo,
  Imprimir,
  SalvarLarguraPapel,
} from './impressora.actions';
import { ImpressoraState } from './impressora.state';
import { type DispositivoImpressora, PLUGIN_IMPRESSORA } from './plugin-impressora';

const BALCAO = { id: '00:11', nome: 'Balcão' };
const COZINHA = { id: '00:22', nome: 'Cozinha' };
/**
 * Never settles, so an action waiting on it can end only through a time limit in the code under
 * test.
 */
const SEM_RESPOSTA = () => new Promise<never>(() => undefined);
const RECUSA = async () => {
  throw new Error('socket closed');
};

/** A phone with two paired printers, of which one is switched off. */
function criarPlugin() {
  // Shared by the closures below: conectar and desconectar replace it and listarConectados reports
  // it, so the state sees the effect of its own calls.
  let conectados: DispositivoImpressora[] = [];
  return {
    listarPareados: vi.fn(async () => ({ dispositivos: [BALCAO, COZINHA] })),
    listarConectados: vi.fn(async () => ({ dispositivos: conectados })),
    conectar: vi.fn(async ({ id }: { id: string }) => {
      // Both printers are listed as paired, but connecting to COZINHA always rejects and leaves
      // the earlier connection alone.
      if (id !== BALCAO.id) throw new Error('timeout');
      conectados = [BALCAO];
    }),
    conectarAutomaticamente: vi.fn(RECUSA),
    desconectar: vi.fn(async () => {
      conectados = [];
    }),
    definirLargura: vi.fn(async () => undefined),
    imprimir: vi.fn(async () => undefined),
  };
}

describe('ImpressoraState', () => {
  // The default applies to undefined only, so montar(null) really provides a null plug-in, as in a
  // browser.
  const montar = (plugin: ReturnType<typeof criarPlugin> | null = criarPlugin()) => {
    const modais = new ModaisDeTeste();
    TestBed.configureTestingModule({
      providers: [
        provideStore([ImpressoraState], { developmentMode: true }),
        { provide: ModaisService, useValue: modais },
        { provide: PLUGIN_IMPRESSORA, useValue: plugin },
      ],
    });
    const store = TestBed.inject(Store);
    return {
      modais,
      plugin: plugin!,
      despachar: (acao: object) => firstValueFrom(store.dispatch(acao)),
      conectado: () => store.selectSnapshot(ImpressoraState.conectado),
      papel: () => store.selectSnapshot(ImpressoraState.papel),
      dispositivos: () => store.selectSnapshot(ImpressoraState.dispositivos),
      guardado: () => TestBed.inject(LocalStorage).get('impressora-dispositivo'),
    };
  };

  beforeEach(async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    vi.spyOn(console, 'warn').mockImplementation(() => undefined);
    // A separate instance will do, because the stored values live outside the object.
    await new LocalStorage().clear();
  });
  afterEach(() => vi.useRealTimers());

  it('remembers printer and paper for the next start', async () => {
    const antes = montar();
    await antes.despachar(new ConectarDispositivo(BALCAO));
    await antes.despachar(new SalvarLarguraPapel(80));
    expect(antes.conectado()).toEqual(BALCAO);

    // Drops the store but not the storage. The next montar starts with nothing connected and paper
    // 58, in the state and in a new fake plug-in, so BALCAO and 80 can only come from what was
    // stored.
    TestBed.resetTestingModule();
    const depois = montar();
    await depois.despachar(new HabilitarModulo());
    expect(depois.conectado()).toEqual(BALCAO);
    expect(depois.papel()).toBe(80);
    expect(depois.dispositivos()).toEqual([BALCAO, COZINHA]);
    expect(depois.modais.alertas).toEqual([]);

    await depois.despachar(new DesconectarDispositivo());
    expect([depois.conectado(), await depois.guardado()]).toEqual([null, null]);
  });

  it('says once that the remembered printer is out of reach, and lists the others', async () => {
    const { modais, despachar, dispositivos, conectado } = montar();
    // Stored directly, because ConectarDispositivo would fail for COZINHA and store nothing.
    await new LocalStorage().set('impressora-dispositivo', COZINHA);
    await despachar(new HabilitarModulo());
    expect(modais.alertas).toEqual([
      "Não foi possível se conectar automáticamente a Impressora Bluetooth 'Cozinha'!",
    ]);
    // The list has to arrive although the automatic connection is set to reject as well.
    expect([dispositivos().length, conectado()]).toEqual([2, null]);
  });

  it('keeps what it had when the printer refuses', async () => {
    const { modais, plugin, despachar, conectado, guardado } = montar();
    await despachar(new ConectarDispositivo(COZINHA));
    expect([conectado(), await guardado()]).toEqual([null, null]);

    await despachar(new ConectarDispositivo(BALCAO));
    // From here on disconnecting rejects before the fake forgets its printer, so state and storage
    // must both still hold BALCAO.
    plugin.desconectar.mockImplementation(RECUSA);
    await despachar(new DesconectarDispositivo());
    expect([conectado(), await guardado()]).toEqual([BALCAO, BALCAO]);
    expect(modais.erros).toEqual([
      'Não foi possível se conectar ao dispositivo Cozinha!',
      'Não foi possível se desconectar!',
    ]);
  });

  // Silence is tried on both sides of the document: without an answer to the width nothing was
  // printed, without an answer to the document it counts as printed.
  it.each([
    { caso: 'an answer', imprimiu: true },
    { caso: 'a refusal', imprimir: RECUSA, imprimiu: false },
    { caso: 'silence after the document', imprimir: SEM_RESPOSTA, imprimiu: true },
    { caso: 'silence before the document', definirLargura: SEM_RESPOSTA, imprimiu: false },
  ])('$caso: printed is $imprimiu', async ({ caso, imprimir, definirLargura, imprimiu }) => {
    const { modais, plugin, despachar } = montar();
    if (imprimir) plugin.imprimir.mockImplementation(imprimir);
    if (definirLargura) plugin.definirLargura.mockImplementation(definirLargura);
    // Has to come before the dispatch, so that timers started while printing are fake ones.
    vi.useFakeTimers();
    const acao = new Imprimir([[{ tipo: 'titulo', valor: 'Pão' }]]);
    const fim = despachar(acao);
    // Moves the clock by 3000 ms and lets promise callbacks run in between; a silent printer must
    // have been given up by then, or the next await would hang.
    await vi.advanceTimersByTimeAsync(3_000);
    await fim;
    expect(acao.imprimiu).toBe(imprimiu);
    // Silence after the document gives both results at once: imprimiu is true and one error is
    // shown.
    expect(modais.erros).toHaveLength(caso === 'an answer' ? 0 : 1);
    expect(plugin.definirLargura).toHaveBeenCalledWith({ largura: 58 });
  });

  it('says in a browser that there is no printer', async () => {
    const { modais, despachar } = montar(null);
    await despachar(new HabilitarModulo());
    await despachar(new ConsultarDispositivos());
    // Two actions but one message: HabilitarModulo stays quiet without a plug-in, and only the
    // explicit query reports it.
    expect(modais.erros).toEqual(['Recurso para integração com impressora não encontrado!']);
  });
});
