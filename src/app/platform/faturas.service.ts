import { inject, Injectable } from '@angular/core';
import {
  catchError,
  combineLatest,
  firstValueFrom,
  from,
  of,
  startWith,
  Subject,
  switchMap,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { LocalStorage } from '../core/device/local-storage';
import { PermissoesService } from '../core/identity/permissoes.service';
import { Memoizar } from '../core/utils/memoizar';
import type { ConsultaFaturas, PagamentoFaturas, TransacaoFaturas } from './faturas.model';

type FaturasGuardadas = Partial<ConsultaFaturas> & { e: string; dataAtualizacao: number };

const CHAVE_PENDENTES = 'faturas-pendentes';
const VALIDADE_PENDENTES = 60 * 60 * 1000;

/** The platform's invoices for the current establishment. */
@Injectable({ providedIn: 'root' })
export class FaturasService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly localStorage = inject(LocalStorage);
  private readonly permissoes = inject(PermissoesService);

  /** Emits when a payment or a cancellation makes the answer old. */
  readonly atualizarFaturas$ = new Subject<null>();

  /** @param pendentes only the open ones; an answer of the last hour will do */
  @Memoizar()
  consultarFaturas(pendentes = false): Observable<Partial<ConsultaFaturas> | null> {
    return combineLatest([
      this.permissoes.estabelecimento$,
      this.permissoes.token$,
      // A notice that stands on a covered page must not outlive what it warns of.
      pendentes ? this.atualizarFaturas$.pipe(startWith(null)) : of(null),
    ]).pipe(
      switchMap(([e, token]) =>
        e && token
          ? from(this.consultarServidor(e, token, pendentes)).pipe(
              catchError((erro) => {
                console.error('consultarFaturas', erro);
                return of(null);
              }),
            )
          : of(null),
      ),
    );
  }

  /** Rejects with the server's reason. */
  pagamentoFaturas(pagamento: PagamentoFaturas): Promise<TransacaoFaturas | null> {
    return this.enviarFaturas('/financeiro/faturas/pagamento', { pagamento });
  }

  /** Rejects with the server's reason. */
  cancelarTransacao(transacao: string): Promise<unknown> {
    return this.enviarFaturas('/financeiro/cancelar/transacao', { transacao });
  }

  private async consultarServidor(e: string, token: string, pendentes: boolean) {
    if (pendentes) {
      const guardadas = await this.localStorage.get<FaturasGuardadas>(CHAVE_PENDENTES);
      const idade = Date.now() - (guardadas?.dataAtualizacao ?? 0);
      if (guardadas?.e === e && idade >= 0 && idade < VALIDADE_PENDENTES) return guardadas;
    }
    const resposta = await firstValueFrom(
      this.bancoDados.consultarApi<ConsultaFaturas>('/financeiro/faturas', { e, token, pendentes }),
    );
    if (!pendentes) await this.localStorage.remove(CHAVE_PENDENTES);
    // No answer is not the same as nothing to pay.
    else if (resposta) {
      await this.localStorage.set(CHAVE_PENDENTES, { ...resposta, e, dataAtualizacao: Date.now() });
    }
    return resposta;
  }

  private async enviarFaturas<T>(caminho: string, corpo: object): Promise<T | null> {
    const [e, token] = await Promise.all([
      firstValueFrom(this.permissoes.estabelecimento$),
      firstValueFrom(this.permissoes.token$),
    ]);
    try {
      return await firstValueFrom(
        this.bancoDados.consultarApi<T>(caminho, { e, token, ...corpo }, true),
      );
    } finally {
      // Also without an answer: it may have been done all the same.
      await this.localStorage.remove(CHAVE_PENDENTES);
    }
  }
}
