/*
 * Each change of establishment first dispatches the action without a list, then waits for five
 * quiet seconds before the clients who owe are asked for. Without an establishment or without the
 * permission the chain ends there. A change during a running query drops its answer, so a list
 * cannot land under the next establishment.
 */
import { inject, Injector } from '@angular/core';
import { Store } from '@ngxs/store';
import { debounceTime, EMPTY, filter, from, map, switchMap, take, tap } from 'rxjs';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { SetarClientesPendentes } from '../states/clientes.actions';

/** Lets the staff see which clients still owe something. */
export function clientesPendentes() {
  const store = inject(Store);
  const permissoes = inject(PermissoesService);
  const injector = inject(Injector);
  // The import settles when the injection context is gone, so the service comes from the injector
  // kept above.
  const consultar = () =>
    from(import('../../finance/consultas-financeiras.service')).pipe(
      switchMap((m) => injector.get(m.ConsultasFinanceirasService).consultarClientesPendentes()),
    );
  return permissoes.estabelecimento$.pipe(
    // Whoever owes something here may owe nothing there.
    tap(() => store.dispatch(new SetarClientesPendentes())),
    switchMap((estabelecimento) =>
      permissoes.possuiPermissaoEstabelecimento().pipe(
        take(1),
        map((daEquipe) => !!estabelecimento && daEquipe),
      ),
    ),
    debounceTime(5_000),
    switchMap((daEquipe) => (daEquipe ? consultar() : EMPTY)),
    filter(Boolean),
    switchMap((clientes) => store.dispatch(new SetarClientesPendentes(clientes))),
  );
}
