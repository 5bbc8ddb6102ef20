/*
 * Shows two kinds of list field inside one form: a tree of ten thousand clients under their
 * cities, free and disabled, and a list of items to tick, filled and empty. Each field finds its
 * control in formulario by formControlName, and both trees read the same cidades array. The number
 * below the form is the length of the clientes value, so it follows each change of the first tree.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import type { Opcao } from '../app/core/utils/opcao.model';
import { FormCampoMarcarItensComponent } from '../app/forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormCampoTreeviewComponent } from '../app/forms/form-campo-treeview/form-campo-treeview.component';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';
import { nomeCliente } from './demo-clients';

@Component({
  selector: 'app-lists-gallery',
  imports: [IMPORTS_FORMULARIO, FormCampoMarcarItensComponent, FormCampoTreeviewComponent],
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
      <form-linha rotulo="Faturas">
        <form-campo-marcar-itens
          formControlName="faturas"
          formCampoFormulario
          [itens]="faturas"
          [fnCabecalho]="mesDaFatura"
        >
          <ng-template #marcarTodos>Marcar Todas</ng-template>
          <ng-template #itemListagem let-item="item">Fatura {{ item.id }}</ng-template>
        </form-campo-marcar-itens>
      </form-linha>
      <form-linha rotulo="Sem faturas">
        <form-campo-marcar-itens formControlName="nenhuma" formCampoFormulario [itens]="[]">
          <ng-template #marcarTodos>Marcar Todas</ng-template>
          <ng-template #nenhumItem>Nenhuma fatura em aberto!</ng-template>
        </form-campo-marcar-itens>
      </form-linha>
    </form>
    <pre>{{ (formulario.value.clientes ?? []).length }}</pre>
  `,
})
export class ListsGalleryComponent {
  /**
   * The clients are numbered on across the cities, from 0 to 9999 without gaps: city 9 at position
   * 211 gives 9 * 500 + 211 = 4711. A city's valor is a string such as "cidade-9", so it cannot
   * coincide with the number of a client.
   */
  protected readonly cidades: Opcao[] = Array.from({ length: 20 }, (_, cidade) => ({
    valor: `cidade-${cidade}`,
    label: `Cidade ${cidade}`,
    filhos: Array.from({ length: 500 }, (_, i) => ({
      valor: cidade * 500 + i,
      label: nomeCliente(cidade * 500 + i),
    })),
  }));
  /**
   * Invoices 1 and 2 fall in Janeiro, 3 and 4 in Março, which gives two headings with two rows
   * each. Rows of one month stand next to each other.
   */
  protected readonly faturas = [1, 2, 3, 4].map((id) => ({
    id,
    mes: id < 3 ? 'Janeiro' : 'Março',
  }));
  /**
   * Gives the heading that an item belongs under. The template passes the function itself, and it
   * works without "this".
   */
  protected readonly mesDaFatura = ({ mes }: { mes: string }) => mes;
  /**
   * The starting values reach into different cities: 3 lies in city 0 and 4711 in city 9, while 7
   * and 8 lie in city 0 and 900 in city 1. The counter therefore starts at 2. A disabled control
   * is left out of formulario.value, so fixos does not appear there. A control may hold null, as
   * nenhuma does from the start, which is why the template falls back to an empty array before it
   * reads the length.
   */
  protected readonly formulario = new FormGroup({
    clientes: new FormControl<unknown[] | null>([3, 4711]),
    fixos: new FormControl<unknown>({ value: [7, 8, 900], disabled: true }),
    faturas: new FormControl<unknown>([2]),
    nenhuma: new FormControl<unknown>(null),
  });
}
