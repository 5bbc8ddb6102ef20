import { ChangeDetectionStrategy, Component, effect, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { switchMap } from 'rxjs';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { FinanceiroService } from '../financeiro.service';
import type { OpcaoFormaPagamento } from '../pagamento.model';

/** The part of a form that becomes a record's `pgto`. */
export const grupoPagamento = () =>
  new FormGroup({
    formaPagamento: escolha<string>(),
    comprovante: new FormGroup({ arquivo: new FormControl<Imagem | Arquivo | null>(null) }),
  });
export type GrupoPagamento = ReturnType<typeof grupoPagamento>;

/**
 * By which of the establishment's ways something is paid, and the proof of it. Shows nothing where the payment situation
 * has no ways; an only one is chosen by itself.
 */
@Component({
  selector: 'app-campos-pagamento',
  imports: [ArqCampoImagemComponent, FormCampoMarcarComponent, IMPORTS_FORMULARIO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (formas()?.length) {
      <ng-container [formGroup]="grupo()">
        <form-linha rotulo="Forma Pagamento">
          <form-campo-marcar
            formControlName="formaPagamento"
            formCampoFormulario
            [opcoes]="formas()"
          />
        </form-linha>
        @if (podeEnviarComprovante()) {
          <form-linha rotulo="Comprovante" formGroupName="comprovante">
            <arq-campo-imagem formControlName="arquivo" formCampoFormulario podeSelecionar />
          </form-linha>
        }
      </ng-container>
    }
  `,
})
export class CamposPagamentoComponent {
  readonly grupo = input.required<GrupoPagamento>();
  /** The payment situation, and the ways that belong to it. */
  readonly situacao = input<string | null>();
  readonly formas = input<readonly OpcaoFormaPagamento[] | null>();

  private readonly financeiro = inject(FinanceiroService);
  protected readonly podeEnviarComprovante = toSignal(
    toObservable(this.situacao).pipe(
      switchMap((situacao) => this.financeiro.podeEnviarComprovante(situacao)),
    ),
  );

  constructor() {
    effect((aoMudar) => {
      const formas = this.formas() ?? [];
      const campo = this.grupo().controls.formaPagamento;
      const atual = converterOptionValor(campo.value);
      if (formas.length === 1) campo.setValue(formas[0].valor);
      // A way of another situation would be stored unseen.
      else if (!formas.some(({ valor }) => valor === atual)) campo.setValue(null);
      if (!formas.length) return;
      campo.addValidators(Validators.required);
      campo.updateValueAndValidity();
      aoMudar(() => {
        campo.removeValidators(Validators.required);
        campo.updateValueAndValidity();
      });
    });
  }
}
