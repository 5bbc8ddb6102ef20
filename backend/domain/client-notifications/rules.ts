import {
  type CampoTipo,
  TIPOS_NOTIFICACAO,
} from '../../../src/app/admin/notifications/tipos-notificacao.rules';
import { MetodoNotificacao, TipoNotificacaoCliente } from '../../../src/app/core/enums/notificacao';
import type { TipoNotificacaoConfig } from '../../../src/app/core/notifications/notificacao.model';
import type { Data, Documents } from '../../types';
import { addDays, type Clock, DAY, HOUR } from '../clock';
import * as read from '../reading';
import { withSpecialisations } from '../specialisations';

/** How an establishment wants its clients to be told of what, as its administrators have set it up. */
export const RULES = '/notificacoes/info/configuracoes';

/** An entry of a rule, with the defaults and within the bounds that its form has. */
export type Kind = Omit<TipoNotificacaoConfig, 'notificacao' | 'dataEnvio'> & {
  titulo: string;
  conteudo: string;
  dataEnvio?: Date | null;
};

const READ_FIELD: Record<CampoTipo['controle'], (field: CampoTipo) => read.Read<unknown>> = {
  numero: ({ minimo = 0, maximo }) => read.number(minimo, maximo),
  horario: () => read.time,
  dataHora: () => read.date,
  situacoes: () => read.listOf(read.text),
  aprovacao: () => read.flag,
};

const message = read.record({
  tipo: read.text,
  notificacao: read.record({ titulo: read.text, conteudo: read.text }),
});

const kind: read.Read<Kind> = (stored) => {
  const { tipo = '', notificacao } = message(stored);
  if (!Object.hasOwn(TIPOS_NOTIFICACAO, tipo)) return undefined;
  const { campos } = TIPOS_NOTIFICACAO[tipo as TipoNotificacaoCliente];
  const fields = campos.map((field) => [
    field.campo,
    READ_FIELD[field.controle](field)((stored as Data)[field.campo]) ?? field.padrao,
  ]);
  return {
    ...Object.fromEntries(fields),
    tipo: tipo as TipoNotificacaoCliente,
    titulo: notificacao?.titulo ?? '',
    conteudo: notificacao?.conteudo ?? '',
  };
};

const chosen = read.listOf(read.id, 100_000);
const rule = read.record({
  metodo: read.text,
  horario: read.record({ inicio: read.time, termino: read.time }),
  agendas: chosen,
  servicos: chosen,
  clientes: chosen,
  whatsapp: read.record({
    somenteNaoCadastrados: read.flag,
    contato: read.text,
    telefone: read.text,
  }),
  anexo: read.anything,
  tipos: read.listOf(kind),
});
export type Rule = ReturnType<typeof rule> & { id: string };

export function rulesOf(e: string, db: Documents): Rule[] {
  const rules = read.all(db, RULES, rule, ['estabelecimento', '==', e]);
  if (!rules.some(({ servicos }) => servicos?.length)) return rules;
  const complete = withSpecialisations(e, db);
  return rules.map((one) => ({ ...one, servicos: one.servicos && complete(one.servicos) }));
}

export const goesByWhatsapp = ({ metodo }: Rule): boolean => metodo === MetodoNotificacao.Whatsapp;

/** @param time "HH:mm" at the establishment. A window that ends before it begins goes on past midnight. */
export function isOpen({ horario }: Rule, time: string): boolean {
  const { inicio = '00:00', termino = '23:59' } = horario ?? {};
  return inicio <= termino ? time >= inicio && time <= termino : time >= inicio || time <= termino;
}

/**
 * What begins within so many hours is announced by now. In the last hour in which its rule may send also what would
 * become due, and be over, before the rule may send again.
 *
 * @returns a test for the start, and the latest one that can pass it
 */
export function notice({ horario }: Rule, hours: number | null | undefined, clock: Clock) {
  const now = clock.now.getTime();
  const ahead = (hours ?? 0) * HOUR;
  const next = (time: string, from: Date) => {
    const [today, tomorrow] = [0, 1].map((days) =>
      clock.moment(addDays(clock.read(from), days), time),
    );
    // Where clocks are put forward, a day may lack the hour.
    return (today && today >= from ? today : tomorrow) ?? new Date(from.getTime() + DAY);
  };
  const end = next(horario?.termino ?? '23:59', clock.now);
  const again = next(horario?.inicio ?? '00:00', end);
  const ending = end.getTime() - now <= HOUR;
  return {
    until: new Date(Math.max(now + ahead, ending ? again.getTime() : 0)),
    covers: (start: Date): boolean => {
      const due = start.getTime() - ahead;
      return due <= now || (ending && due > end.getTime() && start <= again);
    },
  };
}

/** Whether one of these was chosen; nothing chosen stands for all. */
const among = (choice: string[] | undefined, own: readonly string[] = []): boolean =>
  !choice?.length || own.some((id) => choice.includes(id));

export const coversBooking = (
  { agendas, servicos }: Rule,
  booking: { agendas?: string[]; servicos?: string[] },
): boolean => among(agendas, booking.agendas) && among(servicos, booking.servicos);

export const coversClient = ({ clientes }: Rule, client: string | undefined): boolean =>
  among(clientes, client ? [client] : []);
