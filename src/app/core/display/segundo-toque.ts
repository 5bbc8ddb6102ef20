/** From a tap until the second one of a double tap has come. */
const TOQUE_DUPLO = 500;
/** How far from the first the second one may lie, in pixels. */
const DESVIO = 40;

let toque: PointerEvent | undefined;
document.addEventListener('pointerup', (evento) => (toque = evento), true);

/**
 * To be called when something else comes to lie under the finger: another screen, a dialog, or what stood behind one. The
 * second tap of a double tap is not meant for it; a press in any other place is, and acts at once.
 */
export function absorverSegundoToque(): void {
  const resta = toque ? toque.timeStamp + TOQUE_DUPLO - performance.now() : 0;
  if (!toque || resta <= 0) return;
  const capa = document.createElement('div');
  const [left, top] = [toque.clientX - DESVIO, toque.clientY - DESVIO];
  capa.style.cssText = `position: fixed; left: ${left}px; top: ${top}px; padding: ${DESVIO}px; z-index: 100000`;
  // The field that has just got the focus keeps it.
  capa.onmousedown = (evento) => evento.preventDefault();
  document.body.append(capa);
  setTimeout(() => capa.remove(), resta);
}
