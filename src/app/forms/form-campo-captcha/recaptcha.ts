import type { ApplicationVerifier } from 'firebase/auth';

/** What we use of the reCAPTCHA library. */
export interface Recaptcha {
  render(elemento: HTMLElement, opcoes: OpcoesRecaptcha): number;
  reset(id: number): void;
}

export interface OpcoesRecaptcha {
  sitekey?: string;
  size: 'normal';
  theme: 'light' | 'dark';
  callback: (resposta: string) => void;
  'expired-callback': () => void;
}

type PaginaComRecaptcha = typeof globalThis & {
  grecaptcha?: Partial<Recaptcha>;
  formCampoCaptcha?: () => void;
};

const ENDERECO =
  'https://www.google.com/recaptcha/api.js?onload=formCampoCaptcha&render=explicit&hl=pt-BR';

let carregamento: Promise<Recaptcha> | undefined;

/** Loads the library on first use; the library calls `formCampoCaptcha` when it is ready. */
export function carregarRecaptcha(): Promise<Recaptcha> {
  const pagina = globalThis as PaginaComRecaptcha;
  if (pagina.grecaptcha?.render) return Promise.resolve(pagina.grecaptcha as Recaptcha);
  return (carregamento ??= new Promise((resolve, reject) => {
    const script = document.createElement('script');
    pagina.formCampoCaptcha = () => resolve(pagina.grecaptcha as Recaptcha);
    script.onerror = () => {
      script.remove();
      carregamento = undefined;
      reject(new Error('reCAPTCHA não carregado'));
    };
    script.src = ENDERECO;
    document.head.append(script);
  }));
}

/** Stands in beside the local back end: it loads nothing, and solves itself after each reset. */
export function criarRecaptchaLocal(): Recaptcha {
  let resolver: () => void;
  return {
    render(_, { callback }) {
      resolver = () => setTimeout(() => callback('captcha-local'));
      resolver();
      return 0;
    },
    reset: () => resolver(),
  };
}

/** The same for the phone sign-in, whose client also calls `_reset` after each use. */
export const VERIFICADOR_LOCAL: ApplicationVerifier & { _reset(): void } = {
  type: 'recaptcha',
  verify: async () => 'captcha-local',
  _reset: () => undefined,
};
