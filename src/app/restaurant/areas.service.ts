import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Area } from './restaurante.model';

/** Where orders are prepared. */
@Injectable({ providedIn: 'root' })
export class AreasService {
  private readonly areas = new RecordService<Area>('restaurante/areas/todas', {
    ordem: compararPor('nome'),
  });

  obterAreas(): Observable<Area[]> {
    return this.areas.obterTodos();
  }
}
