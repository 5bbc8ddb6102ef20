/*
 * Drops repeated values, keeping the first of each in order; null gives an empty array.
 */
import { Pipe, type PipeTransform } from '@angular/core';

@Pipe({ name: 'unique' })
export class UniquePipe implements PipeTransform {
  transform<T>(lista: readonly T[] | null | undefined): T[] {
    return [...new Set(lista)];
  }
}
