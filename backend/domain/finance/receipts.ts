import { Funcionalidades } from '../../../src/app/core/enums/estabelecimento';
import { centavos } from '../../../src/app/core/format/money';
import { formatarValor } from '../../../src/app/core/format/numbers';
import type { Documents } from '../../types';
import { Content, type Route } from '../../wire/rest';
import { ErroNegocio } from '../call';
import { clockOf, type Clock } from '../clock';
import * as read from '../reading';
import { booking, entry } from './records';

export const routes: Route[] = [
  {
    // The address is shared with clients: whoever has it sees this receipt, and nothing else.
    method: 'GET',
    path: '/recibos/:e/:id',
    open: true,
    answer: ({ path: { e, id }, db }) => new Content('image/svg+xml', draw(receipt(e, id, db))),
  },
];

const establishment = read.record({
  nome: read.text,
  endereco: read.text,
  funcionalidades: read.listOf(read.text),
});
const settings = read.record({ cabecalho: read.text, rodape: read.text });
const named = read.record({ nome: read.text });

interface Line {
  /** At the left, and at the right edge. */
  text: string;
  amount?: string;
  strong?: boolean;
}

function receipt(e: string, id: string, db: Documents): Line[] {
  const path = `/estabelecimentos/${e}`;
  const shop = establishment(db.get(path));
  const stored = db.get(`${path}/lancamentos/${id}`);
  const entryOf = entry(stored);
  const { quitado, agendamentos = [], cliente, valores = {} } = entryOf;
  if (
    !shop.funcionalidades?.includes(Funcionalidades.financeiroReciboPagamentoClientes) ||
    !quitado ||
    !agendamentos.length
  ) {
    throw new ErroNegocio('Este recibo não existe!');
  }
  const clock = clockOf(db.get(path));
  const { cabecalho, rodape } = settings(db.get(`${path}/config/reciboPagamentoClientes`));
  const client = cliente && named(db.get(`${path}/clientes/${cliente}`)).nome;
  return [
    { text: shop.nome ?? '', strong: true },
    ...wrap(cabecalho ?? shop.endereco),
    RULE,
    { text: 'Recibo de pagamento', strong: true },
    ...wrap(client && `Cliente: ${client}`),
    ...wrap(`Data: ${clock.read(entryOf.dataSituacaoPagamento, 'dd/MM/yyyy HH:mm')}`),
    ...wrap(`Forma de pagamento: ${entryOf.situacaoPagamento}`),
    RULE,
    ...agendamentos.flatMap((visit) => visitLines(path, visit, valores[visit], clock, db)),
    RULE,
    { text: 'Total', amount: money(entryOf.valorPago ?? entryOf.valor), strong: true },
    ...wrap(rodape),
  ];
}

function visitLines(
  path: string,
  id: string,
  amount: number | undefined,
  clock: Clock,
  db: Documents,
): Line[] {
  const { dataHoraInicio, servicos = [] } = booking(db.get(`${path}/agendamentos/${id}`));
  const services = servicos.map((one) => named(db.get(`${path}/servicos/${one}`)).nome);
  return [
    {
      text: clock.read(dataHoraInicio, 'dd/MM/yyyy HH:mm'),
      ...(amount !== undefined && { amount: money(amount) }),
    },
    ...wrap(services.filter(Boolean).join(', ')),
  ];
}

const money = (value: number | undefined) => `R$ ${formatarValor(centavos(value) / 100, 'valor')}`;

const RULE: Line = { text: '' };
const WIDTH = 380;
const LETTERS = 40;

/** As many lines as the paper's width asks for. */
function wrap(text: string | undefined): Line[] {
  const lines: string[] = [];
  for (const word of (text ?? '').split(/\s+/).filter(Boolean)) {
    const last = lines.at(-1);
    if (last !== undefined && `${last} ${word}`.length <= LETTERS)
      lines[lines.length - 1] += ` ${word}`;
    else lines.push(word.slice(0, LETTERS));
  }
  return lines.map((line) => ({ text: line }));
}

function draw(lines: Line[]): string {
  const STEP = 26;
  const height = STEP * (lines.length + 2);
  const rows = lines.map((line, i) => {
    const y = STEP * (i + 2);
    if (line === RULE) {
      return `<path d="M24 ${y - 8}H${WIDTH - 24}" stroke="#c4c8cf" stroke-dasharray="4 4"/>`;
    }
    const weight = line.strong ? ' font-weight="600"' : '';
    const amount = line.amount
      ? `<text x="${WIDTH - 24}" y="${y}" text-anchor="end"${weight}>${escape(line.amount)}</text>`
      : '';
    return `<text x="24" y="${y}"${weight}>${escape(line.text)}</text>${amount}`;
  });
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${height}" width="${WIDTH}" ` +
    `height="${height}" font-family="system-ui, sans-serif" font-size="15" fill="#20242b">` +
    `<rect width="100%" height="100%" fill="#fff"/>${rows.join('')}</svg>`
  );
}

const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);
