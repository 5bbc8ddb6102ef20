import type { Editado } from '../../core/data/record-service';
import { FormaRetirada } from '../../core/enums/pedido';
import { somarReais } from '../../core/format/money';
import { removerItem } from '../../restaurant/itens-pedido.rules';
import type { Pedido, TeleEntregaPedido } from '../../restaurant/pedido.model';
import { ehTaxaEntrega } from '../../restaurant/precos.rules';

/** What the items make of an order. */
export type Produtos = Pick<Pedido, 'itens' | 'areas' | 'valor'>;

/** The fields of the form, as they are stored. */
export interface ValoresPedido
  extends
    Produtos,
    Pick<
      Pedido,
      | 'cliente'
      | 'clienteNaoCadastrado'
      | 'data'
      | 'horario'
      | 'formaRetirada'
      | 'mesa'
      | 'localRetirada'
      | 'comanda'
      | 'agenda'
      | 'observacoes'
      | 'informativos'
      | 'valorPago'
    > {
  cadastrado: boolean | null;
  teleEntrega: TeleEntregaPedido;
}

/**
 * The order that the form describes: with one client, and a delivery only when it is delivered. What cashback was spent on
 * earns none.
 *
 * @param aberto as it was opened. A guest who has an account follows the order with it, as long as it is his.
 */
export function montarPedido(
  valores: ValoresPedido,
  aberto: Partial<Pedido> = {},
): Editado<Pedido> & Produtos {
  const {
    cadastrado,
    cliente,
    clienteNaoCadastrado,
    teleEntrega,
    valorPago: _,
    ...campos
  } = valores;
  const entregar = campos.formaRetirada === FormaRetirada.TeleEntrega;
  const { nome, telefone } = clienteNaoCadastrado ?? {};
  const avulso = nome || telefone ? { nome: nome || null, telefone: telefone || null } : null;
  const mesmo = !!avulso?.telefone && avulso.telefone === aberto.clienteNaoCadastrado?.telefone;
  const pontos = somarReais(
    Object.values(campos.itens ?? {}).map(({ fidelizacao }) => fidelizacao?.pontos),
  );
  const gastou = (aberto.fidelizacao?.pontos ?? 0) < 0;
  return {
    ...(entregar ? campos : semTaxaEntrega(campos)),
    observacoes: campos.observacoes || null,
    cliente: (cadastrado ? cliente : mesmo && aberto.cliente) || null,
    clienteNaoCadastrado: cadastrado ? null : avulso,
    teleEntrega: entregar ? teleEntrega : null,
    fidelizacao: gastou ? aberto.fidelizacao : pontos ? { pontos } : null,
  };
}

/** The day and the time for which an order is. */
export type Momento = Pick<Pedido, 'data' | 'horario'>;

/** As the form shows it: a stored order as it was promised, else as it was ordered; a new one is for now. */
export function momentoMostrado(
  { id, data, horario, dataPrevisaoEntrega }: Partial<Pedido>,
  agora: Date,
  formatarData: (valor: unknown, padrao: string) => string,
): Momento {
  const [hoje, horas] = formatarData(dataPrevisaoEntrega ?? agora, 'yyyy-MM-dd HH:mm').split(' ');
  return id && dataPrevisaoEntrega
    ? { data: hoje, horario: horas }
    : { data: data || hoje, horario: horario || (id ? null : horas) };
}

/**
 * What is stored of it: of a correction only another choice than `mostrado`. An order that was promised for after midnight
 * stays among those of its day.
 */
export function momentoEscolhido(
  { data, horario }: Momento,
  mostrado: Momento,
  aberto: Partial<Pedido>,
  lerData: (texto: string) => Date | null,
): Editado<Pedido> {
  const mesmoDia = data === mostrado.data;
  if (aberto.id && mesmoDia && (horario || null) === (mostrado.horario || null)) {
    return { data: aberto.data, horario: aberto.horario };
  }
  return {
    data: (mesmoDia && aberto.data) || data,
    horario: horario || null,
    dataPrevisaoEntrega: horario ? lerData(`${data} ${horario}`) : null,
  };
}

export function semTaxaEntrega<P extends Produtos>(pedido: P): P {
  const taxas = Object.values(pedido.itens ?? {}).filter(ehTaxaEntrega);
  return taxas.reduce((restante, { id }) => removerItem(restante, id), pedido);
}

/** The order as it was opened; of items that are gone, with the payment that was agreed to leave to the others. */
export function comPagamentosAceitos(
  { itens, ...aberto }: Partial<Pedido>,
  editados: Pedido['itens'],
  aceitos: ReadonlyMap<string, number>,
): Partial<Pedido> {
  const vistos = Object.values(itens ?? {}).map((item) =>
    editados?.[item.id] ? item : { ...item, valorPago: aceitos.get(item.id) ?? null },
  );
  return { ...aberto, itens: Object.fromEntries(vistos.map((item) => [item.id, item])) };
}
