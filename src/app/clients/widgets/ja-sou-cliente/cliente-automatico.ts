import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, map, type Observable } from 'rxjs';
import { papeisEm } from '../../../core/identity/permissoes.rules';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { EstabelecimentosState } from '../../../shell/states/estabelecimentos.state';

/**
 * The establishment in which the signed-in person's client file is made and kept without a question: the one whose app
 * this is, or the current one where the person is a client. Else null.
 */
export function clienteAutomatico(): Observable<string | null> {
  const permissoes = inject(PermissoesService);
  return combineLatest([
    inject(Store).select(EstabelecimentosState.estabelecimentoAplicativo),
    permissoes.estabelecimento$,
    permissoes.permissoes$,
  ]).pipe(
    map(([doApp, atual, papeis]) => doApp || (papeisEm(papeis, atual).cliente ? atual : null)),
  );
}
