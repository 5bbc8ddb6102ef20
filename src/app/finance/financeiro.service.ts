import { inject, Injectable } from '@angular/core';
import { combineLatest, startWith, switchMap, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { PermissoesService } from '../core/identity/permissoes.service';

/** By client id: who still owes something. */
export type ClientesPendentes = Record<string, unknown>;

/** The cash book of the current establishment. */
@Injectable({ providedIn: 'root' })
export class FinanceiroService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);

  /** Null until the server has answered, and when it could not. */
  consultarClientesPendentes(): Observable<ClientesPendentes | null> {
    return combineLatest([this.permissoes.estabelecimento$, this.permissoes.token$]).pipe(
      switchMap(([estabelecimento, token]) => {
        const caminho = `/financeiro/clientes/pendentes/${estabelecimento}/${token}`;
        return this.bancoDados
          .consultarApi<ClientesPendentes>(estabelecimento && token && caminho)
          .pipe(startWith(null));
      }),
    );
  }
}
