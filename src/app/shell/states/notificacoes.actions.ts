import type { Notificacao } from '../../core/notifications/notificacao.model';

/** The person's notifications as the server lists them, newest first. */
export class SetarNotificacoesFirestore {
  static readonly type = '[Notificacoes] Setar notificações firestore]';
  constructor(readonly payload: Notificacao[]) {}
}

/** Those that have just come as push messages. */
export class SetarNotificacoesLocais {
  static readonly type = '[Notificacoes] Setar notificações locais]';
  constructor(readonly payload: Notificacao[]) {}
}

/** Ends once the person has decided. */
export class MostrarNotificacao {
  static readonly type = '[Notificacoes] Mostrar notificação]';
  constructor(
    readonly payload: {
      notificacao: Notificacao;
      /** Ask whether to open it. */
      modalVisualizar: boolean;
      /** False only marks it as seen. */
      navegacao?: boolean;
    },
  ) {}
}
