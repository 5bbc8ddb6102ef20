import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, switchMap, type Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { PermissoesService } from '../core/identity/permissoes.service';
import type { ConfigPedidos } from './config-pedidos.model';
import type { ConfigImpressao } from './impressao-pedido.model';

/** How the current establishment takes orders. */
@Injectable({ providedIn: 'root' })
export class RestaurantesService {
  private readonly permissoes = inject(PermissoesService);

  private readonly config = new RecordService<ConfigPedidos>('restaurante');
  private readonly configImpressao = new RecordService<ConfigImpressao>('restaurante');

  obterConfiguracoes(): Observable<ConfigPedidos | null> {
    return this.config.obter('configuracoes');
  }

  obterLabelCardapio(): Observable<string> {
    return this.obterConfiguracoes().pipe(map((config) => config?.labelCardapio || 'Cardápio'));
  }

  /** Null while the establishment prints neither orders nor receipts. */
  obterConfigImpressao(): Observable<ConfigImpressao | null> {
    const { pedidosImpressao, financeiroImpressaoReciboPagamentoClientes } = Funcionalidades;
    return combineLatest([
      this.permissoes.funcionalidadeHabilitada(pedidosImpressao),
      this.permissoes.funcionalidadeHabilitada(financeiroImpressaoReciboPagamentoClientes),
    ]).pipe(
      switchMap((ligadas) =>
        ligadas.some(Boolean) ? this.configImpressao.obter('configImpressao') : of(null),
      ),
    );
  }
}
