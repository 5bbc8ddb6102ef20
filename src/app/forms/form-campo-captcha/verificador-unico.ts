import { RecaptchaVerifier } from 'firebase/auth';

/** An answer counts for one sign-in: afterwards the client resets the check, which has to be solved again. */
export class VerificadorUnico extends RecaptchaVerifier {
  aoUsar?: () => void;

  override async verify(): Promise<string> {
    const resposta = await super.verify();
    this.aoUsar?.();
    return resposta;
  }
}
