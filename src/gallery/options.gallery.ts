/*
 * Shows the fields that choose from options: buttons, a tree, a search field and lists of
 * alternatives, for one choice or several. The options are arrays built with the component, and
 * several fields share one. The controls hold the valor of an option and not the option itself, so
 * each field has to find the label by that value. The form's value is printed below as JSON and
 * follows each choice.
 */
import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Opcao } from '../app/core/utils/opcao.model';
import { buscarOpcoes } from '../app/forms/form-busca-opcoes/buscar-opcoes';
import { FormCampoAutocompleteComponent } from '../app/forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoMarcarAlternativasComponent } from '../app/forms/form-campo-marcar-alternativas/form-campo-marcar-alternativas.component';
import { FormCampoMarcarComponent } from '../app/forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';
import { nomeCliente } from './demo-clients';

/**
 * The SVG is encoded because the "#" in its colours would otherwise cut the data URL short.
 */
const FOTO =
  'data:image/svg+xml,' +
  encodeURIComponent(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 8 8"><path fill="#9bb" d="M0 0h8v8H0z"/><circle cx="4" cy="3" r="1.6" fill="#fff"/><path fill="#fff" d="M1 8a3 3 0 0 1 6 0"/></svg>',
  );

/**
 * marcarSomenteUm is set to false just for the fields whose control holds an array; the others
 * hold a single value. The two have to be changed together. The field "Adicionais" takes the first
 * three months, so its starting value [2] stands for the second of them. JsonPipe is impure, so
 * the text below is formatted anew at each check.
 */
@Component({
  selector: 'app-options-gallery',
  imports: [
    IMPORTS_FORMULARIO,
    FormCampoAutocompleteComponent,
    FormCampoMarcarAlternativasComponent,
    FormCampoMarcarComponent,
    JsonPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Agendas" dica="Quem realiza este serviço">
        <form-campo-marcar
          formControlName="agendas"
          formCampoFormulario
          [marcarSomenteUm]="false"
          [opcoes]="agendas"
        />
      </form-linha>
      <form-linha rotulo="Com fotos">
        <form-campo-marcar
          formControlName="profissional"
          formCampoFormulario
          iconeAvatarPadrao="search"
          [labelsExtras]="['cargo']"
          [opcoes]="profissionais"
        />
      </form-linha>
      <form-linha rotulo="Mês" dica="Vizinhos do escolhido">
        <form-campo-marcar
          formControlName="mes"
          formCampoFormulario
          opcoesProximas
          [numeroMaximoItens]="5"
          [opcoes]="meses"
        />
      </form-linha>
      <form-linha rotulo="Cidade" dica="Estados levam às suas cidades">
        <form-campo-marcar formControlName="cidade" formCampoFormulario [opcoes]="estados" />
      </form-linha>
      <form-linha rotulo="Clientes" dica="Dez mil, em árvore">
        <form-campo-marcar
          formControlName="clientes"
          formCampoFormulario
          campoTreeview
          [marcarSomenteUm]="false"
          [numeroMaximoItens]="3"
          [opcoes]="clientes"
        />
      </form-linha>
      <form-linha rotulo="Pequenas e desabilitadas">
        <form-campo-marcar
          class="small"
          formControlName="desabilitado"
          formCampoFormulario
          [opcoes]="agendas"
        />
      </form-linha>
      <form-linha rotulo="Cliente">
        <form-campo-autocomplete
          formControlName="cliente"
          formCampoFormulario
          placeholder="Escolha o cliente"
          iconeAvatarPadrao="search"
          [nrCaracteresBusca]="0"
          [labelsExtras]="['telefone']"
          [fnBusca]="buscarClientes"
        />
      </form-linha>
      <form-linha rotulo="Sabor">
        <form-campo-marcar-alternativas
          formControlName="sabor"
          formCampoFormulario
          [destacarAlternativas]="['bia']"
          [opcoes]="profissionais"
        />
      </form-linha>
      <form-linha rotulo="Adicionais">
        <form-campo-marcar-alternativas
          formControlName="adicionais"
          formCampoFormulario
          mostrarValor
          [marcarSomenteUm]="false"
          [opcoes]="meses.slice(0, 3)"
        />
      </form-linha>
      <button>Enviar</button>
    </form>
    <pre>{{ formulario.value | json }}</pre>
  `,
})
export class OptionsGalleryComponent {
  /**
   * Used by the first field and by the disabled one.
   */
  protected readonly agendas: Opcao[] = [
    { valor: 'ana', label: 'Ana Lima' },
    { valor: 'bia', label: 'Bia Souza' },
    { valor: 'sala', label: 'Sala 1' },
  ];
  /**
   * The avatar comes in three forms, a plain address, an object with a url and none at all. The
   * last person has no extras either, so a field has to cope when cargo cannot be read.
   */
  protected readonly profissionais: Opcao[] = [
    { valor: 'ana', label: 'Ana Lima', avatar: FOTO, extras: { cargo: 'Cabeleireira' } },
    { valor: 'bia', label: 'Bia Souza', avatar: { url: FOTO }, extras: { cargo: 'Manicure' } },
    { valor: 'leo', label: 'Leonardo de Albuquerque Cavalcanti' },
  ];
  /**
   * valor counts from 1 while the months of Date count from 0: i = 6 gives the valor 7 with the
   * label "julho", which is where the control mes starts.
   */
  protected readonly meses: Opcao[] = Array.from({ length: 12 }, (_, i) => ({
    valor: i + 1,
    label: new Date(2027, i).toLocaleDateString('pt-BR', { month: 'long' }),
  }));
  protected readonly estados: Opcao[] = [
    { valor: 'todos', label: 'Todos' },
    {
      valor: 'rs',
      label: 'Rio Grande do Sul',
      filhos: [
        { valor: 'poa', label: 'Porto Alegre' },
        { valor: 'pel', label: 'Pelotas' },
      ],
    },
  ];
  /**
   * Every third client, from 0 on, has null as phone: client 42 has none, while 4711 gets "(51)
   * 900004711" after padding to eight digits.
   */
  protected readonly clientes: Opcao[] = Array.from({ length: 10_000 }, (_, i) => ({
    valor: i,
    label: nomeCliente(i),
    extras: { telefone: i % 3 ? `(51) 9${String(i).padStart(8, '0')}` : null },
  }));
  /**
   * cidade is required and starts as null, so the form is invalid until a city is chosen;
   * profissional is required too but already has a value. The values are typed as unknown because
   * they may be texts, numbers or arrays of these. desabilitado is missing from the printed value,
   * as a disabled control is left out of it.
   */
  protected readonly formulario = new FormGroup({
    agendas: new FormControl<unknown>(['ana', 'bia']),
    profissional: new FormControl<unknown>('bia', Validators.required),
    mes: new FormControl<unknown>(7),
    cidade: new FormControl<unknown>(null, Validators.required),
    clientes: new FormControl<unknown>([42]),
    desabilitado: new FormControl<unknown>({ value: 'ana', disabled: true }),
    cliente: new FormControl<unknown>(4711),
    sabor: new FormControl<unknown>('ana'),
    adicionais: new FormControl<unknown>([2]),
  });

  /**
   * With a valor the search covers that one client, so a field that starts with 4711 alone can
   * obtain the option and its label; without one it covers all clients. The test is for undefined
   * and not for a falsy value, because client 0 is a real one; null would match nobody. It is an
   * arrow function because the template hands it over as a value, and "this" has to stay the
   * component.
   */
  protected readonly buscarClientes = (texto: string, valor?: unknown) =>
    buscarOpcoes(
      texto,
      valor === undefined ? this.clientes : this.clientes.filter((c) => c.valor === valor),
    );
}
