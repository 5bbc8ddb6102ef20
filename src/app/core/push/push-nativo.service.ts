/*
 * Turns the listeners of the Capacitor Firebase Messaging plug-in into streams: subscribing
 * registers a listener, unsubscribing removes it. Each use of the plug-in goes through `carregar`,
 * which imports it on demand.
 */
import { inject, Injectable } from '@angular/core';
import type { PluginListenerHandle } from '@capacitor/core';
import type { FirebaseMessagingPlugin } from '@capacitor-firebase/messaging';
import { catchError, concat, defer, merge, Observable, of, tap } from 'rxjs';
import { PermissaoNotificacoesService } from './permissao-notificacoes.service';
import type { CanalPush } from './canal-push';

/** Pushes inside the phone app. */
@Injectable({ providedIn: 'root' })
export class PushNativoService implements CanalPush {
  private readonly permissao = inject(PermissaoNotificacoesService);

  /**
   * The current token first, then each renewed one. A failed request gives null instead of an
   * error, which would keep `concat` from ever listening for renewals.
   */
  readonly token$ = concat(
    defer(async () => (await (await carregar()).plugin.getToken()).token).pipe(
      catchError(() => of(null)),
    ),
    ouvir<string>((plugin, avisar) =>
      plugin.addListener('tokenReceived', ({ token }) => avisar(token)),
    ),
  );

  /**
   * A push that arrives vibrates for 300 ms; one that was tapped does not. Both deliver the same
   * `data`.
   */
  readonly mensagens$ = merge(
    ouvir<unknown>((plugin, avisar) =>
      plugin.addListener('notificationReceived', ({ notification }) => avisar(notification.data)),
    ).pipe(tap(() => navigator.vibrate?.(300))),
    ouvir<unknown>((plugin, avisar) =>
      plugin.addListener('notificationActionPerformed', ({ notification }) =>
        avisar(notification.data),
      ),
    ),
  );

  readonly topicos = {
    assinar: async (topic: string) => (await carregar()).plugin.subscribeToTopic({ topic }),
    cancelar: async (topic: string) => (await carregar()).plugin.unsubscribeFromTopic({ topic }),
  };

  async preparar(): Promise<boolean> {
    const { plugin } = await carregar();
    // Not awaited, so the app's own question need not wait for it. The result is true whatever the
    // user answers.
    plugin.requestPermissions().catch(() => null);
    await this.permissao.perguntar();
    return true;
  }

  async encerrar(): Promise<void> {
    // Nothing stays behind once the listeners are gone.
  }
}

/** In a record of its own: a promise would take the plug-in itself for another promise. */
async function carregar(): Promise<{ plugin: FirebaseMessagingPlugin }> {
  const { FirebaseMessaging } = await import('@capacitor-firebase/messaging');
  return { plugin: FirebaseMessaging };
}

function ouvir<T>(
  registrar: (
    plugin: FirebaseMessagingPlugin,
    avisar: (valor: T) => void,
  ) => Promise<PluginListenerHandle>,
): Observable<T> {
  return new Observable<T>((saida) => {
    const ouvinte = carregar().then(({ plugin }) =>
      registrar(plugin, (valor) => saida.next(valor)),
    );
    ouvinte.catch((erro) => console.warn('PushNativoService', erro));
    // Waits for the registration, so a listener is removed even when the reader leaves before it
    // was in place. A failed registration leaves the stream silent, without an error.
    return () => void ouvinte.then((aberto) => aberto.remove()).catch(() => null);
  });
}
