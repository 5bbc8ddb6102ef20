import { restoReais } from '../core/format/money';
import type { Agendamento } from '../scheduling/agendamento.model';
import { clienteEsperado } from '../scheduling/cancelamento.rules';
import type { Lancamento, OpcaoPacote, PacoteLancamento } from './lancamento.model';

type Saldo = Pick<Lancamento, 'pacote'>;
type Visita = Pick<Agendamento, 'id' | 'situacao'> &
  Partial<Pick<Agendamento, 'valor' | 'cobrado'>>;

/** Visits or money. Two people may have used up more than there was. */
export const temSaldo = ({ pacote }: Saldo): boolean =>
  (pacote?.sessoesSaldo ?? 0) > 0 || (pacote?.valorSaldo ?? 0) > 0;

/** Whether its client may book with it: only the staff decides what money without a visit is good for. */
export const podeAgendarComPacote = ({ pacote }: Saldo): boolean =>
  temSaldo({ pacote }) && !(pacote?.sessoes && (pacote.sessoesSaldo ?? 0) <= 0);

export const PACOTE_SEM_SALDO = 'Este pacote não possui mais saldo!';

/**
 * What is left of a package. Visits to come hold their part of it also where only those that took place are charged.
 *
 * @param visitas that it pays
 * @param foraDaConta those of them that are about to be deleted, or made once more after a lost answer
 */
export const saldoPrevisto = (
  pacote: PacoteLancamento | null | undefined,
  visitas: readonly Visita[],
  foraDaConta: readonly string[] = [],
): PacoteLancamento =>
  visitas.reduce<PacoteLancamento>(
    (saldo, visita) => {
      const conta = !foraDaConta.includes(visita.id);
      if (visita.cobrado) return conta ? saldo : usar(saldo, visita.valor, -1);
      return conta && clienteEsperado(visita) ? usar(saldo, visita.valor) : saldo;
    },
    { ...pacote },
  );

/** What a client may still book with, and how much is left of it once his visits to come have their part. */
export const pacotesParaAgendar = (
  pacotes: readonly OpcaoPacote[],
  visitas: readonly (Visita & Pick<Agendamento, 'pacote'>)[],
): OpcaoPacote[] =>
  pacotes.flatMap((opcao) => {
    const suas = visitas.filter(({ pacote }) => pacote === opcao.valor);
    const extras = { ...opcao.extras!, ...saldoPrevisto(opcao.extras, suas) };
    return podeAgendarComPacote({ pacote: extras }) ? [{ ...opcao, extras }] : [];
  });

/**
 * For one new visit after the other: a package pays as many as are left of it, and the client owes those that follow.
 *
 * @param saldoDe is asked once for each package
 */
export function pagarComPacote(
  saldoDe: (pacote: string) => PacoteLancamento,
): (visita: Partial<Pick<Agendamento, 'pacote' | 'valor'>>) => { pacote?: null } {
  const saldos = new Map<string, PacoteLancamento>();
  return ({ pacote, valor }) => {
    if (!pacote) return {};
    const saldo = saldos.get(pacote) ?? saldoDe(pacote);
    const paga = podeAgendarComPacote({ pacote: saldo });
    saldos.set(pacote, paga ? usar(saldo, valor) : saldo);
    return paga ? {} : { pacote: null };
  };
}

const usar = (
  { sessoesSaldo, valorSaldo, ...pacote }: PacoteLancamento,
  valor: number | null | undefined,
  vezes = 1,
): PacoteLancamento => ({
  ...pacote,
  sessoesSaldo: (sessoesSaldo ?? 0) - vezes,
  valorSaldo: restoReais(valorSaldo, (valor ?? 0) * vezes),
});

/** @param formatar writes a stored date by the establishment's clock */
export function opcaoPacote(
  { id, descricao, valor, dataLancamento, pacote }: Lancamento,
  formatar: (data: unknown, padrao: string) => string,
): OpcaoPacote {
  const { inicio, termino, ...extras } = pacote ?? {};
  const periodo =
    inicio && [inicio, termino].flatMap((dia) => (dia ? formatar(dia, 'dd/MMMM/yy') : []));
  return {
    valor: id,
    label: descricao ?? '',
    extras: {
      ...extras,
      valorTotal: valor,
      dataLancamento: periodo ? periodo.join(' à ') : formatar(dataLancamento, 'dd/MMM/yy HH:mm'),
    },
  };
}
