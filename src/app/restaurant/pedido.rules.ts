import { OrdenacaoPedidos, SituacoesPedido } from '../core/enums/pedido';
import { TipoImpressao } from '../core/enums/restaurante';
import { restoReais, somarReais } from '../core/format/money';
import { iguais } from '../core/utils/diff-objetos';
import type { ConfigPedidos } from './config-pedidos.model';
import type { ConfigImpressao, ImpressaoPedido } from './impressao-pedido.model';
import type { ItemPedido, Pedido } from './pedido.model';
import { valorTotal } from './precos.rules';
import { avisoComprovantes } from '../finance/comprovante.rules';

/** An item that is not paid, or not all of it; also one that costs nothing as long as its price may change. */
export interface ItemEmAberto {
  /** Of the row: two orders may hold items of the same id. */
  id: string;
  pedido: Pedido;
  item: ItemPedido;
}

export const itensEmAberto = (pedido: Pedido): ItemEmAberto[] =>
  Object.entries(pedido.itens ?? {})
    .filter(([, item]) => !item.valorPago || restoReais(valorTotal(item), item.valorPago) > 0)
    .map(([id, item]) => ({ id: `${pedido.id}/${id}`, pedido, item: { ...item, id } }));

/** Cashback is no money: it comes back to the client. */
export const valorRecebido = ({
  valorPago,
  fidelizacao,
}: Pick<Pedido, 'valorPago' | 'fidelizacao'>): number =>
  Math.max(0, somarReais([valorPago, Math.min(fidelizacao?.pontos ?? 0, 0)]));

export function perguntaExcluir(
  pedido: Pick<Pedido, 'valorPago' | 'fidelizacao' | 'pgto'>,
): string {
  return [
    'Você tem certeza que deseja excluir este pedido?',
    valorRecebido(pedido) && 'O que foi recebido por ele também sairá do caixa!',
    avisoComprovantes([pedido]),
  ]
    .filter(Boolean)
    .join(' ');
}

/** When an order is expected: as it was promised, or for when the customer ordered it; null where nobody chose a time. */
export const momentoPrevisto = ({
  dataPrevisaoEntrega,
  data,
  horario,
}: Pick<Pedido, 'dataPrevisaoEntrega' | 'data' | 'horario'>): unknown =>
  dataPrevisaoEntrega ?? (data && horario ? `${data}T${horario}:00` : null);

/** By its number, or by when it is expected. */
export function campoOrdem(
  pedido: Pedido,
  ordenacao: OrdenacaoPedidos | null | undefined,
  formatarData: (valor: unknown, padrao: string) => string,
): string | number | undefined {
  if (ordenacao === OrdenacaoPedidos.NumeroPedido) return pedido.numero;
  return formatarData(momentoPrevisto(pedido) ?? pedido.dataCadastro, 'yyyy-MM-dd HH:mm:ss');
}

/** What an order prints once it is confirmed; nothing without print settings, then the print agent sees to it. */
export function trabalhosImpressao(
  { id, areas }: Pick<Pedido, 'id' | 'areas'>,
  config: ConfigImpressao | null,
): Pick<ImpressaoPedido, 'pedido' | 'area' | 'tipo'>[] {
  const { Completa, DuasViasCompleto, Areas, DuasVias } = TipoImpressao;
  const area = config?.impressoraPrincipal ?? null;
  const completo = { pedido: id, area, tipo: Completa };
  const porArea = (areas ?? []).map((uma) => ({ pedido: id, area: uma, tipo: Areas }));
  switch (config?.padraoImpressao) {
    case Completa:
      return [completo];
    case DuasViasCompleto:
      return [completo, completo];
    case Areas:
      return porArea;
    case DuasVias:
      return [completo, ...porArea];
    default:
      return [];
  }
}

/** Only administrators take an order out of these. */
export const SITUACOES_BLOQUEIO: readonly unknown[] = [
  SituacoesPedido.Realizado,
  SituacoesPedido.Cancelado,
];

/**
 * Why an order keeps its situation: somebody else has ended it, or sent it out, since it was shown. Null when it may be
 * moved on to `nova`.
 */
export function motivoSemMudanca(
  vista: SituacoesPedido | undefined,
  guardada: SituacoesPedido | undefined,
  nova: SituacoesPedido,
): string | null {
  if (!guardada || guardada === vista || guardada === nova) return null;
  const voltaria =
    SITUACOES_BLOQUEIO.includes(guardada) ||
    (guardada === SituacoesPedido.SaiuEntrega && nova === SituacoesPedido.Confirmado);
  return voltaria
    ? `Outra pessoa já mudou a situação deste pedido para '${guardada}', nada foi alterado!`
    : null;
}

export type MudancasCarrinho = Partial<Pedido> & Pick<Pedido, 'id'>;

/**
 * The fields of a cart that differ from the stored one as it was read, undefined for those that it has no more. Its items
 * are always among them: the cart may have been ordered, and this is all there is of the next one.
 */
export function mudancasCarrinho(pedido: Pedido, lido: Partial<Pedido>): MudancasCarrinho {
  const campos = Object.keys({ ...lido, ...pedido }) as (keyof Pedido)[];
  const mudados = campos.filter((campo) => !iguais(pedido[campo] ?? null, lido[campo] ?? null));
  const { id, cliente, itens, areas, valor } = pedido;
  return {
    ...Object.fromEntries(mudados.map((campo) => [campo, pedido[campo]])),
    id,
    cliente,
    itens,
    areas,
    valor,
  };
}

/** Whether it stands on the lists of an area: one that no area prepares is everybody's, or nobody would see it. */
export const daArea = ({ areas }: Pick<Pedido, 'areas'>, area: string | null): boolean =>
  !area || !!areas?.includes(area) || !areas?.some(Boolean);

/** Whether the area still has something of it to prepare. */
export const emExecucao = ({ itens }: Pedido, area: string): boolean =>
  Object.values(itens ?? {}).some((item) => item.area === area && !item.realizado);

const AGUARDE =
  'Pedidos ainda não podem ser realizados, aguarde até que o sistema já esteja liberado para realização de pedidos!';

type BloqueioPedidos = Pick<
  ConfigPedidos,
  | 'bloqueiarRealizacaoPedidos'
  | 'mgsBloqueioRealizacaoPedidos'
  | 'bloquearPedidosForaHorarioAtendimento'
  | 'msgForaHorarioAtendimento'
>;

/** Why no order is taken now; null when it is. */
export function motivoSemPedidos(
  config: BloqueioPedidos | null | undefined,
  foraHorario: boolean | null | undefined,
): string | null {
  if (config?.bloqueiarRealizacaoPedidos) return config.mgsBloqueioRealizacaoPedidos || AGUARDE;
  return foraHorario && config?.bloquearPedidosForaHorarioAtendimento
    ? config.msgForaHorarioAtendimento || null
    : null;
}
