import { inject, Injectable, Injector } from '@angular/core';
import { from, of, switchMap, type Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { PermissoesService } from '../core/identity/permissoes.service';
import type { DispositivoImpressora } from '../media/printer/plugin-impressora';
import type { Pedido } from './pedido.model';

/** The orders of the current establishment, and the one that a customer is putting together. */
@Injectable({ providedIn: 'root' })
export class PedidosService {
  private readonly injector = inject(Injector);
  private readonly permissoes = inject(PermissoesService);

  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');
  private readonly andamento = new RecordService<Pedido>('restaurante/pedidos/andamento');

  obterPedido(id: string | null | undefined): Observable<Pedido | null> {
    return this.pedidos.obter(id);
  }

  /** The signed-in person's cart. */
  obterPedidoAndamento(): Observable<Pedido | null> {
    return this.permissoes.idUsuario$.pipe(switchMap((usuario) => this.andamento.obter(usuario)));
  }

  /** While subscribed, this phone prints the establishment's tickets; without a printer it does nothing. */
  imprimirPedidos(impressora: DispositivoImpressora | null): Observable<unknown> {
    if (!impressora) return of(null);
    return from(import('./estacao-impressao.service')).pipe(
      switchMap((m) => this.injector.get(m.EstacaoImpressaoService).imprimirFila()),
    );
  }
}
