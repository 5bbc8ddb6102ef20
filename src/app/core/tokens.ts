import { InjectionToken, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { Ambiente } from './ambiente';
import type { I18n } from './time/i18n';

/**
 * What the core asks of the floors above it: the shell provides these, the core never imports the shell. Only the first
 * three are provided by the core itself.
 */

/** A function of the whole state, as the state container takes it. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- the container's state has no type of its own
export type Seletor<T> = (estado: any) => T;

export const AMBIENTE = new InjectionToken<Ambiente>('AMBIENTE');

/** The signed-in identity, and the device record. */
export const SELETOR_USUARIO = new InjectionToken<Seletor<unknown>>('SELETOR_USUARIO');
export const SELETOR_DEVICE = new InjectionToken<Seletor<unknown>>('SELETOR_DEVICE');

/** The signed-in person's profile, of which the core reads only these fields. */
export interface PerfilUsuario {
  id: string;
  dataUltimoAcesso?: unknown;
  [campo: string]: unknown;
}
export const USUARIO_SELECTOR = new InjectionToken<Seletor<PerfilUsuario | null>>(
  'USUARIO_SELECTOR',
);
/** True while the signed-in person is being restored at start. */
export const CARREGANDO_SELECTOR = new InjectionToken<Seletor<boolean>>('CARREGANDO_SELECTOR');
export const LOGADO_SELECTOR = new InjectionToken<Seletor<boolean>>('LOGADO_SELECTOR');
/** Id of the current establishment, or null. */
export const ESTABELECIMENTO_SELECTOR = new InjectionToken<Seletor<string | null>>(
  'ESTABELECIMENTO_SELECTOR',
);
/** True once the installed version has expired: writes and function calls are refused. */
export const BLOQUEAR_BD_SELECTOR = new InjectionToken<Seletor<boolean>>('BLOQUEAR_BD_SELECTOR');
/** The last known position, or null. */
export const FN_SELETOR_LOCALIZACAO = new InjectionToken<Seletor<unknown>>(
  'FN_SELETOR_LOCALIZACAO',
);

export const FN_REPORTAR_ERROS = new InjectionToken<(erro: unknown, info?: unknown) => void>(
  'FN_REPORTAR_ERROS',
);
/** Exchanges a sign-in token for a custom token of the main project. */
export const FN_CUSTOM_TOKEN = new InjectionToken<(idToken: string) => Observable<string>>(
  'FN_CUSTOM_TOKEN',
);
/** Build the action to dispatch when an upload has ended. */
export const FN_UPLOAD_IMAGEM = new InjectionToken<(resultado: unknown) => object>(
  'FN_UPLOAD_IMAGEM',
);
export const FN_UPLOAD_ANEXO = new InjectionToken<(resultado: unknown) => object>(
  'FN_UPLOAD_ANEXO',
);
export const OBTER_DOC_FN = new InjectionToken<
  <T>(caminho: string, cache?: boolean) => Observable<T | null>
>('OBTER_DOC_FN');

export const TELA_LOGIN = new InjectionToken<string>('TELA_LOGIN');
export const TELA_INICIAL = new InjectionToken<string>('TELA_INICIAL');

/** Clock, zone and language of the app. */
export const I18N = new InjectionToken<I18n>('I18N');

/** Components that the shell places at the end of every page header (bell, account). */
export const CABECALHO_ACOES = new InjectionToken<Type<unknown>[]>('CABECALHO_ACOES');
