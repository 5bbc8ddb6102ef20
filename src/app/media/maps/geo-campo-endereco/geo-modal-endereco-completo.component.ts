/*
 * Lets the user fill in the parts of an address in a dialog of its own. The form is filled from
 * the input once, and its content at that moment is kept, so that closing can tell whether
 * something would be lost. Each way out calls the function given in fechar with a role, and only
 * "salvar" carries data.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  type OnInit,
  ViewEncapsulation,
} from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import { type FecharModal, ModaisService } from '../../../core/dialogs/modais.service';
import type { EnderecoCompleto } from '../../../core/location/endereco.model';
import { diffObjetos } from '../../../core/utils/diff-objetos';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { Validadores } from '../../../forms/validadores';

/**
 * A function, because each field needs a control of its own. Being non-nullable, these controls
 * fall back to an empty text and not to null.
 */
const obrigatorio = () =>
  new FormControl('', { nonNullable: true, validators: Validadores.obrigatorio });

/** An address typed part by part. Answers "salvar" with the parts, or "limpar". */
@Component({
  selector: 'geo-modal-endereco-completo',
  imports: [IMPORTS_FORMULARIO, IonButton, IonInput, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './geo-modal-endereco-completo.component.html',
  styleUrl: './geo-modal-endereco-completo.component.css',
})
export class GeoModalEnderecoCompletoComponent implements OnInit {
  static readonly classeModal = 'modal-endereco-completo';

  readonly enderecoCompleto = input<Partial<EnderecoCompleto> | null>();
  readonly fechar = input.required<FecharModal<EnderecoCompleto>>();

  private readonly modais = inject(ModaisService);

  protected readonly formulario = new FormGroup({
    rua: obrigatorio(),
    numero: obrigatorio(),
    complemento: new FormControl<string | null>(null),
    bairro: obrigatorio(),
    cidade: new FormControl<string | null>(null),
    pontoReferencia: new FormControl<string | null>(null),
  });
  private inicial: EnderecoCompleto = this.formulario.getRawValue();

  ngOnInit(): void {
    // The inputs have no value yet in the constructor. Parts that are missing here keep the form's
    // starting values.
    this.formulario.patchValue(this.enderecoCompleto() ?? {});
    // Taken from the form and not from the input, so that a part missing in the input does not
    // look like a change.
    this.inicial = this.formulario.getRawValue();
  }

  mudanca(): boolean {
    return diffObjetos(this.formulario.getRawValue(), this.inicial);
  }

  protected async fecharModal(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja fechar sem salvar as alterações?';
    // Asks only when something differs from the start; a refusal leaves the dialog open with what
    // was typed.
    if (this.mudanca() && !(await this.modais.confirmacao(pergunta))) return;
    await this.fechar()({ role: 'fechar' });
  }

  protected limpar(): void {
    // Clearing asks no question and sends no data; the role alone tells the caller to drop the
    // parts.
    void this.fechar()({ role: 'limpar' });
  }

  protected salvar(): void {
    void this.fechar()({ role: 'salvar', data: this.formulario.getRawValue() });
  }
}
