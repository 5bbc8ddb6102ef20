/*
 * Reads and saves the invoice settings, lists the latest invoices and asks the server to issue or
 * cancel one. Settings and invoices are read through record services, while issuing and cancelling
 * go through the API, so a new invoice shows up in the list once the server has written it.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { limitar, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import type { ConfigNfce, DocumentoNota, NotaFiscalConsumidor } from './nfce.model';
import type { PagamentoRealizado } from './pedido.model';

const ULTIMAS = 15;

/** The tax invoices that consumers get for their orders. */
@Injectable({ providedIn: 'root' })
export class NfceService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly config = new RecordService<ConfigNfce>('restaurante');
  private readonly notas = new RecordService<NotaFiscalConsumidor>('restaurante/pedidos/nfces');

  obterConfiguracoes(): Observable<ConfigNfce | null> {
    return this.config.obter('nfce');
  }

  salvarConfiguracoes(config: Partial<ConfigNfce>) {
    return this.config.salvarEm('nfce', config);
  }

  obterUltimasNfces(): Observable<NotaFiscalConsumidor[]> {
    // The descending order must go with the limit: it makes the 15 that are kept the newest ones.
    return this.notas.obterTodos(ordenar('data', 'desc'), limitar(ULTIMAS));
  }

  /** Rejects with the server's reason, as the next one does. */
  emitirNfce(
    pagamentos: readonly (PagamentoRealizado | string)[],
    doc: DocumentoNota,
  ): Promise<unknown> {
    // The payments go out as they came, whether records or strings.
    return this.api.executar('emitirNfce', { pagamentos, doc });
  }

  cancelarNfce(id: string, justificativa: string): Promise<unknown> {
    return this.api.executar('cancelarNfce', { id, justificativa });
  }
}
