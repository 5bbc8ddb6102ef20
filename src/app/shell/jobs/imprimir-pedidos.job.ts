/*
 * Turns printing on while the person has the permission and the establishment has the feature, and
 * off as soon as one of them goes. Only then is the printer state loaded and registered, the
 * module enabled and the connected printer followed. Each printer with another id, or none, is
 * handed to the orders service, and the run for the previous one is unsubscribed.
 */
import { createEnvironmentInjector, EnvironmentInjector, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { provideStates, Store } from '@ngxs/store';
import { combineLatest, distinctUntilChanged, EMPTY, from, map, switchMap } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HabilitarModulo } from '../../media/printer/impressora.actions';
import { PedidosService } from '../../restaurant/pedidos.service';

/** Makes the phone of somebody of the staff print the orders, on the receipt printer connected to it. */
export function imprimirPedidos() {
  // Only Android phones reach these printers.
  if (Capacitor.getPlatform() !== 'android') return EMPTY;

  const store = inject(Store);
  const permissoes = inject(PermissoesService);
  const pedidos = inject(PedidosService);
  // An environment injector is needed as the parent for the state registered later.
  const injector = inject(EnvironmentInjector);

  const imprimir = () =>
    from(import('../../media/printer/impressora.state')).pipe(
      switchMap(({ ImpressoraState }) => {
        // Must come before the dispatch: an action finds no handler in a state that is not
        // registered yet.
        createEnvironmentInjector([provideStates([ImpressoraState])], injector);
        return store.dispatch(new HabilitarModulo()).pipe(
          switchMap(() => store.select(ImpressoraState.conectado)),
          // Looking the same printer up again interrupts no ticket.
          distinctUntilChanged((antes, agora) => antes?.id === agora?.id),
        );
      }),
      switchMap((impressora) => pedidos.imprimirPedidos(impressora)),
    );

  return combineLatest([
    permissoes.possuiPermissaoEstabelecimento(),
    permissoes.funcionalidadeHabilitada(Funcionalidades.pedidosImpressaoBluetooth),
  ]).pipe(
    map((condicoes) => condicoes.every(Boolean)),
    distinctUntilChanged(),
    switchMap((ligado) => (ligado ? imprimir() : EMPTY)),
  );
}
