/*
 * Gives templates an object's entries as pairs: { b: 1, a: 2 } becomes [["b", 1], ["a", 2]], and
 * null an empty array.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { Memoizar } from '../utils/memoizar';

@Pipe({ name: 'utilsObjToPairs' })
export class UtilsObjToPairsPipe implements PipeTransform {
  @Memoizar()
  transform<T>(objeto: Readonly<Record<string, T>> | null | undefined): [string, T][] {
    return Object.entries(objeto ?? {});
  }
}
