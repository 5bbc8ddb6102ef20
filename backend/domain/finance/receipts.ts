/*
 * Serves the receipt of a settled entry as an SVG picture. The entry, its establishment and the
 * receipt settings are read first, then the total is worked out and split among the records that
 * were paid. All of this becomes a flat list of lines, which is finally drawn at a fixed width,
 * once or twice. Amounts are whole cents until they are formatted, so that the lines add up to the
 * total.
 */
import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { centavos, ratear, reais } from '../../../src/app/core/format/money';
import { formatarValor } from '../../../src/app/core/format/numbers';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import type { Condition, Data, Documents } from '../../types';
import { Content, type Route } from '../../wire/rest';
import { ErroNegocio } from '../call';
import { clockOf, type Clock } from '../clock';
import * as read from '../reading';
import { Names } from '../reports/names';
import { booking, collectionOf, entry, order, type Entry } from './records';

export const routes: Route[] = [
  {
    // The address is shared with clients: whoever has it sees this receipt, and nothing else.
    method: 'GET',
    path: '/recibos/:e/:id',
    open: true,
    async answer({ path: { e, id }, db, files }) {
      const { lines, icon, copies } = receipt(e, id, db);
      // A picture loads no other: it must hold the icon itself.
      const embedded = icon ? await files.embed(icon) : null;
      return new Content('image/svg+xml', draw(lines, embedded, copies));
    },
  },
];

const picture = read.record({ url: read.text });
const establishment = read.record({
  nome: read.text,
  endereco: read.text,
  icone: picture,
  funcionalidades: read.listOf(read.text),
});
const settings = read.record({
  icone: picture,
  dataProximoPagamento: read.flag,
  imprimeDuasVias: read.flag,
  cabecalho: read.text,
  rodape: read.text,
});

/**
 * `entry` yields no id, so the functions below take it separately where they need it.
 */
type Paid = Omit<Entry, 'id'>;

interface Line {
  /** At the left, and at the right edge. */
  text: string;
  amount?: string;
  /**
   * Bold letters are wider, so `wrap` puts fewer of them in a row.
   */
  strong?: boolean;
}

function receipt(e: string, id: string, db: Documents) {
  const path = `/estabelecimentos/${e}`;
  const shop = establishment(db.get(path));
  const stored = db.get(`${path}/lancamentos/${id}`);
  const entryOf = entry(stored);
  const { quitado, agendamentos = [], cliente, valores = {}, descricao, itemExtra } = entryOf;
  // One refusal for three cases: the feature is off, the entry is not settled, or it names no
  // visit. `totalOf` relies on `quitado`, which the settlement triggers set only once the rest
  // paid through other entries has come too.
  if (
    !shop.funcionalidades?.includes(Funcionalidades.financeiroReciboPagamentoClientes) ||
    !quitado ||
    !agendamentos.length
  ) {
    throw new ErroNegocio('Este recibo não existe!');
  }
  const clock = clockOf(db.get(path));
  const config = settings(db.get(`${path}/config/reciboPagamentoClientes`));
  const client = cliente && read.named(db.get(`${path}/clientes/${cliente}`)).nome;
  const next =
    config.dataProximoPagamento && cliente
      ? nextPayment(path, cliente, entryOf.dataSituacaoPagamento, db)
      : undefined;
  const total = totalOf(e, id, entryOf, db);
  // From top to bottom as on the paper. `wrap` gives no rows for undefined, which is how an absent
  // client, heading, next payment or footer drops out without leaving a gap.
  const lines: Line[] = [
    ...wrap(shop.nome, true),
    ...wrap(config.cabecalho ?? shop.endereco),
    RULE,
    { text: 'Recibo de pagamento', strong: true },
    ...wrap(client && `Cliente: ${client}`),
    ...wrap(`Data: ${clock.read(entryOf.dataSituacaoPagamento, 'dd/MM/yyyy HH:mm')}`),
    ...wrap(`Forma de pagamento: ${entryOf.situacaoPagamento}`),
    RULE,
    // What was sold by itself: along with a visit, or visits in advance.
    ...wrap(Object.keys(valores).length ? undefined : descricao),
    ...(itemExtra && descricao ? [] : paidFor(entryOf, total)).flatMap(({ id, cents }) =>
      paidLines(e, id, cents, clock, db),
    ),
    RULE,
    { text: 'Total', amount: money(total), strong: true },
    ...wrap(next && `Próximo pagamento: ${clock.read(next, 'dd/MM/yyyy')}`),
    ...wrap(config.rodape),
  ];
  const printed = shop.funcionalidades.includes(
    Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
  );
  // The icon chosen for receipts goes before the establishment's own.
  return {
    lines,
    icon: config.icone?.url ?? shop.icone?.url,
    copies: printed && config.imprimeDuasVias ? 2 : 1,
  };
}

/** When the client pays next, of what was open after this payment. */
function nextPayment(path: string, client: string, paid: Date | undefined, db: Documents) {
  // A record without a readable date is left out, as it could not be sorted or shown.
  const open = (collection: string, person: string, time: string, ...more: Condition[]) =>
    db
      .list<Data>(
        `${path}/${collection}`,
        [person, '==', client],
        ['situacaoPagamento', '==', SituacoesPagamento.Pendente],
        ['valor', '>', 0],
        ...more,
      )
      .flatMap((record) => read.date(record[time]) ?? []);
  const sales = [TipoLancamento.Entrada, TipoLancamento.Pacote];
  // Debts dated before this payment, or at the same moment, are not announced as next. With none
  // left the result is undefined and the line is omitted.
  return [
    ...open('agendamentos', 'usuario', 'dataHoraInicio', ['cobrado', '==', true]),
    ...open('lancamentos', 'cliente', 'dataLancamento', ['tipo', 'in', sales]),
  ]
    .filter((date) => !paid || date > paid)
    .sort((a, b) => a.getTime() - b.getTime())
    .at(0);
}

/** In cents, with what came later: only an instalment that paid visits as well has a receipt of its own. */
function totalOf(e: string, id: string, { valor, valorPago, valorPendente }: Paid, db: Documents) {
  // A `valorPago` of 0 must stay 0 and not fall back to `valor`: with 0 paid and 45 pending of 50,
  // the total is 45, not 95.
  const paid = centavos(valorPago ?? valor);
  if (!valorPendente) return paid;
  const later = read.all(db, collectionOf(e, 'lancamento'), entry, [
    'lancamentos',
    'array-contains',
    id,
  ]);
  const hasReceipt = later.some(({ agendamentos }) => agendamentos?.length);
  // With 20 paid, 30 pending and a later entry that also paid a visit, this receipt shows 20. A
  // package with 33.34 paid and 66.66 pending shows 100. When nothing was paid at first, the rest
  // is counted regardless, or the total would be 0.
  return paid && hasReceipt ? paid : paid + centavos(valorPendente);
}

/** The records that were paid, with their part of the total: what they were to get may have been paid in part. */
function paidFor({ agendamentos = [], valores = {} }: Paid, total: number) {
  const shares = Object.entries(valores);
  const weights = shares.map(([, share]) => centavos(share));
  // The stored shares serve only as weights. A total of 20,00 over shares of 30 and 20 gives 12,00
  // and 8,00; 10,00 over three shares of 3,34 gives 3,33, 3,34 and 3,33.
  const parts = ratear(total, weights);
  const cents = new Map(shares.map(([id], i) => [id, parts[i]]));
  // Visits come first, and an id found in both places appears once. A visit without a share keeps
  // `cents` undefined, which is not the same as 0.
  return [...new Set([...agendamentos, ...cents.keys()])].map((id) => ({
    id,
    cents: cents.get(id),
  }));
}

/** When it was, with its amount, and below it what it was. */
function paidLines(
  e: string,
  id: string,
  cents: number | undefined,
  clock: Clock,
  db: Documents,
): Line[] {
  // An id does not tell its collection, so bookings, entries and orders are tried in turn and the
  // first hit wins. A record that is gone still gets its line, as `Outros`, so that the amounts
  // add up.
  const stored = (kind: TipoRegistro) => db.get(`${collectionOf(e, kind)}/${id}`);
  // Only an unknown share hides the amount; a share of 0 is shown.
  const line = (text: string, what?: string) => [
    { text, ...(cents !== undefined && { amount: money(cents) }) },
    ...wrap(what),
  ];
  const visit = stored('agendamento');
  if (visit) {
    const { dataHoraInicio, servicos = [] } = booking(visit);
    return line(
      clock.read(dataHoraInicio, 'dd/MM/yyyy HH:mm'),
      new Names(e, db).list('servicos', servicos),
    );
  }
  const other = stored('lancamento');
  if (other) {
    const { dataLancamento, descricao } = entry(other);
    return line(clock.read(dataLancamento, 'dd/MM/yyyy HH:mm'), descricao);
  }
  const ordered = stored('pedido');
  return line(ordered ? `Pedido: ${order(ordered).numero ?? ''}` : 'Outros');
}

const money = (cents: number) => `R$ ${formatarValor(reais(cents), 'valor')}`;

/**
 * `draw` recognises a rule by identity, so this very object must be put into the list; a copy
 * would be drawn as an empty text.
 */
const RULE: Line = { text: '' };
const WIDTH = 380;

/** As many lines as the paper's width asks for; those that were typed stay. */
function wrap(text: string | undefined, strong?: boolean): Line[] {
  const letters = strong ? 34 : 40;
  const lines = (text ?? '').split('\n').flatMap((typed) => {
    const rows: string[] = [];
    // A word longer than a row is cut into pieces: 50 letters become 40 and 10. Runs of spaces
    // shrink to one, and a blank typed line gives no row.
    for (const word of typed.match(new RegExp(`\\S{1,${letters}}`, 'g')) ?? []) {
      const last = rows.at(-1);
      if (last !== undefined && `${last} ${word}`.length <= letters) {
        rows[rows.length - 1] += ` ${word}`;
      } else rows.push(word);
    }
    return rows;
  });
  return lines.map((line) => ({ text: line, strong }));
}

function draw(lines: Line[], icon: string | null, copies: number): string {
  const STEP = 26;
  const ICON = 72;
  const top = icon ? ICON + 16 : 0;
  // Baselines start two steps below `top`, and one step stays free under the last. Ten lines
  // without an icon put the last baseline at 286 in a height of 312.
  const height = top + STEP * (lines.length + 2);
  const rows = lines.map((line, i) => {
    const y = top + STEP * (i + 2);
    if (line === RULE) {
      return `<path d="M24 ${y - 8}H${WIDTH - 24}" stroke="#c4c8cf" stroke-dasharray="4 4"/>`;
    }
    const weight = line.strong ? ' font-weight="600"' : '';
    const amount = line.amount
      ? `<text x="${WIDTH - 24}" y="${y}" text-anchor="end"${weight}>${escape(line.amount)}</text>`
      : '';
    return `<text x="24" y="${y}"${weight}>${escape(line.text)}</text>${amount}`;
  });
  if (icon) rows.push(`<image x="24" y="24" width="${ICON}" height="${ICON}" href="${icon}"/>`);
  // The second copy repeats the group `via`, moved down by one height, so the id and the reference
  // must match. The white ground spans both copies.
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${height * copies}" ` +
    `width="${WIDTH}" height="${height * copies}" font-family="system-ui, sans-serif" ` +
    `font-size="15" fill="#20242b"><rect width="100%" height="100%" fill="#fff"/>` +
    `<g id="via">${rows.join('')}</g>` +
    (copies > 1 ? `<use href="#via" y="${height}"/>` : '') +
    '</svg>'
  );
}

/** A sign that nobody sees, such as one pasted along with a name, would leave the whole picture blank. */
const escape = (text: string) =>
  text.replace(/\p{Cc}/gu, '').replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
