import type { Cliente } from '../../clients/cliente.model';
import type {
  InformativoServico,
  RespostaInformativo,
} from '../../core/establishment/servico.model';
import { juntarRespostas, respostasDoCliente } from '../../scheduling/informativos.rules';

/**
 * Answers that the client's file knows already join those given; an answer that somebody gave stays. Null when the file
 * has nothing to add.
 */
export function completarRespostas(
  perguntas: readonly InformativoServico[],
  cliente: Cliente | null | undefined,
  atuais: readonly RespostaInformativo[] | null | undefined,
): RespostaInformativo[] | null {
  const conhecidas = respostasDoCliente(perguntas, cliente);
  return conhecidas.length ? juntarRespostas(conhecidas, atuais) : null;
}
