/** The notification that a push carries; its fields are the shell's business. */
export type MensagemPush = Record<string, unknown>;

export class HabilitarNotificacoes {
  static readonly type = '[Messaging] Habilitar notificações]';
}

export class DesabilitarNotificacoes {
  static readonly type = '[Messaging] Desabilitar notificações]';
}

export class AdicionarTopico {
  static readonly type = '[Messaging] Adicionar Tópico]';
  constructor(readonly payload: string) {}
}

export class RemoverTopico {
  static readonly type = '[Messaging] Remover Tópico]';
  constructor(readonly payload: string) {}
}

export class RemoverTodosTopicos {
  static readonly type = '[Messaging] Remover todos os tópicos]';
}

/** Takes the very records that were received; equal ones remove nothing. */
export class RemoverNotificacoes {
  static readonly type = '[Messaging] Remover notificações]';
  constructor(readonly payload: MensagemPush[]) {}
}
