/*
 * Runs the establishment state against a cleared device store and a stubbed geolocation, and
 * checks which establishment wins, when the app restarts and how old a position may get. Each test
 * goes through montar, which fills the store, starts the state and waits until it has loaded.
 * Actions are then sent through the store and the outcome is read from selectors, the device store
 * or the spies. The host page's settings are globals, set up before each test and deleted
 * afterwards. Restarting is replaced by a spy, so the running state stays in place after a pin
 * changes.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { LocalStorage } from '../../core/device/local-storage';
import { AuthState } from '../../core/identity/auth.state';
import type { Localizacao } from '../../core/location/endereco.model';
import { Geolocalizacao } from '../../media/maps/geolocalizacao.service';
import {
  BuscarEstabelecimentoDominio,
  ConsultarLocalizacaoUsuario,
  SetarCidadeAtual,
  SetarCidadeLocalizacao,
  SetarDataSolicitacaoPermissaoLocalizacao,
  SetarEstabelecimentoAtual,
  SetarEstabelecimentoFilial,
  SetarEstabelecimentoPacote,
  SetarEstabelecimentoTarvo,
} from './estabelecimentos.actions';
import { EstabelecimentosState } from './estabelecimentos.state';

/**
 * The host page passes its settings as globals, so a test that needs a fixed establishment must
 * write it here before montar.
 */
const pagina = globalThis as Record<string, unknown>;
const GRAMADO = { valor: 'gramado', label: 'Gramado' };
const PONTO = { latitude: -29.37, longitude: -50.87 };
const MINUTO = 60_000;
/**
 * The table of positions calls this while tests are being collected, so ages grow slightly before
 * the test runs. HA(29) has about a minute left before the 30 minute limit.
 */
const HA = (minutos: number) => new Date(Date.now() - minutos * MINUTO);

/**
 * The geolocation stubs read this object when they are called, so a test can change the answers
 * after the state has started.
 */
const posicao = { aparelho: null as Localizacao | null, rede: null as Localizacao | null };

/** Starts the state with what the device has kept. */
async function montar(guardado: Record<string, unknown> = {}) {
  const local = new LocalStorage();
  // Clearing and filling come before montarNucleo, because the state reads the store once, while
  // it starts.
  await local.clear();
  for (const [chave, valor] of Object.entries(guardado)) await local.set(chave, valor);
  const geo = {
    obterLocalizacaoDispositivo: vi.fn(async () => posicao.aparelho),
    obterLocalizacaoPorGeoIp: vi.fn(async () => posicao.rede),
  };
  const { store, ambiente } = montarNucleo({
    estados: [EstabelecimentosState],
    providers: [{ provide: Geolocalizacao, useValue: geo }],
  });
  // The start is asynchronous. An action sent before it ends could have its result overwritten by
  // the values read from the device.
  await firstValueFrom(store.select(EstabelecimentosState.carregou).pipe(filter(Boolean)));
  return {
    ambiente,
    geo,
    local,
    store,
    // The promise settles when the action's handler has finished, asynchronous ones included, so
    // the state can be checked right after it.
    enviar: (acao: object) => firstValueFrom(store.dispatch(acao)),
    /** App's establishment, current one, pinned. */
    vinculo: () =>
      [
        store.selectSnapshot(EstabelecimentosState.estabelecimentoAplicativo),
        store.selectSnapshot(EstabelecimentosState.estabelecimento),
        store.selectSnapshot(EstabelecimentosState.estabelecimentoTarvo),
      ].join(),
  };
}

/**
 * Replaced on the prototype, so it holds for the instance that each montar creates. The cast is
 * needed because the method is protected.
 */
const recarregar = vi
  .spyOn(EstabelecimentosState.prototype as unknown as { recarregar(): void }, 'recarregar')
  .mockImplementation(() => undefined);

beforeEach(() => {
  recarregar.mockClear();
  Object.assign(posicao, { aparelho: null, rede: null });
  pagina['ESTABELECIMENTOS'] = {
    base: { pacote: 'base', id: '', projeto: 'principal' },
    salao: { pacote: 'salao', id: 'salao', coresDesign: ':root { --cor: 1 }', projeto: 'outro' },
  };
  pagina['AUTH'] = { outro: { apiKey: 'chave', projectId: 'outro' } };
});
afterEach(() => {
  for (const global of ['ESTABELECIMENTO', 'ESTABELECIMENTOS', 'AUTH']) delete pagina[global];
});

const FIXADO = { ESTABELECIMENTO_TARVO: 'clinica' };

// Columns: what the device keeps, the page's fixed establishment, the action sent, and the
// expected app, current and pinned values; null joins as an empty text. With the pin clinica and
// the package salao, the start binds clinica, the package then replaces both ids, and the pinned
// flag stays: salao,salao,true. The name toString exists on every plain object, so it checks that
// inherited properties do not pass for a package.
it.each<[string, Record<string, unknown>, string | null, object | null, string]>([
  ['nothing: the open app', {}, null, null, ',,false'],
  ["the user's pin", FIXADO, null, null, 'clinica,clinica,true'],
  ["the page's own, whatever is pinned", FIXADO, 'bistro', null, 'bistro,bistro,false'],
  [
    'an installed app, over the pin',
    FIXADO,
    null,
    new SetarEstabelecimentoPacote('salao'),
    'salao,salao,true',
  ],
  [
    'the open app installed, which keeps the pin',
    FIXADO,
    null,
    new SetarEstabelecimentoPacote('base'),
    'clinica,clinica,true',
  ],
  ['a package that nobody knows', {}, null, new SetarEstabelecimentoPacote('toString'), ',,false'],
  [
    'its own web address',
    {},
    null,
    new BuscarEstabelecimentoDominio('bistro.example'),
    'bistro,bistro,false',
  ],
  [
    'a web address that nobody has',
    {},
    null,
    new BuscarEstabelecimentoDominio('x.example'),
    ',,false',
  ],
  [
    'a pin, over the web address',
    FIXADO,
    null,
    new BuscarEstabelecimentoDominio('bistro.example'),
    'clinica,clinica,true',
  ],
])('belongs to an establishment by %s', async (_nome, guardado, fixo, acao, vinculo) => {
  // Has to precede montar, since the state asks for the fixed establishment during its start.
  if (fixo) pagina['ESTABELECIMENTO'] = fixo;
  const app = await montar(guardado);
  // The backend belongs to the started app, hence seeding after montar. The domain is looked up
  // when the action arrives, so this is early enough.
  await semear(app.ambiente, {
    '/estabelecimentos/bistro': { nome: 'Bistrô', admin: { dominio: 'bistro.example' } },
  });
  if (acao) await app.enviar(acao);
  expect(app.vinculo()).toBe(vinculo);
});

it('takes colours and sign-in project from the installed app', async () => {
  const { enviar, store } = await montar();
  const tema = () => document.head.querySelector('style:last-of-type')?.textContent;
  await enviar(new SetarEstabelecimentoPacote('salao'));
  expect(tema()).toBe(':root { --cor: 1 }');
  expect(store.selectSnapshot(AuthState.authConfig)?.projectId).toBe('outro');
  // This package lists no colours, and the ones of the package before must not linger.
  await enviar(new SetarEstabelecimentoPacote('base'));
  expect(tema()).toBe('');
});

it('shows one establishment after the other in the open app', async () => {
  const aberto = await montar();
  await aberto.enviar(new SetarEstabelecimentoAtual('salao'));
  expect(aberto.vinculo()).toBe(',salao,false');
  await aberto.enviar(new SetarEstabelecimentoAtual(''));
  expect(aberto.vinculo()).toBe(',,false');
});

it('leaves an app of its own only for a branch', async () => {
  const proprio = await montar(FIXADO);
  // The app is bound to clinica, so this action is ignored. The branch action skips that check and
  // moves the current establishment, while the app's own stays clinica.
  await proprio.enviar(new SetarEstabelecimentoAtual('salao'));
  expect(proprio.vinculo()).toBe('clinica,clinica,true');
  await proprio.enviar(new SetarEstabelecimentoFilial('clinica-2'));
  expect(proprio.vinculo()).toBe('clinica,clinica-2,true');
});

it('starts again when the pin changes', async () => {
  const { enviar, local } = await montar(FIXADO);
  // The app already belongs to clinica, so nothing is stored and nothing restarts.
  await enviar(new SetarEstabelecimentoTarvo('clinica'));
  expect(recarregar).not.toHaveBeenCalled();
  await enviar(new SetarEstabelecimentoTarvo(null));
  expect(recarregar).toHaveBeenLastCalledWith(undefined);
  expect(await local.get('ESTABELECIMENTO_TARVO')).toBeNull();
  // With the restart mocked, the state is still bound to clinica. The new id differs both from
  // that and from the pin found at the start, so it goes through.
  await enviar(new SetarEstabelecimentoTarvo('salao', '/e/salao/clientes'));
  expect(recarregar).toHaveBeenLastCalledWith('/e/salao/clientes');
});

it('does not start again and again for a pin that something stronger has beaten', async () => {
  const instalado = await montar(FIXADO);
  await instalado.enviar(new SetarEstabelecimentoPacote('salao'));
  // The app now belongs to salao, so clinica looks like a change. It equals the pin found at the
  // start, though, and that stops it.
  await instalado.enviar(new SetarEstabelecimentoTarvo('clinica', '/e/clinica/a'));

  // A second start in the same test needs a new injector. This one finds an empty device store, so
  // it is the page's establishment alone that stops the pin.
  TestBed.resetTestingModule();
  pagina['ESTABELECIMENTO'] = 'bistro';
  const daPagina = await montar();
  await daPagina.enviar(new SetarEstabelecimentoTarvo('clinica', '/e/clinica/a'));
  expect(recarregar).not.toHaveBeenCalled();
});

// The device is asked after 30 minutes, the network after three days and only when the device
// gives nothing. At two days without a device answer neither yields a position, so the old one
// stays.
it.each([
  ['29 minutes old stays', HA(29), PONTO, null, 'none'],
  ['31 minutes old is read again', HA(31), PONTO, null, 'device'],
  [
    'days old and not readable here comes from the network',
    HA(4 * 24 * 60),
    null,
    PONTO,
    'network',
  ],
  ['two days old is good enough when the device gives none', HA(2 * 24 * 60), null, PONTO, 'none'],
])('a position %s', async (_nome, data, aparelho, rede, de) => {
  const antiga = { latitude: 1, longitude: 1 };
  const guardada = { data, coords: antiga, cidade: GRAMADO };
  const { enviar, store, geo } = await montar({ LOCALIZACAO_TARVO: guardada });
  Object.assign(posicao, { aparelho, rede });
  await enviar(new ConsultarLocalizacaoUsuario());
  const atual = store.selectSnapshot(EstabelecimentosState.localicacao);
  expect(atual).toEqual(de === 'none' ? antiga : PONTO);
  expect(geo.obterLocalizacaoPorGeoIp).toHaveBeenCalledTimes(de === 'network' ? 1 : 0);
  // The nearest city belongs to the position.
  const cidade = store.selectSnapshot(EstabelecimentosState.cidadeLocalizacao);
  // A new position replaces the whole stored entry, and the city found for the old one goes with
  // it.
  expect(cidade).toEqual(de === 'none' ? GRAMADO : null);
});

it('remembers the question, the place and the chosen city', async () => {
  const { enviar, store, local } = await montar();
  const cidade = () => store.selectSnapshot(EstabelecimentosState.cidadeSelecionada)?.valor;

  // There is no location entry yet to attach a city to, so this has no effect. Noting the question
  // creates the entry, and the same action then works.
  await enviar(new SetarCidadeLocalizacao(GRAMADO));
  expect(cidade()).toBeUndefined();
  await enviar(new SetarDataSolicitacaoPermissaoLocalizacao());
  await enviar(new SetarCidadeLocalizacao(GRAMADO));
  expect(cidade()).toBe('gramado');
  await enviar(new SetarCidadeAtual({ valor: 'canela', label: 'Canela' }));
  expect(cidade()).toBe('canela');
  // Dropping the choice uncovers the nearest city again, which was kept in the location entry all
  // along.
  await enviar(new SetarCidadeAtual(null));
  expect(cidade()).toBe('gramado');

  expect(await local.get('CIDADE_TARVO')).toBeNull();
  const guardada = await local.get<{ data: Date }>('LOCALIZACAO_TARVO');
  // The entry keeps the date of the question although no position was ever read, and adding the
  // city has not touched it.
  expect(guardada).toMatchObject({ coords: null, cidade: GRAMADO });
  expect(guardada?.data).toBeInstanceOf(Date);
});
