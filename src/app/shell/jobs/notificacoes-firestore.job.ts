import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { mergeMap, switchMap } from 'rxjs';
import { estabelecimentosDoApp } from '../notifications/estabelecimentos-do-app';
import { NotificacoesService } from '../../core/notifications/notificacoes.service';
import { SetarNotificacoesFirestore } from '../states/notificacoes.actions';

/** Keeps bell and inbox filled; an establishment's own app shows only what concerns it. */
export function notificacoesFirestore() {
  const store = inject(Store);
  const notificacoes = inject(NotificacoesService);
  return estabelecimentosDoApp().pipe(
    switchMap((ids) => notificacoes.obterNotificacoes(ids)),
    mergeMap((lista) => store.dispatch(new SetarNotificacoesFirestore(lista))),
  );
}
