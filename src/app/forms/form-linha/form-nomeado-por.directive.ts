import { Directive, input } from '@angular/core';
import { LINHA_FORMULARIO, type LinhaFormulario } from './linha-formulario';

/**
 * Names a control by a text that stands elsewhere, where a `form-linha` has no place: in a table, beside a record.
 *
 *     <th id="inicio">Início</th> ... <form-campo-horario formNomeadoPor="inicio" />
 */
@Directive({
  selector: '[formNomeadoPor]',
  providers: [{ provide: LINHA_FORMULARIO, useExisting: FormNomeadoPorDirective }],
})
export class FormNomeadoPorDirective implements LinhaFormulario {
  /** Ids of the texts, with blanks between them. */
  readonly formNomeadoPor = input.required<string>();
  readonly idDica = null;

  get idRotulo(): string {
    return this.formNomeadoPor();
  }
}
