import type { DestroyRef } from '@angular/core';
import type { InputCustomEvent } from '@ionic/core';
import { Maskito, type MaskitoOptions } from '@maskito/core';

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
 * Whether a word, or number, is still being put together by a phone's keyboard. Its text must be left as it is until
 * then: the keyboard would write what it has so far once more beside a changed one.
 */
export const compondo = ({ detail }: InputCustomEvent): boolean =>
  (detail.event as InputEvent | undefined)?.isComposing ?? false;
