import type { Routes } from '@angular/router';
import { ConfigRotas, edicaoEquipe, telaEquipe } from '../forms/config-rotas';
import emConstrucao from '../shell/em-construcao/em-construcao.routes';

/** For whoever is signed in: customers see what is theirs. */
const tela = {
  canActivate: ConfigRotas.canActivate,
  canDeactivate: ConfigRotas.canDeactivate,
  data: ConfigRotas.logado,
};
const edicao = { ...tela, canDeactivate: ConfigRotas.canDeactivateForm };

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
const convenio = {
  ...edicaoEquipe('equipe'),
  loadComponent: () => import('./convenios/convenios.component').then((m) => m.ConveniosComponent),
};

/** Clients, pets and messages of an establishment. */
export default [
  {
    path: 'clientes',
    pathMatch: 'full',
    ...telaEquipe('equipe'),
    loadComponent: () =>
      import('./listagem-clientes/listagem-clientes.component').then(
        (m) => m.ListagemClientesComponent,
      ),
  },
  {
    path: 'clientes/:cliente/observacoes',
    ...edicaoEquipe('equipe'),
    loadComponent: () =>
      import('./observacoes/observacoes.component').then((m) => m.ObservacoesComponent),
  },
  { path: 'clientes/:cliente/convenios/adicionar', ...convenio },
  { path: 'clientes/:cliente/convenios/:id', ...convenio },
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
  ...emConstrucao,
] satisfies Routes;
