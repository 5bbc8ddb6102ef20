import { MetodoPagamento, StatusTransacao } from '../../../src/app/core/enums/fatura-plataforma';
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../../src/app/core/enums/financeiro';
import { ehDaEquipe } from '../../../src/app/core/identity/permissoes.rules';
import type { PermissaoUsuario } from '../../../src/app/core/identity/permissao-usuario.model';
import { centavos, somarReais } from '../../../src/app/core/format/money';
import type {
  ConsultaFaturas,
  Fatura,
  MesFaturas,
  TransacaoFaturas,
} from '../../../src/app/finance/faturas.model';
import type { Documents, Write } from '../../types';
import { ErroNegocio } from '../call';
import { clockOf } from '../clock';
import { on } from '../on';
import * as read from '../reading';
import { callerProfile, type Caller } from '../rights';
import { chargeCard } from './payment-provider';

/**
 * What the platform bills its establishments: entries in the cash book of its own establishment, and the payments of
 * them that are under way.
 */

const entry = read.record({
  descricao: read.text,
  valor: read.number(0),
  mes: read.text,
  dataLancamento: read.date,
  situacaoPagamento: read.text,
  dataSituacaoPagamento: read.date,
  fatura: read.record({ estabelecimento: read.id, recorrente: read.flag }),
});
const payment = read.record({
  estabelecimento: read.id,
  dataCadastro: read.date,
  metodo: read.number(),
  valores: read.mapOf(read.number()),
  valor: read.number(),
  linkPagamento: read.text,
  codigoPagamento: read.text,
  status: read.number(),
});

/** A payment that is neither done nor given up keeps its invoices from being paid again. */
const UNDER_WAY: number[] = [StatusTransacao.Pendente, StatusTransacao.Processamento];

const PAID_BY: Record<number, SituacoesPagamento> = {
  [MetodoPagamento.Pix]: SituacoesPagamento.Pix,
  [MetodoPagamento.Boleto]: SituacoesPagamento.Boleto,
  [MetodoPagamento.CartaoCredito]: SituacoesPagamento.CartaoCredito,
};

export const triggers = [
  // The provider reports a payment as authorised, or as failed.
  on('/estabelecimentos/{operator}/transacoes', ({ operator }, changes, db) =>
    changes.flatMap(({ before, after }) => {
      const { status, metodo = 0, valores = {} } = payment(after);
      if (status !== StatusTransacao.Autorizado || payment(before).status === status) return [];
      return Object.keys(valores)
        .map((id) => `/estabelecimentos/${operator}/lancamentos/${id}`)
        .filter((path) => db.get(path))
        .map((path): Write => ({
          update: path,
          value: { situacaoPagamento: PAID_BY[metodo], dataSituacaoPagamento: new Date() },
        }));
    }),
  ),
];

export function invoicesOf(e: string, db: Documents, now = new Date()): ConsultaFaturas {
  const operator = operatorPath(db);
  if (!operator) return grouped([], [], e, db, now);
  const entries = read.all(db, `${operator}/lancamentos`, entry, [
    'fatura.estabelecimento',
    '==',
    e,
  ]);
  const payments = read
    .all(db, `${operator}/transacoes`, payment, ['estabelecimento', '==', e])
    .filter(({ status = 0 }) => UNDER_WAY.includes(status))
    .map(transaction)
    // Who has just chosen Pix looks for its code first.
    .sort((a, b) => (a.dataCadastro > b.dataCadastro ? -1 : 1));
  return grouped(entries.map(invoice), payments, e, db, now);
}

function invoice({ id, ...stored }: ReturnType<typeof entry> & { id: string }): Fatura {
  const paidAt = stored.dataSituacaoPagamento?.toISOString();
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

function transaction({
  id,
  ...stored
}: ReturnType<typeof payment> & { id: string }): TransacaoFaturas {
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
  const beingPaid = new Set(transacoes.flatMap(({ valores }) => Object.keys(valores)));
  const open = invoices.filter(({ id, aberto }) => aberto && !beingPaid.has(id));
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
      invoices.filter(({ id }) => beingPaid.has(id)).map((one) => [one.id, one]),
    ),
    ocultar: overdue === 0,
  };
}

const total = (invoices: Fatura[]) => somarReais(invoices.map(({ valor }) => valor));

function byMonth(invoices: Fatura[]): MesFaturas[] {
  const sorted = [...invoices].sort((a, b) => (a.dataLancamento < b.dataLancamento ? -1 : 1));
  return [...new Set(sorted.map(({ mes }) => mes))].sort().map((mes) => {
    const faturas = sorted.filter((one) => one.mes === mes);
    return { mes, valor: total(faturas), faturas };
  });
}

const request = read.record({
  faturas: read.listOf(read.record({ id: read.id })),
  valor: read.number(),
  metodo: read.number(),
  cartao: read.id,
  cvv: read.text,
});

/** Begins a payment of open invoices: what they cost is taken from them, never from the request. */
export async function payInvoices(e: string, given: unknown, caller: Caller): Promise<object> {
  const profile = administrator(e, caller);
  const { db } = caller;
  const operator = operatorPath(db);
  const { faturas = [], valor, metodo = 0, cartao, cvv } = request(given);
  const ids = [...new Set(faturas.map(({ id }) => id))];
  const { emAberto, faturasTransacoes } = invoicesOf(e, db);
  const open = emAberto.meses.flatMap((month) => month.faturas);
  const chosen = open.filter(({ id }) => id && ids.includes(id));
  if (!operator || !ids.length) throw new ErroNegocio('Escolha as faturas que deseja pagar!');
  if (ids.some((id) => id && faturasTransacoes[id])) {
    throw new ErroNegocio('Já existe um pagamento em andamento para estas faturas!');
  }
  if (chosen.length !== ids.length) {
    throw new ErroNegocio('Uma das faturas já foi paga. Atualize a tela e tente novamente!');
  }
  // Nobody is charged what he has not seen.
  if (valor !== undefined && valor !== total(chosen)) {
    throw new ErroNegocio('O valor das faturas mudou. Confira e tente novamente!');
  }
  const recurring = metodo === MetodoPagamento.Recorrencia;
  if (recurring && (chosen.length !== 1 || !chosen[0].fatura.recorrente)) {
    throw new ErroNegocio('A recorrência vale para uma única fatura recorrente!');
  }
  const byCard = recurring || metodo === MetodoPagamento.CartaoCredito;
  if (!byCard && !PAID_BY[metodo]) throw new ErroNegocio('Escolha a forma de pagamento!');
  if (byCard && (!cartao || !cvv || !db.get(`/usuarios/${profile}/cartoes/${cartao}`))) {
    throw new ErroNegocio('Escolha um dos seus cartões e informe o código de segurança!');
  }

  const id = db.newId();
  const path = `${operator}/transacoes/${id}`;
  const value = {
    id,
    estabelecimento: e,
    usuario: profile,
    dataCadastro: new Date(),
    metodo: byCard ? MetodoPagamento.CartaoCredito : metodo,
    valores: Object.fromEntries(chosen.map((one) => [one.id, one.valor])),
    valor: total(chosen),
    status: byCard ? StatusTransacao.Processamento : StatusTransacao.Pendente,
    ...(metodo === MetodoPagamento.Pix && {
      linkPagamento: `/api/financeiro/pix/${id}`,
      codigoPagamento: `00020126demonstracao${id}`,
    }),
    ...(metodo === MetodoPagamento.Boleto && {
      linkPagamento: `/api/financeiro/boleto/${id}`,
      codigoPagamento: barCode(id, total(chosen)),
    }),
  };
  // Before the provider is asked: from here on nobody else begins to pay them.
  await db.commit([{ set: path, value }]);
  if (byCard) {
    const refusal = await chargeCard(db.get(`/usuarios/${profile}/cartoes/${cartao}`));
    // Given up meanwhile: its invoices may be paid in another way already.
    if (payment(db.get(path)).status !== StatusTransacao.Processamento) {
      throw new ErroNegocio('Este pagamento foi cancelado!');
    }
    const status = refusal ? StatusTransacao.Recusado : StatusTransacao.Autorizado;
    await db.commit([{ update: path, value: { status } }]);
    if (refusal) throw new ErroNegocio(refusal);
  }
  return { id };
}

export async function cancelPayment(e: string, id: unknown, caller: Caller): Promise<object> {
  administrator(e, caller);
  const path = `${operatorPath(caller.db)}/transacoes/${read.id(id) ?? ''}`;
  const { estabelecimento, status = 0 } = payment(caller.db.get(path));
  if (estabelecimento !== e || !UNDER_WAY.includes(status)) {
    throw new ErroNegocio('Este pagamento não pode mais ser cancelado!');
  }
  await caller.db.commit([{ update: path, value: { status: StatusTransacao.Cancelamento } }]);
  return {};
}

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
function operatorPath(db: Documents): string | null {
  const operator = read
    .all(db, '/estabelecimentos', features)
    .find(({ funcionalidades }) => funcionalidades?.includes(Funcionalidades.movrel));
  return operator ? `/estabelecimentos/${operator.id}` : null;
}

const barCode = (id: string, amount: number) =>
  [...id]
    .map((letter) => letter.charCodeAt(0) % 10)
    .join('')
    .padEnd(37, '0') + String(centavos(amount)).padStart(10, '0');
