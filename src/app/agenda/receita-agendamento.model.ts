import type { Agendamento } from '../scheduling/agendamento.model';

/** What bookings are made from in bulk: one booking for each of its clients. */
export type ReceitaAgendamento = Omit<Partial<Agendamento>, 'usuario'> &
  Pick<Agendamento, 'estabelecimento'> & { usuario?: string[] | string | null };
