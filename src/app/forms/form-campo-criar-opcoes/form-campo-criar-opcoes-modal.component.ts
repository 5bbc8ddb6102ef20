import {
  ChangeDetectionStrategy,
  Component,
  Directive,
  inject,
  input,
  type OnInit,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { map } from 'rxjs';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { diffObjetos } from '../../core/utils/diff-objetos';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormBotoesOrdemCamposComponent } from '../form-botoes-ordem-campos/form-botoes-ordem-campos.component';
import { FormCampoFormularioDirective } from '../form-campo-formulario.directive';
import { FormCampoTextoComponent } from '../form-campo-texto/form-campo-texto.component';
import { FormFormularioDirective } from '../form-formulario.directive';
import { LINHA_FORMULARIO, type LinhaFormulario } from '../form-linha/linha-formulario';

type Linha = FormGroup<{ valor: FormControl<string | null>; label: FormControl<string | null> }>;

/** A cell whose field is named by the heading of its column. */
@Directive({
  selector: '[coluna]',
  providers: [{ provide: LINHA_FORMULARIO, useExisting: ColunaDirective }],
})
export class ColunaDirective implements LinhaFormulario {
  readonly coluna = input.required<string>();
  get idRotulo(): string {
    return this.coluna();
  }
}

/** The editor of the pairs: rows to be written, moved and removed. */
@Component({
  selector: 'form-campo-criar-opcoes-modal',
  imports: [
    ColunaDirective,
    FormBotoesOrdemCamposComponent,
    FormCampoFormularioDirective,
    FormCampoTextoComponent,
    FormFormularioDirective,
    IonButton,
    IonIcon,
    NavModalComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-criar-opcoes-modal.component.html',
  styleUrl: './form-campo-criar-opcoes-modal.component.css',
})
export class FormCampoCriarOpcoesModalComponent implements OnInit {
  private readonly modais = inject(ModaisService);

  readonly valor = input<Opcao<string>[] | null>();
  readonly quantidade = input(0);
  readonly somenteLabel = input(false);
  readonly titulo = input('');
  readonly labels = input<readonly [string, string]>(['', '']);
  readonly fechar = input.required<FecharModal<Opcao<string>[] | null>>();

  protected readonly opcoes = new FormArray<Linha>([]);
  protected readonly formulario = new FormGroup({ opcoes: this.opcoes });
  protected readonly linhas = toSignal(
    this.opcoes.valueChanges.pipe(map(() => [...this.opcoes.controls])),
    { initialValue: [] },
  );
  /** The rows as the dialog opened with them. */
  private valorAtual: unknown;

  constructor() {
    addIcons({ add });
  }

  ngOnInit(): void {
    for (const { valor, label } of this.valor() ?? []) this.adicionarOpcao(valor, label);
    if (!this.opcoes.length) {
      for (let i = 0; i < this.quantidade(); i++) this.adicionarOpcao();
    }
    this.valorAtual = this.opcoes.getRawValue();
  }

  protected adicionarOpcao(valor: string | null = null, label: string | null = null): void {
    const exigido = Validators.required;
    this.opcoes.push(
      new FormGroup({
        valor: new FormControl(valor, this.somenteLabel() ? null : exigido),
        label: new FormControl(label, exigido),
      }),
    );
  }

  protected async fecharModal(): Promise<void> {
    const mudou = diffObjetos(this.valorAtual, this.opcoes.getRawValue());
    const pergunta = 'Você tem certeza que deseja descartar estas alterações?';
    if (mudou && !(await this.modais.confirmacao(pergunta))) return;
    await this.fechar()({ role: 'fechar' });
  }

  protected salvar(): void {
    const opcoes = this.opcoes.getRawValue().map(({ valor, label }) => ({
      valor: (this.somenteLabel() ? label : valor)!,
      label: label!,
    }));
    void this.fechar()({ role: 'salvar', data: opcoes.length ? opcoes : null });
  }
}
