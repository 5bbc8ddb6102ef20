import { RegraPagamentoAgendas } from '../../../src/app/core/enums/agendamento';
import { TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { PermissoesProfissional } from '../../../src/app/core/enums/profissional';
import {
  centavos,
  proporcao,
  ratear,
  reais,
  somarCentavos,
} from '../../../src/app/core/format/money';
import { pode, type MembroEquipe } from '../../../src/app/core/identity/equipe.rules';
import {
  TipoLinhaExtrato,
  type ExtratoPgtoAgendas,
  type LinhaExtratoAgenda,
} from '../../../src/app/finance/extrato-agendas.model';
import type { TipoRegistro } from '../../../src/app/finance/registro-financeiro.model';
import { idOf } from '../../documents/path';
import type { Data, Documents, Write } from '../../types';
import type { Route } from '../../wire/rest';
import { ErroNegocio } from '../call';
import { clockOf, type Clock } from '../clock';
import { on } from '../on';
import * as read from '../reading';
import { staffMember } from '../rights';
import {
  booking,
  collectionOf,
  entry,
  isPayout,
  isPending,
  order,
  type Booking,
  type Entry,
  type Order,
} from './records';
import { Accounts } from './worth';

const KINDS: TipoRegistro[] = ['agendamento', 'lancamento', 'pedido'];

/** What was paid out stays in the statement, also once the booking, the order or the advance is deleted. */
export const triggers = [
  on(
    KINDS.map((kind) => collectionOf('{e}', kind)),
    ({ e }, changes, db) => {
      const deleted = changes.filter(({ after }) => !after);
      const paid = deleted.length ? payoutsOf(e, db).flatMap(namedBy) : [];
      return deleted.flatMap(({ path, before }): Write[] => {
        const id = idOf(path);
        const kind = KINDS.find((one) => path.startsWith(`${collectionOf(e, one)}/`))!;
        const named = paid.some((line) =>
          kind === 'agendamento' ? line.startsWith(`${id}-`) : line === id,
        );
        const value = { ...before, id, cobrado: false, cancelado: true };
        return named ? [{ set: `${deletedOf(e)}/${id}`, value: { [kind]: value } }] : [];
      });
    },
  ),
];

export const routes: Route[] = [
  {
    // What agendas earned, what of it can be paid out, and what was.
    method: 'POST',
    path: '/financeiro/extrato/agendas/:e/:token',
    answer({ path: { e }, body, db, session }): ExtratoPgtoAgendas {
      const { agenda, mes, periodo } = query(body);
      const first = mes ? `${mes}-01` : periodo?.inicio;
      const last = mes ? `${mes}-31` : periodo?.termino;
      if (!first || !last) throw new ErroNegocio('Informe o período!');
      const all = agenda ? [agenda] : db.ids(`/estabelecimentos/${e}/agenda`);
      const agendas = all.filter((id) => maySee(staffMember(e, { db, session }), id));
      return agendaStatement(e, agendas, first, last, db);
    },
  },
];

/** Between two days "yyyy-MM-dd", both included. */
export function agendaStatement(
  e: string,
  agendas: string[],
  first: string,
  last: string,
  db: Documents,
): ExtratoPgtoAgendas {
  const statement = new Statement(e, db, (day = '') => first <= day && day <= last);
  const registros = agendas
    .flatMap((id) => statement.lines(id))
    .sort((a, b) => (a.data < b.data ? -1 : 1));
  return { totais: totals(registros), registros };
}

const query = read.record({
  agenda: read.id,
  mes: read.text,
  periodo: read.record({ inicio: read.day, termino: read.day }),
});

/** Who pays agendas sees them all, a professional may see the own ones. */
const maySee = (member: MembroEquipe, agenda: string): boolean =>
  pode(member, PermissoesProfissional.financeiroExtratoPgtoAgendas) ||
  (pode(member, PermissoesProfissional.financeiroExtratoPgtoAgendasRelatorio) &&
    member.agendas.includes(agenda));

const agendaFields = read.record({
  nome: read.text,
  comissaoEstabelecimento: read.number(0, 100),
  comissaoPedidos: read.number(0, 100),
});
const serviceFields = read.record({
  nome: read.text,
  comissaoEstabelecimento: read.number(0, 100),
});
const named = read.record({ nome: read.text });
const settings = read.record({ agendamentos: read.record({ regraPagamentoAgendas: read.text }) });
const staffAgendas = read.record({ agendas: read.listOf(read.id) });

const deletedRecord = read.record({
  agendamento: read.anything,
  lancamento: read.anything,
  pedido: read.anything,
});
const deletedOf = (e: string) => `/estabelecimentos/${e}/excluidosPagos`;

/** An amount that was paid out, by the line's id. */
interface PaidOut {
  cents: number;
  agenda: string | undefined;
  date: Date | undefined;
}

class Statement {
  private readonly path: string;
  private readonly clock: Clock;
  private readonly accounts: Accounts;
  private readonly paidOut = new Map<string, PaidOut>();
  private readonly bookings: Booking[];
  private readonly orders: Order[];
  private readonly entries: Entry[];
  /** By booking: services that were paid out. */
  private readonly paidServices = new Map<string, string[]>();
  /** The house also pays for what it has not received yet. */
  private readonly paysBlocked: boolean;

  constructor(
    e: string,
    private readonly db: Documents,
    private readonly includes: (day: string | undefined) => boolean,
  ) {
    this.clock = clockOf(db.get(`/estabelecimentos/${e}`));
    this.path = `/estabelecimentos/${e}`;
    this.accounts = new Accounts(e, db);
    const { agendamentos } = settings(db.get(this.path));
    this.paysBlocked = agendamentos?.regraPagamentoAgendas === RegraPagamentoAgendas.Todos;
    for (const entry of this.accounts.entries.values()) {
      if (!isPayout(entry) || isAdvance(entry)) continue;
      const date = entry.dataSituacaoPagamento ?? entry.dataLancamento;
      for (const [id, amount] of Object.entries(entry.valores ?? {})) {
        this.paidOut.set(id, { cents: centavos(amount), agenda: entry.agendaDestino, date });
      }
      for (const [id, services] of Object.entries(entry.pagamento?.servicos ?? {})) {
        this.paidServices.set(id, [...(this.paidServices.get(id) ?? []), ...services]);
      }
    }
    const deleted = read.all(db, deletedOf(e), deletedRecord);
    this.bookings = [
      ...this.accounts.bookings.values(),
      ...deleted.flatMap(({ id, agendamento }) =>
        agendamento ? { ...booking(agendamento), id } : [],
      ),
    ];
    this.orders = [
      ...this.accounts.orders.values(),
      ...deleted.flatMap(({ id, pedido }) => (pedido ? { ...order(pedido), id } : [])),
    ];
    this.entries = [
      ...this.accounts.entries.values(),
      ...deleted.flatMap(({ id, lancamento }) =>
        lancamento && this.paidOut.has(id) ? { ...entry(lancamento), id } : [],
      ),
    ];
  }

  lines(agenda: string): LinhaExtratoAgenda[] {
    return [
      ...this.bookings.flatMap((booking) => this.ofBooking(booking, agenda)),
      ...this.orders.flatMap((order) => this.ofOrder(order, agenda)),
      ...this.entries.flatMap((entry) => this.ofAdvance(entry, agenda)),
    ];
  }

  /** One line a service. The service's own commission goes before the agenda's. */
  private ofBooking(booking: Booking, agenda: string): LinhaExtratoAgenda[] {
    const { id, agendas = [], servicos = [], etapas, valores, pacote, usuario } = booking;
    if (!this.includes(booking.data)) return [];
    const worth = pacote
      ? centavos(booking.valor)
      : somarCentavos(this.accounts.partsOf(id).map(({ cents }) => cents));
    const weights = servicos.map((service) => centavos(valores?.[service]));
    const shares = ratear(worth, weights);
    const removed = (this.paidServices.get(id) ?? []).filter((one) => !servicos.includes(one));
    return [...servicos, ...removed].flatMap((servico, i) => {
      const doneBy =
        this.paidOut.get(`${id}-${servico}`)?.agenda ??
        etapas?.find((stage) => stage.servico === servico)?.agenda ??
        agendas[0];
      if (doneBy !== agenda) return [];
      const service = serviceFields(this.db.get(`${this.path}/servicos/${servico}`));
      const commission =
        service.comissaoEstabelecimento ?? this.agenda(agenda).comissaoEstabelecimento;
      const line = {
        id: `${id}-${servico}`,
        tipo: TipoLinhaExtrato.Horario,
        data: iso(booking.dataHoraInicio) || `${booking.data}T${booking.inicio}`,
        nmAgenda: this.agenda(agenda).nome,
        descricao: service.nome,
        cliente: this.client(usuario) ?? booking.cliente?.nome,
        formaPagamento: booking.situacaoPagamento,
        agendamento: id,
        servico,
      };
      return booking.cobrado || this.paidOut.has(line.id)
        ? this.withAmount(line, shares[i] ?? 0, 100 - (commission ?? 100), !!booking.quitado)
        : [];
    });
  }

  /** An order belongs to the first agenda of whoever took it. */
  private ofOrder(order: Order, agenda: string): LinhaExtratoAgenda[] {
    if (!this.includes(order.data ?? this.clock.read(order.dataCadastro))) return [];
    const seller = this.db.get(`${this.path}/profissionais/${order.usuarioCadastro}`);
    const paid = this.paidOut.get(order.id);
    if (order.cancelado && !paid) return [];
    if ((paid?.agenda ?? staffAgendas(seller).agendas?.[0]) !== agenda) return [];
    const line = {
      id: order.id,
      tipo: TipoLinhaExtrato.Pedido,
      data: iso(order.dataCadastro),
      nmAgenda: this.agenda(agenda).nome,
      descricao: `Pedido ${order.numero ?? ''}`.trim(),
      cliente: this.client(order.cliente) ?? order.clienteNaoCadastrado?.nome,
    };
    const worth = this.accounts.worthOf(order);
    return this.withAmount(line, worth, this.agenda(agenda).comissaoPedidos ?? 0, !!order.quitado);
  }

  /** What the agenda got before, and still has to earn. */
  private ofAdvance(entry: Entry, agenda: string): LinhaExtratoAgenda[] {
    const { id, agendaDestino, descricao, valor } = entry;
    const paid = this.paidOut.get(id);
    const given = isPayout(entry) && isAdvance(entry) && !isPending(entry);
    if (!given && !paid) return [];
    if ((paid?.agenda ?? agendaDestino) !== agenda || !this.includes(entry.data)) return [];
    const line = {
      id,
      tipo: TipoLinhaExtrato.Vale,
      data: iso(entry.dataLancamento),
      nmAgenda: this.agenda(agenda).nome,
      descricao,
      formaPagamento: entry.situacaoPagamento,
      vale: id,
    };
    return this.withAmount(line, -centavos(valor), 100, true);
  }

  /** A line that was paid out keeps the amount of the payout, whatever has changed since. */
  private withAmount(
    line: LinhaExtratoAgenda,
    cents: number,
    percent: number,
    received: boolean,
  ): LinhaExtratoAgenda[] {
    const paid = this.paidOut.get(line.id);
    if (paid) {
      const dataPagamentoAgenda = iso(paid.date);
      return [{ ...line, vlLiberado: reais(paid.cents), liberado: false, dataPagamentoAgenda }];
    }
    const share = reais(proporcao(cents, Math.round(percent * 100), 10_000));
    if (!share) return [];
    return received
      ? [{ ...line, vlLiberado: share, liberado: true }]
      : [{ ...line, vlBloqueado: share, liberado: this.paysBlocked }];
  }

  private agenda(id: string) {
    return agendaFields(this.db.get(`${this.path}/agenda/${id}`));
  }

  private client(id: string | undefined): string | undefined {
    return id ? named(this.db.get(`${this.path}/clientes/${id}`)).nome : undefined;
  }
}

function totals(lines: LinhaExtratoAgenda[]): ExtratoPgtoAgendas['totais'] {
  const open = lines.filter(({ dataPagamentoAgenda }) => !dataPagamentoAgenda);
  const sum = (some: LinhaExtratoAgenda[], field: 'vlBloqueado' | 'vlLiberado') =>
    reais(somarCentavos(some.map((line) => centavos(line[field]))));
  const advances = open.filter(({ vale }) => vale);
  return {
    vlBloqueado: sum(open, 'vlBloqueado'),
    vlLiberado: sum(
      open.filter(({ vale }) => !vale),
      'vlLiberado',
    ),
    vlVales: Math.abs(sum(advances, 'vlLiberado')),
    vlPago: sum(
      lines.filter(({ dataPagamentoAgenda }) => dataPagamentoAgenda),
      'vlLiberado',
    ),
  };
}

const iso = (date: Date | undefined): string => date?.toISOString() ?? '';

/** Whether a payout names a service, an order or an advance that another one has paid already. */
export function paidBefore(e: string, id: string, payout: Data, db: Documents): boolean {
  const mine = namedBy(entry(payout));
  if (!mine.length) return false;
  const others = payoutsOf(e, db)
    .filter((other) => other.id !== id)
    .flatMap(namedBy);
  return mine.some((one) => others.includes(one));
}

const payoutsOf = (e: string, db: Documents): Entry[] =>
  read.all(db, collectionOf(e, 'lancamento'), entry, ['tipo', '==', TipoLancamento.Pagamento]);

const namedBy = ({ pagamento }: Partial<Entry>): string[] => [
  ...Object.entries(pagamento?.servicos ?? {}).flatMap(([booking, services]) =>
    services.map((service) => `${booking}-${service}`),
  ),
  ...(pagamento?.vales ?? []),
  ...(pagamento?.pedidos ?? []),
];

/** Money that an agenda got for nothing in particular. */
const isAdvance = (payout: Entry): boolean => !namedBy(payout).length;
