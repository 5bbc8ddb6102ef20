/*
 * Builds the child routes for a restaurant's settings screens, each component being fetched by a
 * dynamic import when its route is opened. Record screens get two paths to the same component, and
 * the fixed one has to come first: the router takes the first match, so with 'areas/:area' ahead
 * of 'areas/adicionar' the word 'adicionar' would be read as an id. The menu has a route list of
 * its own, loaded below 'cardapio'.
 */
import type { Route, Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { edicaoEquipe } from '../forms/config-rotas';

/**
 * The loader is written after the spread, so nothing that edicaoEquipe returns can replace it,
 * whereas a `path` in there would win over the one given.
 */
const tela = (path: string, loadComponent: Route['loadComponent']): Route => ({
  path,
  ...edicaoEquipe(PermissoesProfissional.restaurantesPodeEditarConfiguracoes),
  loadComponent,
});
/** A record's form, for a new one and for a stored one. */
const cadastro = (caminho: string, id: string, loadComponent: Route['loadComponent']): Route[] => [
  tela(`${caminho}/adicionar`, loadComponent),
  tela(`${caminho}/:${id}`, loadComponent),
];

/** How a restaurant takes, prepares and prints orders, and its menu. */
export default [
  tela('configuracoes', () =>
    import('./configuracoes-restaurante/configuracoes-restaurante.component').then(
      (m) => m.ConfiguracoesRestauranteComponent,
    ),
  ),
  tela('config-impressao', () =>
    import('./config-impressao/config-impressao.component').then((m) => m.ConfigImpressaoComponent),
  ),
  tela('nfce', () => import('./nfce/nfce.component').then((m) => m.NfceComponent)),
  ...cadastro('horarios-atendimento', 'horario', () =>
    import('./horarios-atendimento/restaurantes-horarios-atendimento.component').then(
      (m) => m.RestaurantesHorariosAtendimentoComponent,
    ),
  ),
  ...cadastro('areas', 'area', () =>
    import('./areas/areas.component').then((m) => m.AreasComponent),
  ),
  ...cadastro('mesas', 'mesa', () =>
    import('./mesas/admin-mesas.component').then((m) => m.AdminMesasComponent),
  ),
  ...cadastro('locais-retirada', 'id', () =>
    import('./locais-retirada/locais-retirada.component').then((m) => m.LocaisRetiradaComponent),
  ),
  ...cadastro('tele-entrega', 'id', () =>
    import('./tele-entrega/tele-entrega.component').then((m) => m.TeleEntregaComponent),
  ),
  { path: 'cardapio', loadChildren: () => import('./menu/menu-editor.routes') },
] satisfies Routes;
