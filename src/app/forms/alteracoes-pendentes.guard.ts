import { inject, Injectable } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import type { ActivatedRouteSnapshot, CanDeactivate, RouterStateSnapshot } from '@angular/router';
import { ModaisService, SAIR_SEM_SALVAR } from '../core/dialogs/modais.service';
import { NavegacaoGuard } from '../core/navigation/navegacao.guard';
import { FormFormularioDirective } from './form-formulario.directive';

/** What the guard reads of an edit screen. */
export interface TelaComAlteracoes {
  /** True when the form differs from the record loaded. */
  mudanca?: () => boolean;
  formulario?: FormGroup;
  /** True once the screen has saved. */
  submit?: boolean;
}

/** Asks before an edit screen with unsaved changes is left. */
@Injectable({ providedIn: 'root' })
export class AlteracoesPendentesGuard implements CanDeactivate<TelaComAlteracoes> {
  private readonly modais = inject(ModaisService);
  private readonly navegacao = inject(NavegacaoGuard);

  /** The last one who was asked chose "Salvar": his screen closes by itself once that has worked. */
  salvando = false;

  async canDeactivate(
    tela: TelaComAlteracoes,
    rota: ActivatedRouteSnapshot,
    estado: RouterStateSnapshot,
    proximo: RouterStateSnapshot,
  ): Promise<boolean> {
    // The router asks all guards at once: no question for a move that is refused anyway.
    if (!this.navegacao.canDeactivate(tela, rota, estado, proximo)) return false;
    const mudou = tela.mudanca ? tela.mudanca() : !tela.formulario || tela.formulario.touched;
    if (!mudou || tela.submit) return true;

    const formulario = FormFormularioDirective.formAtual;
    if (!formulario) {
      return (await this.modais.confirmacao(SAIR_SEM_SALVAR, 'Atenção')) === true;
    }
    const salvar = await this.modais.confirmacao(
      'Você deseja salvar as alterações realizadas?',
      'Atenção',
      ['Cancelar', 'Salvar'],
    );
    this.salvando = salvar === true;
    if (salvar) formulario.triggerSubmit();
    // Only "Cancelar" gives the edits up; a dialog closed without an answer keeps them.
    return salvar === false;
  }
}
