import { centavos } from '../../../src/app/core/format/money';
import type { Entry } from './records';

/** An amount that was paid out to an agenda. */
export interface PaidOut {
  cents: number;
  agenda: string | undefined;
  date: Date | undefined;
}

/** What agendas were paid, by what it was for. */
export class PaidOutLines {
  /** By the id of the line: a booking's and a service's, an order's, an advance's. */
  readonly lines = new Map<string, PaidOut>();
  /** By booking: its services that were paid out. */
  readonly services = new Map<string, string[]>();

  constructor(payouts: Iterable<Entry>) {
    for (const entry of payouts) {
      if (isAdvance(entry)) continue;
      const date = entry.dataSituacaoPagamento ?? entry.dataLancamento;
      for (const [id, amount] of Object.entries(entry.valores ?? {})) {
        this.lines.set(id, { cents: centavos(amount), agenda: entry.agendaDestino, date });
      }
      for (const [id, services] of Object.entries(entry.pagamento?.servicos ?? {})) {
        this.services.set(id, [...(this.services.get(id) ?? []), ...services]);
      }
    }
  }
}

/** Money that an agenda got for nothing in particular. */
export const isAdvance = ({ pagamento: { servicos, vales, pedidos } = {} }: Entry): boolean =>
  ![...Object.values(servicos ?? {}), vales, pedidos].some((ids) => ids?.length);
