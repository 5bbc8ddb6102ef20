/** Screens ask for a move with these; only `NavegacaoState` drives the router. */

export class NavegarPara {
  static readonly type = '[Lib/Navegação] Navegar para]';

  /**
   * @param payload.nivel place of the new screen in the history: 1 makes it the only one, 2 leaves the first below it,
   *   -1 puts it in place of the current screen, -2 in place of the last two. Without it the screen comes on top.
   * @param payload.desvio leads on from a screen that was refused, ahead of what the user has asked for since
   */
  constructor(readonly payload: { caminho: string; nivel?: number; desvio?: boolean }) {}
}

export class NavegarParaTelaInicial {
  static readonly type = '[Lib/Navegação] Navegar p/ tela inicial]';
}

export class NavegarParaTelaLogin {
  static readonly type = '[Lib/Navegação] Navegar p/ tela login]';
  constructor(readonly payload: { nivel?: number } = { nivel: 1 }) {}
}

export class VoltarParaTelaAnterior {
  static readonly type = '[Lib/Navegação] Voltar p/ tela anterior]';
}

/** Every dialog tells when it opens and when it has closed. */
export class ModalAdicionado {
  static readonly type = '[Lib/Navegação] Modal adicionado]';
}

export class ModalRemovido {
  static readonly type = '[Lib/Navegação] Modal removido]';
}

/** Opens an address outside the app: a web page, a phone call, a chat. */
export class AbrirEnderecoUrl {
  static readonly type = '[Lib/Navegação] Abrir Endereco URL]';
  constructor(readonly payload: { url: string }) {}
}
