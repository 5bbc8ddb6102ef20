import { isDeepStrictEqual } from 'node:util';
import { TipoNotificacao } from '../../../src/app/core/enums/notificacao';
import { SituacoesPedido } from '../../../src/app/core/enums/pedido';
import { foiCancelado } from '../../../src/app/scheduling/cancelamento.rules';
import { idOf } from '../../documents/path';
import type { Change, Data, Documents } from '../../types';
import { isForClient, type Notice, unseen } from '../notifications';
import { isPending } from '../finance/records';
import { booking, ofBooking, ofOrder, order, owed, packageEntry, personOf } from './about';

/** Notices stay true until somebody reads them: those that nobody has seen go when their record has changed. */

type Saying = (stored: Data) => unknown;

interface Said {
  /** What each message to the client says, or takes for granted. */
  always: Saying;
  /** What only these kinds say. */
  kinds?: Partial<Record<TipoNotificacao, Saying>>;
}

const isCancelledOrder: Saying = ({ situacao }) => situacao === SituacoesPedido.Cancelado;

/** By the collection of the record. */
const SAID: Record<string, Said> = {
  agendamentos: {
    always: (stored) => {
      const one = booking(stored);
      const person = personOf(ofBooking(one));
      // Of a cancelled one the client knows the last time that it had before.
      return foiCancelado(stored) ? [person] : [person, one.data, one.inicio];
    },
    kinds: {
      [TipoNotificacao.SituacaoAgendamento]: ({ situacao }) => situacao,
      [TipoNotificacao.LembretePagamentoAgendamento]: (stored) =>
        owed({ ...booking(stored), id: '' }) > 0,
      [TipoNotificacao.NovoAgendamento]: foiCancelado,
    },
  },
  'restaurante/pedidos/realizados': {
    always: (stored) => [personOf(ofOrder(order(stored))), isCancelledOrder(stored)],
    kinds: {
      [TipoNotificacao.SituacaoPedido]: ({ situacao }) => situacao,
      [TipoNotificacao.AvisoRetiradaPedido]: (stored) => {
        const { data, horario, dataPrevisaoEntrega, situacao } = order(stored);
        return [dataPrevisaoEntrega ?? [data, horario], situacao === SituacoesPedido.Confirmado];
      },
      // Nobody is called to an order that others have seen to.
      [TipoNotificacao.NovoPedido]: (stored) =>
        isCancelledOrder(stored) || stored['situacao'] === SituacoesPedido.Realizado,
    },
  },
  'restaurante/pedidos/andamento': { always: ({ dataCadastro }) => dataCadastro },
  lancamentos: {
    always: (stored) => {
      const { cliente, quitado, ...one } = packageEntry(stored);
      return [cliente, isPending(one) && !quitado];
    },
  },
};

export const SOURCES = Object.keys(SAID);

export function outdated(e: string, source: string, changes: Change[], db: Documents): Notice[] {
  const { always, kinds = {} } = SAID[source];
  const now = new Date();
  return changes.flatMap(({ path, before, after }) => {
    if (!before) return source === 'agendamentos' ? invitations(e, after!, db) : [];
    const changed = (says: Saying) => !after || !isDeepStrictEqual(says(before), says(after));
    const all = changed(always);
    const some = Object.entries(kinds).flatMap(([kind, says]) => (changed(says) ? kind : []));
    if (!all && !some.length) return [];
    return unseen(e, { id: idOf(path) }, db).filter(
      ([, { tipo, dataValidade }]) =>
        (some.includes(tipo) || (all && isForClient(tipo))) &&
        // What is over is history.
        !(dataValidade && dataValidade <= now),
    );
  });
}

/** Who has booked the same again needs no invitation to do so. */
function invitations(e: string, stored: Data, db: Documents): Notice[] {
  const { usuario, servicos = [] } = booking(stored);
  if (!usuario) return [];
  return unseen(e, { usuario }, db).filter(([, { tipo, info }]) => {
    if (tipo !== TipoNotificacao.AvisoRetornoServico) return false;
    const last = booking(db.get(`/estabelecimentos/${e}/agendamentos/${info['id']}`));
    return last.servicos?.some((one) => servicos.includes(one));
  });
}
