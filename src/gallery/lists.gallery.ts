import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import type { Opcao } from '../app/core/utils/opcao.model';
import { FormCampoFormularioDirective } from '../app/forms/form-campo-formulario.directive';
import { FormCampoTreeviewComponent } from '../app/forms/form-campo-treeview/form-campo-treeview.component';
import { FormFormularioDirective } from '../app/forms/form-formulario.directive';
import { FormLinhaComponent } from '../app/forms/form-linha/form-linha.component';

const NOMES = ['Ana', 'Bia', 'João', 'Márcio', 'Zélia', 'Caetano', 'Iara', 'Otávio'];
const SOBRENOMES = ['Lima', 'Souza', 'Conceição', 'Araújo', 'Pereira dos Santos e Silva'];

@Component({
  selector: 'app-lists-gallery',
  imports: [
    FormCampoFormularioDirective,
    FormCampoTreeviewComponent,
    FormFormularioDirective,
    FormLinhaComponent,
    JsonPipe,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Clientes" dica="Dez mil, por cidade">
        <form-campo-treeview
          formControlName="clientes"
          formCampoFormulario
          labelMarcarTodos="Todos"
          [camposBusca]="['label']"
          [opcoes]="cidades"
        >
          <ng-template #tplItem let-item="item">{{ item.label }}</ng-template>
          <ng-template #tplNenhumItem let-regrasFiltro="regrasFiltro">
            Nenhum cliente {{ regrasFiltro ? 'encontrado!' : 'cadastrado!' }}
          </ng-template>
        </form-campo-treeview>
      </form-linha>
      <form-linha rotulo="Desabilitado">
        <form-campo-treeview
          formControlName="fixos"
          formCampoFormulario
          [camposBusca]="['label']"
          [opcoes]="cidades"
        >
          <ng-template #tplItem let-item="item">{{ item.label }}</ng-template>
        </form-campo-treeview>
      </form-linha>
    </form>
    <pre>{{ (formulario.value.clientes ?? []).length }}</pre>
  `,
})
export class ListsGalleryComponent {
  protected readonly cidades: Opcao[] = Array.from({ length: 20 }, (_, cidade) => ({
    valor: `cidade-${cidade}`,
    label: `Cidade ${cidade}`,
    filhos: Array.from({ length: 500 }, (_, i) => ({
      valor: cidade * 500 + i,
      label: `${NOMES[i % 8]} ${SOBRENOMES[i % 5]} ${cidade * 500 + i}`,
    })),
  }));
  protected readonly formulario = new FormGroup({
    clientes: new FormControl<unknown[] | null>([3, 4711]),
    fixos: new FormControl<unknown>({ value: [7, 8, 900], disabled: true }),
  });
}
