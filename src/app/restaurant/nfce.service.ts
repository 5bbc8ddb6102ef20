import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { limitar, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { PermissoesService } from '../core/identity/permissoes.service';
import type { ConfigNfce, DocumentoNota, NotaFiscalConsumidor } from './nfce.model';
import type { PagamentoRealizado } from './pedido.model';

const ULTIMAS = 15;

/** The tax invoices that consumers get for their orders. */
@Injectable({ providedIn: 'root' })
export class NfceService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly config = new RecordService<ConfigNfce>('restaurante');
  private readonly notas = new RecordService<NotaFiscalConsumidor>('restaurante/pedidos/nfces');

  obterConfiguracoes(): Observable<ConfigNfce | null> {
    return this.config.obter('nfce');
  }

  salvarConfiguracoes(config: Partial<ConfigNfce>) {
    return this.config.salvarEm('nfce', config);
  }

  obterUltimasNfces(): Observable<NotaFiscalConsumidor[]> {
    return this.notas.obterTodos(ordenar('data', 'desc'), limitar(ULTIMAS));
  }

  /** Rejects with the server's reason, as the next one does. */
  emitirNfce(
    pagamentos: readonly (PagamentoRealizado | string)[],
    doc: DocumentoNota,
  ): Promise<unknown> {
    return this.executar('emitirNfce', { pagamentos, doc });
  }

  cancelarNfce(id: string, justificativa: string): Promise<unknown> {
    return this.executar('cancelarNfce', { id, justificativa });
  }

  private async executar(funcao: string, params: object): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    return firstValueFrom(this.bancoDados.executarFuncao(funcao, { e, ...params }));
  }
}
