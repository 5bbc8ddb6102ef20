/*
 * Shows the field for building lists of options in three set-ups: filled, with two named columns;
 * labels only, with three lines; and disabled. The JSON underneath is the form's value, which
 * leaves out disabled controls, so fixas does not appear in it.
 */
import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { FormCampoCriarOpcoesComponent } from '../app/forms/form-campo-criar-opcoes/form-campo-criar-opcoes.component';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';

@Component({
  selector: 'app-creator-gallery',
  imports: [IMPORTS_FORMULARIO, FormCampoCriarOpcoesComponent, JsonPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Filiais">
        <form-campo-criar-opcoes
          formControlName="filiais"
          formCampoFormulario
          titulo="Filiais"
          [labels]="['Código', 'Nome']"
        />
      </form-linha>
      <form-linha rotulo="Variações" dica="Só textos, com três linhas vazias">
        <form-campo-criar-opcoes
          formControlName="variacoes"
          formCampoFormulario
          titulo="Variações"
          somenteLabel
          [quantidade]="3"
        />
      </form-linha>
      <form-linha rotulo="Desabilitado">
        <form-campo-criar-opcoes formControlName="fixas" formCampoFormulario />
      </form-linha>
    </form>
    <pre>{{ formulario.value | json }}</pre>
  `,
})
export class CreatorGalleryComponent {
  /**
   * Two controls below start with this same array, not with copies, so a change made to it in
   * place would show in both. It has to be initialised before the form.
   */
  private readonly filiais = [
    { valor: 'kT3xCentro', label: 'Barbearia Alvorada Centro' },
    { valor: 'pQ8zNorte', label: 'Barbearia Alvorada Zona Norte' },
  ];
  /**
   * variacoes starts as null, so its three empty lines come from [quantidade] and not from the
   * value.
   */
  protected readonly formulario = new FormGroup({
    filiais: new FormControl(this.filiais),
    variacoes: new FormControl(null),
    fixas: new FormControl({ value: this.filiais, disabled: true }),
  });
}
