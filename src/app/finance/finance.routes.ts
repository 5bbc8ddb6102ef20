/*
 * Builds the routes of the money screens, starting with the client account routes and adding the
 * staff's listing, proof validation and entry form. Order matters: "lancamentos/:lancamento" comes
 * last, because ahead of "lancamentos/adicionar" it would take that word for an id.
 */
import type { Routes } from '@angular/router';
import { PermissoesProfissional } from '../core/enums/profissional';
import { edicaoEquipe, telaEquipe } from '../forms/config-rotas';
import conta from './client-account.routes';

/**
 * Spread into six routes that differ in path and parameters. The "vale" route copies this data
 * into a new object before adding its flag, which keeps the settings and leaves the other five
 * without it.
 */
const lancamento = {
  ...edicaoEquipe('equipe'),
  loadComponent: () =>
    import('./formulario-lancamento/formulario-lancamento.component').then(
      (m) => m.FormularioLancamentoComponent,
    ),
};

/** The money of an establishment. */
export default [
  ...conta,
  {
    path: 'lancamentos',
    pathMatch: 'full',
    ...telaEquipe(PermissoesProfissional.financeiroEntradasSaidasListagem),
    loadComponent: () =>
      import('./listagem-lancamentos/listagem-lancamentos.component').then(
        (m) => m.ListagemLancamentosComponent,
      ),
  },
  {
    path: 'comprovantes',
    ...telaEquipe(PermissoesProfissional.financeiroValidarComprovantes),
    loadComponent: () =>
      import('./comprovantes/comprovantes.component').then((m) => m.ComprovantesComponent),
  },
  { path: 'lancamentos/adicionar', ...lancamento },
  { path: 'lancamentos/adicionar/agendamento/:agendamento', ...lancamento },
  { path: 'lancamentos/adicionar/pacote/:cliente', ...lancamento },
  { path: 'lancamentos/adicionar/agenda/:agenda/:data', ...lancamento },
  {
    path: 'lancamentos/adicionar/agenda/:agenda/:data/vale',
    ...lancamento,
    data: { ...lancamento.data, vale: true },
  },
  { path: 'lancamentos/:lancamento', ...lancamento },
] satisfies Routes;
