/*
 * Reads and writes delivery options through two sources: full records that staff can edit, and the
 * published list from which orders choose. Records are limited to active ones and sorted by order,
 * then name. The published list is either passed on whole or cut down to the options marked
 * public, and it also decides whether customers get deliveries at all. Saving and deactivating
 * touch the records only; nothing here writes the published list.
 */
import { Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { compararPor } from '../core/utils/comparar';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import { OpcoesPublicadas } from './opcoes-publicadas';
import type { OpcaoTeleEntrega, TeleEntrega } from './restaurante.model';
import { entregaAosClientes } from './retirada.rules';

type Id = string | null | undefined;

/** How orders are delivered, and for how much. */
@Injectable({ providedIn: 'root' })
export class TeleEntregasService {
  private readonly opcoes = new OpcoesPublicadas<OpcaoTeleEntrega>('teleEntregas');
  private readonly entregas = new RecordService<TeleEntrega>('restaurante/teleEntregas/todas', {
    filtro: [onde('ativa', '==', true)],
    ordem: compararPor('ordem', 'nome'),
  });

  obterTeleEntregas(): Observable<TeleEntrega[]> {
    return this.entregas.obterTodos();
  }

  /**
   * As the server offers them.
   *
   * @param publicas only those for customers
   */
  @Memoizar()
  obterOpcoesTeleEntregas(publicas = false): Observable<OpcaoTeleEntrega[]> {
    return this.opcoes.obterTodas().pipe(
      map((opcoes) => opcoes.filter(({ extras }) => !publicas || extras?.publica)),
      compartilhar(),
    );
  }

  /** Whether customers can have anything delivered. */
  @Memoizar()
  entregaAosClientes(): Observable<boolean> {
    // The bare name is the imported rule, not this method. It gets the raw published value,
    // because null (never published) means yes while a list without a public option means no.
    return this.opcoes.obterPublicadas().pipe(map(entregaAosClientes), compartilhar());
  }

  obterTeleEntrega(id: Id): Observable<TeleEntrega | null> {
    return this.entregas.obter(id);
  }

  obterOpcaoTeleEntrega(id: Id): Observable<OpcaoTeleEntrega | null> {
    return this.opcoes.obter(id);
  }

  caminhoOpcoes(): string | null {
    return this.opcoes.caminhoAtual();
  }

  /**
   * The flag comes after the spread, so saving a record that was inactive makes it active again.
   */
  salvarTeleEntrega(registro: Editado<TeleEntrega>) {
    return this.entregas.salvar({ ...registro, ativa: true });
  }

  /**
   * The record is kept and only drops out of the active filter.
   */
  inativarTeleEntrega(id: string) {
    return this.entregas.atualizar(id, { ativa: false });
  }
}
