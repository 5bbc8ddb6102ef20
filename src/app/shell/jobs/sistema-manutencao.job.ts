/*
 * Navigates only when the newest version record has stood for three seconds with the maintenance
 * flag set; a flag withdrawn after one second sends nobody away, and its removal later does not
 * lead back from here.
 */
import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { debounceTime, filter, switchMap } from 'rxjs';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { VersaoAppService } from '../../core/version/versao-app.service';

/** Leads everybody to the maintenance page while the platform is down. */
export function sistemaManutencao() {
  const store = inject(Store);
  return inject(VersaoAppService)
    .obterVersaoAtual()
    .pipe(
      debounceTime(3_000),
      filter((atual) => !!atual?.manutencao),
      switchMap(() => store.dispatch(new NavegarPara({ caminho: '/manutencao', nivel: 1 }))),
    );
}
