/** What has the focus, also inside the framework's components. */
export function elementoFocado(): HTMLElement | undefined {
  let elemento = document.activeElement;
  while (elemento?.shadowRoot?.activeElement) elemento = elemento.shadowRoot.activeElement;
  return elemento instanceof HTMLElement ? elemento : undefined;
}

/** Without `keyboardClose` the framework leaves the focus below the dialog, not only in a field that is typed into. */
export function levarFoco(modal: HTMLIonModalElement): void {
  const atual = document.activeElement;
  if (modal.contains(atual) || atual?.matches('input, textarea')) return;
  modal.shadowRoot?.querySelector<HTMLElement>('[role=dialog]')?.focus({ preventScroll: true });
}

/** The framework forgets to when two dialogs close at the same time: screen readers would find nothing any more. */
export function devolverTela(): void {
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
