import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  ViewEncapsulation,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { EMPTY, switchMap } from 'rxjs';
import type { FecharModal } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import {
  type FnBusca,
  FormBuscaOpcoesComponent,
} from '../form-busca-opcoes/form-busca-opcoes.component';
import { FormCampoMarcarArvoreComponent } from './form-campo-marcar-arvore.component';

/** The dialog in which a choice control offers the options that it does not show itself: a list to pick one, or a tree. */
@Component({
  selector: 'form-campo-marcar-modal',
  imports: [FormBuscaOpcoesComponent, FormCampoMarcarArvoreComponent, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  templateUrl: './form-campo-marcar-modal.component.html',
  styleUrl: './form-campo-marcar-modal.component.css',
})
export class FormCampoMarcarModalComponent {
  static readonly classeModal = 'modal-campo-marcar alto';

  readonly fnBusca = input.required<FnBusca>();
  readonly nrCaracteresBusca = input(0);
  readonly titulo = input<string | null>();
  /** Texts below the labels, by the options' `valor`. */
  readonly labelExtra = input<ReadonlyMap<unknown, string>>(new Map());
  readonly iconeAvatarPadrao = input<string | null>();
  readonly campoTreeview = input(false);
  /** What is marked in the tree when it opens. */
  readonly valor = input<Opcao[] | null>();
  readonly fechar = input.required<FecharModal>();

  protected readonly extraDaOpcao = computed(() => {
    const extras = this.labelExtra();
    return ({ valor }: Opcao) => extras.get(valor);
  });
  protected readonly opcoesArvore = toSignal(
    toObservable(computed(() => (this.campoTreeview() ? this.fnBusca() : null))).pipe(
      switchMap((fnBusca) => fnBusca?.('') ?? EMPTY),
    ),
  );
}
