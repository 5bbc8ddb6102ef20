/*
 * Calls server functions by name, through a single entry function that receives the name and its
 * parameters together. When the settings give an address, the call is an HTTP request with the
 * user's token; otherwise the Firebase client makes it. Either promise is handed to the connection
 * service before the caller gets it, with the error for a missing answer.
 */
import { Injectable, inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { catchError, firstValueFrom, throwError, timeout } from 'rxjs';
import { AuthService } from '../identity/auth.service';
import { AuthState } from '../identity/auth.state';
import { AMBIENTE } from '../tokens';
import { Conexao } from './conexao';
import { Firebase } from './firebase';
import { ErroRequisicao, requisitarJson } from './request';
import { SEM_RESPOSTA } from './writes';
import { SEM_CONEXAO } from './writes';

const ENTRADA = 'executarFuncao';
/** As long as the back end's own client waits for an answer. */
const LIMITE_RESPOSTA = 70_000;

/** The way to the server functions: all are called through one, which is told their name. */
@Injectable({ providedIn: 'root' })
export class FunctionsService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly app = inject(Firebase).app;
  private readonly auth = inject(AuthService);
  private readonly conexao = inject(Conexao);
  private readonly store = inject(Store);

  /** Fails with the server's error. */
  executarFuncao<T>(funcao: string, params: unknown): Promise<T> {
    const { functionsURL } = this.ambiente.firebase;
    // An empty or missing address selects the client; both branches send the same pair of funcao
    // and params.
    const resposta = functionsURL
      ? this.chamarEndereco<T>(`${functionsURL}/${ENTRADA}`, { funcao, params })
      : this.chamarCliente<T>({ funcao, params });
    return this.conexao.esperar(resposta, () => new ErroRequisicao(SEM_RESPOSTA));
  }

  private async chamarEndereco<T>(url: string, data: unknown): Promise<T> {
    // A refresh that fails or yields nothing falls back to the token in the store, so a failed
    // refresh does not by itself stop the call.
    const token =
      (await this.auth.atualizarAutenticacao().catch(() => null)) ??
      this.store.selectSnapshot(AuthState.token);
    const resposta$ = requisitarJson<{ result: T } | null>(url, { data }, token).pipe(
      timeout({
        first: LIMITE_RESPOSTA,
        // This error passes through catchError below as well, which rethrows corpo.error when
        // there is one and otherwise the error itself.
        with: () => throwError(() => new ErroRequisicao(SEM_CONEXAO)),
      }),
      catchError((erro: { corpo?: { error?: unknown } }) =>
        throwError(() => erro.corpo?.error ?? erro),
      ),
    );
    // An empty body or a missing result becomes null, while results such as 0, false or an empty
    // text are kept.
    return (await firstValueFrom(resposta$))?.result ?? (null as T);
  }

  /** By the back end's own client, loaded on first use. */
  private async chamarCliente<T>(dados: unknown): Promise<T> {
    const { getFunctions, httpsCallable } = await import('firebase/functions');
    const { data } = await httpsCallable<unknown, T>(getFunctions(this.app), ENTRADA)(dados);
    return data;
  }
}
