import { InjectionToken } from '@angular/core';

/** What a row of a form offers to the control in it: the ids of its texts, for `aria-labelledby` and `aria-describedby`. */
export interface LinhaFormulario {
  readonly idRotulo: string;
  /** Without a hint there is none. */
  readonly idDica?: string | null;
}

export const LINHA_FORMULARIO = new InjectionToken<LinhaFormulario>('LINHA_FORMULARIO');
