/** What Ionic calls the parts of its text inputs and search bars; there is no setting for it. */
const NOMES = { reset: 'Limpar', 'search text': 'Buscar' };

/** Names these parts in Portuguese for people who do not see them, also those that come while the page is used. */
export function traduzirNomes(pagina: HTMLElement): void {
  const traduzir = () => {
    for (const [nome, traducao] of Object.entries(NOMES)) {
      for (const parte of pagina.querySelectorAll(`[aria-label="${nome}"]`)) {
        parte.setAttribute('aria-label', traducao);
      }
    }
  };
  traduzir();
  new MutationObserver(traduzir).observe(pagina, { childList: true, subtree: true });
}
