/** One of several writes that are committed together. The operations are those of `BancoDadosService`. */
export type Escrita =
  | { operacao: 'setar' | 'setarAtualizar' | 'atualizar'; caminho: string | null; valor: object }
  | { operacao: 'excluir'; caminho: string | null };

const mudados = new WeakMap<object, readonly string[]>();

/**
 * Says which fields of a map were changed. As a field of a record that exists, only these are written: others may be
 * changed by somebody else at the same moment. A copy of the map is written whole, but for one that `copiarCom` makes.
 */
export function comMudancas<T extends object>(mapa: T, campos: readonly string[]): T {
  mudados.set(mapa, campos);
  return mapa;
}

/** A copy with other contents for some fields. What was changed in the map stays known. */
export function copiarCom<T extends object, C extends object>(mapa: T, campos: C): T & C {
  const copia = { ...mapa, ...campos };
  const alterados = mudados.get(mapa);
  return alterados ? comMudancas(copia, alterados) : copia;
}

/** A field with the path to it. */
export type Campo = [caminho: readonly string[], conteudo: unknown];

/** The fields to write for one: the map itself, or what was changed in it. */
export function camposMudados([caminho, conteudo]: Campo): Campo[] {
  const mapa = conteudo as Record<string, unknown>;
  const campos = mudados.get(mapa);
  return campos
    ? campos.flatMap((campo) => camposMudados([[...caminho, campo], mapa[campo]]))
    : [[caminho, conteudo]];
}

/** What the database takes in one go. */
export const ESCRITAS_POR_LOTE = 500;

/** Puts as many groups together as one commit takes; no group is split. */
export function agruparLotes(grupos: readonly (readonly Escrita[])[]): (readonly Escrita[])[][] {
  const lotes: (readonly Escrita[])[][] = [];
  let livres = 0;
  for (const grupo of grupos) {
    if (grupo.length > livres || !lotes.length) {
      lotes.push([]);
      livres = ESCRITAS_POR_LOTE;
    }
    lotes.at(-1)!.push(grupo);
    livres -= grupo.length;
  }
  return lotes;
}

/** The database client's own messages are for developers. */
export function mensagemGravacao(erro: { code?: string; message?: string }): string {
  if (faltouEspaco(erro)) return SEM_ESPACO;
  switch (erro.code) {
    case undefined:
      return erro.message ?? 'Não foi possível salvar, tente novamente!';
    case 'permission-denied':
      return 'Você não tem permissão para salvar estas informações!';
    case 'not-found':
      return 'Não foi possível salvar: o registro não existe mais!';
    default:
      return semResposta(erro) ? SEM_CONEXAO : 'Não foi possível salvar, tente novamente!';
  }
}

/** Why the server refused what the device had kept for it: the person was allowed to write it then. */
export const mensagemRecusa = (erro: { code?: string; message?: string }): string =>
  erro.code === 'permission-denied' ? RECUSADO : mensagemGravacao(erro);

const RECUSADO =
  'Não foi salvo: outra pessoa alterou ou recebeu este registro enquanto isso, ou você não tem mais permissão!';

/** Whether the database client failed for want of an answer. */
export const semResposta = (erro: { code?: string; message?: string }): boolean =>
  ['unavailable', 'deadline-exceeded'].includes(erro.code ?? '') && !faltouEspaco(erro);

/** The database client calls this "unavailable", too. */
export const faltouEspaco = ({ message }: { message?: string }): boolean =>
  !!message?.includes('QuotaExceededError');

export const SEM_ESPACO =
  'Seu aparelho está sem espaço! Libere espaço, ou feche e abra o aplicativo para continuar sem guardar nada no aparelho.';

export const SEM_CONEXAO = 'Sem conexão com o servidor, verifique sua Internet e tente novamente!';

/** The last step may have reached the server all the same. */
export const SEM_RESPOSTA =
  'O servidor não respondeu. Verifique sua Internet, confira se foi salvo e tente novamente!';

/** The server is out of reach, and nothing was sent. */
export class SemServidor extends Error {
  constructor() {
    super(SEM_CONEXAO);
  }
}
