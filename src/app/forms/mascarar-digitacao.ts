import type { DestroyRef } from '@angular/core';
import type { InputCustomEvent } from '@ionic/core';
import { Maskito, type MaskitoElement, type MaskitoOptions } from '@maskito/core';

/** What shows nothing but zeros has no digit to correct. */
export const SO_ZEROS = /^-?[0.,:]*$/;

/** Masks an input, or the native one in a text-input component, so that the caret stays where somebody corrects a digit. */
export async function mascararDigitacao(
  campo: HTMLIonInputElement | HTMLInputElement,
  mascara: MaskitoOptions,
  destroyRef: DestroyRef,
): Promise<void> {
  const input = 'getInputElement' in campo ? await campo.getInputElement() : campo;
  if (!input || destroyRef.destroyed) return;
  const digitacao = new Maskito(input, mascara);
  destroyRef.onDestroy(() => digitacao.destroy());
}

/**
 * Who enters the field gets all of it selected, so that the first digit begins a new value. A second tap puts the caret
 * where a digit is to be corrected.
 *
 * @param anotar told of each focus and tap whether the field was entered by it
 */
export function selecionarAoEntrar(
  campo: MaskitoElement,
  anotar?: (entrou: boolean) => void,
): () => void {
  const escuta = new AbortController();
  let toqueEntrou = false;

  const aoFocar = () => {
    anotar?.(true);
    // Safari would take a press on what is selected by now for the end of the selection.
    if (!toqueEntrou) campo.select();
  };
  const aoTocar = () => {
    toqueEntrou = !campo.matches(':focus');
    // On some phones a tap on selected text only shows its handles.
    if (!toqueEntrou) campo.setSelectionRange(campo.selectionEnd, campo.selectionEnd);
  };
  // Only now the browser has put the caret where the tap was.
  const aoSoltar = ({ detail }: MouseEvent) => {
    const entrou = toqueEntrou || detail > 1;
    toqueEntrou = false;
    anotar?.(entrou);
    const arrastou = campo.selectionStart !== campo.selectionEnd;
    if (!arrastou && (entrou || SO_ZEROS.test(campo.value))) campo.select();
  };

  campo.addEventListener('focus', aoFocar, escuta);
  campo.addEventListener('pointerdown', aoTocar, escuta);
  // The component around it keeps the click to itself.
  campo.addEventListener('mouseup', aoSoltar, escuta);
  return () => escuta.abort();
}

/**
 * Whether a word, or number, is still being put together by a phone's keyboard. Its text must be left as it is until
 * then: the keyboard would write what it has so far once more beside a changed one.
 */
export const compondo = ({ detail }: InputCustomEvent): boolean =>
  (detail.event as InputEvent | undefined)?.isComposing ?? false;
