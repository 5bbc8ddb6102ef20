/*
 * Opens the printer page at the root of its route group and registers ImpressoraState there, so
 * that it exists before the page selects from it.
 */
import type { Routes } from '@angular/router';
import { provideStates } from '@ngxs/store';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { telaEquipe } from '../../forms/config-rotas';
import { ImpressoraState } from './impressora.state';
import { ImpressoraComponent } from './impressora/impressora.component';

export default [
  {
    path: '',
    component: ImpressoraComponent,
    ...telaEquipe(PermissoesProfissional.restaurantesPodeEditarConfiguracoes),
    providers: [provideStates([ImpressoraState])],
  },
] satisfies Routes;
