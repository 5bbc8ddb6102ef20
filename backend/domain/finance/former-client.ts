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
import { booking, collectionOf, isPending } from './records';
import { payersOf } from './settlement';

const proofOf = (visit: Data) => (visit['pgto'] as Pagamento | undefined)?.comprovante;

/**
 * A proof of payment shows the bank of who has sent it. When his visit is given to somebody else it stays with him, in the
 * entry that says what he has paid; one that nobody has accepted goes.
 */
export function keepProof(
  e: string,
  { id, before, after }: { id: string; before: Data; after: Data },
  db: Documents,
): Write[] {
  const [old, now] = [before, after].map(booking);
  const pgto = after['pgto'] as Pagamento | undefined;
  const file = (visit: Data) => (proofOf(visit)?.arquivo as Data | undefined)?.['id'];
  if (old.usuario === now.usuario || !file(after) || file(after) !== file(before)) return [];

  const visit = `${collectionOf(e, 'agendamento')}/${id}`;
  if (comprovanteAguardando(pgto)) {
    const seen = noticesSeen(e, id, TipoNotificacao.NovoComprovantePagamento, db);
    return [{ update: visit, value: { pgto: undefined } }, ...seen];
  }
  const { formaPagamento } = pgto!;
  const withoutProof = { update: visit, value: { pgto: { formaPagamento } } };
  const payers = [...payersOf(e, [id], db).values()].filter(({ valores }) => valores?.[id]);
  const paid = payers.find((one) => !isPending(one) && !one.pgto?.comprovante);
  if (paid) {
    return [
      withoutProof,
      { update: `${collectionOf(e, 'lancamento')}/${paid.id}`, value: { pgto } },
    ];
  }
  const valor = valorSemCashback(old);
  if (payers.length || old.pacote || !centavos(valor)) return [withoutProof];

  const entry = `${id}-comprovante-${db.newId()}`;
  const { dataSituacaoPagamento = new Date(), situacaoPagamento } = old;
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
