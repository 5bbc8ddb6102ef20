import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  effect,
  inject,
  input,
  untracked,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { switchMap } from 'rxjs';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { ComprovantesService } from '../comprovantes.service';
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
            marcarPrimeiro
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

  private readonly comprovantes = inject(ComprovantesService);
  protected readonly podeEnviarComprovante = toSignal(
    toObservable(this.situacao).pipe(
      switchMap((situacao) => this.comprovantes.podeEnviarComprovante(situacao)),
    ),
  );

  constructor() {
    effect(() => {
      const formas = this.formas() ?? [];
      const campo = this.grupo().controls.formaPagamento;
      // What hears of the value reads signals of its own, which this must not follow.
      untracked(() => this.acompanhar(campo, formas));
    });
    inject(DestroyRef).onDestroy(() => exigir(this.grupo().controls.formaPagamento, false));
  }

  private acompanhar(campo: FormControl, formas: readonly OpcaoFormaPagamento[]): void {
    const atual = converterOptionValor(campo.value);
    // A way of another situation would be stored unseen.
    if (!formas.some(({ valor }) => valor === atual)) campo.setValue(null);
    exigir(campo, formas.length > 0);
  }
}
