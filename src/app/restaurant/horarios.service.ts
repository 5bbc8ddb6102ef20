import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { RecordService } from '../core/data/record-service';
import type { HorarioAtendimentoRestaurante } from './restaurante.model';

/** When orders are taken. */
@Injectable({ providedIn: 'root' })
export class HorariosService {
  private readonly horarios = new RecordService<HorarioAtendimentoRestaurante>(
    'restaurante/horarios/atendimento',
  );

  obterHorariosAtendimento(): Observable<HorarioAtendimentoRestaurante[]> {
    return this.horarios.obterTodos();
  }
}
