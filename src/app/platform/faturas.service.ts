import { inject, Injectable } from '@angular/core';
import {
  catchError,
  combineLatest,
  concat,
  defer,
  firstValueFrom,
  merge,
  type Observable,
  of,
  repeat,
  Subject,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { SEM_CONEXAO } from '../core/data/writes';
import { LocalStorage } from '../core/device/local-storage';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilharEntreTelas } from '../core/utils/fluxos';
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

  /** Emits when the answer is old. A notice that stands on a covered page must not outlive what it warns of. */
  private readonly envelheceu$ = merge(timer(VALIDADE_PENDENTES), this.atualizarFaturas$);

  /** Every start screen shows them, from its first drawing on. Who comes after a failure asks again. */
  private readonly pendentes$ = defer(() => this.consultar(true)).pipe(
    takeUntil(this.envelheceu$),
    repeat(),
    compartilharEntreTelas(),
  );

  /** @param pendentes only the open ones; an answer of the last hour will do */
  consultarFaturas(pendentes = false): Observable<Partial<ConsultaFaturas> | null> {
    if (!pendentes) return this.consultar(false).pipe(catchError(() => of(null)));
    return this.pendentes$.pipe(
      catchError((_, outraVez$) =>
        concat(
          of(null),
          this.envelheceu$.pipe(
            take(1),
            switchMap(() => outraVez$),
          ),
        ),
      ),
    );
  }

  private consultar(pendentes: boolean): Observable<Partial<ConsultaFaturas> | null> {
    return combineLatest([this.permissoes.estabelecimento$, this.permissoes.token$]).pipe(
      switchMap(([e, token]) =>
        e && token ? this.consultarServidor(e, token, pendentes) : of(null),
      ),
      tap({ error: (erro) => console.error('consultarFaturas', erro) }),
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
    if (!pendentes) {
      await this.localStorage.remove(CHAVE_PENDENTES);
      return resposta;
    }
    // No answer is not the same as nothing to pay.
    if (!resposta) throw new Error(SEM_CONEXAO);
    await this.localStorage.set(CHAVE_PENDENTES, { ...resposta, e, dataAtualizacao: Date.now() });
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
