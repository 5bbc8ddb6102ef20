import { inject } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { Store } from '@ngxs/store';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { NavegacaoGuard } from '../../core/navigation/navegacao.guard';
import { decodificarCaminho } from '../../core/navigation/navegacao.rules';

/**
 * The bare address of the restaurant leads to its home. A redirect of the router would change the address behind the
 * history's back, and so be refused.
 */
export const abrirInicio: CanActivateFn = async (route, state) => {
  const store = inject(Store);
  if (await inject(NavegacaoGuard).canActivate(route, state)) {
    const caminho = `${decodificarCaminho(state.url)}/inicio`;
    // Not awaited: navigations run one at a time, and this one waits for the one refused here.
    store.dispatch(new NavegarPara({ caminho, desvio: true }));
  }
  return false;
};
