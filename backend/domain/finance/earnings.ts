import {
  centavos,
  proporcao,
  ratearJuntos,
  somarCentavos,
} from '../../../src/app/core/format/money';
import type { Documents } from '../../types';
import * as read from '../reading';
import type { Accounts } from './accounts';
import type { PaidOut, PaidOutLines } from './paid-out';
import type { Booking, Entry } from './records';

/** One service of a booking, with the agenda that did it. Amounts are in cents. */
export interface Earning {
  service: string;
  agenda: string | undefined;
  /** As much of each part of the booking's worth, in their order. */
  parts: number[];
  /** What the agenda gets of it; null when it has no commission. */
  share: number | null;
  paidOut?: PaidOut;
}

const agendaFields = read.record({
  nome: read.text,
  ativa: read.flag,
  comissaoEstabelecimento: read.number(0, 100),
  comissaoPedidos: read.number(0, 100),
});
const serviceFields = read.record({
  nome: read.text,
  comissaoEstabelecimento: read.number(0, 100),
});

/** What agendas earn with their bookings. What was paid out stays as it was, whatever has changed since. */
export class Earnings {
  private readonly paid: PaidOutLines;
  private readonly agendas = new Map<string, ReturnType<typeof agendaFields>>();
  private readonly services = new Map<string, ReturnType<typeof serviceFields>>();

  constructor(
    private readonly e: string,
    private readonly accounts: Accounts,
    private readonly db: Documents,
  ) {
    this.paid = accounts.paidOut();
  }

  /** By the id of the line that it was paid for. */
  get paidOut(): ReadonlyMap<string, PaidOut> {
    return this.paid.lines;
  }

  /** The service's own commission goes before the agenda's. */
  ofBooking({ id, servicos = [], valores, etapas, agendas }: Booking): Earning[] {
    const weights = servicos.map((service) => centavos(valores?.[service]));
    const paid = this.accounts.partsOf(id).map(({ cents }) => cents);
    const parts = ratearJuntos(paid, weights);
    const removed = (this.paid.services.get(id) ?? []).filter((one) => !servicos.includes(one));
    return [...servicos, ...removed].map((service, i) => {
      const paidOut = this.paidOut.get(`${id}-${service}`);
      const agenda =
        paidOut?.agenda ??
        etapas?.find((stage) => stage.servico === service)?.agenda ??
        agendas?.[0];
      const commission =
        this.service(service).comissaoEstabelecimento ??
        (agenda && this.agenda(agenda).comissaoEstabelecimento);
      const ofService = parts.map((part) => part[i] ?? 0);
      const share =
        typeof commission === 'number'
          ? percentOf(somarCentavos(ofService), 100 - commission)
          : null;
      return { service, agenda, parts: ofService, share: paidOut?.cents ?? share, paidOut };
    });
  }

  /** Of all agendas and services. */
  commissions(): unknown[] {
    return ['agenda', 'servicos'].map((collection) =>
      this.db
        .entries(`${this.path}/${collection}`)
        .map(([id, { comissaoEstabelecimento }]) => [id, comissaoEstabelecimento]),
    );
  }

  agenda = (id: string) =>
    remembered(this.agendas, id, () => agendaFields(this.db.get(`${this.path}/agenda/${id}`)));

  service = (id: string) =>
    remembered(this.services, id, () => serviceFields(this.db.get(`${this.path}/servicos/${id}`)));

  private get path(): string {
    return `/estabelecimentos/${this.e}`;
  }
}

export const percentOf = (cents: number, percent: number): number =>
  proporcao(cents, Math.round(percent * 100), 10_000);

/** Ids of the lines that a payout pays. */
export const namedBy = ({ pagamento }: Partial<Entry>): string[] => [
  ...Object.entries(pagamento?.servicos ?? {}).flatMap(([booking, services]) =>
    services.map((service) => `${booking}-${service}`),
  ),
  ...(pagamento?.vales ?? []),
  ...(pagamento?.pedidos ?? []),
];

function remembered<T>(known: Map<string, T>, id: string, find: () => T): T {
  const value = known.get(id) ?? find();
  known.set(id, value);
  return value;
}
