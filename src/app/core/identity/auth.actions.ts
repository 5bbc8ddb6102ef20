import type { FirebaseOptions } from 'firebase/app';
import type { ApplicationVerifier } from 'firebase/auth';

/** The web configuration of the project in which a tenant's phone numbers are verified. */
export type ProjetoFirebase = FirebaseOptions & { projectId: string };

export interface OpcoesLogin {
  /** Puts the identity into `atualizar` and leaves `usuario` as it is. */
  atualizar?: boolean;
}

export interface OpcoesLoginTelefone extends OpcoesLogin {
  /** In the international form: "+5511999998888". */
  numero: string;
  /** The solved captcha; none in the native shell. */
  captcha?: ApplicationVerifier | null;
  /** The screen has its own code field and dispatches `ValidarCodigoSms`. */
  etapas?: boolean;
}

export class SetarAuthConfig {
  static readonly type = '[Firebase/Auth] Setar configuração firebase p/ autenticação]';
  constructor(readonly payload: ProjetoFirebase) {}
}

/** Renews the identity token. */
export class AtualizarAutenticacao {
  static readonly type = '[Firebase/Auth] Atualizar autenticação]';
}

export class LoginComFacebook {
  static readonly type = '[Firebase/Auth] Login com Facebook]';
  constructor(readonly payload: OpcoesLogin = {}) {}
}

export class LoginComApple {
  static readonly type = '[Firebase/Auth] Login com Apple]';
  constructor(readonly payload: OpcoesLogin = {}) {}
}

export class LoginComTelefone {
  static readonly type = '[Firebase/Auth] Login com Telefone]';
  constructor(readonly payload: OpcoesLoginTelefone) {}
}

export class ValidarCodigoSms {
  static readonly type = '[Firebase/Auth] Validar Codigo SMS]';
  constructor(readonly payload: string) {}
}

/** Signs in with a custom token of the main project. */
export class LoginComToken {
  static readonly type = '[Firebase/Auth] Login com Token]';
  constructor(readonly payload: string) {}
}

export class Deslogar {
  static readonly type = '[Firebase/Auth] Deslogar]';
}
