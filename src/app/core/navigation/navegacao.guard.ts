import { inject, Injectable } from '@angular/core';
import type {
  ActivatedRouteSnapshot,
  CanActivate,
  CanDeactivate,
  RouterStateSnapshot,
} from '@angular/router';
import { Store } from '@ngxs/store';
import { filter, firstValueFrom } from 'rxjs';
import { CARREGANDO_SELECTOR, LOGADO_SELECTOR } from '../tokens';
import { decodificarCaminho } from './navegacao.rules';
import { NavegacaoState } from './navegacao.state';

/**
 * Only the current screen of `NavegacaoState` opens, and only towards it is a screen left: the browser's own buttons
 * and typed addresses change nothing. Route data `logado` says for whom: true signed in, false signed out.
 */
@Injectable({ providedIn: 'root' })
export class NavegacaoGuard implements CanActivate, CanDeactivate<unknown> {
  private readonly store = inject(Store);
  private readonly carregando = inject(CARREGANDO_SELECTOR);
  private readonly logado = inject(LOGADO_SELECTOR);

  async canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean> {
    const endereco = decodificarCaminho(state.url);
    const telaAtual = this.store.selectSnapshot(NavegacaoState.telaAtual) || '/';
    if (endereco !== telaAtual) {
      console.warn('NavegacaoGuard.canActivate', endereco, telaAtual);
      return false;
    }
    const exigido: boolean | undefined = route.data['logado'];
    // What everybody may see does not wait for a slow server to tell who this is.
    if (exigido === undefined) return true;

    await firstValueFrom(this.store.select(this.carregando).pipe(filter((sim) => !sim)));
    const pode = exigido === !!this.store.selectSnapshot(this.logado);
    if (!pode) console.warn('NavegacaoGuard !podeAtivar', endereco);
    return pode;
  }

  canDeactivate(
    _componente: unknown,
    _route: ActivatedRouteSnapshot,
    _state: RouterStateSnapshot,
    proximo?: RouterStateSnapshot,
  ): boolean {
    if (!proximo?.url) return true;
    const endereco = decodificarCaminho(proximo.url);
    const telaAtual = this.store.selectSnapshot(NavegacaoState.telaAtual);
    if (endereco === telaAtual) return true;
    console.warn('NavegacaoGuard.canDeactivate', endereco, telaAtual);
    return false;
  }
}
