/*
 * Gives access to a restaurant's tables from two sources: the full records, for keeping them, and
 * the published options, for choosing or naming one. Reads of the list see active tables alone,
 * and taking a table out of use changes its flag instead of deleting it.
 */
import { Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import type { Opcao } from '../core/utils/opcao.model';
import { OpcoesPublicadas } from './opcoes-publicadas';
import type { Mesa } from './restaurante.model';

type Id = string | null | undefined;

/** The tables that orders are brought to. */
@Injectable({ providedIn: 'root' })
export class MesasService {
  private readonly opcoes = new OpcoesPublicadas<Opcao<string>>('mesas');
  /**
   * The filter goes by `ativa`, so a record saved without that field would not be listed;
   * `salvarMesa` sets it.
   */
  private readonly mesas = new RecordService<Mesa>('restaurante/mesas/todas', {
    filtro: [onde('ativa', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterMesas(): Observable<Mesa[]> {
    return this.mesas.obterTodos();
  }

  obterOpcoesMesas(): Observable<Opcao<string>[]> {
    return this.opcoes.obterTodas();
  }

  obterMesa(id: Id): Observable<Mesa | null> {
    return this.mesas.obter(id);
  }

  obterOpcaoMesa(id: Id): Observable<Opcao<string> | null> {
    return this.opcoes.obter(id);
  }

  /**
   * The flag comes after the spread and wins over the one in `registro`: saving an inactive table
   * puts it back into use.
   */
  salvarMesa(registro: Editado<Mesa>) {
    return this.mesas.salvar({ ...registro, ativa: true });
  }

  /**
   * The record stays, and only drops out of the filtered list.
   */
  inativarMesa(id: string) {
    return this.mesas.atualizar(id, { ativa: false });
  }
}
