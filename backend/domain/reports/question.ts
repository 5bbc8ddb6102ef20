import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { somarCentavos } from '../../../src/app/core/format/money';
import {
  agendasDosRelatorios,
  pode,
  type MembroEquipe,
} from '../../../src/app/core/identity/equipe.rules';
import type { Data } from '../../types';
import { ErroNegocio } from '../call';
import type { Ledger } from '../finance/ledger';
import type { Line, Order } from '../finance/records';
import { Pace } from '../pace';
import * as read from '../reading';
import { checkPermission, staffMember, type Caller } from '../rights';
import { isOneOf, itemParts } from './items';

/** What a report is asked for. A filter that was not chosen is undefined. */
export interface Question {
  /** Days "yyyy-MM-dd", both included. */
  first: string;
  last: string;
  /** Undefined for all. */
  agenda?: string;
  agrupamento?: string;
  servico?: string[];
  /** Categories or items of the menu. */
  produto?: string[];
  cliente?: string;
  situacaoPagamento?: string;
  tipoLancamento?: string;
  categorias?: string[];
}

const body = read.record({
  agenda: read.id,
  filtros: read.listOf(read.text),
  mes: (value) => read.day(`${value}-01`)?.slice(0, 7),
  periodo: read.record({ inicio: read.day, termino: read.day }),
  agrupamento: read.text,
  servico: read.listOf(read.id),
  produto: read.listOf(read.id),
  cliente: read.id,
  situacaoPagamento: read.text,
  tipoLancamento: read.text,
  categorias: read.listOf(read.id),
});

/** A field keeps its last value after its filter was taken off: only what `filtros` names counts. */
export function questionOf(given: Data): Question {
  const { filtros = [], mes, periodo, agenda, agrupamento, ...values } = body(given);
  const byPeriod = filtros.includes('periodo') || !mes;
  const first = byPeriod ? periodo?.inicio : `${mes}-01`;
  const last = byPeriod ? periodo?.termino : lastDayOf(mes);
  if (!first || !last) throw new ErroNegocio('Informe o período!');
  const chosen = Object.entries(values).filter(([kind]) => filtros.includes(kind));
  return { first, last, agenda, agrupamento, ...Object.fromEntries(chosen) };
}

function lastDayOf(month: string): string {
  const [year, number] = month.split('-').map(Number);
  return new Date(Date.UTC(year, number, 0)).toISOString().slice(0, 10);
}

/** The caller, who may see what the whole establishment takes and spends. */
export function reportReader(e: string, caller: Caller): MembroEquipe {
  checkPermission(e, PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais, caller);
  return staffMember(e, caller);
}

/** Whether the member may know of what an agenda does; of the house's own with access to the reports. */
export function maySeeAgenda(member: MembroEquipe): (agenda: string | null | undefined) => boolean {
  const known = agendasDosRelatorios(member);
  const reports = pode(member, PermissoesProfissional.financeiroPodeVisualizarRelatoriosMensais);
  return (agenda) => (agenda ? !known || known.includes(agenda) : reports);
}

/** The day on which a line counts. What a package pays is no money, and always counts with its visit. */
export const countedDay =
  ({ agrupamento }: Question) =>
  ({ byPackage, paymentDay, serviceDay }: Line): string | null =>
    agrupamento === 'caixa' && !byPackage ? paymentDay : serviceDay;

/** The lines that a report about money sums up. */
export async function countedLines(
  question: Question,
  member: MembroEquipe,
  ledger: Ledger,
): Promise<Line[]> {
  const { first, last } = question;
  const maySee = maySeeAgenda(member);
  const dayOf = countedDay(question);
  const counted: Line[] = [];
  let before: string | undefined;
  await new Pace().each(await ledger.lines(first, last), (line) => {
    const day = dayOf(line);
    if (!day || day < first || day > last || !maySee(line.agenda)) return;
    if (!isAsked(line, question, ledger)) return;
    // A year has 100,000 lines: only those of orders are copied.
    const isOrder = line.tipo === 'pedido';
    counted.push(isOrder ? ofOrder(line, line.id !== before, question, ledger) : line);
    before = line.id;
  });
  return counted;
}

/**
 * An order brings more than the products which were asked for, and its first line may be of another month, or not asked
 * for.
 */
function ofOrder(line: Line, first: boolean, { produto: products }: Question, ledger: Ledger) {
  if (!products) return { ...line, first };
  const parts = itemParts({ ...line, products }, ledger);
  return { ...line, first, products, cents: somarCentavos(parts.map(({ cents }) => cents)) };
}

function isAsked(line: Line, question: Question, { accounts }: Ledger): boolean {
  const { agenda, servico, produto, cliente, situacaoPagamento } = question;
  const order = produto && accounts.orders.get(line.id);
  return (
    (!agenda || line.agenda === agenda) &&
    (!cliente || line.client === cliente) &&
    (!situacaoPagamento || line.situation === situacaoPagamento) &&
    ((!servico && !produto) ||
      (!!line.service && !!servico?.includes(line.service)) ||
      (!!order && holdsProduct(order, produto)))
  );
}

/** Whether something of the order is one of these categories or items of the menu. */
export const holdsProduct = ({ itens = {} }: Order, products: string[]): boolean =>
  Object.values(itens).some((item) => isOneOf(item, products));
