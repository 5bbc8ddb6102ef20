import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { Actions, ofActionDispatched, Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { decodificarCaminho } from '../../core/navigation/navegacao.rules';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { AMBIENTE } from '../../core/tokens';
import { retomado } from '../recarregar-app';
import { linkAceito } from './deep-links.rules';

/** As the page was opened: the router changes the address soon after. */
const CAMINHO_INICIAL = decodificarCaminho(location.pathname);

/** Opens the screen of the page's address, with the home below it, or the home alone. */
export async function primeiraNavegacao(): Promise<void> {
  const { production } = inject(AMBIENTE);
  const router = inject(Router);
  const store = inject(Store);
  const pedidos$ = inject(Actions).pipe(ofActionDispatched(NavegarPara));

  const navegar = (caminho: string, nivel: number) =>
    firstValueFrom(store.dispatch(new NavegarPara({ caminho, nivel })));

  /** Whether the screen opened, or the guard that refused it chose another. */
  const abrir = async (caminho: string) => {
    const navegacao = navegar(caminho, 2);
    let outra = false;
    const escuta = pedidos$.subscribe(() => (outra = true));
    await navegacao;
    escuta.unsubscribe();
    return outra || store.selectSnapshot(NavegacaoState.telaAtual) === caminho;
  };

  const aceito = retomado(CAMINHO_INICIAL) || linkAceito(CAMINHO_INICIAL);
  if (CAMINHO_INICIAL === '/') {
    await navegar('/', 1);
  } else if (!aceito || !(await abrir(CAMINHO_INICIAL))) {
    // The router stands at "/" but shows nothing yet: without this it would stay so.
    router.navigated = false;
    await navegar('/', 1);
    console.warn('Navegação não permitida', CAMINHO_INICIAL);
    if (!production && !aceito) await navegar(CAMINHO_INICIAL, 2);
  }
  if (Capacitor.isNativePlatform()) void esconderSplash();
}

async function esconderSplash(): Promise<void> {
  const { SplashScreen } = await import('@capacitor/splash-screen');
  setTimeout(() => SplashScreen.hide({ fadeOutDuration: 700 }), 1_000);
}
