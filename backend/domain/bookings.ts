import { setImmediate } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento } from '../../src/app/core/enums/financeiro';
import { TipoNotificacao } from '../../src/app/core/enums/notificacao';
import type { Estabelecimento } from '../../src/app/core/establishment/estabelecimento.model';
import { configPadraoAgendamentos } from '../../src/app/core/establishment/estabelecimento.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { historicoComAtual } from '../../src/app/scheduling/agendamentos.rules';
import {
  avisoHorarioMudou,
  clienteEsperado,
  foiCancelado,
  podeCancelar,
} from '../../src/app/scheduling/cancelamento.rules';
import {
  atendePedido,
  avisoPedidoRecebido,
} from '../../src/app/scheduling/pedido-agendamento.rules';
import { StoreClosed } from '../documents/journal';
import { idOf } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { tellStaff } from './booking-notices';
import { readRequest } from './booking-request';
import { documentId, ErroNegocio, type Call, type ServerFunction } from './call';
import { type Clock, clockOf } from './clock';
import { collectionOf, isPending } from './finance/records';
import { checkedBooking } from './new-booking';
import { INBOX, noticesSeen, type Notification } from './notifications';
import { on } from './on';
import { firstFile } from './people';
import { listOf, text, wholeText } from './reading';
import { callerProfile, staffProfile } from './rights';

export const functions: Record<string, ServerFunction> = {
  realizarAgendamento,
  cancelarAgendamento,
  atualizarAgendamentoConfirmacaoPresenca,
  notificarProfissionaisAgendamentoInternamente,
};

/** What the server alone knows of a booking, whoever wrote it: staff write bookings themselves. */
export const triggers = [
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) => {
    const establishment = db.get<Estabelecimento>(`/estabelecimentos/${e}`);
    const clock = clockOf(establishment);
    return changes.flatMap((change) => {
      const value = derivedFields(change, establishment, clock);
      return value ? [{ update: change.path, value }] : [];
    });
  }),
  on('/estabelecimentos', (_, changes, db) => {
    for (const { path, before, after } of changes) {
      if (!before || !after) continue;
      if (DECIDING.every((name) => isDeepStrictEqual(before[name], after[name]))) continue;
      // What the server doesn't get done before it stops follows at its next start.
      renewBookings(idOf(path), db).catch((error) => {
        if (!(error instanceof StoreClosed)) console.error(error);
      });
    }
  }),
];

/** So many are written at once: who books meanwhile must not wait for all of them. */
const BATCH = 50;

/** The establishment's settings by which bookings are read. */
const DECIDING = ['fusoHorario', 'situacoesCobranca', 'situacoesRealizacao'];

/** By the establishment's present settings, for the bookings from today on. Paid ones follow when they are saved. */
export async function renewBookings(e: string, db: Documents): Promise<void> {
  // Whatever is being written comes first.
  await setImmediate();
  const establishment = db.get<Estabelecimento>(`/estabelecimentos/${e}`);
  const { moment, today } = clockOf(establishment);
  const path = `/estabelecimentos/${e}/agendamentos`;
  const wrong = db.entries(path, ['data', '>=', today]).flatMap(([id, stored]) => {
    const unpaid = isPending({ situacaoPagamento: text(stored['situacaoPagamento']) });
    const value: Data = {
      dataHoraInicio: moment(stored['data'], stored['inicio']),
      ...(unpaid && countedAs(stored['situacao'], establishment)),
    };
    const same = Object.keys(value).every((name) => isDeepStrictEqual(value[name], stored[name]));
    return same ? [] : [{ update: `${path}/${id}`, value }];
  });
  for (let from = 0; from < wrong.length; from += BATCH) {
    await db.commit(wrong.slice(from, from + BATCH).filter(({ update }) => db.get(update)));
    await setImmediate();
  }
}

/** Whether a booking in this situation is to be paid, and whether it takes place. */
function countedAs(situation: unknown, establishment: Estabelecimento | null) {
  const isAmong = (setting: 'situacoesCobranca' | 'situacoesRealizacao') => {
    const situations: unknown[] =
      listOf(text)(establishment?.[setting]) ?? configPadraoAgendamentos[setting];
    return situations.includes(situation);
  };
  return { cobrado: isAmong('situacoesCobranca'), realizado: isAmong('situacoesRealizacao') };
}

function derivedFields(
  { before, after }: Change,
  establishment: Estabelecimento | null,
  clock: Clock,
) {
  if (!after) return null;
  const { data, inicio, situacao } = after as unknown as Agendamento;
  return {
    dataHoraInicio: clock.moment(data, inicio),
    ...countedAs(situacao, establishment),
    ...(before && isAnotherVisit(before, after) && UNANSWERED),
    ...paymentByPackage(before, after as unknown as Agendamento),
  };
}

/** Whether the client comes was asked for another moment, of somebody else, or before the visit was called off. */
const UNANSWERED = { dataConfirmacaoPresenca: null, motivoCancelamento: null };
const isAnotherVisit = (before: Data, after: Data): boolean =>
  !!after['dataConfirmacaoPresenca'] &&
  (['data', 'inicio', 'usuario'].some((field) => before[field] !== after[field]) ||
    (foiCancelado(before) && !foiCancelado(after)));

/**
 * A visit that comes to a package is paid by it. One that leaves it is owed, unless it was paid by itself: "pgto" says how,
 * and is empty where all that is known is that it was paid before it came to the package.
 */
function paymentByPackage(before: Partial<Agendamento> | null, after: Agendamento) {
  const { Pacote, Pago, Pendente } = SituacoesPagamento;
  const { pacote, pgto, situacaoPagamento } = after;
  if ((before?.pacote || null) === (pacote || null)) return null;
  const unexplained =
    !pgto &&
    situacaoPagamento === before?.situacaoPagamento &&
    (situacaoPagamento === Pago || situacaoPagamento === Pacote);
  if (unexplained && !before?.pacote) return { pgto: {} };
  const change = pacote ? situacaoPagamento === Pendente && Pago : unexplained && Pendente;
  return change && { situacaoPagamento: change, dataSituacaoPagamento: new Date() };
}

/**
 * A customer books. Between the look at what is free and the write nothing else happens: there is no `await` in
 * between.
 */
async function realizarAgendamento(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const usuario = callerProfile(call);
  const establishment = establishmentOf(params['estabelecimento'], db);
  const path = `/estabelecimentos/${establishment.id}/agendamentos/${documentId(params['id'])}`;

  const request = readRequest(params);
  const existing = db.get<Agendamento>(path);
  if (existing && existing.usuario !== usuario) throw notBooked();
  if (existing) {
    // The answer to the first call was lost: the booking is made, and safe once this resolves.
    if (atendePedido(existing, request)) return db.commit([]);
    throw new ErroNegocio(avisoPedidoRecebido(existing));
  }

  if (isOtherRecord(establishment.id, String(params['id']), db)) throw notBooked();

  const booking = checkedBooking(request, usuario, establishment, db);
  await db.commit([
    { set: path, value: { ...booking, id: params['id'] } },
    ...firstFile(establishment.id, usuario, db),
    ...tellStaff(TipoNotificacao.NovoAgendamento, booking, String(params['id']), usuario, db),
  ]);
}

const notBooked = () =>
  new ErroNegocio('Não foi possível realizar o agendamento, tente novamente!');

/** Entries name what they pay by its id alone, whatever it is, and still do when it is gone. */
function isOtherRecord(e: string, id: string, db: Documents): boolean {
  const entries = collectionOf(e, 'lancamento');
  return (
    [entries, collectionOf(e, 'pedido')].some((collection) => db.get(`${collection}/${id}`)) ||
    ['agendamentos', 'lancamentos'].some(
      (field) => db.list(entries, [field, 'array-contains', id]).length > 0,
    )
  );
}

async function cancelarAgendamento(params: Data, call: Call): Promise<void> {
  const { booking, establishment, usuario } = ownBooking(params, call);
  // Pressed twice, or asked again after the answer was lost.
  if (booking.situacao === SituacoesAgendamento.Cancelado) return call.db.commit([]);
  checkCancellable(booking, establishment);
  await cancel(booking, {}, establishment, usuario, call.db);
}

function checkCancellable(booking: Agendamento, establishment: Estabelecimento): void {
  const allowed = podeCancelar(establishment, booking, new Date());
  if (allowed && allowed.habilitado) return;
  throw new ErroNegocio(
    'Este horário não pode mais ser cancelado pelo aplicativo, fale com o estabelecimento!',
  );
}

/** The client's answer to "will you be there?". */
async function atualizarAgendamentoConfirmacaoPresenca(params: Data, call: Call): Promise<void> {
  const { db } = call;
  const { booking, establishment, usuario } = ownBooking(params, call);
  const declines = params['situacao'] === SituacoesAgendamento.Cancelado;
  const dataConfirmacaoPresenca = new Date();
  if (declines && booking.situacao === SituacoesAgendamento.Cancelado) return db.commit([]);
  if (!clienteEsperado(booking)) {
    throw new ErroNegocio('Este horário não está mais marcado!');
  }
  const asked = moment(params['dataHoraInicio']);
  if (asked && !isAt(booking, asked)) throw new ErroNegocio(avisoHorarioMudou(booking));
  if (declines) {
    // What was not cancelled in time may have to be paid.
    if ((booking.dataHoraInicio as unknown as Date) <= dataConfirmacaoPresenca) {
      throw new ErroNegocio('Este horário já passou, fale com o estabelecimento!');
    }
    // Who was asked may say no at any time; else it is a cancellation like any other.
    if (!wasAsked(booking, usuario, db)) checkCancellable(booking, establishment);
    const motivoCancelamento = wholeText(params['motivoCancelamento']) || null;
    const answer = { dataConfirmacaoPresenca, motivoCancelamento };
    return cancel(booking, answer, establishment, usuario, db);
  }
  await db.commit([
    { update: pathOf(booking), value: { dataConfirmacaoPresenca } },
    ...answered(booking, db),
  ]);
}

/** Whoever has answered is asked no more, on whatever device. */
const answered = ({ id, estabelecimento }: Agendamento, db: Documents): Write[] =>
  noticesSeen(estabelecimento, id, TipoNotificacao.ConfirmacaoPresencaAgendamento, db);

/** The start that the question was about; an older app doesn't name it. */
const moment = (given: unknown): Date | null => {
  const date = new Date(text(given) ?? NaN);
  return Number.isNaN(date.getTime()) ? null : date;
};
const isAt = ({ dataHoraInicio }: Agendamento, start: Date): boolean =>
  Number(dataHoraInicio as unknown as Date) === start.getTime();

/** A question about the time that the visit had before is none about this one. */
const wasAsked = (booking: Agendamento, usuario: string, db: Documents): boolean =>
  db
    .list<Notification>(
      INBOX,
      ['usuario', '==', usuario],
      ['tipo', '==', TipoNotificacao.ConfirmacaoPresencaAgendamento],
    )
    .some(
      ({ estabelecimento, info, dataValidade }) =>
        estabelecimento === booking.estabelecimento &&
        info?.['id'] === booking.id &&
        (!dataValidade || isAt(booking, dataValidade)),
    );

function cancel(
  booking: Agendamento,
  fields: Data,
  establishment: Estabelecimento,
  usuario: string,
  db: Documents,
): Promise<void> {
  const now = new Date();
  const keepsHistory = establishment.funcionalidades?.includes(
    Funcionalidades.agendamentosHistoricoSituacoes,
  );
  const value = {
    ...fields,
    situacao: SituacoesAgendamento.Cancelado,
    dataSituacao: now,
    dataAlteracaoCliente: now,
    ...(keepsHistory && { historicoSituacoes: historicoComAtual(booking) }),
  };
  return db.commit([
    { update: pathOf(booking), value },
    ...(fields['dataConfirmacaoPresenca'] ? answered(booking, db) : []),
    ...tellStaff(TipoNotificacao.AgendamentoCancelado, booking, booking.id, usuario, db),
  ]);
}

/** A member of the staff put a booking on somebody else's agenda. */
async function notificarProfissionaisAgendamentoInternamente(params: Data, call: Call) {
  const { db } = call;
  const { id: e } = establishmentOf(params['e'], db);
  const caller = staffProfile(e, call);
  const booking = storedBooking(e, params['id'], db);
  if (!booking) throw new ErroNegocio('Este agendamento não existe mais!');
  await db.commit(tellStaff(TipoNotificacao.NovoAgendamento, booking, booking.id, caller, db));
}

function ownBooking(params: Data, call: Call) {
  const usuario = callerProfile(call);
  const establishment = establishmentOf(params['estabelecimento'], call.db);
  const booking = storedBooking(establishment.id, params['id'], call.db);
  if (booking?.usuario !== usuario) throw new ErroNegocio('Este agendamento não existe mais!');
  return { usuario, establishment, booking };
}

/** Known by where it stands: staff write the record, which may name a booking of somebody else. */
function storedBooking(estabelecimento: string, given: unknown, db: Documents): Agendamento | null {
  const id = documentId(given);
  const booking = db.get<Agendamento>(pathOf({ estabelecimento, id }));
  return booking && { ...booking, estabelecimento, id };
}

function establishmentOf(id: unknown, db: Documents): Estabelecimento {
  const establishment = db.get<Estabelecimento>(`/estabelecimentos/${documentId(id)}`);
  if (!establishment) throw new ErroNegocio('Este estabelecimento não existe!');
  return { ...establishment, id: String(id) };
}

const pathOf = ({ estabelecimento, id }: Pick<Agendamento, 'estabelecimento' | 'id'>) =>
  `/estabelecimentos/${estabelecimento}/agendamentos/${id}`;
