/*
 * Keeps a segmented field in step with the establishment on the screen and turns a choice in it
 * into navigation. The two directions share one control: ids from `id$` are written into it
 * silently, while a choice made by the person passes through `valueChanges` to
 * `trocarEstabelecimento`. That method sets the branch in the store first and navigates
 * afterwards.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import type { Opcao } from '../../../core/utils/opcao.model';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { FormCampoSegmentosComponent } from '../../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { SetarEstabelecimentoFilial } from '../../../shell/states/estabelecimentos.actions';

/** Leads from the home of one branch to that of another. */
@Component({
  selector: 'app-troca-filial',
  imports: [FormCampoSegmentosComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-segmentos aria-label="Filiais" [formControl]="filial" [opcoes]="filiais()" />
  `,
})
export class TrocaFilialComponent {
  private readonly store = inject(Store);

  /** The home's address, below that of the establishment: "/a". */
  readonly inicio = input.required<string>();
  readonly filiais = input<Opcao<string>[] | null>();

  /** The branch that is shown. */
  protected readonly filial = new FormControl<Opcao | string | null>(null);
  private readonly id$ = inject(PermissoesService).obterEstabelecimentoTela();

  constructor() {
    // Without `emitEvent: false` the id would come back through `valueChanges` and set off a
    // navigation to the branch that is already shown.
    this.id$
      .pipe(takeUntilDestroyed())
      .subscribe((id) => this.filial.setValue(id, { emitEvent: false }));
    // The control may hold a whole option or a bare id, hence the conversion before the switch.
    this.filial.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((filial) => void this.trocarEstabelecimento(converterOptionValor(filial)));
  }

  private async trocarEstabelecimento(id: unknown): Promise<void> {
    // A cleared field ends here.
    if (typeof id !== 'string') return;
    // Waits for the action to finish, so that the store has handled the new branch before its page
    // opens.
    await firstValueFrom(this.store.dispatch(new SetarEstabelecimentoFilial(id)));
    // With the id "b" and the home "/a" the path is "/e/b/a".
    this.store.dispatch(new NavegarPara({ caminho: `/e/${id}${this.inicio()}`, nivel: -1 }));
  }
}
