/*
 * Edits variations in one of two shapes: a plain list, or named groups that each hold a list. Both
 * shapes have their own form array within one form, and `composta` tells which of them counts; the
 * other is disabled but keeps its rows. `ngOnInit` fills the form from `valor`, and `editadas`
 * turns the shape in use back into a value. That value is what `salvar` checks and sends, and what
 * `cancelar` compares with the state at the start.
 */
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, trashOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { type FecharModal, ModaisService } from '../../../core/dialogs/modais.service';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { iguais } from '../../../core/utils/diff-objetos';
import { FormCampoSegmentosComponent } from '../../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import type { Variacoes } from '../../../restaurant/cardapio.model';
import { nomeRepetido, variacoesCompletas } from '../menu-editor.rules';
import {
  criarLinhaVariacao,
  LinhasVariacoesComponent,
  type LinhaVariacao,
} from './linhas-variacoes.component';

type Grupo = FormGroup<{ label: FormControl<string>; variacoes: FormArray<LinhaVariacao> }>;

/** Edits a set of variations: one list, or several of which one entry each is chosen. */
@Component({
  selector: 'app-campo-variacoes-modal',
  imports: [
    BotaoIconeDirective,
    FormCampoSegmentosComponent,
    FormFormularioDirective,
    IMPORTS_EDICAO,
    IonIcon,
    LinhasVariacoesComponent,
    NavModalComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-variacoes-modal.component.html',
  styles: `
    h2 {
      margin: 0 0 8px;
      font-size: 1.0625rem;
      font-weight: 600;
    }
    fieldset {
      margin: 0 0 var(--espaco);
      padding: 12px;
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
    }
    legend {
      padding: 0 4px;
      font-weight: 600;
    }
  `,
})
export class CampoVariacoesModalComponent implements OnInit {
  private readonly modais = inject(ModaisService);

  readonly valor = input<Variacoes | null>();
  readonly valorObrigatorio = input(false);
  readonly fechar = input.required<FecharModal<Variacoes | null>>();

  protected readonly tipos = [
    { valor: false, label: 'Simples' },
    { valor: true, label: 'Composta' },
  ];
  protected readonly composta = new FormControl(false, { nonNullable: true });
  protected readonly variacoes = new FormArray<LinhaVariacao>([]);
  protected readonly variacoesCompostas = new FormArray<Grupo>([]);
  /**
   * A disabled control does not count for the validity of its group, so only the shape in use can
   * make this form invalid.
   */
  protected readonly formulario = new FormGroup({
    composta: this.composta,
    variacoes: this.variacoes,
    variacoesCompostas: this.variacoesCompostas,
  });
  /**
   * Subscribed from creation on, so the `setValue` in `ngOnInit` already passes through
   * `escolheuComposta`, which also switches the arrays.
   */
  protected readonly ehComposta = toSignal(
    this.composta.valueChanges.pipe(map(() => this.escolheuComposta())),
    { initialValue: false },
  );
  /**
   * The form array changes its `controls` in place. Without the copy the signal would get the same
   * reference again and report no change.
   */
  protected readonly grupos = toSignal(
    this.variacoesCompostas.valueChanges.pipe(map(() => [...this.variacoesCompostas.controls])),
    { initialValue: [] },
  );
  private valorAtual: Variacoes | null = null;

  constructor() {
    addIcons({ add, trashOutline });
  }

  /**
   * Inputs have no values in the constructor yet, so the form is filled here.
   */
  ngOnInit(): void {
    const variacoes = variacoesCompletas(this.valor());
    const linha = (variacao?: Parameters<typeof criarLinhaVariacao>[1]) =>
      criarLinhaVariacao(this.valorObrigatorio(), variacao);
    if (Array.isArray(variacoes)) {
      variacoes.forEach((variacao) => this.variacoes.push(linha(variacao)));
    } else if (variacoes) {
      // The keys of the stored groups are dropped here; `editadas` gives them new ones by
      // position.
      for (const grupo of Object.values(variacoes)) {
        this.adicionarVariacaoComposta(grupo.label, grupo.variacoes.map(linha));
      }
    }
    // Comes after the rows: pushing an enabled row into a disabled array would enable that array
    // again. It emits even when the value stays false, and so disables the unused shape.
    this.composta.setValue(!!variacoes && !Array.isArray(variacoes));
    // Taken from the form and not from `valor`, so that what completing and converting alter does
    // not count as an edit.
    this.valorAtual = this.editadas();
  }

  /**
   * Without arguments it adds a group with no rows, invalid until its required label is filled in.
   */
  protected adicionarVariacaoComposta(label = '', linhas: LinhaVariacao[] = []): void {
    this.variacoesCompostas.push(
      new FormGroup({
        label: new FormControl(label, { nonNullable: true, validators: Validators.required }),
        variacoes: new FormArray(linhas),
      }),
    );
  }

  protected async cancelar(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja descartar estas alterações?';
    const mudou = !iguais(this.valorAtual, this.editadas());
    // Asks only if something differs; a refusal keeps the dialog open with all that was typed.
    if (mudou && !(await this.modais.confirmacao(pergunta))) return;
    await this.fechar()({ role: 'cancelar' });
  }

  protected salvar(): void {
    const data = this.editadas();
    const repetido = nomeRepetido(data);
    // A repeated name stops the closing, so that it can be corrected in place.
    if (repetido) this.modais.mostrarErro(new Error(`O nome "${repetido}" está repetido!`));
    else void this.fechar()({ role: 'salvar', data });
  }

  private editadas(): Variacoes | null {
    // Groups are keyed by position: two of them become `{ 0: …, 1: … }`, in the order of the form.
    return variacoesCompletas(
      this.escolheuComposta()
        ? Object.fromEntries(this.variacoesCompostas.getRawValue().entries())
        : this.variacoes.getRawValue(),
    );
  }

  /** What is typed under the other kind stays until the dialog closes, but need not be complete. */
  private escolheuComposta(): boolean {
    const escolha: unknown = this.composta.value;
    // The control holds either a bare boolean or an option object. `{ valor: false }` gives false
    // through `valor`; a bare `true` has no `valor` and falls to the comparison; null ends up
    // false.
    const sim = (escolha as { valor?: boolean } | null)?.valor ?? escolha === true;
    const [usada, outra] = sim
      ? [this.variacoesCompostas, this.variacoes]
      : [this.variacoes, this.variacoesCompostas];
    // Switches silently, as this runs while a change of `composta` is being handled, and also on
    // each call of `editadas`.
    if (usada.disabled) usada.enable({ emitEvent: false });
    if (outra.enabled) outra.disable({ emitEvent: false });
    return sim;
  }
}
