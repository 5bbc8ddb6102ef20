import { inject, Injectable } from '@angular/core';
import type { Messaging } from 'firebase/messaging';
import { catchError, defer, EMPTY, Observable } from 'rxjs';
import { Firebase } from '../data/firebase';
import { AMBIENTE } from '../tokens';
import type { CanalPush } from './canal-push';

/** Pushes in a browser. They need a safe address and the web-push key of the project. */
@Injectable({ providedIn: 'root' })
export class PushWebService implements CanalPush {
  private readonly ambiente = inject(AMBIENTE);
  private readonly app = inject(Firebase).app;
  private tokenPedido = false;

  /** Asked for once in the life of a page: disabling removes the worker that the token belongs to. */
  readonly token$ = defer(() => {
    if (this.tokenPedido) {
      return EMPTY;
    }
    this.tokenPedido = true;
    return this.pedirToken();
  }).pipe(
    catchError((erro) => {
      console.warn('Messaging.tokenChanges', erro);
      return EMPTY;
    }),
  );

  /** Messages that arrive while the page is open; the worker shows the others. */
  readonly mensagens$ = new Observable<unknown>((saida) => {
    const parar = this.abrir().then(async (messaging) => {
      const { onMessage } = await import('firebase/messaging');
      return onMessage(messaging, ({ data }) => saida.next(data));
    });
    parar.catch((erro) => saida.error(erro));
    return () => void parar.then((encerrar) => encerrar()).catch(() => null);
  });

  async preparar(): Promise<boolean> {
    const seguro = location.protocol === 'https:' || location.hostname === 'localhost';
    if (!seguro || !this.ambiente.firebaseWebPush || !('Notification' in window)) {
      return false;
    }
    await Notification.requestPermission();
    const { isSupported } = await import('firebase/messaging');
    return isSupported();
  }

  async encerrar(): Promise<void> {
    for (const registro of (await navigator.serviceWorker?.getRegistrations()) ?? []) {
      await registro.unregister();
    }
  }

  private async abrir(): Promise<Messaging> {
    return (await import('firebase/messaging')).getMessaging(this.app);
  }

  private async pedirToken(): Promise<string> {
    const { getToken } = await import('firebase/messaging');
    // The worker has no settings of its own: it takes the page's.
    const config = new URLSearchParams({ config: JSON.stringify(this.ambiente.firebase) });
    return getToken(await this.abrir(), {
      vapidKey: this.ambiente.firebaseWebPush,
      serviceWorkerRegistration: await navigator.serviceWorker.register(
        `/firebase-messaging-sw.js?${config}`,
        { scope: '/firebase-cloud-messaging-push-scope' },
      ),
    });
  }
}
