import { FormaRetirada } from '../../core/enums/pedido';
import { centavos, somarReais } from '../../core/format/money';
import { diffObjetos, iguais } from '../../core/utils/diff-objetos';
import type { ConfigPedidos } from '../config-pedidos.model';
import type { RegraPontuacaoCliente } from '../../finance/fidelizacao.model';
import type { Cardapio } from '../cardapio-publicado.model';
import { linhasPedido } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { motivoSemPedidos } from '../pedido.rules';
import { atualizarValores, ehTaxaEntrega, obterItem, pontosItem } from '../precos.rules';

/** What the page's form holds, each choice as its plain value. */
export type ValoresCarrinho = Partial<Pedido> & { cadastrado?: 'sim' | 'nao' | null };

/** The order as the form describes it, without what belongs to the other kind of client or of hand-over. */
export function montarCarrinho(valores: ValoresCarrinho): Partial<Pedido> {
  const { cadastrado, cliente, clienteNaoCadastrado, ...pedido } = valores;
  const entrega = pedido.formaRetirada === FormaRetirada.TeleEntrega;
  return {
    ...(entrega ? pedido : semEntrega(pedido)),
    ...(cadastrado === 'nao' ? { clienteNaoCadastrado } : { cliente }),
    fidelizacao: pontosOuCashback(pedido),
  };
}

function semEntrega(pedido: Partial<Pedido>): Partial<Pedido> {
  const itens = Object.entries(pedido.itens ?? {});
  const produtos = itens.filter(([, item]) => !ehTaxaEntrega(item));
  const semTaxa =
    produtos.length === itens.length
      ? pedido
      : atualizarValores({ ...pedido, itens: Object.fromEntries(produtos) });
  return { ...semTaxa, teleEntrega: null };
}

/** Cashback that is spent takes the place of the points that the order would earn. */
function pontosOuCashback({ valorPago, fidelizacao }: Partial<Pedido>): Pedido['fidelizacao'] {
  if (typeof valorPago === 'number') return { pontos: -valorPago };
  return typeof fidelizacao?.pontos === 'number' ? fidelizacao : null;
}

/** What the order earns at its present prices, as the server will count it. */
export function pontosPedido(
  itens: Pedido['itens'],
  cardapio: Cardapio,
  regra: RegraPontuacaoCliente | null,
): number | null {
  if (!regra || (regra.funcionario && regra.apenasCliente)) return null;
  const pontos = linhasPedido(itens).map(({ item, quantidade, valor }) => {
    const no = obterItem(cardapio, item);
    return no && pontosItem(quantidade, valor, no, regra.percentual);
  });
  return somarReais(pontos) || null;
}

/**
 * What the form takes over from the stored cart: its items, and each field that another window has changed and nobody
 * here.
 */
export function camposRecebidos(
  recebido: Partial<Pedido>,
  anterior: Partial<Pedido>,
  atual: Partial<Pedido>,
): Partial<Pedido> {
  const { itens = null, areas = null, valor = 0, teleEntrega, ...outros } = recebido;
  const entrega = mudadosFora(teleEntrega ?? {}, anterior.teleEntrega, atual.teleEntrega);
  return {
    ...mudadosFora(outros, anterior, atual),
    ...(Object.keys(entrega).length && { teleEntrega: entrega }),
    ...(diffObjetos(itens, atual.itens) && { itens, areas, valor }),
  };
}

function mudadosFora<R extends object>(
  recebido: R,
  anterior: Partial<R> | null | undefined,
  atual: Partial<R> | null | undefined,
): Partial<R> {
  const campos = Object.entries(recebido).filter(([campo, novo]) => {
    const chave = campo as keyof R;
    const daqui = atual?.[chave] || null;
    return iguais(daqui, anterior?.[chave] || null) && !iguais(daqui, novo || null);
  });
  return Object.fromEntries(campos) as Partial<R>;
}

export interface AvisoCarrinho {
  texto: string;
  /** Name of a colour of the theme. */
  cor: string;
  /** No order can be sent because of it. */
  impede: boolean;
}

/** What stands above the button that sends the order. */
export function avisosCarrinho(
  config: ConfigPedidos | null,
  foraHorario: boolean | null,
  faltas: string[] | null,
): AvisoCarrinho[] {
  const aviso = (texto: string, cor: string, impede = false) => ({ texto, cor, impede });
  const motivo = motivoSemPedidos(config, foraHorario);
  const { msgConclusaoPeido, msgForaHorarioAtendimento } = config ?? {};
  const corForaHorario = config?.bloquearPedidosForaHorarioAtendimento ? 'danger' : 'warning';
  return [
    ...(msgConclusaoPeido ? [aviso(msgConclusaoPeido, 'secondary')] : []),
    ...(motivo ? [aviso(motivo, 'danger', true)] : []),
    ...(foraHorario && msgForaHorarioAtendimento && msgForaHorarioAtendimento !== motivo
      ? [aviso(msgForaHorarioAtendimento, corForaHorario)]
      : []),
    ...(faltas ?? []).map((falta) => aviso(falta, 'danger', true)),
  ];
}

/** What the menu's present prices have changed in a cart, on the way into the store; null for nothing. */
export function mudancaDoCardapio(
  visto: Partial<Pedido>,
  salvo: Partial<Pedido>,
): { sumiram: boolean } | null {
  const sumiram = Object.keys(visto.itens ?? {}).some((id) => !salvo.itens?.[id]);
  return sumiram || centavos(visto.valor) !== centavos(salvo.valor) ? { sumiram } : null;
}
