/*
 * Puts the app's form fields into one reactive form and prints the form's value as JSON below it.
 * Each field is tied by name to a control of the group, and the controls start partly filled and
 * partly empty, so both looks are on the page. The order buttons work on a form array that is also
 * a member of the group, so a move shows up in the printed value. The constructor prepares the
 * shared I18N object before the template creates the phone fields.
 */
import { JsonPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { OpcoesPaisesTelefone } from '../app/core/enums/geral';
import { I18N } from '../app/core/tokens';
import type { Opcao } from '../app/core/utils/opcao.model';
import { FormBotoesOrdemCamposComponent } from '../app/forms/form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoCodigoComponent } from '../app/forms/form-campo-codigo/form-campo-codigo.component';
import { FormCampoDiaMesAnoComponent } from '../app/forms/form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { FormCampoNumericoComponent } from '../app/forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoQuantidadeComponent } from '../app/forms/form-campo-quantidade/form-campo-quantidade.component';
import { FormCampoOcultarComponent } from '../app/forms/form-campo-ocultar/form-campo-ocultar.component';
import { FormCampoOcultoComponent } from '../app/forms/form-campo-oculto/form-campo-oculto.component';
import { FormCampoRadioComponent } from '../app/forms/form-campo-radio/form-campo-radio.component';
import { FormCampoSegmentosComponent } from '../app/forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormCampoSelecaoComponent } from '../app/forms/form-campo-selecao/form-campo-selecao.component';
import { FormCampoTelefoneComponent } from '../app/forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTextoComponent } from '../app/forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';

/**
 * The names quantidade and retirada are each bound to two fields, so a change in one is written to
 * the other through their common control. The limits 1 and 10 are set on the first quantity field
 * only. The disable button needs its explicit type, since a button without one submits the form.
 */
@Component({
  selector: 'app-typed-gallery',
  imports: [
    IMPORTS_FORMULARIO,
    FormBotoesOrdemCamposComponent,
    FormCampoCodigoComponent,
    FormCampoDiaMesAnoComponent,
    FormCampoNumericoComponent,
    FormCampoOcultarComponent,
    FormCampoOcultoComponent,
    FormCampoQuantidadeComponent,
    FormCampoRadioComponent,
    FormCampoSegmentosComponent,
    FormCampoSelecaoComponent,
    FormCampoTelefoneComponent,
    FormCampoTextoComponent,
    JsonPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Celular">
        <form-campo-telefone formControlName="celular" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Celular, sem trocar o país">
        <form-campo-telefone
          class="small"
          formControlName="fixo"
          formCampoFormulario
          [mudarPais]="false"
        />
      </form-linha>
      <form-linha rotulo="Aniversário">
        <form-campo-dia-mes-ano formControlName="aniversario" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Data de nascimento">
        <form-campo-dia-mes-ano formControlName="nascimento" formCampoFormulario formatoString />
      </form-linha>
      <form-linha rotulo="Observações" dica="Cresce com o texto">
        <form-campo-texto
          formControlName="texto"
          formCampoFormulario
          placeholder="Algo que devamos saber?"
        />
      </form-linha>
      <form-linha rotulo="Valor (R$)">
        <form-campo-numerico
          formControlName="valor"
          formCampoFormulario
          tipo="valor"
          btnNegativoPositivo
        />
      </form-linha>
      <form-linha rotulo="Peso (kg)">
        <form-campo-numerico
          class="small text-right"
          formControlName="peso"
          formCampoFormulario
          tipo="peso"
        />
      </form-linha>
      <form-linha rotulo="Quantidade" dica="De 1 a 10">
        <form-campo-quantidade
          formControlName="quantidade"
          formCampoFormulario
          [valorMinimo]="1"
          [valorMaximo]="10"
        />
      </form-linha>
      <form-linha rotulo="Quantidade, pequena">
        <form-campo-quantidade class="small" formControlName="quantidade" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Código recebido">
        <form-campo-codigo formControlName="codigo" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Parcelas">
        <form-campo-selecao formControlName="parcelas" formCampoFormulario [opcoes]="parcelas" />
      </form-linha>
      <form-linha rotulo="Porte">
        <form-campo-radio formControlName="porte" formCampoFormulario [opcoes]="portes" />
      </form-linha>
      <form-linha rotulo="Retirada">
        <form-campo-segmentos formControlName="retirada" formCampoFormulario [opcoes]="retiradas" />
      </form-linha>
      <form-linha rotulo="Retirada, pequena">
        <form-campo-segmentos
          class="small"
          formControlName="retirada"
          formCampoFormulario
          [opcoes]="retiradas"
        />
      </form-linha>
      <form-campo-ocultar>
        <ng-template #formLabel>Desconto, quando houver</ng-template>
        <ng-template #formCampo>
          <form-campo-numerico formControlName="desconto" formCampoFormulario tipo="valor" />
        </ng-template>
      </form-campo-ocultar>
      <form-campo-ocultar>
        <ng-template #formLabel>Taxa, já informada</ng-template>
        <ng-template #formCampo>
          <form-campo-numerico formControlName="taxa" formCampoFormulario tipo="valor" />
        </ng-template>
      </form-campo-ocultar>
      <form-linha rotulo="Assinatura">
        <form-campo-oculto formControlName="assinatura" formCampoFormulario>
          Um valor que a tela põe por outros meios
        </form-campo-oculto>
      </form-linha>
      <form-linha rotulo="Ordem">
        @for (linha of linhas.controls; track linha) {
          <p>{{ linha.value }}</p>
          <form-botoes-ordem-campos [formArray]="linhas" [index]="$index" />
        }
      </form-linha>
      <button>Enviar</button>
      <button type="button" (click)="formulario.disable()">Desabilitar</button>
    </form>
    <pre>{{ valor() | json }}</pre>
  `,
})
export class TypedGalleryComponent {
  /**
   * Object keys are strings at run time, while the control starts with the number 2, so
   * preselecting "2 vezes" depends on the field matching the two.
   */
  protected readonly parcelas = { 1: 'À vista', 2: '2 vezes', 3: '3 vezes' };
  /**
   * The value of each option is its label, which is why the control porte can start with the text
   * "Médio". Renaming an option here means changing that initial value as well.
   */
  protected readonly portes: Opcao[] = ['Pequeno', 'Médio', 'Grande'].map(opcao);
  /**
   * The labels differ widely in length, and the template shows them both in normal size and in the
   * small one.
   */
  protected readonly retiradas: Opcao[] = [
    'No balcão',
    'Na mesa',
    'Entrega em casa',
    'No carro, em frente à loja',
  ].map(opcao);
  /**
   * Must stay above formulario, whose initialiser reads this field; below it, the group would
   * receive undefined. The arrow function passes on the name alone, because map also supplies the
   * index, which FormControl would take as its validator argument. The template tracks the
   * controls themselves, so reordering moves the existing rows.
   */
  protected readonly linhas = new FormArray(
    ['Lavar', 'Cortar', 'Secar', 'Pentear'].map((nome) => new FormControl(nome)),
  );
  /**
   * The controls hold unknown because each field has a value shape of its own: a string for the
   * phone, an object of day, month and year for the birthday, a number for the price. The four
   * required controls (celular, nascimento, codigo and assinatura) start as null, so the form
   * starts invalid. The pair desconto and taxa shows the same collapsible field without and with a
   * value.
   */
  protected readonly formulario = new FormGroup({
    celular: new FormControl<unknown>(null, Validators.required),
    fixo: new FormControl<unknown>('+393331234567'),
    aniversario: new FormControl<unknown>({ dia: '04', mes: '05', ano: null }),
    nascimento: new FormControl<unknown>(null, Validators.required),
    texto: new FormControl<unknown>('Uma linha\noutra linha\ne mais uma'),
    valor: new FormControl<unknown>(1234.5),
    peso: new FormControl<unknown>(1.5),
    quantidade: new FormControl<unknown>(3),
    codigo: new FormControl<unknown>(null, Validators.required),
    parcelas: new FormControl<unknown>(2),
    porte: new FormControl<unknown>('Médio'),
    retirada: new FormControl<unknown>(null),
    desconto: new FormControl<unknown>(null),
    taxa: new FormControl<unknown>(7.5),
    assinatura: new FormControl<unknown>(null, Validators.required),
    linhas: this.linhas,
  });

  /**
   * Reactive forms do not emit on subscription, so this is undefined, and the JSON block empty,
   * until the first change. After the disable button it still lists all values, because a group
   * that is itself disabled reports those of its disabled controls. The subscription ends with the
   * component.
   */
  protected readonly valor = toSignal(this.formulario.valueChanges);

  constructor() {
    // This is the object that the token gives to everyone under the same injector, so the two
    // assignments below reach beyond this component.
    const i18n = inject(I18N);
    i18n.OP_PAISES = OpcoesPaisesTelefone;
    // The current country is an entry of the very list assigned above, which needs at least one
    // element for this to be defined.
    i18n.OP_PAIS = OpcoesPaisesTelefone[0];
  }
}

/**
 * A function declaration is hoisted, so the class above can use it. It takes one parameter and so
 * ignores the index that map passes along.
 */
function opcao(label: string): Opcao {
  return { valor: label, label };
}
