import type { Cliente } from '../clients/cliente.model';
import { FormaRetirada } from '../core/enums/pedido';
import { timestampToDate } from '../core/format/timestamps';
import type { Endereco } from '../core/location/endereco.model';
import type { Opcao } from '../core/utils/opcao.model';
import type { Pedido } from './pedido.model';
import type { OpcaoTeleEntrega } from './restaurante.model';

/** Where an establishment brings orders to, or hands them out. */
export interface OfertaRetirada {
  mesas: Opcao<string>[];
  locais: Opcao<string>[];
  teleEntregas: OpcaoTeleEntrega[];
  /** How many delivery options are shown at once; with 0 nobody gets one without choosing. */
  quantidadeOpcoesTeleEntrega?: number | null;
}

/** The ids that belong to the way in which an order is handed over. */
export interface Destino {
  mesa: string | null;
  localRetirada: string | null;
  /** The delivery option. */
  opcao: string | null;
}

/**
 * Withdrawing the last district for customers ends their deliveries. A house that never named any delivers everywhere.
 *
 * @param publicadas null while there never was one
 */
export const entregaAosClientes = (publicadas: readonly OpcaoTeleEntrega[] | null): boolean =>
  !publicadas || publicadas.some(({ extras }) => extras?.publica);

/** What must be chosen. */
export const exigirDestino = (
  forma: FormaRetirada | null | undefined,
  { locais, teleEntregas }: Pick<OfertaRetirada, 'locais' | 'teleEntregas'>,
): Record<keyof Destino, boolean> => ({
  mesa: forma === FormaRetirada.Mesa,
  localRetirada: forma === FormaRetirada.Local && !!locais.length,
  opcao: forma === FormaRetirada.TeleEntrega && !!teleEntregas.length,
});

/**
 * What was chosen, without what belongs to another way of handing over, and with what needs no question: an only table or
 * place, and the first delivery option while none is chosen, or the chosen one is gone.
 */
export function escolherDestino(
  forma: FormaRetirada | null | undefined,
  atual: Destino,
  oferta: OfertaRetirada,
): Destino {
  const { mesas, locais, teleEntregas, quantidadeOpcoesTeleEntrega } = oferta;
  const pedido = exigirDestino(forma, oferta);
  const opcao = teleEntregas.find(({ valor }) => valor === atual.opcao);
  const primeira = quantidadeOpcoesTeleEntrega === 0 ? null : teleEntregas[0];
  return {
    mesa: pedido.mesa ? (unica(mesas) ?? atual.mesa) : null,
    localRetirada: pedido.localRetirada ? (unica(locais) ?? atual.localRetirada) : null,
    opcao: pedido.opcao ? ((opcao ?? primeira)?.valor ?? null) : null,
  };
}

/** So long a guest may sit at a table. */
const DURACAO_VISITA = 12 * 60 * 60 * 1000;

/** The table where the client sits by an order that is not paid; one of another day was only forgotten. */
export function mesaAtual(
  aberto: Pick<Pedido, 'mesa' | 'dataCadastro'> | null | undefined,
  agora: Date,
): string | null {
  const desde = timestampToDate(aberto?.dataCadastro) ?? agora;
  return (agora.getTime() - desde.getTime() < DURACAO_VISITA && aberto?.mesa) || null;
}

const unica = (opcoes: Opcao<string>[]) => (opcoes.length === 1 ? opcoes[0].valor : null);

/** Where deliveries to a client go: the place that was kept for them, else the address of the client's file. */
export function enderecoCliente(cliente: Cliente): Partial<Endereco> | null {
  const { localizacao, endereco, numero, complemento, bairro, cidade, cep } = cliente;
  if (localizacao) return localizacao;
  const partes = [endereco, numero, complemento, bairro, cidade, cep].filter(Boolean);
  return partes.length ? { endereco: partes.join(', ') } : null;
}
