/*
 * Issues and cancels demonstration invoices for the payments of a restaurant's orders. An invoice
 * is a document of its own, and each payment it covers holds the invoice's id in nfce; that link
 * blocks a second invoice and is what cancelling searches by. Both functions check the permission
 * before they read settings, payments or invoices. They write the invoice and its payments in one
 * commit, so neither can point to a state the other doesn't have.
 */
import { TipoDoc } from '../../../src/app/core/enums/estabelecimento';
import { SituacaoNota } from '../../../src/app/core/enums/nfce';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import { somarReais } from '../../../src/app/core/format/money';
import { formatarValor } from '../../../src/app/core/format/numbers';
import type { Data, Write } from '../../types';
import { documentId, ErroNegocio, type Call } from '../call';
import * as read from '../reading';
import { checkPermission } from '../rights';
import { ordersOf, paymentsOf } from './settings';

const invoicesOf = (e: string) => `/estabelecimentos/${e}/restaurante/pedidos/nfces`;
const settings = read.record({ focusNFe: read.record({ tokenProducao: read.text }) });
const payment = read.record({ valor: read.number(), nfce: read.id });
const buyer = read.record({ tipo: read.text, numero: read.text, nome: read.text });

/** Tax invoices of what consumers paid. Here every one is accepted at once: no tax authority is asked. */
export async function emitirNfce(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const e = documentId(params['e']);
  checkPermission(e, PermissoesProfissional.restaurantesTelaNFCe, call);
  // The token only has to be filled in; nothing below uses its value.
  if (!settings(db.get(`/estabelecimentos/${e}/restaurante/nfce`)).focusNFe?.tokenProducao) {
    throw new ErroNegocio('Preencha primeiro as configurações para a emissão de NFC-e!');
  }
  const given = Array.isArray(params['pagamentos']) ? params['pagamentos'] : [];
  // An entry may be a bare id or an object with an id. The Set drops repeats, so 'a' together with
  // { id: 'a' } is one payment and its money is summed once.
  const ids = [...new Set(given.map((one) => documentId((one as Data | null)?.['id'] ?? one)))];
  const paid = ids.map((id) => ({ id, data: db.get(`${paymentsOf(e)}/${id}`) }));
  // One id without a stored payment refuses the whole selection, just as an empty one does.
  if (!paid.length || paid.some(({ data }) => !data)) {
    throw new ErroNegocio('Selecione os pagamentos para a emissão da NFC-e!');
  }
  if (paid.some(({ data }) => payment(data).nfce)) {
    throw new ErroNegocio('A NFC-e destes pagamentos já foi emitida!');
  }
  const id = db.newId();
  // Cancelled invoices count too, since cancelling updates the document and leaves it in place:
  // after four invoices, one of them cancelled, the next number is 5.
  const numero = db.count(invoicesOf(e)) + 1;
  // The total comes from the stored payments; amounts in the request are not looked at.
  const valor = formatarValor(somarReais(paid.map(({ data }) => payment(data).valor)), 'valor');
  const info = {
    numero,
    serie: 1,
    mensagemSefaz: 'Autorizado o uso da NF-e (demonstração)',
    htmlDanfe: `<!doctype html><meta charset="utf-8"><title>NFC-e ${numero}</title><h1>NFC-e nº ${numero}</h1><p>Total R$ ${valor}</p>${buyerLine(params['doc'])}<p>Documento de demonstração, sem valor fiscal.</p>`,
  };
  await db.commit([
    {
      set: `${invoicesOf(e)}/${id}`,
      value: { id, data: new Date(), situacao: SituacaoNota.Autorizada, info },
    },
    ...paid.map((one) => ({ update: `${paymentsOf(e)}/${one.id}`, value: { nfce: id } })),
  ]);
}

export async function cancelarNfce(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const e = documentId(params['e']);
  checkPermission(e, PermissoesProfissional.restaurantesTelaNFCe, call);
  const id = documentId(params['id']);
  const path = `${invoicesOf(e)}/${id}`;
  // Trimmed before it is measured, so spaces can't fill up the 15 characters; a missing text
  // counts as empty and is refused.
  const justificativa = read.text(params['justificativa'])?.trim() ?? '';
  if (justificativa.length < 15 || justificativa.length > 255) {
    throw new ErroNegocio('A justificativa do cancelamento deve ter entre 15 a 255 caractéres!');
  }
  // An id without an invoice is refused here as well, and so is a second cancellation.
  if (db.get(path)?.['situacao'] !== SituacaoNota.Autorizada) {
    throw new ErroNegocio('Somente uma NFC-e autorizada pode ser cancelada!');
  }
  const value = { situacao: SituacaoNota.Cancelada, justificativa };
  await db.commit([
    { update: path, value },
    // The sale still needs an invoice, such as one with the right document. Money of an order that is gone leaves the cash.
    ...db.entries(paymentsOf(e), ['nfce', '==', id]).map(([paid, { pedido }]): Write => {
      const path = `${paymentsOf(e)}/${paid}`;
      // With nfce back at null, emitirNfce accepts the payment again.
      return db.get(`${ordersOf(e)}/${pedido}`)
        ? { update: path, value: { nfce: null } }
        : { delete: path };
    }),
  ]);
}

/** Without a kind of document there is none, whatever else is given. */
function buyerLine(doc: unknown): string {
  const { tipo, numero, nome } = buyer(doc);
  if (!numero || (tipo !== TipoDoc.CPF && tipo !== TipoDoc.CNPJ)) return '';
  // Without a name no comma is left behind the number.
  const text = [`${tipo} ${numero}`, nome].filter(Boolean).join(', ');
  // The name is free text that ends up in HTML: "<" becomes "&#60;" and is shown instead of being
  // read as a tag.
  return `<p>Consumidor: ${text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)}</p>`;
}
