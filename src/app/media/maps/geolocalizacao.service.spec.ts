/*
 * Checks the location service against a made-up device, a made-up key and a clock the tests move
 * by hand. Each test builds its own service with just the device methods it needs, then looks at
 * the answer: a point, or null for refusals, errors and delays. The network lookup replaces the
 * global fetch, and the distance is compared with known values.
 */
import { TestBed } from '@angular/core/testing';
import { AMBIENTE } from '../../core/tokens';
import { Geolocalizacao } from './geolocalizacao.service';
import { PosicaoAparelho } from './posicao-aparelho.service';

const AQUI = { latitude: -30, longitude: -51 };
/**
 * Never settles, so only the service's own time limit can end the wait.
 */
const NUNCA = new Promise<never>(() => undefined);
/**
 * A function, so the rejection arises when it is called; a promise rejected in advance could be
 * reported as unhandled.
 */
const falhar = () => Promise.reject(new Error('recusado'));

describe('Where the user is', () => {
  const criar = (aparelho: Partial<PosicaoAparelho>) => {
    TestBed.configureTestingModule({
      providers: [
        { provide: PosicaoAparelho, useValue: aparelho },
        { provide: AMBIENTE, useValue: { googleApiKey: 'chave' } },
      ],
    });
    return TestBed.inject(Geolocalizacao);
  };
  const permitido = { permitida: async () => true };
  // Returns a function, so the delay starts with the reading. The last argument of setTimeout is
  // what resolve receives.
  const depois = (tempo: number) => () =>
    new Promise<typeof AQUI>((resolve) => setTimeout(resolve, tempo, AQUI));

  // The fake clock must be in place before the service sets its time limit, or the tests would
  // really wait.
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  // The limit is 5,000 ms: an answer after 4,900 counts, one after 6,000 is given up as null. A
  // failed permission check counts as a refusal, even though the position could be read at once.
  it.each([
    ['in time', { ...permitido, ler: depois(4_900) }, AQUI],
    ['too late', { ...permitido, ler: depois(6_000) }, null],
    ['with an error', { ...permitido, ler: falhar }, null],
    ['without the permission', { permitida: async () => false, ler: depois(0) }, null],
    ['nothing about the permission', { permitida: falhar, ler: depois(0) }, null],
  ])('takes the position of a device that answers %s', async (_, aparelho, esperada) => {
    const lida = criar(aparelho).obterLocalizacaoDispositivo();
    // The async variant lets pending promises run between timers; the limit is set only after the
    // permission check has resolved.
    await vi.advanceTimersByTimeAsync(5_000);
    expect(await lida).toEqual(esperada);
  });

  it('asks for the permission only when it is missing, and goes on without an answer', async () => {
    const pedirPermissao = vi.fn(() => NUNCA);
    // The device reads this variable at each call, so changing it below changes its answer.
    let permitida = true;
    const geo = criar({ permitida: async () => permitida, pedirPermissao });
    await geo.solicitarPermissaoLocalizacao();
    expect(pedirPermissao).not.toHaveBeenCalled();

    permitida = false;
    const fim = geo.solicitarPermissaoLocalizacao();
    await vi.advanceTimersByTimeAsync(5_000);
    await fim;
    expect(pedirPermissao).toHaveBeenCalledOnce();
  });

  // An empty body makes reading the coordinates throw, which ends in null; a latitude sent as text
  // is refused, not converted.
  it.each([
    ['a point', { location: { lat: -30, lng: -51 } }, AQUI],
    ['no point', {}, null],
    ['a text', { location: { lat: '-30', lng: -51 } }, null],
  ])('reads %s from the network address', async (_, corpo, esperada) => {
    vi.useRealTimers();
    const fetch = vi.fn(async () => Response.json(corpo));
    vi.stubGlobal('fetch', fetch);
    expect(await criar({}).obterLocalizacaoPorGeoIp()).toEqual(esperada);
    // The mock is declared without parameters, so its recorded arguments need the cast.
    const [url, { body }] = fetch.mock.calls[0] as unknown as [string, { body: string }];
    expect(url).toContain('/geolocation/v1/geolocate?key=chave');
    expect(JSON.parse(body)).toEqual({ considerIp: true });
  });

  it('puts the nearer of two places first', () => {
    const geo = criar({});
    const ate = (latitude: number, longitude: number) =>
      geo.distancia(AQUI, { latitude, longitude });
    // Degrees of longitude are shorter here than those of latitude.
    expect(ate(-30, -52)).toBeLessThan(ate(-31, -51));
    // One degree of latitude is 6,371 × π / 180, about 111.19 km; a degree of longitude at 30°
    // south is only about 96.3 km.
    expect(ate(-31, -51)).toBeCloseTo(111.2, 1);
    expect(geo.distancia(AQUI, null)).toBeNaN();
  });
});
