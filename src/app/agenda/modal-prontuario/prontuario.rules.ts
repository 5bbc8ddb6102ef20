import { SituacoesAgendamento } from '../../core/enums/agendamento';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { juntarListas } from '../../core/utils/juntar-listas';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { ComImagens } from '../../clients/imagens-clinicas.service';
import type { Prontuario } from '../../clients/prontuario.model';

export type ProntuarioEditado = ComImagens<Prontuario> & {
  id: string;
  imagens?: readonly (Imagem | Arquivo)[] | null;
};

/** What the form held, and the stored record that it began with. */
export interface ProntuarioEscrito {
  valores: object;
  lido: Prontuario | null;
}

/** The template's text goes below what is written already. */
export const comModelo = (texto: string | null | undefined, modelo: string | null | undefined) =>
  [texto, modelo].filter((parte) => !!parte).join('\n');

/** The record of the booking, and a copy for each booking of the same group. */
export const prontuariosDoGrupo = (
  prontuario: ProntuarioEditado,
  simultaneos: readonly Pick<Agendamento, 'id' | 'usuario'>[],
): ProntuarioEditado[] => [
  prontuario,
  ...simultaneos.map(({ id, usuario }) => ({ ...prontuario, id, cliente: usuario })),
];

export const estaVazio = ({ descricao, imagens }: ProntuarioEditado): boolean =>
  !descricao && !imagens?.length;

/**
 * Whether saving would erase what somebody else has written since.
 *
 * @param lido the stored text that the form began with
 */
export const apagariaTexto = (
  guardado: string | null | undefined,
  lido: string | null | undefined,
  escrito: string | null | undefined,
): boolean => !!guardado && guardado !== lido && guardado !== escrito;

/** The text of the form, or what somebody else has written since into a record where the form left it alone. */
export const comOutroTexto = (
  escrito: string | null,
  lido: Prontuario | null,
  guardado: Prontuario | null | undefined,
): string | null =>
  guardado && (escrito ?? '') === (lido?.descricao ?? '') ? (guardado.descricao ?? null) : escrito;

/**
 * The pictures of the form, with those that somebody else has added since, and without those that he has removed.
 *
 * @param enviadas ids under which new ones of the form may be stored already
 */
export function comOutrasFotos(
  imagens: ProntuarioEditado['imagens'],
  lido: Prontuario | null,
  guardado: Prontuario | null | undefined,
  enviadas: readonly string[] = [],
): ProntuarioEditado['imagens'] {
  // Of a record that was deleted meanwhile, the form has all that is left.
  if (!guardado) return imagens;
  const [antes, agora] = [lido, guardado].map((um) => Object.values(um?.imagens ?? {}));
  const alheias = agora.filter(({ id }) => !enviadas.includes(id));
  return juntarListas<Imagem | Arquivo>(imagens ?? [], antes, alheias) ?? imagens;
}

/** What has to be asked before the record takes the place of others of its group, which would be lost. */
export function perguntaGrupo(
  prontuario: ProntuarioEditado,
  simultaneos: readonly Pick<Agendamento, 'prontuarioAtendimento'>[],
): string | null {
  if (!simultaneos.length) return null;
  if (estaVazio(prontuario)) {
    return `O prontuário está vazio. Deseja excluir os prontuários dos ${simultaneos.length + 1} horários selecionados?`;
  }
  return simultaneos.some(({ prontuarioAtendimento }) => prontuarioAtendimento)
    ? 'Os prontuários já gravados nos horários selecionados serão substituídos. Deseja continuar?'
    : null;
}

/** What is written about has taken place, once its time has come. */
export const foiRealizado = (
  situacao: SituacoesAgendamento | undefined,
  inicio: Date | null,
  agora: Date,
): boolean => situacao === SituacoesAgendamento.Confirmado && !!inicio && inicio <= agora;
