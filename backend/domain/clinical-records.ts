/*
 * Answers which records a client has, month by month, and keeps a flag on bookings in step with
 * the records written about them. Both GET routes first pass checkReader and then hand their
 * collection and date field to byMonth, which returns ids and counts, not the records. The trigger
 * works on its own, from changes to the records.
 */
import type { MesRegistros, RegistrosPorMes } from '../../src/app/clients/registros-por-mes.rules';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import { idOf } from '../documents/path';
import type { Condition } from '../types';
import type { RestCall, Route } from '../wire/rest';
import { clockOf } from './clock';
import { groupBy } from './lists';
import { on } from './on';
import * as read from './reading';
import { callerProfile, staffProfile } from './rights';

/** What was done for clients, counted by month, and the mark on the bookings that have a record. */
export const routes: Route[] = [
  {
    method: 'GET',
    path: '/prontuarios/:e/:cliente/:token',
    answer(call) {
      const { e, cliente } = call.path;
      checkReader(call, Funcionalidades.mostrarProntuariosCliente);
      const collection = `/estabelecimentos/${e}/prontuariosAtendimento`;
      return byMonth('prontuarios', collection, 'data', call, ['cliente', '==', cliente]);
    },
  },
  {
    method: 'GET',
    path: '/avaliacoes/:e/:cliente/:token',
    answer(call) {
      const { e, cliente } = call.path;
      checkReader(call, Funcionalidades.mostrarAvaliacoesCliente);
      const collection = `/estabelecimentos/${e}/clientes/${cliente}/avaliacoes`;
      return byMonth('avaliacoes', collection, 'dataAvaliacao', call);
    },
  },
];

export const triggers = [
  on('/estabelecimentos/{e}/prontuariosAtendimento', ({ e }, changes, db) =>
    changes.flatMap(({ path, after }) => {
      // A record has the same id as its booking, so the last part of its path is enough to find
      // the booking.
      const booking = `/estabelecimentos/${e}/agendamentos/${idOf(path)}`;
      // A deleted record arrives with a null "after", which sets the flag back to false.
      const value = { prontuarioAtendimento: after !== null };
      // The booking may be gone or never have existed; then nothing is written.
      return db.get(booking) ? [{ update: booking, value }] : [];
    }),
  ),
];

/** Clients see what is theirs where the establishment shows it. */
function checkReader({ path: { e, cliente }, db, session }: RestCall, feature: Funcionalidades) {
  const own = callerProfile({ db, session }) === cliente;
  const { funcionalidades } = db.get<Partial<Estabelecimento>>(`/estabelecimentos/${e}`) ?? {};
  // Being the client is not enough: the feature must also be listed by the establishment. Whoever
  // fails either test has to pass as staff.
  if (!own || !funcionalidades?.includes(feature)) staffProfile(e, { db, session });
}

/** The newest first. */
function byMonth(
  kind: 'prontuarios' | 'avaliacoes',
  collection: string,
  field: string,
  { path: { e }, db }: RestCall,
  ...conditions: Condition[]
): RegistrosPorMes {
  const clock = clockOf(db.get(`/estabelecimentos/${e}`));
  const records = db
    .entries(collection, ...conditions)
    .map(([id, stored]) => ({ id, moment: read.date(stored[field]) }))
    .sort((a, b) => Number(b.moment) - Number(a.moment));
  // Months follow the establishment's zone: 01:00 UTC on 1 March still counts as February three
  // hours west. Records without a readable date share the month "".
  const months = groupBy(records, ({ moment }) => clock.read(moment, 'yyyy-MM'));
  const meses = [...months].map(([mes, ofMonth]): MesRegistros => ({
    mes,
    quantidade: ofMonth.length,
    [kind]: ofMonth.map(({ id }) => id),
  }));
  return { quantidade: records.length, meses };
}
