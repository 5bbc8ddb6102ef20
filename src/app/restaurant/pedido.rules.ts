import type { Editado } from '../core/data/record-service';
import { OrdenacaoPedidos, SituacoesPedido } from '../core/enums/pedido';
import { TipoImpressao } from '../core/enums/restaurante';
import { restoReais, somarReais } from '../core/format/money';
import { ehRegistro } from '../core/utils/copiar';
import { diffObjetos, iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import type { ConfigPedidos } from './config-pedidos.model';
import type { ConfigImpressao, ImpressaoPedido } from './impressao-pedido.model';
import type { ItemPedido, Pedido } from './pedido.model';
import { atualizarValores, ehTaxaEntrega, valorTotal } from './precos.rules';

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

export function perguntaExcluir(pedido: Pick<Pedido, 'valorPago' | 'fidelizacao'>): string {
  const pergunta = 'Você tem certeza que deseja excluir este pedido?';
  return valorRecebido(pedido)
    ? `${pergunta} O que foi recebido por ele também sairá do caixa!`
    : pergunta;
}

/** By its number, or by when it is expected. */
export function campoOrdem(
  pedido: Pedido,
  ordenacao: OrdenacaoPedidos | null | undefined,
  formatarData: (valor: unknown, padrao: string) => string,
): string | number | undefined {
  if (ordenacao === OrdenacaoPedidos.NumeroPedido) return pedido.numero;
  const { dataPrevisaoEntrega, data, horario, dataCadastro } = pedido;
  return !dataPrevisaoEntrega && horario
    ? `${data} ${horario}:00`
    : formatarData(dataPrevisaoEntrega ?? dataCadastro, 'yyyy-MM-dd HH:mm:ss');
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

/**
 * What a correction changes of the stored order: only what differs from the order as it was opened, item by item, so that
 * two people may correct it at once. What was paid and done in the meantime stays, and so does an item that was taken off
 * while somebody paid for it.
 */
export function corrigirPedido(
  guardado: Pedido,
  aberto: Editado<Pedido>,
  editado: Editado<Pedido>,
): Editado<Pedido> {
  const { id: _id, itens, areas: _areas, valor: _valor, valorPago: _pago, ...campos } = editado;
  const mudados = Object.entries(campos).filter(
    ([campo, valor]) =>
      campo === 'dataPrevisaoEntrega' ||
      !iguais(semVazios(valor), semVazios(aberto[campo as keyof Pedido])),
  );
  const mudancas = Object.fromEntries(mudados) as Editado<Pedido>;
  if (itens === undefined) return mudancas;

  const corrigido = atualizarValores({
    ...guardado,
    itens: corrigirItens(guardado.itens, aberto.itens, itens),
  });
  const cashback = guardado.fidelizacao?.pontos ?? 0;
  const pontos = somarReais(
    Object.values(corrigido.itens ?? {}).map(({ fidelizacao }) => fidelizacao?.pontos),
  );
  return {
    ...mudancas,
    itens: corrigido.itens,
    areas: corrigido.areas,
    valor: corrigido.valor,
    fidelizacao: cashback < 0 ? guardado.fidelizacao : pontos ? { pontos } : null,
  };
}

/** Items that a correction takes off the order although more was paid for them than it knows of. */
export const removidosPagos = (
  guardados: Pedido['itens'],
  abertos: Pedido['itens'],
  editados: Pedido['itens'],
): ItemPedido[] =>
  Object.values(guardados ?? {}).filter((item) => {
    const aberto = abertos?.[item.id];
    const outraTaxa = ehTaxaEntrega(item) && taxaDe(editados);
    if (!aberto || editados?.[item.id] || outraTaxa) return false;
    return restoReais(item.valorPago, aberto.valorPago) > 0;
  });

/** Why an order cannot have these items: one costs less now than was paid for it already. */
export function avisoPagoDemais(antes: Pedido['itens'], itens: Pedido['itens']): string | null {
  const demais = (item: ItemPedido | undefined) =>
    !!item && restoReais(valorTotal(item), item.valorPago) < 0;
  const item = Object.values(itens ?? {}).find((um) => demais(um) && !demais(antes?.[um.id]));
  return item ? `Já foi pago mais do que isso por '${item.nome}'!` : null;
}

function corrigirItens(
  guardados: Pedido['itens'],
  abertos: Pedido['itens'],
  editados: Pedido['itens'],
): Record<string, ItemPedido> {
  const ficam = removidosPagos(guardados, abertos, editados).map(({ id }) => id);
  const itens = { ...guardados };
  for (const id of Object.keys(abertos ?? {})) {
    if (!editados?.[id] && !ficam.includes(id)) delete itens[id];
  }
  for (const [id, item] of Object.entries(editados ?? {})) {
    if (!diffObjetos(item, abertos?.[id])) continue;
    // The fee may have moved behind a new item.
    const antes = guardados?.[id] ?? (ehTaxaEntrega(item) ? taxaDe(guardados) : undefined);
    const { valorPago: _valorPago, realizado: _realizado, ...resto } = item;
    itens[id] = {
      ...resto,
      ...(antes?.valorPago !== undefined && { valorPago: antes.valorPago }),
      ...(antes?.realizado !== undefined && { realizado: antes.realizado }),
    };
  }
  return itens;
}

/** Nobody changed a field that was missing, and is empty now. */
function semVazios(valor: unknown): unknown {
  if (isNull(valor)) return null;
  if (!ehRegistro(valor)) return valor;
  const campos = Object.entries(valor).map(([campo, conteudo]) => [campo, semVazios(conteudo)]);
  const dados = campos.filter(([, conteudo]) => conteudo !== null);
  return dados.length ? Object.fromEntries(dados) : null;
}

const taxaDe = (itens: Pedido['itens']) => Object.values(itens ?? {}).find(ehTaxaEntrega);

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
