import { Pipe, type PipeTransform } from '@angular/core';
import { compararPor } from '../utils/comparar';
import { Memoizar } from '../utils/memoizar';

/** The values of an object, in the order of its keys or of one of their fields. */
@Pipe({ name: 'utilsObjToArray' })
export class UtilsObjToArrayPipe implements PipeTransform {
  @Memoizar()
  transform<T>(objeto: Readonly<Record<string, T>> | null | undefined, campo?: keyof T): T[] {
    const valores = Object.values(objeto ?? {});
    return campo ? valores.sort(compararPor(campo)) : valores;
  }
}
