/*
 * Carries out money operations on a test house and reports what each should have done to the
 * books. A step chooses a record with the numbers it is given, writes the change, and returns the
 * cents received and waived, which `faultsOf` holds against the books read before and after. A
 * step returns null when no record suits it. Expected amounts come from the record as it was
 * before the write, so they have to be read first. A null amount means that the step cannot tell,
 * and an omitted one counts as 0.
 */
import type { Editado } from '../../../src/app/core/data/record-service';
import { centavos, reais, restoReais, somarCentavos } from '../../../src/app/core/format/money';
import { parcelarPacote } from '../../../src/app/finance/formulario-lancamento/formulario-lancamento.rules';
import type { Lancamento } from '../../../src/app/finance/lancamento.model';
import {
  acertarLancamento,
  camposSemLancamento,
  pagaMenos,
  pagaOutros,
  pendente,
  type RegistroLigado,
  voltaInteiro,
} from '../../../src/app/finance/quem-deve.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import type { Data, Write } from '../../types';
import type { Done } from './agreement';
import { CLIENTS, type House } from './house';
import { pick, type Step } from './steps';

/** 10,00 to 99,99; now and then a few cents, or nothing. */
export const priceOf = (dice: number): number =>
  reais(dice % 9000 < 900 ? dice % 4 : 1000 + (dice % 9000));

/**
 * A pending entry has brought nothing yet. After a partial payment `valorPago` counts, not the
 * full `valor`: 37.00 paid of 100.00 is 3700.
 */
const came = (one: Lancamento): number =>
  pendente(one) ? 0 : centavos(one.valorPago ?? one.valor);
/**
 * The ids of the visits and entries that this one pays for; empty for a plain sale, which stands
 * for its own price.
 */
const pays = (one: Lancamento): string[] => Object.keys(one.valores ?? {});

/** What was let off when it was paid. */
const letOff = ({ valor, valorPago, valorPendente }: Lancamento): number =>
  typeof valorPago === 'number' ? centavos(restoReais(valor, valorPago, valorPendente)) : 0;

/** Whether all that comes to the entry is for visits and sales that are charged. */
export const isCharged = (house: House, one: Lancamento): boolean =>
  pays(one).every((id) => {
    // An id may belong to a visit or to another entry, which is followed in turn down to its
    // visits. An id found as neither makes the result false, while an entry that pays for nothing
    // else counts as charged.
    const visit = house.db.get<Agendamento>(house.visit(id));
    const entry = house.db.get<Lancamento>(house.entry(id));
    return visit ? !!visit.cobrado && !visit.pacote : !!entry && isCharged(house, entry);
  });

/** Changes an entry as its row and its form do. */
async function change(house: House, one: Lancamento, fields: Editado<Lancamento>): Promise<void> {
  const value = acertarLancamento(one, fields);
  // The entry and those it pays are written in one commit, so that no reader finds them out of
  // step.
  await house.db.commit([
    { update: house.entry(one.id), value: value as Data },
    ...(one.lancamentos ?? []).flatMap((id): Write[] => {
      // A linked entry may be gone, or may need no change; then nothing is written for it.
      const paid = house.db.get<Lancamento>(house.entry(id));
      const less = paid && pagaMenos({ ...paid, id }, one, value);
      return less ? [{ update: house.entry(id), value: { ...less } }] : [];
    }),
  ]);
}

/** What is waived when an amount in cents becomes another one: nothing of a sale, whose price it is. */
const difference = (
  house: House,
  one: Lancamento,
  before: number,
  after: number,
): number | null => {
  // The new amount is the new price, so only an earlier reduction ends: 50.00 settled with 45.00
  // gives -500.
  if (!pays(one).length) return -letOff(one);
  // 80.00 settled with 70.00 waives 1000, and a higher amount gives a negative figure. If
  // something it pays for is no longer charged, the effect is left to the records.
  return isCharged(house, one) ? before - after : null;
};

/**
 * Takes a payment back through the house's own undo and compares the entry before and after. `got`
 * stays null, as the amount is not worked out here; a caller that knows it can put its own in.
 */
async function takeBack(
  house: House,
  tipo: 'agendamento' | 'lancamento',
  id: string,
): Promise<Done> {
  // Has to be read before the undo, which may delete or change it.
  const entry = house.db.get<Lancamento>(house.entry(id));
  const charged = !!entry && isCharged(house, entry);
  await house.undo(tipo, id);
  const left = house.db.get<Lancamento>(house.entry(id));
  // Interest on what was left to pay of it ends.
  const known = charged && !entry.valorPendente;
  // Only an entry that is still there and pays for something brings its reduction back as debt.
  // For a visit, or an entry that is gone, nothing is expected to be waived.
  const again = !!left && !!entry && pays(entry).length > 0;
  return {
    told: `take back the payment of ${id}`,
    got: null,
    waived: again ? (known ? -letOff(entry) : null) : 0,
  };
}

/**
 * Numbers are reduced by remainders or handed to `pick`, so a step needs no particular range from
 * its caller.
 */
export const entrySteps: Record<string, Step> = {
  async sell(house, paid, price, client) {
    const id = house.newId('s');
    const valor = priceOf(price);
    // An odd number sells for cash, an even one leaves the sale pending; `got` below follows the
    // same test.
    const situacaoPagamento = paid % 2 ? 'Dinheiro' : 'Pendente';
    const dates = { dataLancamento: house.now(), dataSituacaoPagamento: house.now() };
    const cliente = pick(CLIENTS, client);
    await house.db.commit([
      house.stored({
        id,
        tipo: 'Entrada',
        cliente,
        valor,
        descricao: id,
        situacaoPagamento,
        ...dates,
      }),
    ]);
    return {
      told: `sell ${id} ${valor} ${situacaoPagamento}`,
      got: paid % 2 ? centavos(valor) : 0,
    };
  },

  async sellPackage(house, how, price, sessions, client) {
    const id = house.newId('k');
    const sessoes = 1 + (sessions % 4);
    const valorSessao = priceOf(price);
    // Multiplied in cents to keep fractions exact: 3 sessions of 10.05 are 3015 cents, or 30.15.
    const valor = reais(centavos(valorSessao) * sessoes);
    const situacaoPagamento = (['Pix', 'Pendente', 'Cartão Crédito'] as const)[how % 3];
    const sold = {
      id,
      tipo: 'Pacote' as const,
      cliente: pick(CLIENTS, client),
      valor,
      descricao: id,
      situacaoPagamento,
      dataLancamento: house.now(),
      dataSituacaoPagamento: house.now(),
      pacote: { servico: 'corte', sessoes, valorSessao },
    };
    // Only the card sale is split, into three entries. It still counts as received in full, so
    // just the pending one reports 0.
    const entries = how % 3 === 2 ? parcelarPacote(sold, 3, house.region) : [sold];
    await house.db.commit(entries.map((one) => house.stored(one as Data & { id: string })));
    return {
      told: `sell package ${id} ${valor} ${situacaoPagamento}`,
      got: how % 3 === 1 ? 0 : centavos(valor),
    };
  },

  async payRow(house, which, price, other) {
    const list = CLIENTS.flatMap((client) => house.owed(client));
    // Records that another entry already pays for are left out, because their payment belongs to
    // that entry's row.
    const one = pick(
      list.filter(({ id }) => !house.payers(id).length),
      which,
    );
    // Orders are not paid through this row.
    if (!one || one.tipo === 'pedido') return null;
    const payment = {
      situacaoPagamento: 'Dinheiro',
      dataSituacaoPagamento: house.now(),
      pgto: undefined,
    };
    if (one.tipo === 'lancamento') {
      const { registro } = one;
      // Two times in three the amount stays as it is; otherwise a new one is typed in, which may
      // be lower, higher or even 0.
      const valor = other % 3 ? registro.valor! : priceOf(price);
      const waived = difference(house, registro, centavos(registro.valor), centavos(valor));
      await change(house, registro, { ...payment, valor } as unknown as Editado<Lancamento>);
      return {
        told: `pay row ${one.id} ${registro.valor} with ${valor}`,
        got: centavos(valor),
        waived,
      };
    }
    const { usuario, valores, fidelizacao } = one.registro;
    // Changing a visit's amount here corrects its price, so the step reports nothing as waived.
    const prices = other % 3 ? valores! : { ...valores, corte: priceOf(price) };
    const cents = somarCentavos(Object.values(prices).map(centavos));
    const { saldo } =
      other % 5
        ? { saldo: 0 }
        : await house.ask<{ saldo: number }>(`fidelizacao/cashback/${house.e}/${usuario}`);
    // At least one cent, and no more than the balance or the cost: with a balance of 5.00 and
    // `price` 1234, 234 + 1 gives 235 cents, or 200 if the visit costs 2.00.
    const spent = saldo ? Math.min(1 + (price % centavos(saldo)), cents) : 0;
    // Spent cashback is stored as negative points; without any, the points that the visit had are
    // kept.
    const pontos = spent ? -reais(spent) : (fidelizacao?.pontos ?? 0);
    const value = { ...payment, valores: prices, valor: reais(cents), fidelizacao: { pontos } };
    await house.db.commit([{ update: house.visit(one.id), value }]);
    // Spent points lower the money that comes in, earned ones do not raise it: 50.00 with -2.35
    // brings 4765 cents.
    return {
      told: `pay row ${one.id} ${reais(cents)} cashback ${pontos}`,
      got: Math.max(0, cents + Math.min(0, centavos(pontos))),
    };
  },

  async unpayRow(house, which) {
    const visits = house.visits().filter((one) => !pendente(one) && !one.pacote);
    const entries = house
      .entries()
      .filter((one) => !pendente(one) && (one.tipo === 'Entrada' || one.tipo === 'Pacote'));
    const one = pick(
      [...visits, ...entries].filter(({ id }) => !house.payers(id).length),
      which,
    );
    if (!one) return null;
    const told = `unpay row ${one.id}`;
    const fields = { situacaoPagamento: 'Pendente' as const, pgto: undefined };
    // Only entries have `tipo`, so this branch is for visits. What goes back is the price less the
    // cashback spent, the mirror of what `payRow` reports.
    if (!('tipo' in one)) {
      const got = -Math.max(
        0,
        centavos(one.valor) + Math.min(0, centavos(one.fidelizacao?.pontos)),
      );
      const value = { ...fields, dataSituacaoPagamento: house.now() };
      await house.db.commit([{ update: house.visit(one.id), value }]);
      return { told, got };
    }
    const got = -came(one);
    // An entry that pays others and names no client is undone as a whole. `got` comes after the
    // spread so that it replaces the null from `takeBack`.
    if (pagaOutros(one) && !one.cliente)
      return { ...(await takeBack(house, 'lancamento', one.id)), got };
    // What was let off is owed again, hence the negative amount. A plain sale reports 0 because
    // `faultsOf` takes a pending record to lack nothing.
    const waived = pays(one).length ? difference(house, one, -letOff(one), 0) : 0;
    await change(house, one, fields);
    return { told, got, waived };
  },

  async undo(house, which) {
    const visits = house.visits().filter((one) => !pendente(one) && !one.pacote && one.cobrado);
    const entries = house
      .entries()
      .filter((one) => !pendente(one) && (one.tipo === 'Entrada' || one.tipo === 'Pacote'));
    // Unlike `unpayRow`, this also takes records that other entries pay for, but only visits that
    // are charged.
    const one = pick([...visits, ...entries], which);
    return one ? takeBack(house, 'tipo' in one ? 'lancamento' : 'agendamento', one.id) : null;
  },

  async deleteEntry(house, which) {
    // Advances that a payout has deducted must stay, as the payout's amount rests on them.
    const deducted = new Set(house.entries().flatMap(({ pagamento }) => pagamento?.vales ?? []));
    const one = pick(
      house.entries().filter(({ id }) => !deducted.has(id)),
      which,
    );
    if (!one) return null;
    if (pagaOutros(one)) return takeBack(house, 'lancamento', one.id);
    // The `valores` of a payout do not count as payments received, so deleting one changes no
    // visit or sale.
    const paid = (one.tipo === 'Pagamento Agenda' ? [] : pays(one)).flatMap(
      (id): RegistroLigado[] => {
        // The other payers help decide whether a record is owed in full again or only loses this
        // entry's share.
        const outros = house.payers(id).filter((other) => other.id !== one.id);
        const visit = house.db.get<Agendamento>(house.visit(id));
        const entry = house.db.get<Lancamento>(house.entry(id));
        if (visit) return [{ tipo: 'agendamento', registro: { ...visit, id }, outros }];
        return entry ? [{ tipo: 'lancamento', registro: { ...entry, id }, outros }] : [];
      },
    );
    const whole = (record: RegistroLigado) =>
      voltaInteiro(record.registro, record.tipo, record.outros);
    // What was waived before is owed again with the entry that the visits are owed through.
    const known =
      isCharged(house, one) &&
      !paid.some((record) => whole(record) && record.tipo === 'lancamento');
    const left = paid.filter((record) => !whole(record));
    // A record that does not become whole again lacks this entry's share, which nobody owes any
    // more: with a share of 40.00, that is 4000 waived.
    const waived = somarCentavos(left.map(({ registro }) => centavos(one.valores![registro.id])));
    const visits = house.visits().some(({ pacote }) => pacote === one.id);
    // Deleting the entry and releasing what it paid go in one commit, or a visit could point to a
    // payment that is gone.
    await house.db.commit([
      { delete: house.entry(one.id) },
      ...paid.flatMap((record): Write[] => {
        const value = camposSemLancamento(one, record);
        const { id } = record.registro;
        const path = record.tipo === 'agendamento' ? house.visit(id) : house.entry(id);
        return value ? [{ update: path, value: { ...value } }] : [];
      }),
    ]);
    // When visits use the deleted package, the money is left for the records to tell. A payout is
    // no income, so deleting it takes nothing from what was received.
    return {
      told: `delete ${one.tipo} ${one.id} ${one.valor} ${one.situacaoPagamento}`,
      got: visits ? null : one.tipo === 'Pagamento Agenda' ? 0 : -came(one),
      waived: known ? waived : null,
    };
  },

  async correctEntry(house, which, price) {
    const one = pick(
      house.entries().filter((entry) => entry.tipo !== 'Pagamento Agenda' && !entry.valorPendente),
      which,
    );
    if (!one) return null;
    const valor = priceOf(price);
    // `came` is 0 for a pending entry, so its open amount is the one to compare with. A paid entry
    // for a charged visit going from 50.00 to 60.00 gives `got` 1000 and `waived` -1000.
    const before = pendente(one) ? centavos(one.valor) : came(one);
    const waived = difference(house, one, before, centavos(valor));
    await change(house, one, { valor });
    return {
      told: `correct ${one.id} ${one.valor} to ${valor}`,
      got: pendente(one) ? 0 : centavos(valor) - before,
      waived,
    };
  },

  async advance(house, price) {
    const id = house.newId('vale');
    // From 1.00 to 20.99.
    const valor = reais(100 + (price % 2000));
    const dates = { dataLancamento: house.now(), dataSituacaoPagamento: house.now() };
    const advance = {
      tipo: 'Pagamento Agenda',
      agendaDestino: 'bia',
      situacaoPagamento: 'Dinheiro',
    };
    await house.db.commit([house.stored({ id, descricao: id, valor, ...advance, ...dates })]);
    // No amounts are reported, because payouts to an agenda are kept out of what the books count
    // as received.
    return { told: `advance ${id} ${valor}` };
  },
};
