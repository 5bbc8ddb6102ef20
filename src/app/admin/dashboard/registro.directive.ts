import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { Observable } from 'rxjs';

/**
 * A row of `app-lista-registros`, written once for all records. The list is read once it is opened:
 *
 *     <ion-item *registro="let agenda of agendas$">{{ agenda.nome }}</ion-item>
 */
@Directive({ selector: '[registro]' })
export class RegistroDirective<T> {
  readonly registroOf = input.required<Observable<readonly T[] | null>>();
  /** The field that tells the records apart. */
  readonly registroChave = input<keyof T & string>();

  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T>(
    _registro: RegistroDirective<T>,
    contexto: unknown,
  ): contexto is { $implicit: T } {
    return !!contexto;
  }
}
