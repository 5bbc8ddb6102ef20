import { setImmediate } from 'node:timers/promises';
import { TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import type { Documents } from '../../types';
import { clockOf } from '../clock';
import { release } from './news';
import { DUE, type Shop } from './occasions';
import { post } from './post';
import { isOpen, type Kind, type Rule, rulesOf } from './rules';

/** One commit's worth, so that a message to thousands holds nobody up. */
const BATCH = 50;
const SENT = '/notificacoes/info/envios';

/** Kinds that are looked for once: at their hour of a day, or when the one message to all is due. */
function onceKey({ id }: Rule, kind: Kind, { clock }: Shop): string | null {
  if (kind.horarioEnvio) return `${id}-${kind.tipo}-${clock.today}`;
  if (kind.dataEnvio) return `${id}-${kind.dataEnvio.getTime()}`;
  return null;
}

/** To be called every minute for each establishment. */
export async function sendDue(
  establishment: { id: string; fusoHorario?: string },
  now: Date,
  db: Documents,
): Promise<void> {
  const { id: e } = establishment;
  const clock = clockOf(establishment, now);
  const shop: Shop = { e, path: `/estabelecimentos/${e}`, clock, now, db };
  const kept = release(e, now, db);
  if (kept.length) await db.commit(kept);

  const time = clock.read(now, 'HH:mm');
  for (const rule of rulesOf(e, db).filter((one) => isOpen(one, time))) {
    for (const kind of rule.tipos ?? []) {
      const due = DUE[kind.tipo];
      if (!due || !hasCome(kind, rule, time)) continue;
      const key = onceKey(rule, kind, shop);
      const mark = key && `${SENT}/${key.replaceAll('/', '')}`;
      if (mark && db.get(mark)) continue;
      // Others are served between the looks through all bookings.
      await setImmediate();
      const messages = due(kind, shop, rule).map((found) => ({ ...found, rule, kind }));
      for (let from = 0; from < messages.length; from += BATCH) {
        const writes = post(e, messages.slice(from, from + BATCH), now, db);
        if (writes.length) await db.commit(writes);
        await setImmediate();
      }
      const waitsForApproval = kind.tipo === TipoNotificacaoCliente.Avulsa && !messages.length;
      if (mark && !waitsForApproval) {
        await db.commit([{ set: mark, value: { estabelecimento: e, data: now } }]);
      }
    }
  }
}

/** An hour after the rule's own hours would never come: such a message goes out at their end. */
function hasCome({ horarioEnvio }: Kind, { horario }: Rule, time: string): boolean {
  if (!horarioEnvio) return true;
  const { inicio = '', termino = '23:59' } = horario ?? {};
  return time >= (inicio <= termino && horarioEnvio > termino ? termino : horarioEnvio);
}
