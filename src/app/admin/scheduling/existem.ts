import type { Opcao } from '../../core/utils/opcao.model';

/** Agendas are listed only while bookings are switched on. An empty list would take the chosen ones out of a record. */
export const existem = (agendas: Opcao<unknown>[]): boolean => agendas.length > 0;
