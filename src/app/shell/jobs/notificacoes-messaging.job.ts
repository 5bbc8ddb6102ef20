import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { mergeMap } from 'rxjs';
import { MessagingState } from '../../core/push/messaging.state';
import type { Notificacao } from '../../core/notifications/notificacao.model';
import { SetarNotificacoesLocais } from '../states/notificacoes.actions';

/** Raises the alarm for what comes as a push message while the app is open. */
export function notificacoesMessaging() {
  const store = inject(Store);
  return store
    .select(MessagingState.mensagens)
    .pipe(
      mergeMap((mensagens) =>
        store.dispatch(new SetarNotificacoesLocais(mensagens as unknown as Notificacao[])),
      ),
    );
}
