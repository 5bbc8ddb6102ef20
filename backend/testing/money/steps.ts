/*
 * Holds the table of things a walk can do to a house's visits, payments, packages and payouts. A
 * step turns its dice into a choice among what the house holds at that moment, works out the
 * change with the app's own rules and commits it. It then tells what it did and, where money is
 * concerned, how many cents came in and how many were waived, with null where it names no amount
 * for the latter. What a step compares with the state before must be read before its commit,
 * because the house reads the database afresh. Some steps also throw when money or debts shift
 * without the person having been asked.
 */
import { mudancasPagamento } from '../../../src/app/agenda/modal-agendamento/montar-agendamento.rules';
import { repetirAgendamento } from '../../../src/app/agenda-tools/series.rules';
import {
  centavos,
  dividirIgual,
  reais,
  somarCentavos,
  somarReais,
} from '../../../src/app/core/format/money';
import { avisosAoMudarVisita } from '../../../src/app/finance/avisos-quem-deve.rules';
import type { ExtratoPgtoAgendas } from '../../../src/app/finance/extrato-agendas.model';
import { calcularPagamentoAgenda } from '../../../src/app/finance/extrato-agendas.rules';
import { temSaldo } from '../../../src/app/finance/pacotes.rules';
import type { DadosPagamento, ModoPagamento } from '../../../src/app/finance/plano-pagamento.model';
import { planejarPagamento } from '../../../src/app/finance/plano-pagamento.rules';
import { partesDe, pendente } from '../../../src/app/finance/quem-deve.rules';
import type { RegistroFinanceiro } from '../../../src/app/finance/registro-financeiro.model';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { valorSemCashback } from '../../../src/app/scheduling/valores-agendamento.rules';
import { plannedWrites } from '../../domain/finance/planned-writes';
import type { Data } from '../../types';
import { PERIOD, ROUNDED, type Done } from './agreement';
import { entrySteps, isCharged, priceOf } from './entry-steps';
import { AGENDAS, CLIENTS, type House } from './house';

/** Does one thing as the app does it, with numbers that say which; null when there is nothing to do it with. */
export type Step = (house: House, ...dice: number[]) => Promise<Done | null>;

/**
 * Wraps the dice around the list: 7 on three elements takes index 1. For an empty list the index
 * is 0, which gives undefined, and the steps then return null.
 */
export const pick = <T>(list: readonly T[], dice: number): T | undefined =>
  list[dice % (list.length || 1)];

/**
 * In whole cents, so that sums compare exactly; a record without a value goes through centavos as
 * well.
 */
const total = (list: readonly { valor?: number | null }[]): number =>
  somarCentavos(list.map(({ valor }) => centavos(valor)));

/** What the visit brings by itself, without an entry. */
const ownMoney = (house: House, visit: Agendamento): number =>
  pendente(visit) || visit.pacote || house.payers(visit.id).length
    ? 0
    : centavos(valorSemCashback(visit));

/** Changes a visit as its dialog does; what the person was asked stands in `told`. */
async function edit(
  house: House,
  visit: Agendamento,
  changes: Partial<Agendamento>,
): Promise<string[]> {
  // The questions depend on the visit and its payers as they were, so they are worked out before
  // the commit.
  const asked = avisosAoMudarVisita(visit, changes, house.allPayers(visit.id));
  await house.db.commit([{ update: house.visit(visit.id), value: changes as Data }]);
  return asked;
}

/**
 * Plans a payment with the app's rules and commits the writes of that plan. The caller's dados are
 * spread last and so win over the defaults, such as Pix. The step of the same name calls this
 * function, because a method in an object literal does not shadow it.
 */
async function pay(
  house: House,
  registros: RegistroFinanceiro[],
  dados: Partial<DadosPagamento> & Pick<DadosPagamento, 'tipo'>,
  recibo: boolean,
): Promise<void> {
  const plan = planejarPagamento(
    {
      id: house.newId('pagamento'),
      registros,
      situacaoPagamento: 'Pix',
      dataSituacaoPagamento: house.now(),
      ...dados,
    } as DadosPagamento,
    registros.map(({ registro }) => registro as Agendamento),
    {
      estabelecimento: house.e,
      regiao: house.region,
      recibo,
      imprimirRecibo: false,
      historicoSituacoes: false,
      autoria: {},
    },
  );
  await house.db.commit(plannedWrites(plan));
}

/**
 * The keys are the names a walk draws from. The entry steps are spread first, so a step of the
 * same name below would replace theirs.
 */
export const STEPS: Record<string, Step> = {
  ...entrySteps,

  async book(house, services, price, day, client) {
    // Two throws in three book one service; a multiple of 3 books both.
    const servicos = services % 3 ? ['corte'] : ['corte', 'barba'];
    // The second service takes its price from a number 777 further on, so one throw yields a price
    // for both.
    const valores = Object.fromEntries(servicos.map((one, i) => [one, priceOf(price + i * 777)]));
    const valor = somarReais(Object.values(valores));
    const id = house.newId('v');
    // The points are 5 percent of the value, the rate the house is set up with, rounded to a cent:
    // 33.33 is 3333 cents, 3333 / 20 = 166.65, which becomes 167 cents or 1.67.
    const value = {
      id,
      estabelecimento: house.e,
      usuario: pick(CLIENTS, client),
      servicos,
      valores,
      valor,
      data: house.day(day % 3),
      inicio: '00:10',
      termino: '00:40',
      duracao: '00:30',
      agendas: ['bia'],
      fidelizacao: { pontos: reais(Math.round(centavos(valor) / 20)) },
      situacao: 'Realizado',
      situacaoPagamento: 'Pendente',
      dataSituacaoPagamento: house.now(),
      dataCadastro: house.now(),
    };
    await house.db.commit([{ set: house.visit(id), value }]);
    return { told: `book ${id} ${valor}` };
  },

  async repeat(house, which, day) {
    const base = pick(house.visits(), which);
    if (!base) return null;
    const id = house.newId('v');
    const visit = { id, data: house.day(day % 4), inicio: '00:10', duracao: '00:30' };
    const series = { original: base.id, frequencia: 'Semanal' as const, automatico: false };
    const copy = repetirAgendamento(base, visit, series);
    // The copy stays in the package of its original only while that entry still exists and has
    // something left; otherwise it is stored outside any package.
    const left = house.entries().some((one) => one.id === copy.pacote && temSaldo(one));
    // The copy's own status is overridden: the repeated visit has taken place and is not paid yet,
    // whatever became of the original.
    const value = {
      ...copy,
      pacote: left ? copy.pacote : null,
      situacao: 'Realizado',
      situacaoPagamento: 'Pendente',
      dataSituacaoPagamento: house.now(),
    };
    await house.db.commit([{ set: house.visit(id), value }]);
    return { told: `repeat ${base.id} as ${id}` };
  },

  async pay(house, how, which, part, more) {
    const client = pick(CLIENTS, which >> 12)!;
    // The bits of one number say which debts are paid: 5 is binary 101 and takes the first and the
    // third. The client comes from the bits above the twelfth, so the two choices hardly touch
    // each other.
    const list = house.owed(client).filter((_, i) => (which >> i) & 1);
    const due = total(list);
    // Nothing chosen, or nothing but zero values, leaves nothing to pay.
    if (!due) return null;
    const tipo = (['total', 'parcial', 'parcelado', 'cartao'] as ModoPagamento[])[how % 4];
    // A part lies between one cent and the whole: with 1000 cents due, 2499 gives 1 + 499 = 500.
    const paid = tipo === 'parcial' ? 1 + (part % due) : due;
    const once = tipo === 'total' || tipo === 'parcial';
    // One throw in four gives a discount, a third of what is due or, for a part, of what would
    // remain. Of 1000 cents due, a full payment waives 333 and brings 667; a part of 500 waives
    // 166 and leaves 334 open. As this needs a multiple of 4 and the receipt an odd number, a
    // discounted payment goes without a receipt.
    const discount =
      once && !(more % 4) ? Math.floor((tipo === 'total' ? due : due - paid) / 3) : 0;
    const now = tipo === 'total' ? paid - discount : paid;
    // If one of the entries is not counted as charged, the waived amount is reported as null
    // instead of the discount.
    const charged = list.every(
      (one) => one.tipo !== 'lancamento' || isCharged(house, one.registro),
    );
    // The instalments split the whole debt into one to three parts, 30 days apart from today on.
    // They are passed for the other ways of paying as well.
    await pay(
      house,
      list,
      {
        usuario: client,
        tipo,
        valorPago: reais(now),
        valorRestante: reais(tipo === 'parcial' ? due - paid - discount : 0),
        parcelas: dividirIgual(due, 1 + (part % 3)).map((valor, i) => ({
          data: house.day(-30 * i),
          valor: reais(valor),
        })),
      },
      !!(more % 2),
    );
    // Instalments bring nothing at this moment, so they report 0; a card payment reports the whole
    // amount at once.
    return {
      told: `${client} pays ${list.map(({ id }) => id).join('+')} (${reais(due)}) ${tipo} ${reais(now)}`,
      got: tipo === 'parcelado' ? 0 : now,
      waived: charged ? discount : null,
    };
  },

  /** What the client was asked for is all or a part of what the record costs by now. */
  async acceptProof(house, client, which, part) {
    const record = pick(house.owed(pick(CLIENTS, client)!), which);
    if (!record || record.tipo === 'pedido' || !record.valor) return null;
    const { tipo, id, valor } = record;
    // An odd number proves the full value, an even one some cents of it: for 10.00 and 250 that is
    // 1 + 250 = 251 cents.
    const asked = part % 2 ? centavos(valor) : 1 + (part % centavos(valor));
    const comprovante = { arquivo: { id: 'foto' }, valor: reais(asked), validacao: null };
    const update = tipo === 'agendamento' ? house.visit(id) : house.entry(id);
    // The proof has to be stored before the server is asked to validate it.
    await house.db.commit([{ update, value: { pgto: { comprovante } } }]);
    await house.call('validarRejeitarComprovantePagamentoOnline', { tipo, id, validar: true });
    return { told: `proof of ${reais(asked)} for ${id} (${valor})`, got: asked };
  },

  async payTab(house, which, receipt) {
    // The bits count positions in the joint list of both clients, including the records that are
    // not on the tab, so a position does not shift with the tab's contents.
    const list = CLIENTS.flatMap((client) => house.owed(client)).filter(
      (one, i) => one.tipo === 'agendamento' && one.registro.comanda && (which >> i) & 1,
    );
    const due = total(list);
    if (!due) return null;
    const dados = { comanda: 'mesa', tipo: 'total' as const, valorPago: reais(due) };
    await pay(house, list, dados, !!(receipt % 2));
    return { told: `pay on the tab ${list.map(({ id }) => id).join('+')}`, got: due };
  },

  async changePrice(house, which, price) {
    const visit = pick(house.visits(), which);
    if (!visit) return null;
    // Only the price of corte is replaced; the other services of the visit keep theirs, and the
    // value becomes the new sum.
    const valores = { ...visit.valores, corte: priceOf(price) };
    const valor = somarReais(Object.values(valores));
    // Taken before the edit, since afterwards the old price can no longer be read from the
    // database.
    const before = ownMoney(house, visit);
    const byEntries = house.payers(visit.id).length > 0;
    // What was waived of the old price may be more than the new one leaves.
    const { recebido, aberto } = partesDe(visit.id, house.allPayers(visit.id));
    // What is neither received nor open was waived: of 5000 cents with 3000 received and 1000
    // open, that is 1000.
    const waived = centavos(valorSemCashback(visit)) - recebido - aberto;
    const loose = waived > ROUNDED && valor < visit.valor!;
    const asked = await edit(house, visit, { valores, valor });
    const after = house.visits().find(({ id }) => id === visit.id)!;
    // Money that came through entries does not move with the price, hence 0. A visit paid by
    // itself carries its price as cash, so going from 50 to 40 reports -1000 cents.
    return {
      told: `price of ${visit.id} ${visit.valor} to ${valor}; ${asked.join()}`,
      got: byEntries ? 0 : ownMoney(house, after) - before,
      waived: asked.length || loose ? null : 0,
    };
  },

  async changeClient(house, which) {
    // Visits with negative points stay with their client; those without points count as 0 and can
    // move.
    const visit = pick(
      house.visits().filter(({ fidelizacao }) => (fidelizacao?.pontos ?? 0) >= 0),
      which,
    );
    if (!visit) return null;
    const usuario = CLIENTS.find((one) => one !== visit.usuario)!;
    const asked = await edit(house, visit, { usuario });
    // Looked up after the edit: open entries that pay this visit but still stand in another
    // client's name.
    const strangers = house
      .allPayers(visit.id)
      .filter((one) => pendente(one) && one.cliente !== usuario);
    const owes = strangers.length && partesDe(visit.id, house.allPayers(visit.id)).aberto;
    // A debt may stay with the former client only if the person was asked about it.
    if (owes && !asked.length) throw new Error(`${visit.usuario} owes for ${usuario}`);
    return { told: `${visit.id} is ${usuario}'s; ${asked.join()}` };
  },

  async changeDay(house, which) {
    // Only a settled visit outside a package has a payment day of its own to change here.
    const visit = pick(
      house.visits().filter(({ quitado, pacote }) => quitado && !pacote),
      which,
    );
    if (!visit) return null;
    const day = house.now();
    const changes = { dataSituacaoPagamento: day } as unknown as Partial<Agendamento>;
    const asked = await edit(house, visit, changes);
    // Dates are objects, so they are compared as numbers; two equal moments would otherwise count
    // as different.
    const other = house
      .payers(visit.id)
      .some((one) => Number(one.dataSituacaoPagamento) !== Number(day));
    if (other && !asked.length) throw new Error('The cash keeps the old day');
    return { told: `${visit.id} was paid at ${day.toISOString()}; ${asked.join()}` };
  },

  async changeAgenda(house, which) {
    const visit = pick(house.visits(), which);
    if (!visit) return null;
    // With two agendas this moves the visit to the one it is not in.
    const agendas = AGENDAS.filter((one) => one !== visit.agendas[0]);
    await edit(house, visit, { agendas });
    return { told: `${visit.id} to ${agendas.join()}` };
  },

  async changeCommission(house, which, percent) {
    const agenda = pick(AGENDAS, which)!;
    // Gives 0 to 100 percent, both included: 250 becomes 48.
    const value = { comissaoEstabelecimento: percent % 101 };
    await house.db.commit([{ update: `${house.path}/agenda/${agenda}`, value }]);
    return { told: `commission of ${agenda} ${percent % 101}` };
  },

  async cancel(house, which, charged) {
    const visit = pick(house.visits(), which);
    if (!visit) return null;
    const end = charged % 3 ? 'Cancelado' : 'Cancelado com cobrança';
    // Works both ways: a visit that took place is cancelled, one throw in three with a charge, and
    // one with another status goes back to Realizado.
    const situacao = visit.situacao === 'Realizado' ? end : 'Realizado';
    await edit(house, visit, { situacao });
    return { told: `${visit.id} ${visit.situacao} -> ${situacao}` };
  },

  async deleteVisit(house, which) {
    const visit = pick(house.visits(), which);
    if (!visit) return null;
    // Only what the visit brought by itself leaves with it. If an entry paid it, the money belongs
    // to that entry and nothing is reported as lost.
    const got = -ownMoney(house, visit);
    await house.db.commit([{ delete: house.visit(visit.id) }]);
    return { told: `delete visit ${visit.id} ${visit.situacaoPagamento}`, got };
  },

  async intoPackage(house, which, into) {
    const visit = pick(
      house.visits().filter(({ pacote }) => !pacote),
      which,
    );
    const to = pick(
      house.entries().filter((one) => one.tipo === 'Pacote' && temSaldo(one)),
      into,
    );
    // Both are needed: a visit outside any package and a package with something left.
    return visit && to ? changePackage(house, visit, to.id) : null;
  },

  async outOfPackage(house, which) {
    const visit = pick(
      house.visits().filter(({ pacote }) => pacote),
      which,
    );
    return visit ? changePackage(house, visit, null) : null;
  },

  async ontoTab(house, which) {
    const visit = pick(house.visits(), which);
    if (!visit) return null;
    const comanda = visit.comanda ? null : 'mesa';
    await edit(house, visit, { comanda });
    return { told: `${visit.id} ${comanda ? 'onto' : 'off'} the tab` };
  },

  async payOut(house, which) {
    const url = `financeiro/extrato/agendas/${house.e}`;
    const { registros } = await house.ask<ExtratoPgtoAgendas>(url, { ...PERIOD, agenda: 'bia' });
    // Positions count in the whole statement, so records that are not released use up their bit
    // without being chosen.
    const free = registros.filter((one, i) => one.liberado && (which >> i) & 1);
    const { valor, valores, pagamento } = calcularPagamentoAgenda(free);
    // A choice with a negative sum is not paid out; one that comes to exactly 0 is.
    if (!free.length || valor < 0) return null;
    const id = house.newId('acerto');
    const payout = { id, tipo: 'Pagamento Agenda', agendaDestino: 'bia', agendas: ['bia'] };
    const dates = { dataLancamento: house.now(), dataSituacaoPagamento: house.now() };
    await house.db.commit([
      house.stored({ ...payout, ...dates, valor, valores, pagamento, situacaoPagamento: 'Pix' }),
    ]);
    return { told: `pay out ${id} ${valor} for ${Object.keys(valores).join()}` };
  },
};

/**
 * Shared by the steps into and out of a package, where null takes the visit out. The payment
 * fields that follow from the change are worked out by the app's rules and written together with
 * the package, so that the visit is not stored half changed.
 */
async function changePackage(
  house: House,
  visit: Agendamento,
  pacote: string | null,
): Promise<Done> {
  const form = { pacote, dataSituacaoPagamento: null };
  const payment = mudancasPagamento(form, visit, String) as Partial<Agendamento>;
  const before = ownMoney(house, visit);
  const asked = await edit(house, visit, { pacote, ...payment });
  const after = house.visits().find(({ id }) => id === visit.id)!;
  const got = ownMoney(house, after) - before;
  // A visit in a package brings no money by itself, so moving a paid one changes the cash. That is
  // allowed only if the app would have asked about it.
  if (got && !asked.length) throw new Error('Money leaves or enters the cash without a question');
  return {
    told: `${visit.id} (${visit.situacaoPagamento}) into package ${pacote}; ${asked.join()}`,
    got,
    waived: asked.length ? null : 0,
  };
}
