import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import {
  concat,
  debounce,
  distinctUntilChanged,
  map,
  of,
  skip,
  timer,
  type Observable,
} from 'rxjs';
import { diffObjetos } from './diff-objetos';
import { compartilhar } from './fluxos';
import { converterOptionValor, isOp } from './opcoes';

const PAUSA_MUDANCA = 50;

/**
 * The values of a form control, one for each burst of changes.
 *
 * @param emitirInicial also deliver the value found at subscription
 * @param converterOp deliver plain values instead of options
 * @param compararComoOpcoes take the same choices in another order, or as plain values, for no change
 */
export function mudanca<T = unknown>(
  controle: AbstractControl | null | undefined,
  emitirInicial = false,
  converterOp = false,
  compararComoOpcoes = true,
): Observable<T> {
  if (!controle) {
    console.warn('AbstractControl inválido!');
    return of(null as T);
  }
  return concat(of(true), controle.valueChanges.pipe(map(() => false))).pipe(
    // What a screen opens with is there at once.
    debounce((inicial) => timer(inicial ? 0 : PAUSA_MUDANCA)),
    map(() => valorCompleto(controle)),
    compararComoOpcoes
      ? distinctUntilChanged((a, b) => a === b, textoComparacao)
      : distinctUntilChanged((a, b) => !diffObjetos(a, b)),
    skip(emitirInicial ? 0 : 1),
    map((valor) => (converterOp ? converterOptionValor(valor) : valor) as T),
    compartilhar(),
  );
}

/** With the fields that are disabled. */
function valorCompleto(controle: AbstractControl): unknown {
  return controle instanceof FormGroup || controle instanceof FormArray
    ? controle.getRawValue()
    : controle.value;
}

function textoComparacao(valor: unknown): string {
  return (Array.isArray(valor) ? valor : [valor])
    .map((item) => JSON.stringify(isOp(item) ? item.valor : item) ?? 'null')
    .sort()
    .join('-');
}
