/*
 * Answers two questions about bookings, those of a period and those of series that go on by
 * themselves, with rows ready to show. Both routes look up the staff member and hand over to the
 * same function, which picks the bookings inside one ledger, sorts them by start and turns each
 * into a row. The member's agendas limit the result twice: which bookings appear, and which of
 * their lines count towards the amount.
 */
import { reais, somarCentavos } from '../../../src/app/core/format/money';
import {
  agendasDosRelatorios,
  type MembroEquipe,
} from '../../../src/app/core/identity/equipe.rules';
import type { LinhaRelatorioAgendamentos } from '../../../src/app/scheduling/relatorio-agendamentos.model';
import type { Data, Documents } from '../../types';
import type { Route } from '../../wire/rest';
import { withLedger, type Ledger } from '../finance/ledger';
import { isPending, situationOf, type Booking } from '../finance/records';
import { Pace } from '../pace';
import { staffMember } from '../rights';
import { sortByMoment } from '../lists';
import { Names } from './names';
import { questionOf, type Question } from './question';

export const routes: Route[] = [
  {
    method: 'POST',
    path: '/agendamentos/mensal/:e/:token',
    async answer({ path: { e }, body, db, session }) {
      const member = staffMember(e, { db, session });
      // Numbers run over charged rows alone, in sorted order: charged, not charged, charged gives
      // 1, none, 2.
      let linha = 0;
      const registros = await rows(e, body, member, db);
      for (const row of registros) if (row.cobrado) row.linha = ++linha;
      return { registros };
    },
  },
  {
    // Of the series that go on by themselves.
    method: 'POST',
    path: '/agendamentos/continuos/:e/:token',
    async answer({ path: { e }, body, db, session }) {
      const member = staffMember(e, { db, session });
      const registros = await rows(e, body, member, db, true);
      return { registros: registros.map(({ cobrado, ...row }) => row) };
    },
  },
];

function rows(
  e: string,
  body: Data,
  member: MembroEquipe,
  db: Documents,
  continuous = false,
): Promise<LinhaRelatorioAgendamentos[]> {
  const question = questionOf(body);
  return withLedger(e, db, async (ledger) => {
    const { accounts } = ledger;
    // Taken from the whole of the bookings and not from the period, because the booking that
    // carries automatico may lie outside the days asked for. For the monthly route this is false
    // and the check below is skipped.
    const series = continuous && continuousSeries(accounts.bookings.values());
    const pace = new Pace();
    const asked: Booking[] = [];
    await pace.each(accounts.around('bookings', question.first, question.last), (booking) => {
      if (!isAsked(booking, question, member) || (series && !series.has(seriesOf(booking)))) return;
      asked.push(booking);
    });
    // Day and hour as one text, such as '2026-05-04 10:00', which sorts in order of time as long
    // as both are padded with zeros.
    const start = ({ data = '', inicio = '' }: Booking) => `${data} ${inicio}`;
    const names = new Names(e, db);
    const found: LinhaRelatorioAgendamentos[] = [];
    await pace.each(await sortByMoment(asked, start, pace), (booking) =>
      found.push(row(booking, ledger, names, question, member)),
    );
    return found;
  });
}

/**
 * Conditions that were not asked for let a booking pass; the others must all hold.
 */
function isAsked(booking: Booking, question: Question, member: MembroEquipe): boolean {
  const { data = '', agendas = [], servicos = [], usuario } = booking;
  const { first, last, agenda, servico, cliente, situacaoPagamento } = question;
  // Days are compared as text and both ends belong to the period. A booking without a date becomes
  // '' and falls before any first day.
  if (data < first || data > last) return false;
  // No list means no limit. With one, an agenda that was asked for must itself be in it: a member
  // of 'a' who asks for 'b' does not get a visit of 'a' and 'b'. Without such a question one
  // shared agenda is enough, and a visit without agendas stays hidden from this member.
  const known = agendasDosRelatorios(member);
  return (
    (!known || (agenda ? [agenda] : agendas).some((id) => known.includes(id))) &&
    (!agenda || agendas.includes(agenda)) &&
    (!servico || servico.some((id) => servicos.includes(id))) &&
    (!cliente || usuario === cliente) &&
    (!situacaoPagamento || situationOf(booking) === situacaoPagamento)
  );
}

/** Texts ready to show. The amount is that of the agenda and the services which were asked for, as in all reports. */
function row(
  booking: Booking,
  ledger: Ledger,
  names: Names,
  { agenda, servico }: Question,
  member: MembroEquipe,
): LinhaRelatorioAgendamentos {
  const { id, data = '', inicio = '', termino = '', situacao = '' } = booking;
  const { usuario, cliente, cobrado = false } = booking;
  const known = agendasDosRelatorios(member);
  // Repeats the limits of isAsked for single lines, since a booking that passes may also hold
  // services or agendas outside them. A line without an agenda or service drops out as soon as
  // that filter applies.
  const lines = ledger
    .ofRecord(id)
    .filter((line) => !agenda || line.agenda === agenda)
    .filter((line) => !servico || (!!line.service && servico.includes(line.service)))
    .filter((line) => !known || (line.agenda && known.includes(line.agenda)));
  return {
    id,
    inicio,
    termino,
    situacao,
    cobrado,
    data: data.split('-').reverse().join('/'),
    cliente: usuario ? names.of('clientes', usuario) : (cliente?.nome ?? ''),
    agendas: names.list('agenda', booking.agendas),
    servicos: names.list('servicos', booking.servicos),
    valor: reais(somarCentavos(lines.map(({ cents }) => cents))),
    situacaoPagamento: situationOf(booking),
    dataSituacaoPagamento: isPending(booking)
      ? null
      : ledger.clock.time(booking.dataSituacaoPagamento),
  };
}

/** A series is known by its first booking; any of them says whether it goes on by itself. */
const seriesOf = ({ id, replica }: Booking): string => replica?.original ?? id;

/**
 * Needs the full pass before anyone asks it: a later copy with automatico adds the id of its
 * original, and so brings in the first booking and the other copies, whatever they say themselves.
 */
export function continuousSeries(bookings: Iterable<Booking>): Set<string> {
  const series = new Set<string>();
  for (const booking of bookings) if (booking.replica?.automatico) series.add(seriesOf(booking));
  return series;
}
