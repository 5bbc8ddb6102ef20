/*
 * Defines the platform's administration routes, each with its component loaded on first use. Two
 * small builders add the settings for administradorGeral, one for plain screens and one for
 * editing screens. The order of the list matters: the router takes the first match, so each
 * "adicionar" must stand before the ":id" beside it, which would otherwise take "adicionar" for an
 * id.
 */
import type { Route, Routes } from '@angular/router';
import { edicaoEquipe, telaEquipe } from '../forms/config-rotas';

type Tela = Route['loadComponent'];
/**
 * Path and loadComponent are written around the spread; as the later key wins, the component given
 * here holds whatever telaEquipe brings.
 */
const tela = (path: string, loadComponent: Tela): Route => ({
  path,
  ...telaEquipe('administradorGeral'),
  loadComponent,
});
/**
 * Like tela, but with the settings of edicaoEquipe, for screens that hold a form to be saved.
 */
const edicao = (path: string, loadComponent: Tela): Route => ({
  path,
  ...edicaoEquipe('administradorGeral'),
  loadComponent,
});

/**
 * Named because two routes use it: adding and editing open the same form, and the presence of an
 * id in the address tells them apart.
 */
const categoria = () =>
  import('./categories/categoria-formulario.component').then((m) => m.CategoriaFormularioComponent);
const cidade = () =>
  import('./cities/cidade-formulario.component').then((m) => m.CidadeFormularioComponent);
const paginaSite = () =>
  import('./site/site-categoria/site-categoria.component').then((m) => m.SiteCategoriaComponent);
const depoimento = () =>
  import('./site/site-depoimento.component').then((m) => m.SiteDepoimentoComponent);
/**
 * Used with tela and not with edicao, unlike the other forms here, so contacts get the settings of
 * a plain screen.
 */
const contato = () => import('./site/site-contato.component').then((m) => m.SiteContatoComponent);

/** What belongs to the platform as a whole, for its own administrators. */
export default [
  // Nothing stands at the bare address: refused, it leads home.
  { path: '', pathMatch: 'full', canActivate: [() => false], children: [] },
  tela('configuracoes', () =>
    import('./hub/configuracoes-plataforma.component').then(
      (m) => m.ConfiguracoesPlataformaComponent,
    ),
  ),
  edicao('configuracoes/termos-uso', () =>
    import('./terms-editor/termos-uso.component').then((m) => m.TermosUsoComponent),
  ),

  tela('categorias', () =>
    import('./categories/categorias-listagem.component').then((m) => m.CategoriasListagemComponent),
  ),
  edicao('categorias/adicionar', categoria),
  edicao('categorias/:id', categoria),

  tela('cidades', () =>
    import('./cities/cidades-listagem.component').then((m) => m.CidadesListagemComponent),
  ),
  edicao('cidades/adicionar', cidade),
  edicao('cidades/:id', cidade),

  tela('site', () => import('./site/site-inicio.component').then((m) => m.SiteInicioComponent)),
  edicao('site/configuracoes', () =>
    import('./site/site-configuracoes/site-configuracoes.component').then(
      (m) => m.SiteConfiguracoesComponent,
    ),
  ),
  edicao('site/categorias/adicionar', paginaSite),
  edicao('site/categorias/:id', paginaSite),
  edicao('site/depoimentos/adicionar', depoimento),
  edicao('site/depoimentos/:id', depoimento),
  tela('site/contatos/adicionar', contato),
  tela('site/contatos/:id', contato),
] satisfies Routes;
