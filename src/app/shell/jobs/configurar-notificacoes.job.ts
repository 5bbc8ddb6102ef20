/*
 * Reacts to the id of the loaded profile, not to its other fields: an id enables notifications and
 * adds one topic, no id disables them and removes the topics.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { concat, defer, distinctUntilChanged, map, switchMap } from 'rxjs';
import {
  AdicionarTopico,
  DesabilitarNotificacoes,
  HabilitarNotificacoes,
  RemoverTodosTopicos,
} from '../../core/push/messaging.actions';
import { perfilCarregado } from '../account/perfil-carregado';
import { EstabelecimentosState } from '../states/estabelecimentos.state';

/** Push notifications are for who is signed in, and each app of an establishment has topics of its own. */
export function configurarNotificacoes() {
  const store = inject(Store);
  return perfilCarregado().pipe(
    map((perfil) => perfil?.id),
    distinctUntilChanged(),
    switchMap((id) => {
      const doApp = store.selectSnapshot(EstabelecimentosState.estabelecimentoAplicativo) ?? '';
      // For app "salao" and person "7" the topic is "salao7"; without an establishment's app it is
      // just "7".
      const acoes = id
        ? [new HabilitarNotificacoes(), new AdicionarTopico(doApp + id)]
        : [new DesabilitarNotificacoes(), new RemoverTodosTopicos()];
      // `defer` keeps the second action back until the first has completed.
      return concat(...acoes.map((acao) => defer(() => store.dispatch(acao))));
    }),
  );
}
