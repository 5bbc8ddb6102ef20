const FOCAVEIS =
  'input:not([disabled]), textarea:not([disabled]), select:not([disabled]), button:not([disabled]), ion-button, ion-chip, [tabindex]:not([tabindex="-1"])';

type ComponenteComFoco = HTMLElement & { setFocus?: () => Promise<void> };

/** Gives a field the focus: by the component's own means, or on the first thing in it that can take it. */
export async function focar(campo: ComponenteComFoco): Promise<void> {
  if (campo.setFocus) return campo.setFocus();
  darFoco(campo);
  if (!temFoco(campo)) {
    const interno = campo.querySelector<ComponenteComFoco>(FOCAVEIS);
    if (interno?.setFocus) await interno.setFocus();
    else if (interno) darFoco(interno);
  }
  campo.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
}

/** The framework's buttons take the focus inside. */
function darFoco(elemento: HTMLElement): void {
  (elemento.shadowRoot?.querySelector('button') ?? elemento).focus({ preventScroll: true });
}

/** Takes the focus away from a field, which closes the on-screen keyboard. */
export function desfocar(campo: HTMLElement): void {
  if (temFoco(campo)) (document.activeElement as HTMLElement).blur();
}

export const temFoco = (campo: HTMLElement): boolean => campo.contains(document.activeElement);
