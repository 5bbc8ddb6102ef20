import type { Cliente } from '../../clients/cliente.model';
import type {
  InformativoServico,
  RespostaInformativo,
} from '../../core/establishment/servico.model';
import { isNull } from '../../core/utils/opcoes';
import { responderInformativo } from '../../scheduling/informativos.rules';

/**
 * Answers that the client's file knows already join those given; an answer that somebody gave stays. Null when the file
 * has nothing to add.
 */
export function completarRespostas(
  perguntas: readonly InformativoServico[],
  cliente: Cliente | null | undefined,
  atuais: readonly RespostaInformativo[] | null | undefined,
): RespostaInformativo[] | null {
  const conhecidas = perguntas.flatMap((pergunta) => {
    const doArquivo = pergunta.campoCliente && lerCampo(cliente, pergunta.campoCliente);
    if (isNull(doArquivo)) return [];
    const dada = atuais?.find(({ id }) => id === pergunta.id)?.valor;
    return [responderInformativo(pergunta, isNull(dada) ? doArquivo : dada)];
  });
  if (!conhecidas.length) return null;
  const ids = new Set(conhecidas.map(({ id }) => id));
  return [...conhecidas, ...(atuais ?? []).filter(({ id }) => !ids.has(id))];
}

/** By its name, or its path inside a record. */
function lerCampo(cliente: Cliente | null | undefined, caminho: string): unknown {
  return caminho
    .split('.')
    .reduce<unknown>((valor, campo) => (valor as Record<string, unknown> | null)?.[campo], cliente);
}
