import type { Routes } from '@angular/router';

/** The directory of establishments. Part of the first load, because its paths begin with nothing. */
export const ROTAS_INICIO: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./inicio/inicio.component').then((m) => m.InicioComponent),
  },
  {
    path: 'localizacao',
    loadComponent: () =>
      import('./localizacao/localizacao.component').then((m) => m.LocalizacaoComponent),
  },
  {
    path: 'itens',
    loadComponent: () =>
      import('./itens/visualizar-itens.component').then((m) => m.VisualizarItensComponent),
  },
];
