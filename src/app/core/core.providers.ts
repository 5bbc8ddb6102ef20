/*
 * Turns an environment record into the core's providers: settings and selectors under tokens, the
 * states, and the work to be started with the app. The identity is initialised with the Firebase
 * app while Angular starts, and the start does not wait for it.
 */
import {
  ErrorHandler,
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
  type Provider,
} from '@angular/core';
import { provideStates } from '@ngxs/store';
import type { Ambiente } from './ambiente';
import { Firebase } from './data/firebase';
import { DeviceState } from './device/device.state';
import { conferirEspaco } from './device/espaco';
import { InternetState } from './device/internet.state';
import { ErrosService } from './errors/erros.service';
import { ReportarErros } from './errors/reportar-erros.state';
import { UploadArquivoState } from './files/upload-arquivo.state';
import { AuthService } from './identity/auth.service';
import { AuthState } from './identity/auth.state';
import { NavegacaoState } from './navigation/navegacao.state';
import { MessagingState } from './push/messaging.state';
import { AMBIENTE, SELETOR_DEVICE, SELETOR_USUARIO } from './tokens';

/** The core's states, clients and settings. Comes after `provideStore`. */
export function provideCore(ambiente: Ambiente): EnvironmentProviders {
  // Outside production the list is empty and Angular's own handler stays in place. With
  // useExisting the handler is the same ErrosService instance that others inject.
  const erros: Provider[] = ambiente.production
    ? [{ provide: ErrorHandler, useExisting: ErrosService }]
    : [];
  return makeEnvironmentProviders([
    { provide: AMBIENTE, useValue: ambiente },
    { provide: SELETOR_USUARIO, useValue: AuthState.usuario },
    { provide: SELETOR_DEVICE, useValue: DeviceState.device },
    erros,
    provideAppInitializer(() => {
      // Started, not awaited: the first screen waits for the identity where it needs it.
      void inject(AuthService).inicializar(inject(Firebase).app);
      // Runs beside the start as well; its result is not used here.
      void conferirEspaco();
    }),
    provideStates([
      InternetState,
      NavegacaoState,
      AuthState,
      DeviceState,
      ReportarErros,
      MessagingState,
      UploadArquivoState,
    ]),
  ]);
}
