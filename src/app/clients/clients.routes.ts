/*
 * Maps the addresses for clients, pets and messages to screens whose code loads only when a route
 * needs it. The constants above the list bundle guards and access data, in most cases with a
 * loader too, and are spread into the routes, so that addresses which share a screen also share
 * its rules. The router tries routes from top to bottom and takes the first match, so a fixed word
 * such as `adicionar` has to stand before a parameter in the same position.
 */
import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { acessoGuard } from '../core/identity/acesso.guard';
import { ConfigRotas, edicaoEquipe, telaEquipe } from '../forms/config-rotas';

/** For whoever is signed in: customers see what is theirs. */
const tela = {
  canActivate: ConfigRotas.canActivate,
  canDeactivate: ConfigRotas.canDeactivate,
  data: ConfigRotas.logado,
};
/**
 * The override comes after the spread, because the later key wins; the other way round, `tela`
 * would put its own `canDeactivate` back.
 */
const edicao = { ...tela, canDeactivate: ConfigRotas.canDeactivateForm };

/**
 * Serves four addresses, which differ only in their path: `pets/adicionar` has no parameter,
 * `pets/:cliente/adicionar` carries the client, and the other two carry the pet.
 */
const formularioPet = {
  ...edicao,
  loadComponent: () =>
    import('./formulario-pet/formulario-pet.component').then((m) => m.FormularioPetComponent),
};
const controleAnimal = {
  ...edicao,
  loadComponent: () =>
    import('./controle-animal/controle-animal.component').then((m) => m.ControleAnimalComponent),
};
/**
 * The route that edits a client spreads `edicaoEquipe` again after this, so the access asked for
 * there replaces `equipe` while the loader stays.
 */
const formularioCliente = {
  ...edicaoEquipe('equipe'),
  loadComponent: () =>
    import('./formulario-cliente/formulario-cliente.component').then(
      (m) => m.FormularioClienteComponent,
    ),
};
const avaliacao = {
  ...edicaoEquipe('equipe'),
  loadComponent: () =>
    import('./avaliacoes/avaliacoes.component').then((m) => m.AvaliacoesComponent),
};
const convenio = {
  ...edicaoEquipe('equipe'),
  loadComponent: () => import('./convenios/convenios.component').then((m) => m.ConveniosComponent),
};

/**
 * Built on `tela`, not on a staff rule, because customers write here too. The longer of its two
 * addresses also says what the chat was opened from.
 */
const chat = {
  ...tela,
  loadComponent: () => import('./chat/chat.component').then((m) => m.ChatComponent),
};

/** Clients, pets and messages of an establishment. */
export default [
  {
    path: 'clientes',
    pathMatch: 'full',
    ...telaEquipe('equipe', ConfigRotas.adianteEquipe),
    loadComponent: () =>
      import('./listagem-clientes/listagem-clientes.component').then(
        (m) => m.ListagemClientesComponent,
      ),
  },
  {
    path: 'clientes/importar',
    ...telaEquipe('equipe'),
    loadComponent: () => import('./importar/importar.component').then((m) => m.ImportarComponent),
  },
  { path: 'clientes/adicionar', ...formularioCliente },
  {
    path: 'clientes/:cliente',
    pathMatch: 'full',
    ...telaEquipe('equipe', ConfigRotas.adianteEquipe),
    // Has to stay below `clientes/importar` and `clientes/adicionar`, which would otherwise open
    // this screen with "importar" or "adicionar" as the client.
    loadComponent: () =>
      import('./detalhe-cliente/detalhe-cliente.component').then((m) => m.DetalheClienteComponent),
  },
  {
    path: 'clientes/:cliente/editar',
    ...formularioCliente,
    // The form shows all phones of the client.
    ...edicaoEquipe(PermissoesProfissional.clientesPodeVisualizarTelefone),
  },
  {
    path: 'clientes/:cliente/observacoes',
    ...edicaoEquipe('equipe'),
    loadComponent: () =>
      import('./observacoes/observacoes.component').then((m) => m.ObservacoesComponent),
  },
  { path: 'clientes/:cliente/avaliacoes/adicionar', ...avaliacao },
  { path: 'clientes/:cliente/avaliacoes/:id', ...avaliacao },
  {
    path: 'clientes/:cliente/financeiro',
    canActivate: [acessoGuard],
    data: { acesso: 'equipe' },
    // The router takes the default export of the module by itself, so no `then` is needed. This
    // route has no component, so its children inherit `cliente` and the access data.
    loadChildren: () => import('../finance/client-account.routes'),
  },
  { path: 'clientes/:cliente/convenios/adicionar', ...convenio },
  { path: 'clientes/:cliente/convenios/:id', ...convenio },
  {
    path: 'mensagens',
    pathMatch: 'full',
    ...telaEquipe(PermissoesProfissional.podeVisualizarChat),
    loadComponent: () =>
      import('./listagem-conversas/listagem-conversas.component').then(
        (m) => m.ListagemConversasComponent,
      ),
  },
  { path: 'mensagens/:cliente', ...chat },
  { path: 'mensagens/:cliente/:tipo/:id', ...chat },
  {
    path: 'aniversariantes',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('./aniversariantes/aniversariantes.component').then((m) => m.AniversariantesComponent),
  },
  {
    path: 'pets',
    pathMatch: 'full',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('./listagem-pets/listagem-pets.component').then((m) => m.ListagemPetsComponent),
  },
  { path: 'pets/adicionar', ...formularioPet },
  { path: 'pets/:cliente/adicionar', ...formularioPet },
  {
    path: 'pets/:pet',
    pathMatch: 'full',
    ...tela,
    // Has to stay below `pets/adicionar`, or "adicionar" would be read as a pet.
    loadComponent: () =>
      import('./detalhe-pet/detalhe-pet.component').then((m) => m.DetalhePetComponent),
  },
  { path: 'pets/:pet/editar', ...formularioPet },
  { path: 'pets/:pet/responsaveis', ...formularioPet },
  { path: 'pets/:pet/controle-animal/adicionar', ...controleAnimal },
  { path: 'pets/:pet/controle-animal/:id', ...controleAnimal },
  {
    path: 'meus-pets',
    ...tela,
    loadComponent: () => import('./meus-pets/meus-pets.component').then((m) => m.MeusPetsComponent),
  },
] satisfies Routes;
