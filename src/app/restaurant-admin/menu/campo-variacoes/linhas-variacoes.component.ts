/*
 * Shows and extends one list of variations, held in a form array that belongs to the parent.
 * `criarLinhaVariacao` builds a row for both this component and the dialog around it, so the
 * validators are the same wherever a row comes from. The component keeps no values of its own:
 * `linhas` mirrors the controls of `lista` for the template and is refreshed whenever the array
 * reports a change. Adding a row therefore only pushes onto the array; the display and the focus
 * follow.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  signal,
} from '@angular/core';
import { type FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { startWith } from 'rxjs';
import { focar } from '../../../forms/focus';
import { FormBotoesOrdemCamposComponent } from '../../../forms/form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import type { Variacao } from '../../../restaurant/cardapio.model';

export type LinhaVariacao = FormGroup<{
  nome: FormControl<string>;
  /**
   * Null means that no price was given, which is not the same as 0.
   */
  valor: FormControl<number | null>;
  ativa: FormControl<boolean>;
}>;

/**
 * The defaults apply to what is missing, so a call without a variation gives an empty row that is
 * in use.
 */
export function criarLinhaVariacao(
  valorObrigatorio: boolean,
  { nome = '', valor = null, ativa = true }: Partial<Variacao> = {},
): LinhaVariacao {
  // `Validators.min(0)` lets null pass, so it takes `required` to demand a price: then null fails,
  // while 0 passes both and -1 fails either way.
  return new FormGroup({
    nome: new FormControl(nome, { nonNullable: true, validators: Validators.required }),
    valor: new FormControl(valor, [
      Validators.min(0),
      ...(valorObrigatorio ? [Validators.required] : []),
    ]),
    ativa: new FormControl(ativa, { nonNullable: true }),
  });
}

/** The rows of one list of variations: in use or not, name, price, order. */
@Component({
  selector: 'app-linhas-variacoes',
  imports: [
    FormBotoesOrdemCamposComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
    IonCheckbox,
    IonIcon,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (linha of linhas(); track linha) {
      <div class="linha" [formGroup]="linha">
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        <form-linha rotulo="Valor">
          <form-campo-numerico formControlName="valor" formCampoFormulario tipo="valor" />
        </form-linha>
        <div class="uso">
          <ion-checkbox formControlName="ativa" labelPlacement="end">Ativa</ion-checkbox>
          <form-botoes-ordem-campos class="small" [formArray]="lista()" [index]="$index" />
        </div>
      </div>
    }
    <ion-button fill="outline" (click)="adicionar()">
      <ion-icon slot="start" name="add" aria-hidden="true" />
      Adicionar Item
    </ion-button>
  `,
  styles: `
    .linha {
      display: grid;
      grid-template-columns: 1fr 112px;
      gap: 0 8px;
      margin-bottom: var(--espaco);
    }
    .uso {
      display: flex;
      grid-column: 1 / -1;
      align-items: center;
      justify-content: space-between;
    }
    form-linha {
      min-width: 0;
      margin-bottom: 8px;
    }
    ion-checkbox {
      --size: 24px;
      height: 44px;
    }
  `,
})
export class LinhasVariacoesComponent {
  readonly lista = input.required<FormArray<LinhaVariacao>>();
  /**
   * Read when a row is added. Rows already in the list keep the validators they were made with.
   */
  readonly valorObrigatorio = input(false, { transform: booleanAttribute });

  protected readonly linhas = signal<LinhaVariacao[]>([]);
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * `adicionar` runs on a click, outside any injection context, so `afterNextRender` has to be
   * given the injector.
   */
  private readonly injector = inject(Injector);

  constructor() {
    addIcons({ add });
    effect((aoSair) => {
      // Read inside the effect, so that another array as input starts a new subscription.
      const lista = this.lista();
      // `valueChanges` does not emit on subscribing: `startWith` brings in the rows that are there
      // already. The array is copied because the form changes it in place, which a signal would
      // not notice.
      const leitura = lista.valueChanges
        .pipe(startWith(null))
        .subscribe(() => this.linhas.set([...lista.controls]));
      // Ends the old subscription before the effect runs again and when the component goes, or a
      // former list would keep overwriting `linhas`.
      aoSair(() => leitura.unsubscribe());
    });
  }

  protected adicionar(): void {
    this.lista().push(criarLinhaVariacao(this.valorObrigatorio()));
    // Who adds one goes on typing.
    afterNextRender(
      () => {
        // The new row exists only after rendering. `:last-of-type` goes by the tag, so the button
        // after the rows does not get in the way, and the first input in the row is the name.
        const nome = this.elemento.querySelector<HTMLElement>('.linha:last-of-type ion-input');
        if (nome) void focar(nome);
      },
      { injector: this.injector },
    );
  }
}
