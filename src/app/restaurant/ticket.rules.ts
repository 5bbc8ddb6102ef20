/*
 * Turns a print job and its order into printable documents made of sections of titles, labelled
 * values and rules. A voucher job repeats one small document per unit; other jobs give one ticket
 * with head, items with totals, and foot. Lines are built freely with missing values, since an
 * entry without a value is left out by the printer; a single blank is the way to force an empty
 * line or a bare label. All of it is pure: the current time and the names behind ids come in with
 * the data, and dates and phones go through the formatter that is passed in.
 */
import { FormaRetirada } from '../core/enums/pedido';
import { TipoImpressao } from '../core/enums/restaurante';
import type { FormatarDados } from '../core/format/formatar-dados';
import { centavos, somarReais } from '../core/format/money';
import { formatarValor } from '../core/format/numbers';
import type {
  DocumentoImpressao,
  ItemImpressao,
  SecaoImpressao,
} from '../media/printer/documento-impressao.model';
import type { ConfigImpressao, ImpressaoPedido } from './impressao-pedido.model';
import type { ItemPedido, Pedido } from './pedido.model';
import { momentoPrevisto } from './pedido.rules';
import { ehTaxaEntrega, itensEmOrdem, valorTotal } from './precos.rules';
import { itensExtra, itensRemovidos, marcaQuantidade, textoVariacao } from './textos-pedido.rules';

/** Everything that a ticket shows. */
export interface DadosTicket {
  trabalho: ImpressaoPedido;
  pedido: Pedido;
  config: ConfigImpressao;
  /**
   * Printed as the date of the ticket, and also decides whether an order is for a later day.
   */
  agora: Date;
  estabelecimento?: string | null;
  /**
   * Read only when the order holds a client id; otherwise the visitor's data on the order counts.
   */
  cliente?: { nome?: string | null; telefone?: string | null } | null;
  /**
   * The name to print, while the job holds the id by which items are picked.
   */
  area?: string | null;
  localRetirada?: string | null;
  mesa?: string | null;
  /** Names by the ids that the items hold. */
  combos: Record<string, string | null | undefined>;
}

type Formatar = Pick<FormatarDados, 'formatarData' | 'formatarInformacao'>;

/**
 * What stands on the receipt printer's paper: one ticket or some vouchers, or nothing when the order has no item for the
 * job. Fonts and alignment are in `media/printer/documento-impressao.rules.ts`; `npm run gallery` shows a ticket.
 */
export function comporTickets(dados: DadosTicket, formatar: Formatar): DocumentoImpressao[] {
  return dados.trabalho.tipo === TipoImpressao.Vale
    ? vales(dados, formatar)
    : [ticket(dados, formatar)].filter((documento) => documento !== null);
}

function vales(dados: DadosTicket, formatar: Formatar): DocumentoImpressao[] {
  const { trabalho, pedido, config, estabelecimento } = dados;
  // The job names its item by the key in the order's item map; when that key is gone, no voucher
  // is printed.
  const item = pedido.itens?.[trabalho.info?.item ?? ''];
  if (!item) return [];
  const documento = [
    [titulo(estabelecimento), ...identificacao(dados, formatar)],
    [titulo('VALE UM'), info(nomeItem(item, config)), info(`R$ ${dinheiro(item.valor)}`)],
  ];
  // Every copy is the same array, so changing one document would change them all. Without a
  // quantity there is one voucher.
  return Array.from({ length: trabalho.info?.quantidade ?? 1 }, () => documento);
}

function ticket(dados: DadosTicket, formatar: Formatar): DocumentoImpressao | null {
  const { trabalho, pedido, config } = dados;
  // Only an area job filters. An item without an area counts as null and so matches a job whose
  // area is null.
  const itens = itensEmOrdem(pedido.itens).filter(
    ({ area }) => trabalho.tipo !== TipoImpressao.Areas || (area ?? null) === trabalho.area,
  );
  if (!itens.length) return null;
  // Empty sections are dropped, so an order without foot text does not end in an empty one.
  return [
    cabeca(dados, formatar),
    [
      SEPARADOR,
      ...itens.flatMap((item) => [...linhasItem(item, dados), SEPARADOR]),
      ...totais(itens, pedido),
    ],
    linhasLivres(config.rodape),
  ].filter((secao) => secao.length);
}

function cabeca(dados: DadosTicket, formatar: Formatar): SecaoImpressao {
  const { trabalho, pedido, config, localRetirada } = dados;
  const { formaRetirada, teleEntrega } = pedido;
  // Shown behind the way of handing over, and so not at all when the order has none.
  const local = localRetirada ? ` (${localRetirada})` : '';
  return [
    titulo(dados.estabelecimento),
    ...linhasLivres(config.cabecalho),
    ...identificacao(dados, formatar),
    info(trabalho.tipo === TipoImpressao.Areas && dados.area, 'Area'),
    info(formaRetirada && formaRetirada.toUpperCase() + local, 'Forma Retirada'),
    info(previsaoEntrega(dados, formatar), 'Previsao Entrega'),
    info(dados.mesa, 'Mesa'),
    info(pedido.observacoes, 'Obs.'),
    ...(teleEntrega
      ? [
          info(taxaEntrega(pedido), 'Tele Entrega'),
          info(teleEntrega.formaPagamento, 'Forma Pagamento'),
          info(teleEntrega.endereco?.endereco, 'Endereco'),
          info(teleEntrega.endereco?.pontoReferencia, 'Ponto Ref.'),
        ]
      : []),
  ];
}

/** As it was promised, or for when the customer ordered it: nobody shall cook tomorrow's lunch today. */
function previsaoEntrega({ pedido, agora }: DadosTicket, formatar: Formatar): string | null {
  // A known moment is printed even when it is today; the comparison with today below is just for
  // orders that have a date alone.
  const previsto = momentoPrevisto(pedido);
  if (previsto) return formatar.formatarData(previsto, 'dd/MM/yy HH:mm');
  const { data } = pedido;
  // Both sides are yyyy-MM-dd text, where alphabetical order is date order: "2026-03-02" >
  // "2026-03-01" prints, the same day does not.
  return data && data > formatar.formatarData(agora, 'yyyy-MM-dd')
    ? formatar.formatarData(data, 'dd/MM/yy')
    : null;
}

/** Which order it is, and whose. */
function identificacao(dados: DadosTicket, formatar: Formatar): SecaoImpressao {
  const { trabalho, pedido, config, cliente } = dados;
  // The phone is for whoever delivers, so it needs the setting, a delivery and a job that is no
  // voucher.
  const comTelefone =
    config.imprimeTelefone &&
    trabalho.tipo !== TipoImpressao.Vale &&
    pedido.formaRetirada === FormaRetirada.TeleEntrega;
  const visitante = pedido.clienteNaoCadastrado;
  // A blank keeps the label: there is a client, whose file lacks the value.
  const vazio = pedido.cliente ? ' ' : null;
  // Unlike the name below, the phone of a client never falls back to the visitor's.
  const telefone = pedido.cliente ? cliente?.telefone : visitante?.telefone;
  return [
    info(pedido.numero?.toString(), 'Pedido'),
    info(formatar.formatarData(dados.agora, 'dd/MM/yyyy HH:mm:ss'), 'Data'),
    info((pedido.cliente && cliente?.nome) || visitante?.nome || vazio, 'Cliente'),
    info(comTelefone && (formatar.formatarInformacao('celular', telefone) || vazio), 'Telefone'),
  ];
}

/**
 * The fee is one of the order's items. With no such item the line is left out; a fee of zero or
 * null reads as free.
 */
function taxaEntrega({ itens }: Pedido): string | null {
  const taxa = Object.values(itens ?? {}).find(ehTaxaEntrega);
  return taxa ? `${taxa.nome} ${taxa.valor ? dinheiro(taxa.valor) : 'Grátis'}` : null;
}

function linhasItem(item: ItemPedido, { config, combos }: DadosTicket): SecaoImpressao {
  const valor = valorTotal(item);
  const { sabores, ingredientes, upgrades } = item;
  // As soon as one flavour carries an ingredient list, each flavour gets a line of its own, so
  // that additions and removals stand beside the right one. Otherwise the names share one line.
  const comIngredientes = sabores?.some((sabor) => sabor.ingredientes);
  const juntar = (nomes: string[]) => nomes.join(', ');
  return [
    info(
      marcaQuantidade(item.quantidade) +
        nomeItem(item, config) +
        (valor ? ` - R$ ${dinheiro(valor)}` : ''),
    ),
    ...(comIngredientes
      ? [info('Sabores:'), ...sabores!.map((sabor) => info(linhaSabor(sabor)))]
      : [info(juntar((sabores ?? []).map(({ nome }) => nome)), 'Sabores')]),
    info(juntar(itensExtra(ingredientes, upgrades)), 'Adicionar'),
    info(juntar(itensRemovidos(ingredientes)), 'Remover'),
    info(combos[item.combo ?? ''], 'Combo'),
    info(item.observacoes, 'Obs'),
  ];
}

/**
 * Gives for example "- Calabresa (Adicionar: (2x) Queijo) (Remover: Cebola)", or just the dash and
 * name when nothing differs from the standard.
 */
function linhaSabor({ nome, ingredientes }: NonNullable<ItemPedido['sabores']>[number]): string {
  const mais = itensExtra(ingredientes, null);
  const menos = itensRemovidos(ingredientes);
  return [
    `- ${nome}`,
    ...(mais.length ? [`(Adicionar: ${mais.join(', ')})`] : []),
    ...(menos.length ? [`(Remover: ${menos.join(', ')})`] : []),
  ].join(' ');
}

/**
 * The items given are those on this ticket, the value is that of the whole order. They differ on
 * an area's ticket, or when the order's value is not the plain sum, and then both are shown.
 */
function totais(itens: ItemPedido[], { valor = 0, fidelizacao }: Pedido): SecaoImpressao {
  const soma = somarReais(itens.map(valorTotal));
  // Only negative points, those spent on this order, are printed: 10.00 with -2.50 leaves 7.50.
  // Points of zero or more add no lines.
  const cashback = fidelizacao?.pontos ?? 0;
  return [
    ...(centavos(soma) === centavos(valor)
      ? [info(`Total R$ ${dinheiro(soma)}`)]
      : [info(`Total Itens R$ ${dinheiro(soma)}`), info(`Total Pedido R$ ${dinheiro(valor)}`)]),
    ...(cashback < 0
      ? [
          SEPARADOR,
          info(`Cashback R$ ${dinheiro(cashback)}`),
          info(`Resto a pagar R$ ${dinheiro(somarReais([valor, cashback]))}`),
        ]
      : []),
  ];
}

const SEPARADOR: ItemImpressao = { tipo: 'linha' };
const titulo = (valor?: string | null): ItemImpressao => ({ tipo: 'titulo', valor });
/** The printer leaves it out when it has no value. */
const info = (valor?: string | false | null, label?: string): ItemImpressao => ({
  tipo: 'info',
  valor: valor || null,
  label,
});
/** Bars alone are as many blank lines; beside a text they break it. */
function linhasLivres(texto?: string | null): SecaoImpressao {
  if (!texto) return [];
  // "||" splits into three empty parts for two bars, so without text the first is dropped. Each
  // empty part becomes a blank, because an empty value would not be printed at all.
  const linhas = texto.split('|');
  return (/[^|\s]/.test(texto) ? linhas : linhas.slice(1)).map((linha) => info(linha || ' '));
}

/**
 * Null counts as zero; the currency sign is left to the caller.
 */
const dinheiro = (valor?: number | null): string => formatarValor(valor ?? 0, 'valor');

function nomeItem({ nome, nomeCategoria, variacao }: ItemPedido, config: ConfigImpressao): string {
  const categoria = config.imprimeCategoria && nomeCategoria ? `${nomeCategoria} - ` : '';
  const texto = textoVariacao(variacao);
  return `${categoria}${nome ?? ''}${texto ? ` (${texto})` : ''}`;
}
