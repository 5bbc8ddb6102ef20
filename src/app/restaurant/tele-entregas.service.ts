import { Injectable } from '@angular/core';
import { map, shareReplay, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { TeleEntrega } from './restaurante.model';

/** How orders are delivered, and for how much. */
@Injectable({ providedIn: 'root' })
export class TeleEntregasService {
  private readonly opcoes = new RecordService<ServerOptions<Opcao<string>>>('restaurante', {
    aguardar: true,
  });
  private readonly entregas = new RecordService<TeleEntrega>('restaurante/teleEntregas/todas', {
    filtro: [onde('ativa', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterTeleEntregas(): Observable<TeleEntrega[]> {
    return this.entregas.obterTodos();
  }

  /** As the server offers them. */
  @Memoizar()
  obterOpcoesTeleEntregas(): Observable<Opcao<string>[]> {
    return this.opcoes
      .obter('teleEntregas')
      .pipe(map(parseServerOptions), shareReplay({ bufferSize: 1, refCount: true }));
  }
}
