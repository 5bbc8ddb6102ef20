import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import type { ConfigPedidos } from './config-pedidos.model';

/** How the current establishment takes orders. */
@Injectable({ providedIn: 'root' })
export class RestaurantesService {
  private readonly config = new RecordService<ConfigPedidos>('restaurante', {
    manter: 'registros',
  });

  obterConfiguracoes(): Observable<ConfigPedidos | null> {
    return this.config.obter('configuracoes');
  }

  obterLabelCardapio(): Observable<string> {
    return this.obterConfiguracoes().pipe(map((config) => config?.labelCardapio || 'Cardápio'));
  }
}
