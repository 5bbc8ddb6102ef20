import type { DOMPurify } from 'dompurify';

const ELEMENTOS =
  'p span b strong a u i br h1 h2 h3 h4 ol ul li blockquote figure table thead tbody tr th td';

/** Where a numbered list goes on, and which cells of a table are one. */
const NUMEROS = ['start', 'colspan', 'rowspan'];

let limpador: Promise<DOMPurify> | undefined;

/** What is left of rich text before it is shown: plain layout, and links that open outside the app. */
export async function limparHtml(html: string | null | undefined): Promise<string> {
  limpador ??= carregarLimpador();
  limpador.catch(() => (limpador = undefined));
  return (await limpador).sanitize(html ?? '', {
    ALLOWED_TAGS: ELEMENTOS.split(' '),
    ALLOWED_ATTR: ['href', 'style', 'class', ...NUMEROS],
    // They are no addresses, which the next line asks of all others.
    ADD_URI_SAFE_ATTR: NUMEROS,
    ALLOWED_URI_REGEXP: /^(https?|mailto|tel):/i,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  });
}

async function carregarLimpador(): Promise<DOMPurify> {
  const { default: criar } = await import('dompurify');
  const purificador = criar(window);
  purificador.addHook('afterSanitizeAttributes', (elemento) => {
    if (carregaAlgo(elemento as HTMLElement)) elemento.removeAttribute('style');
    if (elemento.nodeName !== 'A') {
      elemento.removeAttribute('href');
    } else if (elemento.hasAttribute('href')) {
      elemento.setAttribute('target', '_system');
      // Without it the opened page could send the app's own window elsewhere.
      elemento.setAttribute('rel', 'noopener');
    }
  });
  return purificador;
}

/** A style may paint and measure, but load nothing: the address of a picture would tell who reads the text. */
function carregaAlgo({ style }: HTMLElement): boolean {
  return [...style].some((nome) => {
    const valor = style.getPropertyValue(nome).replace(/\b(rgba?|hsla?|calc)\(/g, '');
    return nome.startsWith('--') || valor.includes('(');
  });
}
