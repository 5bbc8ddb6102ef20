import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { limitar, onde, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { Memoizar } from '../core/utils/memoizar';
import type { Prontuario } from './prontuario.model';

type Id = string | null | undefined;

const LIMITE_CLIENTE = 50;

/** The service records of the current establishment. */
@Injectable({ providedIn: 'root' })
export class ProntuariosService {
  private readonly prontuarios = new RecordService<Prontuario>('prontuariosAtendimento');

  obterProntuario(id: Id): Observable<Prontuario | null> {
    return this.prontuarios.obter(id);
  }

  /** The latest first. */
  @Memoizar()
  obterProntuariosCliente(cliente: Id): Observable<Prontuario[]> {
    return this.prontuarios.obterTodos(
      onde('cliente', '==', cliente ?? ''),
      ordenar('data', 'desc'),
      limitar(LIMITE_CLIENTE),
    );
  }
}
