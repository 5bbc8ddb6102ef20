import { StatusMensagem } from '../core/enums/cliente';
import type { Mensagem, MensagemChat, ReferenciaMensagem } from './mensagem.model';

/** The fields by which sides and unread messages are told, on the device and on the server alike. */
type Linha = Pick<Mensagem, 'usuario'> & { dataVisualizacao?: unknown };

/** Whoever writes in a client's conversation and is not the client speaks for the establishment. */
export const ehDoEstabelecimento = (
  { usuario }: Pick<Mensagem, 'usuario'>,
  cliente: string,
): boolean => usuario !== cliente;

/** @param pendente the write still waits for the server: its time is only an estimate */
export function statusMensagem(
  { dataCadastro, dataVisualizacao }: Pick<Mensagem, 'dataCadastro' | 'dataVisualizacao'>,
  pendente: boolean,
): StatusMensagem {
  if (pendente || !dataCadastro) return StatusMensagem.Enviando;
  return dataVisualizacao ? StatusMensagem.Lida : StatusMensagem.Enviada;
}

/** The newest at the end. What still waits has only the device's time, and comes after all that the server has. */
export function compararMensagens(
  a: Pick<MensagemChat, 'status' | 'dataCadastro'>,
  b: Pick<MensagemChat, 'status' | 'dataCadastro'>,
): number {
  const [esperaA, esperaB] = [a, b].map(({ status }) => Number(status === StatusMensagem.Enviando));
  const [horaA, horaB] = [a, b].map(({ dataCadastro }) => dataCadastro?.toMillis() ?? 0);
  return esperaA - esperaB || horaA - horaB;
}

/** What the reader has not read yet: only messages of the other side. */
export function naoLidas<M extends Linha>(
  mensagens: readonly M[] | null | undefined,
  cliente: string,
  leitorEhEstabelecimento: boolean,
): M[] {
  return (mensagens ?? []).filter(
    (mensagem) =>
      !mensagem.dataVisualizacao &&
      ehDoEstabelecimento(mensagem, cliente) !== leitorEhEstabelecimento,
  );
}

/** What to send; the service adds id and times. */
export function novaMensagem(
  texto: string,
  usuario: string,
  cliente: string,
  ref: ReferenciaMensagem | null,
): NovaMensagem {
  return {
    usuario,
    estabelecimento: ehDoEstabelecimento({ usuario }, cliente),
    mensagem: texto,
    ref,
  };
}

export type NovaMensagem = Omit<Mensagem, 'id' | 'dataCadastro' | 'dataVisualizacao'>;

/** From the parts of the address; null for a conversation that was opened by itself. */
export function referenciaDaRota(
  tipo: string | null | undefined,
  id: string | null | undefined,
): ReferenciaMensagem | null {
  return id && (tipo === 'pedido' || tipo === 'agendamento') ? { tipo, id } : null;
}
