/** From the first tap, which closes a dialog, until the second one has come. */
const TOQUE_DUPLO = 350;

/** Who taps twice on a choice does not mean what stands behind the dialog. */
export function absorverSegundoToque(): void {
  const capa = document.createElement('div');
  capa.style.cssText = 'position: fixed; inset: 0; z-index: 100000';
  document.body.append(capa);
  setTimeout(() => capa.remove(), TOQUE_DUPLO);
}
