import type { DestroyRef } from '@angular/core';
import { Maskito, type MaskitoOptions } from '@maskito/core';

/** Masks a text-input component in its native input, so that the caret stays where somebody corrects a digit. */
export async function mascararDigitacao(
  campo: HTMLIonInputElement,
  mascara: MaskitoOptions,
  destroyRef: DestroyRef,
): Promise<void> {
  const input = await campo.getInputElement();
  if (!input || destroyRef.destroyed) return;
  const digitacao = new Maskito(input, mascara);
  destroyRef.onDestroy(() => digitacao.destroy());
}
