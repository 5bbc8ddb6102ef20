import { EMPTY, filter, map, of, type Observable } from 'rxjs';
import type { BancoDadosService } from '../data/banco-dados.service';
import type { Anexo, Imagem } from './imagem.model';

type Colecao = '/imagens/' | '/anexos/';

/** The upload queue keeps a file until this has worked: without the record, nobody would ever find the file. */
export async function gravarReferencia(
  bancoDados: BancoDadosService,
  colecao: Colecao,
  referencia: Imagem | Anexo,
): Promise<unknown> {
  const gravado = await bancoDados.setarValor(`${colecao}${referencia.id}`, referencia, {
    silencioso: true,
  });
  if (gravado === null) {
    throw new Error('O endereço do arquivo enviado não foi gravado.');
  }
  return gravado;
}

/** The address that the reference holds, or else the one of its record, as soon as there is one. */
export function enderecoDaReferencia(
  bancoDados: BancoDadosService,
  colecao: Colecao,
  referencia: Partial<Imagem | Anexo> | null | undefined,
): Observable<string> {
  if (referencia?.url) {
    return of(referencia.url);
  }
  if (!referencia?.id) {
    return EMPTY;
  }
  return bancoDados.obterDoc<Imagem | Anexo>(`${colecao}${referencia.id}`).pipe(
    map((registro) => registro?.url),
    filter((url): url is string => Boolean(url)),
  );
}
