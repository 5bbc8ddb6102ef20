/*
 * Maps the billing calls to the functions that answer them, and draws the pictures for Pix and
 * boleto. The POST routes pass the establishment in `e` through `documentId` and leave the rest to
 * the imported functions. The GET routes answer with SVG made here, without reading the database.
 */
import { Content, type Route } from '../../wire/rest';
import { documentId } from '../call';
import { cancelPayment, payInvoices } from './invoice-payments';
import { administrator, invoicesOf } from './invoices';

/** What establishments owe the platform, and how they pay it. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: '/financeiro/faturas',
    answer(call) {
      const e = documentId(call.body['e']);
      // Called for its exception; `invoicesOf` checks no roles itself.
      administrator(e, call);
      return invoicesOf(e, call.db);
    },
  },
  {
    method: 'POST',
    path: '/financeiro/faturas/pagamento',
    answer: (call) => payInvoices(documentId(call.body['e']), call.body['pagamento'], call),
  },
  {
    method: 'POST',
    path: '/financeiro/cancelar/transacao',
    answer: (call) => cancelPayment(documentId(call.body['e']), call.body['transacao'], call),
  },
  {
    method: 'GET',
    path: '/financeiro/pix/:id',
    open: true,
    answer: ({ path }) => new Content('image/svg+xml', pixPicture(path['id'])),
  },
  {
    method: 'GET',
    path: '/financeiro/boleto/:id',
    open: true,
    answer: () => new Content('image/svg+xml', BOLETO),
  },
];

const SIZE = 25;

/** Looks like the code that a bank's app reads; the demonstration takes no money. */
function pixPicture(id: string): string {
  // Folds the id into an unsigned 32-bit seed, so the same id gives the same picture: "a" yields 7
  // * 31 + 97 = 314. The id's text does not enter the markup.
  let seed = [...id].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) >>> 0, 7);
  const cells: string[] = [];
  const corner = (x: number, y: number) =>
    [
      [0, 0],
      [SIZE - 7, 0],
      [0, SIZE - 7],
    ].some(([left, top]) => x >= left && x < left + 7 && y >= top && y < top + 7);
  for (let y = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++) {
      seed = (seed * 1103515245 + 12345) >>> 0;
      // Cells under the eyes must stay out: under the even-odd rule an overlapping square would
      // invert that part of the eye.
      if (!corner(x, y) && seed & 0x10000) cells.push(`M${x} ${y}h1v1h-1z`);
    }
  }
  const eye = (x: number, y: number) =>
    `M${x} ${y}h7v7h-7zM${x + 1} ${y + 1}v5h5v-5zM${x + 2} ${y + 2}h3v3h-3z`;
  const eyes = eye(0, 0) + eye(SIZE - 7, 0) + eye(0, SIZE - 7);
  // The view is 25 + 4 = 29 units wide on 290 pixels, so a cell measures 10 pixels and a margin of
  // two cells stays white.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 ${SIZE + 4} ${SIZE + 4}" width="290" height="290"><rect x="-2" y="-2" width="100%" height="100%" fill="#fff"/><path fill-rule="evenodd" d="${cells.join('')}${eyes}"/></svg>`;
}

const BOLETO =
  '<svg xmlns="http://www.w3.org/2000/svg" width="640" height="220"><rect width="100%" height="100%" fill="#fff"/><text x="24" y="48" font-family="sans-serif" font-size="22">Boleto de demonstração</text><text x="24" y="84" font-family="sans-serif" font-size="15">Este documento não cobra nada de ninguém.</text></svg>';
