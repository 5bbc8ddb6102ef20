import { SituacoesPagamento } from '../core/enums/financeiro';
import { restoReais } from '../core/format/money';
import { timestampToDate } from '../core/format/timestamps';
import { iguais } from '../core/utils/diff-objetos';
import type { Agendamento } from '../scheduling/agendamento.model';
import { valorSemCashback } from '../scheduling/valores-agendamento.rules';
import type { Lancamento } from './lancamento.model';
import type {
  ReferenciaRegistro,
  RegistroFinanceiro,
  RegistrosPagaveis,
  TipoRegistro,
} from './registro-financeiro.model';

/** Where the records of each kind lie below their establishment. */
export const COLECOES_REGISTROS: Record<TipoRegistro, string> = {
  agendamento: 'agendamentos',
  lancamento: 'lancamentos',
  pedido: 'restaurante/pedidos/realizados',
};

export const caminhoRegistro = (
  estabelecimento: string,
  { tipo, id }: ReferenciaRegistro,
): string => `/estabelecimentos/${estabelecimento}/${COLECOES_REGISTROS[tipo]}/${id}`;

type RegistroComTipo = {
  [T in TipoRegistro]: { tipo: T; registro: RegistrosPagaveis[T] };
}[TipoRegistro];

interface ComValores {
  tipo: TipoRegistro;
  registro: Partial<Pick<Agendamento, 'valor' | 'valorPago' | 'fidelizacao'>>;
}

/** What is left to pay. Of cashback that is spent on a booking, its points tell, whoever typed them. */
export function valorEmAberto({ tipo, registro }: ComValores): number {
  switch (tipo) {
    case 'agendamento':
      return valorSemCashback(registro);
    case 'lancamento':
      return restoReais(registro.valor);
    case 'pedido':
      return Math.max(0, restoReais(registro.valor, registro.valorPago));
  }
}

/** The record as a line of what is to be paid. */
export function registroFinanceiro(item: RegistroComTipo): RegistroFinanceiro {
  const comum = { id: item.registro.id, valor: valorEmAberto(item) };
  switch (item.tipo) {
    case 'agendamento':
      return { ...item, ...comum, data: item.registro.dataHoraInicio };
    case 'lancamento':
      return { ...item, ...comum, data: item.registro.dataLancamento };
    case 'pedido': {
      const { dataPrevisaoEntrega, dataSituacao } = item.registro;
      return { ...item, ...comum, data: dataPrevisaoEntrega ?? dataSituacao };
    }
  }
}

/** The amounts in a record's row; null is not shown. */
export interface ValoresMostrados {
  valor: number | null;
  resto: number | null;
  /** Of a paid order: without the cashback that was spent on it. */
  totalPago: number | null;
  usouCashback: boolean;
}

export function valoresMostrados({ tipo, registro }: RegistroComTipo): ValoresMostrados {
  if (tipo === 'lancamento') {
    const { valor, valorPago } = registro;
    return {
      valor: valorPago || valor || null,
      // What is left of it is owed by entries of its own, which have their own rows.
      resto: null,
      totalPago: null,
      usouCashback: false,
    };
  }
  const { valor, valorPago, fidelizacao } = registro;
  if (tipo === 'agendamento') {
    return { valor: valor || null, resto: null, totalPago: null, usouCashback: false };
  }
  const resto = restoReais(valor, valorPago);
  const pontos = fidelizacao?.pontos ?? 0;
  return {
    valor: valor ?? null,
    resto: valorPago && resto > 0 ? resto : null,
    totalPago: pontos < 0 && resto <= 0 ? restoReais(valor, -pontos) : null,
    usouCashback: !!valorPago && pontos < 0,
  };
}

/** What is still to come of an entry that was paid in part. Its `valorPendente` stays as it was when that has come. */
export const restoAReceber = ({
  quitado,
  valorPendente,
}: Pick<Lancamento, 'quitado' | 'valorPendente'>): number | null =>
  (!quitado && valorPendente) || null;

/**
 * Whether the entry is what was left to pay of visits on these agendas, and on no others. It names no agenda that gets
 * its money: that is shared like the visits'.
 */
export const restoDasAgendas = (
  { agendaDestino, agendas, valores }: Pick<Lancamento, 'agendaDestino' | 'agendas' | 'valores'>,
  escolhidas: readonly string[],
): boolean =>
  !agendaDestino &&
  !!agendas?.length &&
  agendas.every((agenda) => escolhidas.includes(agenda)) &&
  Object.keys(valores ?? {}).length > 0;

/**
 * The record in words, as descriptions and messages name it.
 *
 * @param formatar writes a stored date by the establishment's clock
 */
export function nomeRegistro(
  item: RegistroComTipo,
  formatar: (data: unknown, padrao: string) => string,
): string {
  const padrao = 'dd/MM/yyyy HH:mm';
  switch (item.tipo) {
    case 'agendamento':
      return `Horário: ${formatar(item.registro.dataHoraInicio, padrao)}`;
    case 'lancamento':
      return `${item.registro.tipo}: ${item.registro.descricao ?? ''}`;
    case 'pedido': {
      const { numero, dataPrevisaoEntrega, dataCadastro } = item.registro;
      return `Pedido: ${numero ?? ''} (${formatar(dataPrevisaoEntrega ?? dataCadastro, padrao)})`;
    }
  }
}

/** Of one kind, in the order of the list. */
export function doTipo<T extends TipoRegistro>(
  registros: readonly RegistroFinanceiro[],
  tipo: T,
): Extract<RegistroFinanceiro, { tipo: T }>[] {
  return registros.filter(
    (registro): registro is Extract<RegistroFinanceiro, { tipo: T }> => registro.tipo === tipo,
  );
}

/** For who was too late. */
export const avisoJaPagos = (nomes: readonly string[]): string =>
  `Nada foi registrado, pois já foi pago ou alterado:\n\n${nomes.join('\n')}`;

/** The same for the one record that somebody has before him. */
export const PAGO_POR_OUTRA_PESSOA =
  'Nada foi registrado, pois o pagamento já foi alterado por outra pessoa!';

interface PagamentoDoRegistro {
  situacaoPagamento?: string | null;
  dataSituacaoPagamento?: unknown;
}

/** The date of a payment is exact to the millisecond: two payments never have the same. */
export function mesmoPagamento(
  a: PagamentoDoRegistro | null,
  b: PagamentoDoRegistro | null,
): boolean {
  const data = timestampToDate(a?.dataSituacaoPagamento)?.getTime();
  return (
    a?.situacaoPagamento === b?.situacaoPagamento &&
    data !== undefined &&
    data === timestampToDate(b?.dataSituacaoPagamento)?.getTime()
  );
}

/**
 * The date of a payment, exact enough to tell it from any other. A typed one has no seconds: it gets those at which the
 * dialog was opened.
 */
export function dataExata(data: Date, abertura: Date): Date {
  const MINUTO = 60_000;
  return data.getTime() % MINUTO ? data : new Date(data.getTime() + (abertura.getTime() % MINUTO));
}

/**
 * Whether somebody else paid a record, or took its payment back, since it was shown.
 *
 * @param vista the situation that it had then
 * @param novo what is to be stored; when it is stored already, only the answer got lost
 */
export function pagamentoMudou(
  atual: PagamentoDoRegistro | null,
  vista: string | null | undefined,
  novo: PagamentoDoRegistro,
): boolean {
  const pendente = SituacoesPagamento.Pendente;
  return (
    (atual?.situacaoPagamento ?? pendente) !== (vista ?? pendente) && !mesmoPagamento(atual, novo)
  );
}

/** What the amount of a payment was worked out from. */
export type PrecoVisto = Partial<
  Pick<Agendamento, 'valor' | 'valores' | 'servicos' | 'fidelizacao'>
>;
const PRECO = ['valor', 'valores', 'servicos', 'fidelizacao'] as const;

export const PRECO_ALTERADO =
  'Nada foi registrado, pois o valor foi alterado por outra pessoa! Feche e registre o pagamento novamente.';

/** Whether the record costs something else by now than when its payment was begun. */
export const precoMudou = (atual: PrecoVisto, visto: PrecoVisto): boolean =>
  PRECO.some((campo) => campo in visto && !iguais(atual[campo] ?? null, visto[campo] ?? null));
