import type { Editado } from '../core/data/record-service';
import { FormaRetirada, SituacoesPedido } from '../core/enums/pedido';
import { restoReais, somarReais } from '../core/format/money';
import { ehRegistro } from '../core/utils/copiar';
import { diffObjetos, iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import { cobrarEntrega, taxaNoFim, temProdutos } from './itens-pedido.rules';
import type { ItemPedido, Pedido } from './pedido.model';
import { atualizarValores, ehTaxaEntrega, itensEmOrdem, valorTotal } from './precos.rules';
import type { OpcaoTeleEntrega } from './restaurante.model';

const CANCELADO = 'Outra pessoa cancelou este pedido, nada foi alterado!';
const SEM_ITENS =
  'O pedido ficaria sem nenhum item, nada foi alterado! Se ninguém quer mais nada dele, cancele o pedido.';

/** Where an order goes is one choice: a table and an address never come together. */
const DESTINO: readonly string[] = ['formaRetirada', 'mesa', 'localRetirada', 'teleEntrega'];

/**
 * What a correction changes of the stored order: only what differs from the order as it was opened, dish by dish, so that
 * two people may correct it at once. The delivery is charged for what comes out of it. What was paid and done in the
 * meantime stays, and so does an item that was taken off while somebody paid for it.
 *
 * @param entregas the ways of delivery on offer
 * @returns a text instead, when the order cannot be corrected so
 */
export function corrigirPedido(
  guardado: Pedido,
  aberto: Editado<Pedido>,
  editado: Editado<Pedido>,
  entregas: readonly OpcaoTeleEntrega[],
): Editado<Pedido> | string {
  const { Cancelado } = SituacoesPedido;
  if (guardado.situacao === Cancelado && aberto.situacao !== Cancelado) return CANCELADO;
  const mudancas = camposMudados(guardado, aberto, editado);
  if (editado.itens === undefined) return mudancas;

  const itens = corrigirItens(guardado.itens, aberto.itens, editado.itens);
  if (!temProdutos({ itens })) return SEM_ITENS;
  const corrigido = cobrarDeNovo(
    { ...guardado, ...(mudancas as Partial<Pedido>), itens },
    entregas,
  );
  const pagoDemais = avisoPagoDemais(guardado.itens, corrigido.itens);
  if (pagoDemais) return pagoDemais;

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

function camposMudados(
  guardado: Pedido,
  aberto: Editado<Pedido>,
  editado: Editado<Pedido>,
): Editado<Pedido> {
  const {
    id: _id,
    itens: _itens,
    areas: _areas,
    valor: _valor,
    valorPago: _pago,
    ...campos
  } = editado;
  const difere = (campo: string, de: Editado<Pedido> | Pedido) =>
    !iguais(semVazios(campos[campo as keyof typeof campos]), semVazios(de[campo as keyof Pedido]));
  const outroDestino = DESTINO.some((campo) => campo in campos && difere(campo, aberto));
  const mudados = Object.entries(campos).filter(([campo]) =>
    DESTINO.includes(campo)
      ? outroDestino && difere(campo, guardado)
      : campo === 'dataPrevisaoEntrega' || difere(campo, aberto),
  );
  return Object.fromEntries(mudados) as Editado<Pedido>;
}

/** A dish takes along what came with its combo. */
function corrigirItens(
  guardados: Pedido['itens'],
  abertos: Pedido['itens'],
  editados: Pedido['itens'],
): Record<string, ItemPedido> {
  const itens = { ...guardados };
  const tirar = (id: string) => {
    for (const um of [itens[id], ...partesDe(itens, id)]) if (um) delete itens[um.id];
  };
  const ficam = removidosPagos(guardados, abertos, editados).map(({ id }) => id);
  for (const { id } of pratosDe(abertos)) {
    if (!editados?.[id] && !ficam.includes(id)) tirar(id);
  }
  for (const item of pratosDe(editados)) {
    const partes = partesDe(editados, item.id);
    const outrasPartes = !iguais(partes, partesDe(abertos, item.id));
    if (!outrasPartes && !diffObjetos(item, abertos?.[item.id])) continue;
    const antes = guardados?.[item.id];
    if (outrasPartes || (antes?.combo ?? null) !== (item.combo ?? null)) {
      tirar(item.id);
      for (const parte of partes) itens[parte.id] = parte;
    }
    itens[item.id] = comAndamento(item, antes);
  }
  return taxaNoFim(itens);
}

/** As far as it was paid and done; nobody has made yet what is ordered on top. */
function comAndamento(
  { valorPago: _valorPago, realizado: _realizado, ...item }: ItemPedido,
  antes: ItemPedido | undefined,
): ItemPedido {
  const mais = (item.quantidade ?? 1) > (antes?.quantidade ?? 1);
  return {
    ...item,
    ...(antes?.valorPago !== undefined && { valorPago: antes.valorPago }),
    ...(antes?.realizado !== undefined && !mais && { realizado: antes.realizado }),
  };
}

/** For where it goes now, and for all that is in it. */
function cobrarDeNovo(pedido: Pedido, entregas: readonly OpcaoTeleEntrega[]): Pedido {
  const escolhida =
    pedido.formaRetirada === FormaRetirada.TeleEntrega ? pedido.teleEntrega?.opcao : null;
  const opcao = entregas.find(({ valor }) => valor === escolhida);
  // One that is no longer offered goes on at its price.
  const antiga = !opcao && escolhida && taxaDe(pedido.itens)?.item === escolhida;
  const novoId = () => String(Number(itensEmOrdem(pedido.itens).at(-1)!.id) + 1);
  return atualizarValores(antiga ? pedido : cobrarEntrega(pedido, opcao, novoId).pedido);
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

const pratosDe = (itens: Pedido['itens']) =>
  Object.values(itens ?? {}).filter((item) => !item.itemCombo && !ehTaxaEntrega(item));

const partesDe = (itens: Pedido['itens'], prato: string) =>
  Object.values(itens ?? {}).filter(({ itemCombo }) => itemCombo === prato);
