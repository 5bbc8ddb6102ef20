/** What is typed into. */
const ENTRADAS = ['input', 'textarea']
  .map((nome) => `${nome}:not([disabled], [tabindex="-1"], [type=file], [type=hidden])`)
  .join();
const FOCAVEIS = `${ENTRADAS}, select:not([disabled]), button:not([disabled]), ion-button, ion-chip, [tabindex]:not([tabindex="-1"])`;

/** Above and below a row that somebody is led to, as in `forms.css`. */
const MARGENS = 104;

type ComponenteComFoco = HTMLElement & { setFocus?: () => Promise<void> };

/** Gives a field the focus: by the component's own means, or where it is typed into, or on its first button. */
export async function focar(
  campo: ComponenteComFoco,
  block: ScrollLogicalPosition = 'nearest',
): Promise<void> {
  if (campo.setFocus) await campo.setFocus();
  else darFoco(campo);
  if (!temFoco(campo)) {
    const interno =
      campo.querySelector<ComponenteComFoco>(ENTRADAS) ??
      campo.querySelector<ComponenteComFoco>(FOCAVEIS);
    if (interno?.setFocus) await interno.setFocus();
    else if (interno) darFoco(interno);
  }
  // With its label, and the error that shows again once the field is left.
  const linha =
    campo.querySelector<HTMLElement>('.form-campo-formulario-erro') ??
    campo.closest<HTMLElement>('form-linha') ??
    campo;
  const tela = linha.closest('ion-content')?.clientHeight ?? innerHeight;
  // The error stands at its end: of a row that is longer than the screen, this must be seen.
  const longa = block === 'center' && linha.offsetHeight + MARGENS > tela;
  linha.scrollIntoView({ block: longa ? 'end' : block, behavior: 'smooth' });
}

/** The next place to type in within the same field, as from day to month; nothing after the last. */
export function entradaVizinha(campo: HTMLElement, atual: Element, voltar: boolean) {
  const entradas = [...campo.querySelectorAll<HTMLElement>(ENTRADAS)];
  return entradas[entradas.indexOf(atual as HTMLElement) + (voltar ? -1 : 1)];
}

/** A field that nobody can type into now. */
export const desativado = (campo: HTMLElement): boolean =>
  campo.matches(':disabled') ||
  (!!campo.querySelector('input:disabled, textarea:disabled') && !campo.querySelector(ENTRADAS));

/** The framework's buttons take the focus inside. */
function darFoco(elemento: HTMLElement): void {
  (elemento.shadowRoot?.querySelector('button') ?? elemento).focus({ preventScroll: true });
}

/** Takes the focus away from a field, which closes the on-screen keyboard. */
export function desfocar(campo: HTMLElement): void {
  if (temFoco(campo)) (document.activeElement as HTMLElement).blur();
}

export const temFoco = (campo: HTMLElement): boolean => campo.contains(document.activeElement);

/** In a dialog on top, which the field opened to choose from: the person has not left the field. */
export function focoEmDialogoAcima(campo: HTMLElement): boolean {
  const dialogo = document.activeElement?.closest('ion-modal, ion-popover, ion-alert');
  return !!dialogo && !dialogo.contains(campo);
}
