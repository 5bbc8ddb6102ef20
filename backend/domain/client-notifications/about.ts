import { diaMes } from '../../../src/app/core/format/dates';
import { formatarValor } from '../../../src/app/core/format/numbers';
import { celularToSys } from '../../../src/app/core/format/phones';
import { valorEmAberto } from '../../../src/app/finance/registro-financeiro.rules';
import type { Documents } from '../../types';
import type { Clock } from '../clock';
import { isPending } from '../finance/records';
import * as read from '../reading';
import { Names } from '../reports/names';
import type { Message } from './post';

/** The records that messages are about, and what they put in the place of the variables. */

const amount = read.number(-1e12, 1e12);

export const booking = read.record({
  usuario: read.id,
  cliente: read.record({ nome: read.text, telefone: read.text }),
  data: read.day,
  inicio: read.time,
  dataHoraInicio: read.date,
  agendas: read.listOf(read.id),
  servicos: read.listOf(read.id),
  situacao: read.text,
  valor: amount,
  fidelizacao: read.record({ pontos: amount }),
  situacaoPagamento: read.text,
  quitado: read.flag,
  pacote: read.id,
  dataCadastro: read.date,
  dataConfirmacaoPresenca: read.date,
});
export type Booking = ReturnType<typeof booking> & { id: string };

export const order = read.record({
  numero: amount,
  cliente: read.id,
  clienteNaoCadastrado: read.record({ nome: read.text, telefone: read.text }),
  situacao: read.text,
  formaRetirada: read.text,
  data: read.day,
  horario: read.time,
  dataCadastro: read.date,
  dataPrevisaoEntrega: read.date,
});
export type Order = ReturnType<typeof order> & { id: string };

export const packageEntry = read.record({
  cliente: read.id,
  descricao: read.text,
  valor: read.number(),
  valorPago: read.number(),
  situacaoPagamento: read.text,
  quitado: read.flag,
  agendas: read.listOf(read.id),
  pacote: read.record({ inicio: read.day, servico: read.id }),
});

/** The client's file, or what the staff typed in of somebody without one. */
export interface Person {
  client?: string;
  guest?: { nome?: string; telefone?: string };
}

/** Clients without a file are told apart by their phone, which is also the name of the files that the staff makes. */
export const personOf = ({ client, guest }: Person): string | undefined =>
  client ?? celularToSys(guest?.telefone) ?? read.id(guest?.telefone);

export const ofBooking = ({ usuario, cliente }: Pick<Booking, 'usuario' | 'cliente'>): Person => ({
  client: usuario,
  guest: cliente,
});
export const ofOrder = ({
  cliente,
  clienteNaoCadastrado,
}: Pick<Order, 'cliente' | 'clienteNaoCadastrado'>): Person => ({
  client: cliente,
  guest: clienteNaoCadastrado,
});

type About = Pick<Message, 'client' | 'guest' | 'info' | 'values'>;

export const money = (value: number): string => formatarValor(value, 'valor');

export const when = ({ data = '', inicio = '' }: Pick<Booking, 'data' | 'inicio'>): string =>
  `${diaMes(data)} às ${inicio}`;

/** What is left to pay of a booking; nothing of one that a package pays. */
export const owed = (one: Booking): number =>
  one.pacote || one.quitado || !isPending(one)
    ? 0
    : valorEmAberto({ tipo: 'agendamento', registro: one });

export function aboutBooking(e: string, one: Booking, db: Documents): About {
  const names = new Names(e, db);
  return {
    ...ofBooking(one),
    info: { id: one.id },
    values: () => ({
      servicos: names.list('servicos', one.servicos),
      agenda: names.list('agenda', one.agendas),
      horario: when(one),
      situacao: one.situacao ?? '',
      valor: money(one.valor ?? 0),
    }),
  };
}

/** When the client was told that it would be ready, else the time that he chose. */
export const readyAt = ({ dataPrevisaoEntrega, data, horario }: Order, clock: Clock): Date | null =>
  dataPrevisaoEntrega ?? (data && horario ? clock.moment(data, horario) : null);

export function aboutOrder(one: Order, clock: Clock): About {
  return {
    ...ofOrder(one),
    info: { id: one.id },
    values: () => ({
      numero: String(one.numero ?? ''),
      situacao: one.situacao ?? '',
      dataCadastro: clock.read(one.dataCadastro, MOMENT),
      dataPrevisaoEntrega: clock.read(readyAt(one, clock), MOMENT),
    }),
  };
}

export const MOMENT = "dd/MM 'às' HH:mm";
