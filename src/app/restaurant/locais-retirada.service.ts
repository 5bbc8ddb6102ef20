/*
 * Lists, reads, saves and retires pickup places. The full records go through a RecordService,
 * while the short options for choosing a place come from a separate published source. Nothing here
 * deletes a record: retiring one only turns its ativo flag off, and the filter of the record store
 * then leaves it out.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Opcao } from '../core/utils/opcao.model';
import { OpcoesPublicadas } from './opcoes-publicadas';
import type { LocalRetirada } from './restaurante.model';

type Id = string | null | undefined;

/** Where customers fetch their orders. */
@Injectable({ providedIn: 'root' })
export class LocaisRetiradaService {
  private readonly opcoes = new OpcoesPublicadas<Opcao<string>>('locaisRetirada');
  private readonly locais = new RecordService<LocalRetirada>('restaurante/locaisRetirada/todas', {
    filtro: [onde('ativo', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterLocaisRetirada(): Observable<LocalRetirada[]> {
    return this.locais.obterTodos();
  }

  obterOpcoesLocaisRetirada(): Observable<Opcao<string>[]> {
    return this.opcoes.obterTodas();
  }

  obterLocalRetirada(id: Id): Observable<LocalRetirada | null> {
    return this.locais.obter(id);
  }

  obterOpcaoLocalRetirada(id: Id): Observable<Opcao<string> | null> {
    return this.opcoes.obter(id);
  }

  /**
   * Writes ativo as true whatever the form holds, so a retired place is active again once it is
   * saved.
   */
  salvarLocalRetirada(registro: Editado<LocalRetirada>) {
    return this.locais.salvar({ ...registro, ativo: true });
  }

  inativarLocalRetirada(id: string) {
    return this.locais.atualizar(id, { ativo: false });
  }
}
