import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Mesa } from './restaurante.model';

/** The tables that orders are brought to. */
@Injectable({ providedIn: 'root' })
export class MesasService {
  private readonly mesas = new RecordService<Mesa>('restaurante/mesas/todas', {
    filtro: [onde('ativa', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterMesas(): Observable<Mesa[]> {
    return this.mesas.obterTodos();
  }
}
