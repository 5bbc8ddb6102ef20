/*
 * Reads and stores an establishment's ways to pay, and derives from them the choices that a form
 * offers. The full records are read, saved and deactivated through one record service. The options
 * come from a published record through another, and only while the feature is on. The list of
 * situations is built on that options stream, so it follows each change of the feature or of the
 * published options.
 */
import { inject, Injectable } from '@angular/core';
import { map, of, switchMap, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { Funcionalidades } from '../core/enums/estabelecimento';
import type { SituacoesPagamento } from '../core/enums/financeiro';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import { compararFormasPagamento, opcoesSituacaoPagamento } from './formas-pagamento.rules';
import type {
  FormaPagamento,
  OpcaoFormaPagamento,
  OpcaoSituacaoPagamento,
} from './pagamento.model';

type Id = string | null | undefined;

/** How one can pay at the current establishment. */
@Injectable({ providedIn: 'root' })
export class FormasPagamentoService {
  private readonly permissoes = inject(PermissoesService);

  private readonly formas = new RecordService<FormaPagamento>('formasPagamento', {
    ordem: compararFormasPagamento,
  });
  private readonly opcoesPublicadas = new RecordService<ServerOptions<OpcaoFormaPagamento>>(
    'opcoes',
  );

  @Memoizar()
  obterFormasPagamento(): Observable<FormaPagamento[]> {
    return this.formas.obterTodos(onde('ativa', '==', true));
  }

  obterFormaPagamento(id: Id): Observable<FormaPagamento | null> {
    return this.formas.obter(id);
  }

  salvarFormaPagamento(forma: Editado<FormaPagamento>) {
    return this.formas.salvar(forma);
  }

  inativarFormaPagamento(id: string) {
    // The record stays. It leaves obterFormasPagamento, which asks for ativa true, while
    // obterFormaPagamento does not filter and can still read it for an entry that was paid by it.
    return this.formas.atualizar(id, { ativa: false });
  }

  @Memoizar()
  obterOpcoesFormasPagamento(): Observable<OpcaoFormaPagamento[]> {
    // switchMap lets the stream follow the feature when it is turned on or off. When off, null
    // still runs through parseServerOptions, which has to give a list, because
    // opcoesSituacaoPagamento reads its length; an empty one there means that no situation is
    // dropped for want of a way.
    return this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroFormasPagamento).pipe(
      switchMap((habilitada) =>
        habilitada ? this.opcoesPublicadas.obter('formasPagamento') : of(null),
      ),
      map(parseServerOptions),
      compartilhar(),
    );
  }

  @Memoizar()
  obterOpcoesSituacaoPagamento(
    excluidas: readonly SituacoesPagamento[] = [],
  ): Observable<OpcaoSituacaoPagamento[]> {
    return this.obterOpcoesFormasPagamento().pipe(
      map((formas) => opcoesSituacaoPagamento(formas, excluidas)),
      compartilhar(),
    );
  }
}
