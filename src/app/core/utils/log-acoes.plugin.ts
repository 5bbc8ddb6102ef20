import { Injectable } from '@angular/core';
import {
  getActionTypeFromInstance,
  type NgxsNextPluginFn,
  type NgxsPlugin,
} from '@ngxs/store/plugins';
import { tap } from 'rxjs';
import { semSegredos } from '../data/secrets';

/** These actions carry nothing but a secret: a sign-in token, a code sent by SMS. */
const ACAO_SECRETA = /token|sms/i;

/** Writes every action to the console once it is done. For development builds only. */
@Injectable()
export class LogAcoesPlugin implements NgxsPlugin {
  handle(
    estado: unknown,
    acao: { payload?: unknown },
    proximo: NgxsNextPluginFn,
  ): ReturnType<NgxsNextPluginFn> {
    return proximo(estado, acao).pipe(
      tap(() => {
        const tipo = getActionTypeFromInstance(acao) ?? '';
        const payload = ACAO_SECRETA.test(tipo) ? '' : (semSegredos(acao.payload) ?? '');
        console.log(tipo, payload);
      }),
    );
  }
}
