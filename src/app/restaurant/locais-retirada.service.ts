import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { LocalRetirada } from './restaurante.model';

/** Where customers fetch their orders. */
@Injectable({ providedIn: 'root' })
export class LocaisRetiradaService {
  private readonly locais = new RecordService<LocalRetirada>('restaurante/locaisRetirada/todas', {
    filtro: [onde('ativo', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterLocaisRetirada(): Observable<LocalRetirada[]> {
    return this.locais.obterTodos();
  }
}
