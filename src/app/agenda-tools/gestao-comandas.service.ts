import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import type { Comanda } from './comanda.model';

/** The tabs of the current establishment. */
@Injectable({ providedIn: 'root' })
export class GestaoComandasService {
  private readonly comandas = new RecordService<Comanda>('comandas');

  obterComanda(id: string | null | undefined): Observable<Comanda | null> {
    return this.comandas.obter(id);
  }
}
