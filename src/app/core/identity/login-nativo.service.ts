import { Injectable } from '@angular/core';
import { ReplaySubject, type Observable } from 'rxjs';

export interface VerificacaoTelefone {
  idVerificacao: string;
  /** The identity token, when the phone verifies the number without a typed code. */
  autoVerificacao$: Observable<string>;
}

/** The code of a sign-in that its user gave up. */
export const LOGIN_CANCELADO = '4201';

const carregarPlugin = () => import('@capacitor-firebase/authentication');

/** Sign-in through the phone's own plug-in, loaded on first use. */
@Injectable({ providedIn: 'root' })
export class LoginNativoService {
  /** The access token of Facebook. */
  async facebook(): Promise<string> {
    const { FirebaseAuthentication: plugin } = await carregarPlugin();
    const { credential } = await marcarCancelado(
      plugin.signInWithFacebook({ skipNativeAuth: true }),
    );
    return exigir(credential?.accessToken);
  }

  /** The identity token of Apple. */
  async apple(): Promise<string> {
    const { FirebaseAuthentication: plugin } = await carregarPlugin();
    const { credential } = await marcarCancelado(plugin.signInWithApple({ skipNativeAuth: true }));
    return exigir(credential?.idToken);
  }

  /** Sends the SMS. */
  async telefone(numero: string): Promise<VerificacaoTelefone> {
    const { FirebaseAuthentication: plugin } = await carregarPlugin();
    const autoVerificacao$ = new ReplaySubject<string>(1);
    // Those of an earlier attempt, which may still have been waiting for its SMS.
    await plugin.removeAllListeners();

    const idVerificacao = await new Promise<string>((resolve, reject) => {
      const iniciar = async () => {
        await plugin.addListener('phoneCodeSent', (envio) => resolve(envio.verificationId));
        await plugin.addListener('phoneVerificationFailed', (falha) =>
          reject(new Error(falha.message)),
        );
        await plugin.addListener('phoneVerificationCompleted', () => {
          // A number that is known on this phone is verified at once, and then no code is sent.
          resolve('');
          plugin.getIdToken().then(
            ({ token }) => autoVerificacao$.next(token),
            (erro) => autoVerificacao$.error(erro),
          );
        });
        await plugin.signInWithPhoneNumber({ phoneNumber: numero });
      };
      iniciar().catch(reject);
    });
    return { idVerificacao, autoVerificacao$ };
  }
}

async function marcarCancelado<T>(login: Promise<T>): Promise<T> {
  try {
    return await login;
  } catch (erro) {
    const mensagem = (erro as Error | null)?.message ?? '';
    throw /cancel/i.test(mensagem)
      ? Object.assign(new Error(mensagem), { code: LOGIN_CANCELADO })
      : erro;
  }
}

function exigir(token: string | undefined): string {
  if (!token) {
    throw new Error('O login não devolveu uma identificação.');
  }
  return token;
}
