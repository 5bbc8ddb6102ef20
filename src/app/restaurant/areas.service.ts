import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Opcao } from '../core/utils/opcao.model';
import type { Area } from './restaurante.model';

type Id = string | null | undefined;

/** Where orders are prepared. */
@Injectable({ providedIn: 'root' })
export class AreasService {
  private readonly areas = new RecordService<Area>('restaurante/areas/todas', {
    ordem: compararPor('nome'),
    opcao: ({ id, nome }) => ({ valor: id, label: nome }),
  });

  obterAreas(): Observable<Area[]> {
    return this.areas.obterTodos();
  }

  /** @param profissional only those in which this member of the staff works */
  obterOpcoesArea(profissional?: Id): Observable<Opcao[]> {
    const condicoes = profissional ? [onde('profissionais', 'array-contains', profissional)] : [];
    return this.areas.obterOpcoes(...condicoes);
  }

  obterArea(id: Id): Observable<Area | null> {
    return this.areas.obter(id);
  }

  salvarArea(area: Editado<Area>) {
    return this.areas.salvar(area);
  }
}
