import type { Editado } from '../core/data/record-service';
import { SituacoesPagamento, TipoLancamento } from '../core/enums/financeiro';
import { centavos, proporcao, ratear, reais, somarCentavos } from '../core/format/money';
import { timestampToDate } from '../core/format/timestamps';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Lancamento } from './lancamento.model';

/**
 * Who owes what once an entry of the cash book changes, or a record that entries pay. The app asks here what to tell and
 * what to write, the server what to derive.
 *
 * An entry names in `valores` the records that it pays, with its share of each. A record that is paid so is not "Pendente"
 * itself: what is still owed of it stands in pending entries.
 */

export const pendente = ({ situacaoPagamento }: { situacaoPagamento?: string | null }): boolean =>
  (situacaoPagamento ?? SituacoesPagamento.Pendente) === SituacoesPagamento.Pendente;

type Valores = Pick<Lancamento, 'valores'>;
export type QuePaga = Valores &
  Pick<Lancamento, 'id' | 'valor' | 'valorPago'> & {
    situacaoPagamento?: string | null;
    pgto?: { comprovante?: { arquivo?: unknown } | null } | null;
  };

const paga = ({ valores }: Valores, id: string): boolean => valores?.[id] !== undefined;

/** Money that came for visits, packages or other entries. */
export const pagaOutros = (
  lancamento: Valores & Pick<Lancamento, 'tipo'> & { situacaoPagamento?: string | null },
): boolean =>
  lancamento.tipo === TipoLancamento.Entrada &&
  !pendente(lancamento) &&
  Object.keys(lancamento.valores ?? {}).length > 0;

/**
 * Whether a record is owed again as a whole when one of the entries that pay it goes: nothing else pays it, and nothing
 * came for it. Otherwise only that entry's share of it is owed by nobody any more.
 *
 * @param outros the other entries that name it
 */
export const voltaInteiro = (
  registro: { id: string; valorPago?: number | null },
  tipo: 'agendamento' | 'lancamento',
  outros: readonly Valores[],
): boolean =>
  !outros.some((outro) => paga(outro, registro.id)) &&
  // A booking says there how much cashback was spent on it.
  (tipo === 'agendamento' || !registro.valorPago);

/** Of a record that is owed as a whole again. The client's package goes on paying a visit. */
export const camposInteiro = (
  tipo: 'agendamento' | 'lancamento',
  { pacote }: { pacote?: unknown } = {},
) =>
  tipo === 'agendamento'
    ? {
        situacaoPagamento: pacote ? SituacoesPagamento.Pago : SituacoesPagamento.Pendente,
        pgto: undefined,
      }
    : {
        situacaoPagamento: SituacoesPagamento.Pendente,
        pgto: undefined,
        valorPago: null,
        valorPendente: null,
      };

/** What an open entry was to pay, and who else pays that. */
export type RegistroLigado = { outros: readonly Lancamento[] } & (
  { tipo: 'agendamento'; registro: Agendamento } | { tipo: 'lancamento'; registro: Lancamento }
);

/** What changes in a record once the open entry that was to pay a part of it is deleted. */
export function camposSemLancamento(
  { valores }: Valores,
  { tipo, registro, outros }: RegistroLigado,
): object | null {
  if (voltaInteiro(registro, tipo, outros)) return camposInteiro(tipo, registro);
  return tipo === 'lancamento' ? restanteSem(registro, valores?.[registro.id]) : null;
}

/** What others are to pay of an entry, once one of them pays so much less of it. */
const restanteSem = (
  { valorPendente }: Pick<Lancamento, 'valorPendente'>,
  parte: number | null | undefined,
): Pick<Lancamento, 'valorPendente'> => ({
  valorPendente: reais(Math.max(0, centavos(valorPendente) - centavos(parte))) || null,
});

/** What follows for an entry when another one, that pays what is left of it, gets a lower amount; null for nothing. */
export function pagaMenos(
  pago: Pick<Lancamento, 'id' | 'valorPendente'>,
  antes: Valores,
  depois: Valores,
): Pick<Lancamento, 'valorPendente'> | null {
  const [parte, nova] = [antes, depois].map(({ valores }) => centavos(valores?.[pago.id]));
  return depois.valores && nova < parte ? restanteSem(pago, reais(parte - nova)) : null;
}

/**
 * What follows within an entry that nobody else pays: its shares make up a corrected amount, and what was paid of it goes
 * with its payment.
 */
export function acertarLancamento<L extends Editado<Lancamento>>(
  guardado: Partial<Lancamento> | null,
  mudancas: L,
): L {
  if (!guardado) return mudancas;
  const { valor, valorPago, valorPendente, valores } = guardado;
  const acertos: Editado<Lancamento> = {};
  if (typeof mudancas.valor === 'number' && mudancas.valor !== valor) {
    if (Object.keys(valores ?? {}).length) {
      acertos.valores = repartir(centavos(mudancas.valor), valores);
    }
    // After a discount, too: who corrects the amount says what came.
    if (typeof valorPago === 'number' && !valorPendente) acertos.valorPago = mudancas.valor;
  }
  const situacao = mudancas.situacaoPagamento;
  if (situacao && situacao !== (guardado.situacaoPagamento ?? SituacoesPagamento.Pendente)) {
    if (typeof valorPendente === 'number') acertos.valorPendente = null;
    const nadaPago = valorPago === 0 || situacao === SituacoesPagamento.Pendente;
    if (typeof valorPago === 'number' && nadaPago) acertos.valorPago = null;
  }
  return { ...mudancas, ...acertos };
}

/** An amount in cents, shared like the one before; in reais. */
export function repartir(total: number, valores: Lancamento['valores']): Record<string, number> {
  const ids = Object.keys(valores ?? {});
  const partes = ratear(total, Object.values(valores ?? {}).map(centavos));
  return Object.fromEntries(ids.map((id, i) => [id, reais(partes[i])]));
}

export interface Partes {
  recebido: number;
  aberto: number;
}

/**
 * What entries say of a record, in cents: what came for it, and what is to come.
 *
 * @param lancamentos those that pay it, and those that pay these in turn
 */
export function partesDe(
  id: string,
  lancamentos: readonly QuePaga[],
  conhecidas = new Map<string, Partes>(),
): Partes {
  const conhecida = conhecidas.get(id);
  if (conhecida) return conhecida;
  const soma: Partes = { recebido: 0, aberto: 0 };
  // Entries that pay each other end here.
  conhecidas.set(id, { ...soma });
  for (const lancamento of lancamentos.filter((um) => paga(um, id))) {
    const parte = centavos(lancamento.valores![id]);
    const todas = somarCentavos(Object.values(lancamento.valores!).map(centavos));
    const proprio = centavos(lancamento.valorPago ?? lancamento.valor);
    soma[pendente(lancamento) ? 'aberto' : 'recebido'] += proporcao(proprio, parte, todas);
    const deOutros = partesDe(lancamento.id, lancamentos, conhecidas);
    soma.recebido += proporcao(deOutros.recebido, parte, todas);
    soma.aberto += proporcao(deOutros.aberto, parte, todas);
  }
  conhecidas.set(id, soma);
  return soma;
}

/**
 * The client's open entries that take up what a visit will cost, which had no price yet when they were made: they name it
 * with nothing.
 */
export const semPrecoAinda = <L extends QuePaga & Pick<Lancamento, 'cliente'>>(
  { id, usuario }: { id: string; usuario?: string | null },
  lancamentos: readonly L[],
): L[] =>
  lancamentos.filter(
    (um) => um.valores?.[id] === 0 && pendente(um) && (!um.cliente || um.cliente === usuario),
  );

/**
 * What is left to pay of a visit whose price changes, in cents: what was received stays, and what was waived stays waived.
 * Below 0, so much more came than it costs now.
 */
export function restoComPreco(antes: number, depois: number, { recebido, aberto }: Partes): number {
  const perdoado = Math.max(0, antes - recebido - aberto);
  return depois - recebido - perdoado;
}

/**
 * Whether an entry goes along when its visit is given to another client: it pays nothing of anybody else, somebody with a
 * file is there to owe what is open, and there is no proof that shows the former client's bank.
 *
 * @param alheio whether a record that it pays is not the new client's
 */
export const segueCliente = (
  lancamento: QuePaga,
  cliente: string | null | undefined,
  alheio: (registro: string) => boolean,
): boolean =>
  !lancamento.pgto?.comprovante?.arquivo &&
  !Object.keys(lancamento.valores ?? {}).some(alheio) &&
  (!!cliente || !pendente(lancamento));

/** The entry whose day of payment is the visit's: it alone pays the visit, and nothing else. */
export function lancamentoDoDia<L extends QuePaga & ComData>(
  visita: ComData & { id: string },
  lancamentos: readonly L[],
): L | null {
  const [unico, ...outros] = lancamentos.filter(({ valores }) => valores);
  const sozinho = !!unico && !outros.length && Object.keys(unico.valores!).length === 1;
  const mesmoDia =
    timestampToDate(unico?.dataSituacaoPagamento)?.getTime() ===
    timestampToDate(visita.dataSituacaoPagamento)?.getTime();
  return sozinho && !pendente(unico) && mesmoDia ? unico : null;
}

interface ComData {
  dataSituacaoPagamento?: unknown;
}
