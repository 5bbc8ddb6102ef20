import type { NavController } from '@ionic/angular/nav-controller';
import { decodificarCaminho } from './navegacao.rules';

interface Pagina {
  url: string;
  ref: { destroy(): void };
  unlistenEvents(): void;
}

interface Outlet {
  parentOutlet?: Outlet | null;
  stackCtrl: {
    views: Pagina[];
    getActiveView(): Pagina | undefined;
    hasRunningTask(): boolean;
  };
}

/**
 * The router outlet keeps covered pages alive for the way back, also those that the history has dropped. Opened again,
 * such a page would show what was typed into it the last time. The outlet has no public way to let go of them.
 */
export function soltarPaginasForaDoHistorico(
  navController: NavController,
  historico: readonly string[],
): void {
  let outlet = navController['topOutlet'] as unknown as Outlet | undefined;
  while (outlet?.parentOutlet) outlet = outlet.parentOutlet;
  if (!outlet || outlet.stackCtrl.hasRunningTask()) return;

  const { stackCtrl } = outlet;
  const noHistorico = ({ url }: Pagina) => {
    const pagina = decodificarCaminho(url);
    // A page with pages of its own (tabs) is in the history under their addresses.
    return historico.some((caminho) => caminho === pagina || caminho.startsWith(`${pagina}/`));
  };
  for (const pagina of stackCtrl.views) {
    if (pagina === stackCtrl.getActiveView() || noHistorico(pagina)) continue;
    stackCtrl.views = stackCtrl.views.filter((outra) => outra !== pagina);
    pagina.ref.destroy();
    pagina.unlistenEvents();
  }
}
