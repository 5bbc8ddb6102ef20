/*
 * Gathers person, app, push token, project, platform and device from several states and saves them
 * as one record once they have settled. Nothing is saved before every source has emitted, nor
 * while the person or the token is missing. Saves run one after another, so the newest combination
 * is written last.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, concatMap, debounceTime, distinctUntilChanged, EMPTY, map } from 'rxjs';
import { DeviceState } from '../../core/device/device.state';
import { AuthState } from '../../core/identity/auth.state';
import { MessagingState } from '../../core/push/messaging.state';
import { NotificacoesService } from '../../core/notifications/notificacoes.service';
import { CadastroState } from '../states/cadastro.state';
import { EstabelecimentosState } from '../states/estabelecimentos.state';
import { VersaoAplicativoState } from '../states/versao-aplicativo.state';

/** Tells the server on which device the person gets the pushes of this app. */
export function tokenNotificacoes() {
  const store = inject(Store);
  const notificacoes = inject(NotificacoesService);
  // At start the sources arrive one by one, and the quiet second turns them into one save. Equal
  // combinations are skipped by comparing their JSON. A sign-out that outlasts that second counts
  // as a change, so the same person signing in again is saved again.
  return combineLatest({
    usuario: store.select(CadastroState.usuario).pipe(map((perfil) => perfil?.id)),
    estabelecimento: store.select(EstabelecimentosState.estabelecimentoAplicativo),
    token: store.select(MessagingState.token),
    projeto: store.select(AuthState.authConfig).pipe(map((config) => config?.projectId ?? null)),
    plataforma: store.select(DeviceState.device).pipe(map((device) => device.plataforma ?? null)),
    deviceId: store.select(VersaoAplicativoState.deviceId).pipe(map((id) => id ?? null)),
  }).pipe(
    debounceTime(1_000),
    distinctUntilChanged((antes, agora) => JSON.stringify(antes) === JSON.stringify(agora)),
    concatMap(({ usuario, token, ...outros }) =>
      usuario && token
        ? notificacoes.salvarTokenNotificacoes({ ...outros, usuario, token })
        : EMPTY,
    ),
  );
}
