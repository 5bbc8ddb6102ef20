import type { Pedido } from '../../restaurant/pedido.model';
import type { ItemEmAberto } from '../../restaurant/pedido.rules';

/** Which of the unpaid items are listed. */
export interface FiltroPagamento {
  mesa: string | null;
  cliente: string | null;
  /** Numbers of orders, as typed: "5, 11". */
  pedidos: string | null;
}

export function filtrarRegistros(
  registros: readonly ItemEmAberto[],
  { mesa, cliente, pedidos }: FiltroPagamento,
): ItemEmAberto[] {
  const numeros = (pedidos ?? '')
    .split(',')
    .map((parte) => parte.replace(/\D/g, ''))
    .filter(Boolean)
    .map(Number);
  return registros.filter(
    ({ pedido }) =>
      (!mesa || pedido.mesa === mesa) &&
      (!cliente || pedido.cliente === cliente) &&
      (!numeros.length || numeros.includes(pedido.numero!)),
  );
}

/** After midnight a typed number may find two orders: marked together, a guest would pay for another. */
export function numeroRepetido(
  listados: readonly ItemEmAberto[],
  { pedidos }: Pick<FiltroPagamento, 'pedidos'>,
): boolean {
  const numeros = new Map(listados.map(({ pedido }) => [pedido.id, pedido.numero]));
  return !!pedidos && new Set(numeros.values()).size < numeros.size;
}

/**
 * A waiter may move an order to another table while its bill is made up: it stays listed where it was chosen.
 *
 * @param escolhidos the chosen items, as they were listed
 */
export function manterNaMesa(
  registros: readonly ItemEmAberto[],
  escolhidos: readonly ItemEmAberto[],
  mesa: string | null,
): ItemEmAberto[] {
  const daMesa = escolhidos.filter(({ pedido }) => mesa && pedido.mesa === mesa);
  const pedidos = new Set(daMesa.map(({ pedido }) => pedido.id));
  return registros.map((registro) =>
    pedidos.has(registro.pedido.id)
      ? { ...registro, pedido: { ...registro.pedido, mesa } }
      : registro,
  );
}

/** Shows what belongs to an order, or to a client, that another screen hands over to be paid. */
export function filtroDoPedido(
  { mesa, cliente, clienteNaoCadastrado, numero, data }: Partial<Pedido>,
  registros: readonly ItemEmAberto[],
): FiltroPagamento {
  if (mesa || cliente) return { mesa: mesa ?? null, cliente: cliente ?? null, pedidos: null };
  const nome = simplificar(clienteNaoCadastrado?.nome);
  const dele = registros.filter(
    ({ pedido }) =>
      nome && pedido.data === data && simplificar(pedido.clienteNaoCadastrado?.nome) === nome,
  );
  const numeros = dele.length ? dele.map(({ pedido }) => pedido.numero) : [numero];
  return { mesa: null, cliente: null, pedidos: numeros.join(', ') };
}

const simplificar = (nome: string | null | undefined) => (nome ?? '').toLowerCase().trim();
