/*
 * Turns a payment from the finance dialog into the writes that store it, or into a text when a
 * record has changed in the meantime. `planejarPagamento` compares the stored records with the
 * form and then takes one of two ways: paying at once, where an entry may collect the money of the
 * bookings and another the remainder, or splitting everything into instalments. Orders take a
 * separate way, through `pagamentosPedidos`. Records, stored records and shares are matched by
 * position, so the order of `registrosDoPlano` must hold throughout. Sums are shared out in cents,
 * and new ids derive from the id of the payment.
 */
import type { Editado } from '../core/data/record-service';
import type { Escrita } from '../core/data/writes';
import { SituacoesAgendamento } from '../core/enums/agendamento';
import { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import { formatarData, parseDate } from '../core/format/dates';
import { centavos, reais, restoReais, somarCentavos } from '../core/format/money';
import type { Pedido } from '../restaurant/pedido.model';
import { valorTotal } from '../restaurant/precos.rules';
import type { Agendamento } from '../scheduling/agendamento.model';
import { historicoComAtual } from '../scheduling/agendamentos.rules';
import { aRealizar } from '../tabs/comandas.rules';
import type { Lancamento } from './lancamento.model';
import { datarLancamento } from './lancamento.rules';
import { partesDasParcelas, partesDoPagamento, type ParteRegistro } from './partes-pagamento.rules';
import type { ContextoPagamento, DadosPagamento, PagamentoPedido } from './plano-pagamento.model';
import type { RegistroFinanceiro } from './registro-financeiro.model';
import {
  avisoJaPagos,
  caminhoRegistro,
  doTipo,
  mesmoPagamento,
  nomeRegistro,
  valorEmAberto,
} from './registro-financeiro.rules';

/** A booking or an entry: these are stored together. Orders are booked by the server. */
type RegistroDoPlano = Exclude<RegistroFinanceiro, { tipo: 'pedido' }>;
/**
 * Null stands for a record that no longer exists.
 */
type Atual = Agendamento | Lancamento | null;

/**
 * Stored records and shares are looked up by the index in this list. A caller has to load the
 * records in just this order, without the orders.
 */
export const registrosDoPlano = ({ registros }: DadosPagamento): RegistroDoPlano[] =>
  registros.filter((registro) => registro.tipo !== 'pedido');

/**
 * What a payment writes, from the form and from its records as they are stored now, in the order of `registrosDoPlano`.
 * A text in place of the writes says why there are none: somebody else was faster.
 */
export function planejarPagamento(
  dados: DadosPagamento,
  atuais: readonly Atual[],
  contexto: ContextoPagamento,
): Escrita[] | string {
  // Stored already, only the answer got lost.
  const feito = { ...dados, situacaoPagamento: situacaoDosRegistros(dados) };
  // Instalments leave their records as paid, whatever situation the form holds, so the comparison
  // needs that value. With only orders there is nothing to compare, `every` is true, and no write
  // results here.
  if (atuais.every((atual) => mesmoPagamento(atual, feito))) return [];

  // One lost record stops the whole payment, since the amount in the form was meant for all of
  // them together.
  const perdidos = registrosDoPlano(dados).filter((registro, i) => !aindaDeve(registro, atuais[i]));
  if (perdidos.length) {
    return avisoJaPagos(perdidos.map((registro) => nomeRegistro(registro, formatador(contexto))));
  }
  return emParcelas(dados) ? parcelar(dados, contexto) : pagar(dados, atuais, contexto);
}

/** What the orders of a tab get: each item is charged with what it still owes. */
export function pagamentosPedidos(dados: DadosPagamento): PagamentoPedido[] {
  // What a tab's order owes is paid in full, hence no discount. An order of 70 with 20 paid is
  // charged 50, for example 40 on one item and 10 on another.
  return doTipo(dados.registros, 'pedido').map(({ id, valor, registro }) => ({
    pedido: id,
    formaPagamento: dados.situacaoPagamento,
    data: dados.dataSituacaoPagamento,
    valor,
    desconto: 0,
    itens: devidoPorItem(registro),
  }));
}

/** The entry that keeps the proof of the payment; null when only orders are paid, which keep it themselves. */
export function lancamentoDoComprovante(dados: DadosPagamento): string | null {
  // With bookings the proof goes to their new entry, which `repartir` makes sure exists as soon as
  // a file is attached. Otherwise the first entry paid keeps it.
  const [agendamento] = doTipo(dados.registros, 'agendamento');
  const [lancamento] = doTipo(dados.registros, 'lancamento');
  return agendamento ? idPagamentoHorarios(dados) : (lancamento?.id ?? null);
}

export const emParcelas = ({ tipo }: Pick<DadosPagamento, 'tipo'>) =>
  tipo === 'parcelado' || tipo === 'cartao';

/**
 * Written by `lancarPagamento` and pointed to by `lancamentoDoComprovante`: both must arrive at
 * the same id.
 */
const idPagamentoHorarios = ({ id }: DadosPagamento) => `${id}-horarios`;

function aindaDeve({ tipo, registro, valor }: RegistroDoPlano, atual: Atual): boolean {
  // A record without a situation counts as pending. A deleted one cannot be paid any more.
  if (!atual || (atual.situacaoPagamento ?? PENDENTE) !== PENDENTE) return false;
  if (tipo === 'lancamento') {
    // Still open is not enough: the amount must be the one shown in the form, or the shares would
    // be worked out from an old price.
    return valorEmAberto({ tipo, registro: atual as Lancamento }) === valor;
  }
  const { cobrado } = atual as Agendamento;
  // Only a booking that was to be charged when the form opened and is now marked false counts as
  // cancelled. A flag that is merely absent does not stop the payment.
  const cancelado = !!registro.cobrado && cobrado === false;
  return !cancelado && valorEmAberto({ tipo, registro: atual as Agendamento }) === valor;
}

/** The records get the situation, and one entry what was taken for bookings; another one, what is left to pay. */
function pagar(
  dados: DadosPagamento,
  atuais: readonly Atual[],
  contexto: ContextoPagamento,
): Escrita[] {
  const registros = registrosDoPlano(dados);
  const { situacaoPagamento, dataSituacaoPagamento } = dados;
  const { formaPagamento } = dados.pgto ?? {};
  // Of the form's `pgto` only the means of payment goes on to the records, not the proof.
  const comum = {
    situacaoPagamento,
    dataSituacaoPagamento,
    pgto: formaPagamento ? { formaPagamento } : undefined,
  };
  // Null here means no shares and no new entries: the records alone tell the whole payment.
  const partes = repartir(dados, contexto);

  return [
    ...registros.map((registro, i) => {
      if (registro.tipo === 'agendamento') {
        // Built from the stored booking and not from the form, so the history keeps the situation
        // that is really being replaced.
        const realizado = dados.comanda ? realizar(atuais[i] as Agendamento, contexto) : {};
        return atualizar<Agendamento>(registro, { ...comum, ...realizado }, contexto);
      }
      const parte = partes?.[i];
      // Null and 0 differ: null says that the entry was simply paid in full, 0 that nothing of the
      // money fell to it.
      const valores = {
        valorPago: parte ? reais(parte.pago) : null,
        valorPendente: parte ? reais(parte.aberto) : null,
      };
      return atualizar<Lancamento>(registro, { ...comum, ...valores }, contexto);
    }),
    ...(partes ? lancarPagamento(dados, partes, contexto) : []),
  ];
}

/** How much each record gets. Null when all are simply paid: then nobody needs to know. */
function repartir(dados: DadosPagamento, contexto: ContextoPagamento): ParteRegistro[] | null {
  const registros = registrosDoPlano(dados);
  const valores = emCentavos(registros);
  const pago = recebido(dados);
  // A remainder left in the form by another mode is ignored.
  const aberto = dados.tipo === 'parcial' ? centavos(dados.valorRestante) : 0;
  const recibo = contexto.recibo || !!dados.pgto?.comprovante?.arquivo;
  // Compared in cents, so sums of decimals cannot miss each other by a fraction. A receipt or an
  // attached proof asks for the shares even when the amount is exact.
  if (!recibo && !aberto && pago === somarCentavos(valores)) return null;

  // What the shares of the entries leave is the amount taken for the bookings.
  const comHorarios = doTipo(registros, 'agendamento').length > 0;
  // Entries are marked only when bookings are paid along with them, because the bookings take what
  // the entries leave. With 80 paid for an entry of 30 and a visit without a price, the entry gets
  // 30 and the visit 50.
  const limitados = registros.map(({ tipo }) => comHorarios && tipo === 'lancamento');
  return partesDoPagamento(valores, pago, aberto, limitados);
}

/** In cents, without what the orders of a tab take. */
const recebido = (dados: DadosPagamento): number =>
  dados.comanda ? somarCentavos(emCentavos(registrosDoPlano(dados))) : centavos(dados.valorPago);

/**
 * A missing amount, as of a visit without a price, counts as 0.
 */
const emCentavos = (registros: RegistroDoPlano[]) => registros.map(({ valor }) => centavos(valor));

/** The new entries: what was taken for bookings, and what is left to pay of all records. */
function lancarPagamento(
  dados: DadosPagamento,
  partes: ParteRegistro[],
  contexto: ContextoPagamento,
): Escrita[] {
  const registros = registrosDoPlano(dados);
  const agendamentos = doTipo(registros, 'agendamento');
  const lancamentos = doTipo(registros, 'lancamento');
  const agora = contexto.regiao.obterHorarioAtual();
  // The type is tested inside `flatMap` and not by filtering first, so `i` still points to the
  // right share.
  const parteDe = (campo: keyof ParteRegistro, tipo?: RegistroDoPlano['tipo']) =>
    registros.flatMap((registro, i): [string, number][] =>
      !tipo || registro.tipo === tipo ? [[registro.id, reais(partes[i][campo])]] : [],
    );
  const escritas: Escrita[] = [];

  if (agendamentos.length) {
    // The amount for the bookings is what remains of the money once the entries have theirs: 90
    // taken and 15 for an entry leave 75. This way the total holds to the cent.
    const dosLancamentos = parteDe('pago', 'lancamento').map(([, valor]) => valor);
    const { formaPagamento } = dados.pgto ?? {};
    // Written even when its amount comes to 0, as its list and shares still tell which bookings
    // were paid.
    escritas.push(
      lancar(dados, contexto, idPagamentoHorarios(dados), {
        situacaoPagamento: dados.situacaoPagamento,
        dataSituacaoPagamento: dados.dataSituacaoPagamento,
        dataLancamento: agora,
        valor: restoReais(reais(recebido(dados)), ...dosLancamentos),
        descricao: `Pagamento ${dados.tipo} de horários.`,
        ...(formaPagamento && { pgto: { formaPagamento } }),
        agendas: agendasDe(agendamentos),
        agendamentos: agendamentos.map(({ id }) => id),
        valores: Object.fromEntries(parteDe('pago', 'agendamento')),
        ...(contexto.imprimirRecibo && { dataImpressao: null }),
      }),
    );
  }
  // A partial payment whose remainder was set to 0 is a discount and leaves no open entry.
  if (dados.tipo === 'parcial' && centavos(dados.valorRestante) > 0) {
    // Without bookings the first element is 0, which the filter drops before joining.
    const descricao = [
      agendamentos.length && 'Restante a pagar de horários.',
      ...lancamentos.map(({ registro }) => `Restante do lançamento: ${registro.descricao ?? ''}`),
    ];
    // Stored as pending, so it can be paid later like any other entry. Its shares cover bookings
    // and entries alike.
    escritas.push(
      lancar(dados, contexto, `${dados.id}-restante`, {
        situacaoPagamento: PENDENTE,
        dataSituacaoPagamento: agora,
        dataLancamento: agora,
        valor: restoReais(dados.valorRestante),
        descricao: descricao.filter(Boolean).join(' + '),
        agendas: agendasDe(registros),
        agendamentos: agendamentos.map(({ id }) => id),
        lancamentos: lancamentos.map(({ id }) => id),
        valores: Object.fromEntries(parteDe('aberto')),
      }),
    );
  }
  return escritas;
}

/** Every instalment becomes an entry of its own, which says how much of it belongs to which record. */
function parcelar(dados: DadosPagamento, contexto: ContextoPagamento): Escrita[] {
  const registros = registrosDoPlano(dados);
  const parcelas = dados.parcelas ?? [];
  // One result per record, with its part of each instalment: 90 and 60 over three times 50 give 30
  // and 20 in each.
  const partes = partesDasParcelas(
    emCentavos(registros),
    parcelas.map(({ valor }) => centavos(valor)),
  );
  const { regiao } = contexto;
  const agora = regiao.obterHorarioAtual();
  // Due dates come without a time. The present local time is added, so at 12:30 an instalment of
  // 28 February falls on that day at 12:30 in the region.
  const hora = formatarData(agora, 'HH:mm', regiao);
  const noCartao = dados.tipo === 'cartao';
  // Worked out once, as each instalment lists the same records below its own heading.
  const nomes = linhasRegistros(
    registros.map((registro) => nomeRegistro(registro, formatador(contexto))),
  );

  const novos = parcelas.map(({ data, valor }, i) => {
    // The date must be a valid "yyyy-MM-dd"; nothing here handles a failed parse.
    const vencimento = parseDate(`${data} ${hora}`, 'yyyy-MM-dd HH:mm', regiao)!;
    // By card the entry dates from now and its payment from the due date. Otherwise the entry
    // itself lies on the due date and waits there as pending. Numbers in ids and descriptions
    // start at 1.
    return lancar(dados, contexto, `${dados.id}-parcela-${i + 1}`, {
      situacaoPagamento: noCartao ? SituacoesPagamento.CartaoCredito : PENDENTE,
      dataSituacaoPagamento: noCartao ? vencimento : agora,
      dataLancamento: noCartao ? agora : vencimento,
      valor: restoReais(valor),
      descricao:
        `Pagamento ${noCartao ? 'parcelado no cartão' : 'parcelado'}, ${i + 1}ª parcela.\n\n` +
        nomes.join('\n'),
      agendas: agendasDe(registros),
      agendamentos: doTipo(registros, 'agendamento').map(({ id }) => id),
      lancamentos: doTipo(registros, 'lancamento').map(({ id }) => id),
      valores: Object.fromEntries(registros.map(({ id }, r) => [id, reais(partes[r].parcelas[i])])),
    });
  });
  // Later attempts recognise the payment by this situation and time, so both must match what
  // `planejarPagamento` compares.
  const pago = {
    situacaoPagamento: SituacoesPagamento.Pago,
    dataSituacaoPagamento: dados.dataSituacaoPagamento,
  };
  // An old entry received 0 itself and keeps its part as pending, for the money is counted in the
  // instalments.
  return [
    ...novos,
    ...registros.map((registro, r) =>
      registro.tipo === 'agendamento'
        ? atualizar<Agendamento>(registro, pago, contexto)
        : atualizar<Lancamento>(
            registro,
            { ...pago, valorPago: 0, valorPendente: reais(partes[r].aberto) },
            contexto,
          ),
    ),
  ];
}

/** A line for each record. What open instalments say below theirs stands there once: all of them say the same. */
function linhasRegistros(nomes: string[]): string[] {
  // A name may bring further lines after a blank one. The first part names the record, the rest
  // what it was for.
  const partes = nomes.map((nome) => nome.split('\n\n'));
  const proprias = partes.map(([propria]) => propria);
  const herdadas = partes.flatMap(([, ...resto]) => resto.join('\n').split('\n'));
  // Drops the empty text of names without a second part, and lines that a record of this payment
  // already has as its own. Four instalments of one sale thus give four lines and the sale once.
  // Equal names of different records are kept.
  const novas = herdadas.filter((linha) => linha && !proprias.includes(linha));
  return [...proprias, ...new Set(novas)];
}

/** What is paid on a tab has taken place. */
function realizar(atual: Agendamento, contexto: ContextoPagamento): Editado<Agendamento> {
  // A booking that no longer waits to take place keeps its situation and date, and gets just the
  // payment.
  if (!aRealizar(atual)) return {};
  return {
    situacao: SituacoesAgendamento.Realizado,
    dataSituacao: contexto.regiao.obterHorarioAtual(),
    ...(contexto.historicoSituacoes && { historicoSituacoes: historicoComAtual(atual) }),
  };
}

/**
 * The entry is set under an id made from the payment, so the same payment written again lands on
 * the same entry. `campos` comes last and wins over the common fields and the authorship.
 */
function lancar(
  dados: DadosPagamento,
  { estabelecimento, regiao, autoria }: ContextoPagamento,
  id: string,
  campos: Editado<Lancamento>,
): Escrita {
  // A tab has no client in the form, so its records are asked.
  const cliente = dados.usuario ?? clienteDaComanda(dados);
  const comum = { id, tipo: TipoLancamento.Entrada, cliente, itemExtra: false };
  return {
    operacao: 'setar',
    caminho: caminhoRegistro(estabelecimento, { tipo: 'lancamento', id }),
    valor: datarLancamento({ ...comum, ...autoria, ...campos }, regiao),
  };
}

/** Whose visits are paid, when they are all of one client. */
function clienteDaComanda(dados: DadosPagamento): string | null {
  // Bookings and entries name the client in different fields. One record with another client, or
  // with none beside one that has one, makes the result null, and so does an empty list.
  const clientes = registrosDoPlano(dados).map(({ tipo, registro }) =>
    tipo === 'agendamento' ? registro.usuario : registro.cliente,
  );
  return clientes.every((um) => um === clientes[0]) ? (clientes[0] ?? null) : null;
}

/**
 * Changes only the given fields and leaves the rest of the record as it is stored.
 */
const atualizar = <T>(
  registro: RegistroDoPlano,
  campos: Editado<T>,
  { estabelecimento }: ContextoPagamento,
): Escrita => ({
  operacao: 'atualizar',
  caminho: caminhoRegistro(estabelecimento, registro),
  valor: campos,
});

/**
 * Each agenda once, in the order of first appearance; records without agendas add nothing.
 */
const agendasDe = (registros: RegistroDoPlano[]): string[] => [
  ...new Set(registros.flatMap(({ registro }) => registro.agendas ?? [])),
];

/**
 * Items without anything left to pay are dropped, so the server is not asked to book zeros. Three
 * at 20 with 20 paid leave 40, and an item without a price disappears.
 */
function devidoPorItem({ itens }: Pedido): Record<string, number> {
  const devidos = Object.entries(itens ?? {}).map(([id, item]) => [
    id,
    restoReais(valorTotal(item), item.valorPago),
  ]);
  return Object.fromEntries(devidos.filter(([, devido]) => devido));
}

/**
 * The means chosen in the form is not what the records get when they are split.
 */
const situacaoDosRegistros = (dados: DadosPagamento): string =>
  emParcelas(dados) ? SituacoesPagamento.Pago : dados.situacaoPagamento;

/**
 * Binds the region, so that names show dates in its time zone.
 */
const formatador =
  ({ regiao }: ContextoPagamento) =>
  (data: unknown, padrao: string) =>
    formatarData(data, padrao, regiao);

/**
 * Stands below its uses, which works because they lie in functions that run after the module has
 * loaded. A constant above that needed it while loading would fail.
 */
const PENDENTE = SituacoesPagamento.Pendente;
