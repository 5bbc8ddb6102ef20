/** Looks for a newer version, gets it and offers it. */
export class VerificarSugerirAtualizacao {
  static readonly type = '[Versao Aplicativo] Verificar e sugerir atualização]';
}
