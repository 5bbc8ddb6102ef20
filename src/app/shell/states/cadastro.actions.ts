import type { ResultadoUpload } from '../../core/files/upload-arquivo.actions';
import type {
  Cadastro,
  CadastroEditado,
  MudancasCadastro,
} from '../../core/identity/cadastro.model';
import type { Usuario } from '../../core/identity/usuario.model';
import type { TermosUso } from '../../platform/termos-uso.model';

/** Takes over the profile that the server has for who is signed in; null for nobody. */
export class SetarUsuario {
  static readonly type = '[Cadastro] Setar usuario]';
  constructor(readonly payload: { usuario: Cadastro | null; token: string | null }) {}
}

/** The app is under review by a store: what reviewers must not meet is hidden. */
export class SetarFlagRevisaoApple {
  static readonly type = '[Cadastro] Setar flag revisão]';
  constructor(readonly payload: boolean) {}
}

/** Opens the first step of the sign-up that the identity has not taken yet. */
export class IniciarCadastro {
  static readonly type = '[Cadastro] Iniciar o cadastro]';
  constructor(readonly payload: Usuario | null) {}
}

/** Signs in by a code that the platform itself sends. */
export class LoginTelefone {
  static readonly type = '[Cadastro] Login com telefone]';
  /** In the international form: "+5511999998888". */
  constructor(readonly payload: { telefone: string }) {}
}

export class SalvarTelefone {
  static readonly type = '[Cadastro] Salvar o telefone]';
  constructor(readonly payload: Usuario) {}
}

export class SalvarFacebook {
  static readonly type = '[Cadastro] Salvar conta Facebook]';
  constructor(readonly payload: Usuario) {}
}

export class SalvarApple {
  static readonly type = '[Cadastro] Salvar conta Apple]';
  constructor(readonly payload: Usuario) {}
}

/** What the last step of the sign-up asks for. */
export type DadosConclusao = Pick<
  CadastroEditado,
  'nome' | 'foto' | 'diaMesAniversario' | 'anoNascimento' | 'termosUso' | 'informativos'
>;

/** Makes the profile. When that failed, which is shown, `usuario` stays empty and the step can be sent again. */
export class ConcluirCadastro {
  static readonly type = '[Cadastro] Concluir cadastro]';
  constructor(readonly payload: DadosConclusao) {}
}

/** Fails towards the screen, which stays open then. */
export class AtualizarCadastro {
  static readonly type = '[Cadastro] Atualizar cadastro]';
  constructor(readonly payload: MudancasCadastro) {}
}

/** Asks once in each run of the app. */
export class SolicitarAceitacaoTermosUso {
  static readonly type = '[Cadastro] Solicitar aceitação dos termos uso]';
  constructor(readonly payload: { termos: TermosUso }) {}
}

export class SalvouImagem {
  static readonly type = '[Cadastro] Salvou uma imagem]';
  constructor(readonly payload: ResultadoUpload) {}
}

export class SalvouAnexo {
  static readonly type = '[Cadastro] Salvou um anexo]';
  constructor(readonly payload: ResultadoUpload) {}
}

/** Uses the token of an earlier registration, which the app kept before it started again. */
export class RealizarRetentativaLogin {
  static readonly type = '[Cadastro] Realizar retentativa login]';
}

/** Deletes the account and signs out. Fails towards the screen. */
export class ExcluirCadastro {
  static readonly type = '[Cadastro] Excluir Cadastro]';
}

/** Signs out, forgets everything on the device and starts the app again. The person may still say no. */
export class Deslogar {
  static readonly type = '[Cadastro] Deslogar]';
}
