import { catchError, switchMap, throwError, type Observable } from 'rxjs';
import { fromFetch } from 'rxjs/fetch';
import { SEM_CONEXAO } from './writes';

/** A failed request. The message is for people and never holds the address, which may carry a token. */
export class ErroRequisicao extends Error {
  constructor(
    message: string,
    /** What the server answered, when it did. */
    readonly corpo?: unknown,
  ) {
    super(message);
  }
}

/** Sends with each subscription: a GET without a body, else a POST. Leaving the stream cancels the request. */
export function requisitarJson<T>(
  url: string,
  body?: unknown,
  token?: string | null,
): Observable<T> {
  const headers: Record<string, string> = {};
  if (body !== undefined && body !== null) {
    headers['Content-Type'] = 'application/json';
  }
  if (token) {
    headers['Authorization'] = `Bearer ${token}`;
  }
  const conteudo = headers['Content-Type'] ? { method: 'POST', body: JSON.stringify(body) } : {};
  return fromFetch(url, { ...conteudo, headers }).pipe(
    catchError(() => throwError(() => new ErroRequisicao(SEM_CONEXAO))),
    switchMap(async (resposta) => {
      const corpo = await lerJson(resposta);
      if (!resposta.ok || corpo === undefined) {
        throw new ErroRequisicao('Não foi possível concluir a operação, tente novamente!', corpo);
      }
      return corpo as T;
    }),
  );
}

/** Undefined when the answer is no JSON, or was cut off. */
async function lerJson(resposta: Response): Promise<unknown> {
  try {
    const texto = await resposta.text();
    return texto ? JSON.parse(texto) : null;
  } catch {
    return undefined;
  }
}
