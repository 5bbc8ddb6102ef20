import { Directive, inject, input, TemplateRef } from '@angular/core';

/**
 * A row of `utils-lista`, written once for all records:
 *
 * <app-linha-cliente *utilsLinha="let cliente of clientes(); chave: 'usuario'" [cliente]="cliente" />
 */
@Directive({ selector: '[utilsLinha]' })
export class UtilsLinhaDirective<T> {
  /** Null or absent while the list has not arrived. */
  readonly utilsLinhaOf = input.required<readonly T[] | null | undefined>();
  /** The field that tells the records apart. */
  readonly utilsLinhaChave = input<keyof T | 'id'>('id');
  /** The heading that a record stands under. Records of one group follow one another. */
  readonly utilsLinhaGrupo = input<(item: T) => string>(() => '');

  /** Which records go with the one before: no line stands between them. */
  readonly utilsLinhaSegue = input<(item: T) => boolean>(() => false);

  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T>(
    _linha: UtilsLinhaDirective<T>,
    contexto: unknown,
  ): contexto is { $implicit: T } {
    return !!contexto;
  }
}
