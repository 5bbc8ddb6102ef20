/*
 * Builds the billing view of one establishment from two collections kept below the establishment
 * that `operatorPath` finds. `invoicesOf` queries ledger entries and payments, reads them through
 * field descriptions, and converts them with `invoice` and `transaction`, which fill in defaults.
 * `grouped` then splits the invoices into open and settled, leaving out of the open ones those
 * that a payment under way already names. `invoicesOf` checks no roles: that is the work of
 * `administrator`, which has to run before it.
 */
import {
  MetodoPagamento,
  StatusTransacao,
  transacaoEmAndamento,
} from '../../../src/app/core/enums/fatura-plataforma';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { ehDaEquipe } from '../../../src/app/core/identity/permissoes.rules';
import type { PermissaoUsuario } from '../../../src/app/core/identity/permissao-usuario.model';
import { somarReais } from '../../../src/app/core/format/money';
import type {
  ConsultaFaturas,
  Fatura,
  MesFaturas,
  TransacaoFaturas,
} from '../../../src/app/platform/faturas.model';
import type { Documents } from '../../types';
import { ErroNegocio } from '../call';
import { clockOf, DAY } from '../clock';
import * as read from '../reading';
import { callerProfile, type Caller } from '../rights';

/**
 * What the platform bills its establishments: entries in the cash book of its own establishment, and the payments of
 * them that are under way.
 */

export const entry = read.record({
  descricao: read.text,
  valor: read.number(0),
  mes: read.text,
  dataLancamento: read.date,
  situacaoPagamento: read.text,
  dataSituacaoPagamento: read.date,
  fatura: read.record({ estabelecimento: read.id, recorrente: read.flag }),
});
/**
 * `valores` is keyed by invoice id, which is how a payment is matched with what it pays. A value
 * of the wrong kind is dropped rather than rejected, so each field may be undefined.
 */
export const payment = read.record({
  estabelecimento: read.id,
  usuario: read.id,
  cartao: read.id,
  recorrente: read.flag,
  dataCadastro: read.date,
  metodo: read.number(),
  valores: read.mapOf(read.number()),
  valor: read.number(),
  linkPagamento: read.text,
  codigoPagamento: read.text,
  status: read.number(),
  dataDevolucao: read.date,
});

type Payment = ReturnType<typeof payment>;

export function invoicesOf(e: string, db: Documents, now = new Date()): ConsultaFaturas {
  const operator = operatorPath(db);
  // Without an operator the caller still gets the full shape: empty lists, `vencimento` null and
  // `ocultar` true.
  if (!operator) return grouped([], [], e, db, now);
  const entries = read.all(db, `${operator}/lancamentos`, entry, [
    'fatura.estabelecimento',
    '==',
    e,
  ]);
  // The filter sees the stored record, before `transaction` fills in defaults; after that step a
  // missing status would read as `Pendente`.
  const payments = read
    .all(db, `${operator}/transacoes`, payment, ['estabelecimento', '==', e])
    .filter((one) => isListed(one, now))
    .map(transaction)
    // Who has just chosen Pix looks for its code first.
    .sort((a, b) => (a.dataCadastro > b.dataCadastro ? -1 : 1));
  return grouped(entries.map(invoice), payments, e, db, now);
}

/** Those under way; and for a while a card that was charged, and money that was given back. */
function isListed({ status, metodo, dataCadastro, dataDevolucao }: Payment, now: Date): boolean {
  // A missing date falls back to `now` through the default parameter and gives age 0, so a refund
  // without `dataDevolucao` stays listed. A refund 6.9 days old is shown, one of exactly 7 days is
  // not.
  const age = (date = now) => (now.getTime() - date.getTime()) / DAY;
  if (status === StatusTransacao.Devolvido) return age(dataDevolucao) < 7;
  return status === StatusTransacao.Autorizado
    ? metodo === MetodoPagamento.CartaoCredito && age(dataCadastro) < 1
    : transacaoEmAndamento(status);
}

function invoice({ id, ...stored }: ReturnType<typeof entry> & { id: string }): Fatura {
  const paidAt = stored.dataSituacaoPagamento?.toISOString();
  // A missing status counts as pending, which keeps the entry out of the settled months.
  const situacaoPagamento = stored.situacaoPagamento ?? SituacoesPagamento.Pendente;
  return {
    id,
    mes: stored.mes ?? '',
    dataLancamento: stored.dataLancamento?.toISOString() ?? '',
    descricao: stored.descricao ?? '',
    valor: stored.valor ?? 0,
    aberto: situacaoPagamento === SituacoesPagamento.Pendente,
    situacaoPagamento,
    ...(paidAt && { dataSituacaoPagamento: paidAt }),
    fatura: { recorrente: stored.fatura?.recorrente ?? false },
  };
}

function transaction({ id, ...stored }: Payment & { id: string }): TransacaoFaturas {
  const { linkPagamento, codigoPagamento } = stored;
  return {
    id,
    dataCadastro: stored.dataCadastro?.toISOString() ?? '',
    metodo: (stored.metodo ?? MetodoPagamento.Pix) as TransacaoFaturas['metodo'],
    valores: stored.valores ?? {},
    valor: stored.valor ?? 0,
    status: stored.status ?? StatusTransacao.Pendente,
    ...(linkPagamento && { linkPagamento }),
    ...(codigoPagamento && { codigoPagamento }),
  };
}

function grouped(
  invoices: Fatura[],
  transacoes: TransacaoFaturas[],
  e: string,
  db: Documents,
  now: Date,
): ConsultaFaturas {
  const beingPaid = invoicesBeingPaid(transacoes);
  // Wider than `beingPaid`: it also covers charged or refunded payments that are still listed, so
  // `faturasTransacoes` can describe their invoices. A refunded invoice that is pending again
  // appears both there and among the open ones.
  const named = new Set(transacoes.flatMap(({ valores }) => Object.keys(valores)));
  // Without an amount there is nothing to pay.
  const open = invoices.filter(
    ({ id, aberto, valor }) => aberto && valor > 0 && !beingPaid.has(id),
  );
  // An empty date becomes an empty array, which `flatMap` drops, so an undated invoice counts in
  // the total but not as overdue. ISO strings in UTC sort in time order. With open invoices of 1
  // May, 1 June and 1 July and `now` at 15 June, `overdue` is 2, `due[0]` is 1 May and `ocultar`
  // is false.
  const due = open.flatMap(({ dataLancamento }) => dataLancamento || []).sort();
  const overdue = due.filter((moment) => moment < now.toISOString()).length;
  const { read: shown } = clockOf(db.get(`/estabelecimentos/${e}`), now);
  return {
    emAberto: {
      total: total(open),
      meses: byMonth(open),
      abertas: open.length,
      vencidas: overdue,
      vencimento: due.length ? shown(new Date(due[0]), 'yyyy-MM-dd') : null,
    },
    pago: { meses: byMonth(invoices.filter(({ aberto }) => !aberto)).reverse() },
    transacoes,
    faturasTransacoes: Object.fromEntries(
      invoices.filter(({ id }) => named.has(id)).map((one) => [one.id, one]),
    ),
    ocultar: overdue === 0,
  };
}

export const invoicesBeingPaid = (payments: TransacaoFaturas[]) =>
  new Set(
    payments
      .filter(({ status }) => transacaoEmAndamento(status))
      .flatMap(({ valores }) => Object.keys(valores)),
  );

export const total = (invoices: Fatura[]) => somarReais(invoices.map(({ valor }) => valor));

function byMonth(invoices: Fatura[]): MesFaturas[] {
  const sorted = [...invoices].sort((a, b) => (a.dataLancamento < b.dataLancamento ? -1 : 1));
  // Months are ordered as text, and `filter` keeps the date order of `sorted` within each.
  // Reversing the result, as is done for paid invoices, therefore turns only the months around.
  return [...new Set(sorted.map(({ mes }) => mes))].sort().map((mes) => {
    const faturas = sorted.filter((one) => one.mes === mes);
    return { mes, valor: total(faturas), faturas };
  });
}

/**
 * Throws when the role check fails, so the call works as a guard even where the returned profile
 * id is ignored.
 */
export function administrator(e: string, caller: Caller): string {
  const profile = callerProfile(caller);
  const roles = caller.db.get<PermissaoUsuario>(`/permissoes/${profile}`);
  if (!ehDaEquipe(roles, e, { somenteAdministrador: true })) {
    throw new ErroNegocio('Você não possui permissão para fazer isso!');
  }
  return profile;
}

const features = read.record({ funcionalidades: read.listOf(read.text) });

/** The platform's own establishment. */
export function operatorPath(db: Documents): string | null {
  const operator = read
    .all(db, '/estabelecimentos', features)
    .find(({ funcionalidades }) => funcionalidades?.includes(Funcionalidades.movrel));
  return operator ? `/estabelecimentos/${operator.id}` : null;
}
