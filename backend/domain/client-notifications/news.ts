import { TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import { clienteEsperado } from '../../../src/app/scheduling/cancelamento.rules';
import type { Agendamento } from '../../../src/app/scheduling/agendamento.model';
import { idOf } from '../../documents/path';
import type { Change, Documents, Write } from '../../types';
import { clockOf } from '../clock';
import { on } from '../on';
import { aboutBooking, aboutOrder, booking, order, when } from './about';
import { type Message, post } from './post';
import { coversBooking, type Kind, type Rule, rulesOf } from './rules';

/** Clients are told when a booking or an order of theirs has changed. */
export const triggers = [
  on('/estabelecimentos/{e}/agendamentos', ({ e }, changes, db) =>
    tell(e, changes, ['situacao', 'data', 'inicio'], bookingNews, db),
  ),
  on('/estabelecimentos/{e}/restaurante/pedidos/realizados', ({ e }, changes, db) =>
    tell(e, changes, ['situacao'], orderNews, db),
  ),
];

type News = (e: string, change: Change, rules: Rule[], now: Date, db: Documents) => Message[];

function tell(e: string, changes: Change[], fields: string[], news: News, db: Documents): Write[] {
  const changed = changes.filter(
    ({ before, after }) =>
      before && after && fields.some((field) => before[field] !== after[field]),
  );
  const rules = changed.length ? rulesOf(e, db) : [];
  if (!rules.length) return [];
  const now = new Date();
  return post(
    e,
    changed.flatMap((change) => news(e, change, rules, now, db)),
    now,
    db,
  );
}

const bookingNews: News = (e, { path, before, after }, rules, now, db) => {
  const [old, one] = [before, after].map((stored) => ({ ...booking(stored), id: idOf(path) }));
  const covering = rules.filter((rule) => coversBooking(rule, one));
  const about = aboutBooking(e, one, db);
  const start = clockOf(db.get(`/estabelecimentos/${e}`)).moment(one.data, one.inicio);
  const moved =
    when(old) !== when(one) &&
    clienteEsperado(one as Pick<Agendamento, 'situacao'>) &&
    !!start &&
    start > now;
  return [
    ...(old.situacao === one.situacao
      ? []
      : of(covering, TipoNotificacaoCliente.SituacaoAgendamento)
          .filter(({ kind }) => kind.situacoes?.includes(one.situacao ?? ''))
          .map((ruled) => ({ ...ruled, ...about }))),
    ...(moved
      ? of(covering, TipoNotificacaoCliente.HorarioAgendamento).map((ruled) => ({
          ...ruled,
          ...about,
          until: start,
          values: () => ({
            ...about.values(),
            horarioAnterior: when(old),
            horarioNovo: when(one),
          }),
        }))
      : []),
  ];
};

const orderNews: News = (e, { path, after }, rules, now, db) => {
  const one = { ...order(after), id: idOf(path) };
  const clock = clockOf(db.get(`/estabelecimentos/${e}`), now);
  return of(rules, TipoNotificacaoCliente.SituacaoPedido)
    .filter(({ kind }) => kind.situacoes?.includes(one.situacao ?? ''))
    .map((ruled) => ({ ...ruled, ...aboutOrder(one, clock) }));
};

/** The rules that have something to say of this kind. */
const of = (rules: Rule[], tipo: TipoNotificacaoCliente): { rule: Rule; kind: Kind }[] =>
  rules.flatMap((rule) =>
    (rule.tipos ?? []).filter((kind) => kind.tipo === tipo).map((kind) => ({ rule, kind })),
  );
