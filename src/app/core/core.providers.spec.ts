/*
 * Checks the core's wiring by its effects: the device state that fills after the start, the
 * reports of errors that reach the database, and the error handler that depends on the
 * environment. Each test builds the core with montarNucleo and spies on
 * FirestoreService.setarValor or on the report function to see what gets out.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { ambienteDeTeste } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { FirestoreService } from './data/firestore.service';
import { DeviceState } from './device/device.state';
import { ModaisService } from './dialogs/modais.service';
import { ReportarOcorrencia } from './errors/reportar-erros.actions';
import { FN_REPORTAR_ERROS } from './tokens';

const emProducao = () => ambienteDeTeste({ production: true });

afterEach(() => vi.restoreAllMocks());

it('starts with the real dialogs, and knows the device', async () => {
  const { store } = montarNucleo({
    providers: [{ provide: ModaisService, useClass: ModaisService }],
  });
  // The state starts empty and is filled asynchronously, hence the wait after this line.
  expect(store.selectSnapshot(DeviceState.device)).toEqual({});
  await vi.waitFor(() =>
    expect(store.selectSnapshot(DeviceState.device)).toMatchObject({
      pacote: null,
      plataforma: 'web',
      versao: '0.17.5',
      uuid: expect.any(String),
    }),
  );
});

it('writes the first occurrence of a place, without the identity token', async () => {
  const { entrar, store } = montarNucleo({ ambiente: emProducao() });
  await entrar();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const escritas = vi.spyOn(TestBed.inject(FirestoreService), 'setarValor');
  const reportar = (local: string, erro: unknown, horario?: Date) =>
    firstValueFrom(store.dispatch(new ReportarOcorrencia({ local, erro, horario })));

  // Of these four reports three are written: the second names place A again within moments and is
  // dropped, B is a place of its own, and A counts anew with a time 16 minutes ahead.
  await reportar('A', new TypeError('x'));
  await reportar('A', 'again');
  await reportar('B', 'y');
  await reportar('A', 'later', new Date(Date.now() + 16 * 60_000));

  const registros = escritas.mock.calls.map(([, registro]) => registro as never);
  expect(registros).toMatchObject([
    { ocorrencia: { local: 'A', erro: { message: 'x', stack: expect.any(String) } }, url: '/' },
    { ocorrencia: { local: 'B', erro: 'y' }, usuario: { tipo: 'telefone' } },
    { ocorrencia: { local: 'A', erro: 'later' } },
  ]);
  expect(escritas.mock.calls[0][0]).toMatch(/^erros\/0\.17\.5\/ocorrencias\/\w{20}$/);
  // toMatchObject tolerates extra fields, so the absence of the token needs a search through the
  // whole text.
  expect(JSON.stringify(registros)).not.toContain('"token"');
  // Lets the writes end inside this test instead of running into the next one.
  await Promise.all(escritas.mock.results.map(({ value }) => value));
});

it('hands uncaught errors to the report in production, and writes nothing elsewhere', async () => {
  const reportar = vi.fn();
  montarNucleo({
    ambiente: emProducao(),
    providers: [{ provide: FN_REPORTAR_ERROS, useValue: reportar }],
  });
  const erro = new Error('x');
  TestBed.inject(ErrorHandler).handleError(erro);
  expect(reportar).toHaveBeenCalledWith(erro, { origem: 'ErrosService.handleError' });

  // The providers of a test module are fixed once it is used, so the second environment needs a
  // new one.
  TestBed.resetTestingModule();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { store } = montarNucleo();
  const escritas = vi.spyOn(TestBed.inject(FirestoreService), 'setarValor');
  await firstValueFrom(store.dispatch(new ReportarOcorrencia({ local: 'A', erro })));
  expect(escritas).not.toHaveBeenCalled();
});
