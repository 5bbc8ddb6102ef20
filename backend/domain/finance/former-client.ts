/*
 * Works out what to write when a visit or an order passes to another client while it still carries
 * the proof of payment of the first. An edit matters only if the client differs and the file is
 * the same as before, so a newly sent proof is left alone. A proof that is still waiting is
 * dropped along with its notices; one already dealt with moves to the entry or payment behind the
 * record. The functions only return the writes, and the caller has to commit them.
 */
import { centavos } from '../../../src/app/core/format/money';
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { comprovanteAguardando } from '../../../src/app/finance/comprovante.rules';
import { datarLancamento } from '../../../src/app/finance/lancamento.rules';
import type { Pagamento } from '../../../src/app/finance/pagamento.model';
import { valorSemCashback } from '../../../src/app/scheduling/valores-agendamento.rules';
import type { Data, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { noticesSeen } from '../notifications';
import { paymentsOf } from '../restaurant/settings';
import { booking, collectionOf, isPending } from './records';
import { payersOf } from './settlement';

const proofOf = (record: Data) => (record['pgto'] as Pagamento | undefined)?.comprovante;
const fileOf = (record: Data) => (proofOf(record)?.arquivo as Data | undefined)?.['id'];

interface Edited {
  id: string;
  before: Data;
  after: Data;
}

/** The record is somebody else's now, and still has the proof that it had before. */
const givenAway = ({ before, after }: Edited, client: 'usuario' | 'cliente'): boolean =>
  (before[client] ?? null) !== (after[client] ?? null) &&
  !!fileOf(after) &&
  fileOf(after) === fileOf(before);

const dropWaiting = (e: string, id: string, path: string, db: Documents): Write[] => [
  { update: path, value: { pgto: undefined } },
  ...noticesSeen(e, id, TipoNotificacao.NovoComprovantePagamento, db),
];

/**
 * A proof of payment shows the bank of who has sent it. When his visit is given to somebody else it stays with him, in the
 * entry that says what he has paid; one that nobody has accepted goes.
 */
export function keepProof(e: string, edited: Edited, db: Documents): Write[] {
  if (!givenAway(edited, 'usuario')) return [];
  const { id, before, after } = edited;
  // Client, amount and payment state are taken from before the edit, as the proof belongs to that
  // client.
  const old = booking(before);
  const pgto = after['pgto'] as Pagamento | undefined;
  const visit = `${collectionOf(e, 'agendamento')}/${id}`;
  if (comprovanteAguardando(pgto)) return dropWaiting(e, id, visit, db);
  // There is a pgto here, since givenAway has found a file in it. The visit keeps the form of
  // payment and loses the rest.
  const { formaPagamento } = pgto!;
  const withoutProof = { update: visit, value: { pgto: { formaPagamento } } };
  const payers = [...payersOf(e, [id], db).values()].filter(({ valores }) => valores?.[id]);
  // The proof goes to an entry that has been paid and has none yet, so that it never replaces
  // another proof.
  const paid = payers.find((one) => !isPending(one) && !one.pgto?.comprovante);
  if (paid) {
    return [
      withoutProof,
      { update: `${collectionOf(e, 'lancamento')}/${paid.id}`, value: { pgto } },
    ];
  }
  const valor = valorSemCashback(old);
  // Where entries already pay the visit, a package covers it or nothing was due beyond cashback, a
  // new entry would count money twice or stand for none.
  if (payers.length || old.pacote || !centavos(valor)) return [withoutProof];

  // The new id at the end keeps entries apart if the same visit is given away more than once.
  const entry = `${id}-comprovante-${db.newId()}`;
  const { dataSituacaoPagamento = new Date(), situacaoPagamento } = old;
  // The entry covers the whole visit in the name of the former client: for a visit of 80 without
  // cashback, valor and its only share are both 80. It is dated by when the visit was paid, or by
  // now if that is not known.
  const value = {
    id: entry,
    tipo: TipoLancamento.Entrada,
    cliente: old.usuario ?? null,
    itemExtra: false,
    usuario: proofOf(after)?.validacao?.usuario ?? null,
    dataCadastro: new Date(),
    dataLancamento: dataSituacaoPagamento,
    situacaoPagamento,
    dataSituacaoPagamento,
    valor,
    descricao: 'Pagamento de horários.',
    agendas: old.agendas ?? [],
    agendamentos: [id],
    valores: { [id]: valor },
    pgto,
  };
  const { region } = clockOf(db.get(`/estabelecimentos/${e}`));
  return [
    withoutProof,
    {
      set: `${collectionOf(e, 'lancamento')}/${entry}`,
      value: datarLancamento(value as never, region) as Data,
    },
  ];
}

/** That of an order stays with its payment, which only the staff sees. */
export function keepOrderProof(e: string, edited: Edited, db: Documents): Write[] {
  if (!givenAway(edited, 'cliente')) return [];
  const { id, after } = edited;
  const { formaPagamento, comprovante } = after['pgto'] as Pagamento;
  const order = `${collectionOf(e, 'pedido')}/${id}`;
  if (comprovanteAguardando({ comprovante })) return dropWaiting(e, id, order, db);
  // With several payments for the order, the last one listed gets the proof.
  const payment = db.entries(paymentsOf(e), ['pedido', '==', id]).at(-1);
  return [
    { update: order, value: { pgto: { formaPagamento } } },
    ...(payment ? [{ update: `${paymentsOf(e)}/${payment[0]}`, value: { comprovante } }] : []),
  ];
}
