/*
 * Makes the function capitalizar usable in templates, with its signature unchanged.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { capitalizar } from '../format/texts';

@Pipe({ name: 'capitalizar' })
export class CapitalizarPipe implements PipeTransform {
  readonly transform = capitalizar;
}
