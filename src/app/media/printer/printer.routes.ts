import type { Routes } from '@angular/router';
import { provideStates } from '@ngxs/store';
import { ConfigRotas } from '../../forms/config-rotas';
import { ImpressoraState } from './impressora.state';
import { ImpressoraComponent } from './impressora/impressora.component';

export default [
  {
    path: '',
    component: ImpressoraComponent,
    canActivate: ConfigRotas.canActivate,
    canDeactivate: ConfigRotas.canDeactivate,
    data: ConfigRotas.logado,
    providers: [provideStates([ImpressoraState])],
  },
] satisfies Routes;
