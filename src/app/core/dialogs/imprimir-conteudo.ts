/** The page's own styles keep the app in one screen's height; paper has more. */
const ESTILO = `
  html, body { height: auto; max-height: none; overflow: auto; }
  body { position: absolute; }
  ion-button { display: none; }
  [role='link']:hover, [role='button']:hover { text-decoration: none; }
`;

const ESPERA_ESTILOS_E_IMAGENS = 750;

/** Prints an element in a window of its own, with the page's styles; false when the browser refuses the window. */
export async function imprimirConteudo(elemento: Element): Promise<boolean> {
  const janela = window.open('', '_blank');
  if (!janela) return false;

  const cabeca = document.head.cloneNode(true) as HTMLHeadElement;
  cabeca.querySelectorAll('script, link[rel="modulepreload"]').forEach((no) => no.remove());
  const pagina = janela.document;
  pagina.documentElement.lang = 'pt-BR';
  pagina.documentElement.className = document.documentElement.className;
  pagina.head.innerHTML = `${cabeca.innerHTML}<style>${ESTILO}</style>`;
  pagina.body.className = 'impressao';
  pagina.body.innerHTML = elemento.innerHTML;

  await new Promise((resolve) => setTimeout(resolve, ESPERA_ESTILOS_E_IMAGENS));
  janela.print();
  janela.close();
  return true;
}
