import type { Routes } from '@angular/router';
import { InicioComponent } from './inicio/inicio.component';
import { LocalizacaoComponent } from './localizacao/localizacao.component';

/**
 * The directory of establishments. The two screens of a first visit come with the first load: on a slow network every
 * file that is only found out about later costs more than its size.
 */
export const ROTAS_INICIO: Routes = [
  { path: '', pathMatch: 'full', component: InicioComponent },
  { path: 'localizacao', component: LocalizacaoComponent },
  {
    path: 'itens',
    loadComponent: () =>
      import('./itens/visualizar-itens.component').then((m) => m.VisualizarItensComponent),
  },
];
