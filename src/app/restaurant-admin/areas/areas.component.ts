import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { AreasService } from '../../restaurant/areas.service';
import type { Area } from '../../restaurant/restaurante.model';

/** Where orders are prepared, and by whom. */
@Component({
  selector: 'app-areas',
  imports: [FormCampoMarcarComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Áreas Profissionais"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async; as dados) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        @if (dados.profissionais?.length) {
          <form-linha rotulo="Profissionais">
            <form-campo-marcar
              formControlName="profissionais"
              formCampoFormulario
              [marcarSomenteUm]="false"
              [opcoes]="dados.profissionais"
            />
          </form-linha>
        }
      }
    </form-tela>
  `,
})
export class AreasComponent extends TelaEdicao<Area> {
  private readonly areas = inject(AreasService);

  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    profissionais: escolha<string[]>(),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    area: this.lerRegistro('area', (id) => this.areas.obterArea(id)),
    profissionais: inject(ProfissionaisService).obterOpcoesProfissional(),
  });

  protected salvar() {
    return this.salvarRegistro((area) => this.areas.salvarArea(area));
  }
}
