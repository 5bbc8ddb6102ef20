/*
 * Produces the writes that tell an establishment's staff of clients' bookings and keeps those
 * notices true afterwards. tellStaff builds one notice for each person whom concerned selects, and
 * the trigger reacts when the stored booking changes later. Both sides share one convention: a
 * notice carries an agenda only for somebody whose agenda is booked. The trigger relies on it to
 * find the notices of people who were told merely because they could confirm.
 */
import { SituacoesAgendamento } from '../../src/app/core/enums/agendamento';
import { TipoNotificacao } from '../../src/app/core/enums/notificacao';
import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { diaMes } from '../../src/app/core/format/dates';
import { podeNasAgendas } from '../../src/app/core/identity/equipe.rules';
import type { Agendamento } from '../../src/app/scheduling/agendamento.model';
import { foiCancelado } from '../../src/app/scheduling/cancelamento.rules';
import { idOf } from '../documents/path';
import type { Data, Documents, Write } from '../types';
import { noticesSeen, notify, staffOfAgendas, unseen, withdraw } from './notifications';
import { on } from './on';
import * as read from './reading';
import { Names } from './reports/names';

const { AgendamentoCancelado, NovoAgendamento } = TipoNotificacao;

/** What the staff is told of clients' bookings, and who of it. */
export const triggers = [
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) =>
    changes.flatMap(({ path, before, after }) => {
      const id = idOf(path);
      // Confirmed, cancelled or deleted, the booking no longer waits. Notices without an agenda
      // asked for that decision and are done; those of the agenda's own staff stay.
      if (waits(before) && !waits(after)) {
        return noticesSeen(e, id, NovoAgendamento, db, ({ agenda }) => !agenda);
      }
      // Both states must exist, so a new or a deleted booking is not taken for one that was
      // restored.
      const isBack = before && after && foiCancelado(before) && !foiCancelado(after);
      if (!isBack) return [];
      return withdraw(
        unseen(e, { id }, db).filter(([, { tipo }]) => tipo === AgendamentoCancelado),
      );
    }),
  ),
];

const waits = (booking: Data | Omit<Agendamento, 'id'> | null): boolean =>
  booking?.situacao === SituacoesAgendamento.AguardandoConfirmacao;

/**
 * Returns the writes and commits nothing. Whoever caused the change is not told of it.
 */
export function tellStaff(
  tipo: TipoNotificacao,
  booking: Omit<Agendamento, 'id'>,
  id: string,
  caller: string,
  db: Documents,
): Write[] {
  const { estabelecimento: e, usuario, cliente, servicos, data, inicio } = booking;
  const path = `/estabelecimentos/${e}`;
  const name = (document: string) => db.get<{ nome?: string }>(document)?.nome;
  // For a registered client the establishment's own record comes before the account. A name typed
  // into the booking is used only where there is no user.
  const client = usuario
    ? (name(`${path}/clientes/${usuario}`) ?? name(`/usuarios/${usuario}`))
    : cliente?.nome;
  const done = new Names(e, db).list('servicos', servicos);
  const cancelled = tipo === AgendamentoCancelado;
  return concerned(e, booking, db)
    .filter((member) => member.usuario !== caller)
    .map(({ usuario: member, agenda }) =>
      notify(
        member,
        {
          tipo,
          titulo: cancelled ? 'Agendamento cancelado' : 'Novo agendamento',
          conteudo: [client, done, `${diaMes(data)} às ${inicio}`].filter(Boolean).join(' - '),
          estabelecimento: e,
          info: { id, ...(agenda && { agenda }) },
        },
        db,
      ),
    );
}

/** Whose agendas it is on. What waits for a confirmation concerns everybody who can give it. */
function concerned(
  e: string,
  booking: Omit<Agendamento, 'id'>,
  db: Documents,
): ReturnType<typeof staffOfAgendas> {
  const agendas = booking.agendas ?? [];
  const owners = staffOfAgendas(e, agendas, db);
  if (!waits(booking)) return owners;
  const path = `/estabelecimentos/${e}`;
  const permission = PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios;
  // Administrators come from their own collection below, so members are judged by their
  // permissions alone.
  const members = read
    .all(db, `${path}/profissionais`, read.member)
    .filter(({ agendas: own = [], permissoes = [] }) =>
      podeNasAgendas({ administrador: false, agendas: own, permissoes }, permission, agendas),
    )
    .map(({ id }) => id);
  const others = new Set([...db.ids(`${path}/administradores`), ...members]);
  // Somebody who has the agenda keeps the entry that names it. Left among the others, he would be
  // told twice, and one of the two would vanish on confirmation.
  for (const { usuario } of owners) others.delete(usuario);
  return [...owners, ...[...others].map((usuario) => ({ usuario }))];
}
