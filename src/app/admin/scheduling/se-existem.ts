import type { OpcaoAgenda } from '../../core/establishment/agenda.model';

/**
 * Agendas are listed only while bookings are switched on. An empty list would take the chosen ones out of a record: in its
 * place there is a false.
 */
export const seExistem = (agendas: OpcaoAgenda[]): OpcaoAgenda[] | false =>
  agendas.length > 0 && agendas;
