/*
 * Reads and writes the preparation areas through one RecordService and offers them as choices for
 * selection fields. Lists can be narrowed to one member of the staff, and lists and single choices
 * share one mapping, so their labels agree.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { Area } from './restaurante.model';

type Id = string | null | undefined;

/** Where orders are prepared. */
@Injectable({ providedIn: 'root' })
export class AreasService {
  private readonly areas = new RecordService<Area>('restaurante/areas/todas', {
    ordem: compararPor('nome'),
    // The assertion holds for any record, because opcaoArea gives null only for a null area.
    opcao: (area) => this.opcaoArea(area)!,
  });

  /** @param profissional only those in which this member of the staff works */
  obterAreas(profissional?: Id): Observable<Area[]> {
    return this.areas.obterTodos(...doProfissional(profissional));
  }

  obterOpcoesArea(profissional?: Id): Observable<Opcao[]> {
    return this.areas.obterOpcoes(...doProfissional(profissional));
  }

  obterArea(id: Id): Observable<Area | null> {
    return this.areas.obter(id);
  }

  /**
   * An area that is not found gives a null choice, not an error.
   */
  @Memoizar()
  obterOpcaoArea(id: Id): Observable<Opcao | null> {
    return this.obterArea(id).pipe(
      map((area) => this.opcaoArea(area)),
      compartilhar(),
    );
  }

  opcaoArea(area: Area | null): Opcao<string> | null {
    return area && { valor: area.id, label: area.nome };
  }

  salvarArea(area: Editado<Area>) {
    return this.areas.salvar(area);
  }

  excluirArea(id: string): Promise<true | null> {
    return this.areas.excluir(id);
  }
}

/**
 * Without an id the list of conditions is empty, so spreading it adds no argument and every area
 * is read.
 */
const doProfissional = (id: Id) => (id ? [onde('profissionais', 'array-contains', id)] : []);
