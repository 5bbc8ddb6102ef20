import { Directive, inject, input, TemplateRef } from '@angular/core';

/**
 * A row of `utils-lista`, written once for all records:
 *
 * <app-linha-cliente *utilsLinha="let cliente of clientes(); chave: 'usuario'" [cliente]="cliente" />
 */
@Directive({ selector: '[utilsLinha]' })
export class UtilsLinhaDirective<T> {
  /** Null or absent while the list has not arrived. */
  readonly itens = input.required<readonly T[] | null | undefined>({ alias: 'utilsLinhaOf' });
  /** The field that tells the records apart. */
  readonly chave = input<keyof T | 'id'>('id', { alias: 'utilsLinhaChave' });
  /** The heading that a record stands under. Records of one group follow one another. */
  readonly grupo = input<(item: T) => string>(() => '', { alias: 'utilsLinhaGrupo' });

  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T>(
    _linha: UtilsLinhaDirective<T>,
    contexto: unknown,
  ): contexto is { $implicit: T } {
    return !!contexto;
  }
}
