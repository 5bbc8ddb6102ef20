import { type AbstractControl, type ValidatorFn, Validators } from '@angular/forms';

/** For a field that has to be filled in, by these rules, only while another has a certain value. */
export function exigir(campo: AbstractControl, sim: boolean, ...regras: ValidatorFn[]): void {
  campo.setValidators(sim ? [Validators.required, ...regras] : null);
  campo.updateValueAndValidity();
}

/** Whether somebody may change the field; it is saved either way. */
export function permitir(campo: AbstractControl, sim: boolean): void {
  if (sim === campo.enabled) return;
  if (sim) campo.enable({ emitEvent: false });
  else campo.disable({ emitEvent: false });
}
