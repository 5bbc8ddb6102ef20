import { centavos, restoReais, somarReais } from '../core/format/money';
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

/** What the next visit takes of a package: the last one also what the others were rounded by. */
export const valorDaSessao = (pacote: PacoteLancamento): number | null | undefined =>
  pacote.sessoesSaldo === 1 && custaSessao(pacote.valorSaldo, pacote)
    ? pacote.valorSaldo
    : pacote.valorSessao;

/** Rounding makes less than a cent for each session. */
export const custaSessao = (
  valor: number | null | undefined,
  { valorSessao, sessoes }: PacoteLancamento,
): boolean =>
  typeof valor === 'number' &&
  typeof valorSessao === 'number' &&
  Math.abs(centavos(valor) - centavos(valorSessao)) < (sessoes || 1);

type VisitaPaga = Partial<Pick<Agendamento, 'pacote' | 'valor' | 'valores'>>;

/**
 * For one new visit after the other: a package pays as many as are left of it, and the client owes those that follow, at
 * the usual price.
 *
 * @param saldoDe is asked once for each package
 * @param precoDe a service, when no package pays it
 */
export function pagarComPacote(
  saldoDe: (pacote: string) => PacoteLancamento,
  precoDe: (servico: string) => number | null | undefined,
): (visita: VisitaPaga) => VisitaPaga {
  const saldos = new Map<string, PacoteLancamento>();
  return (visita) => {
    const { pacote } = visita;
    if (!pacote) return {};
    const saldo = saldos.get(pacote) ?? saldoDe(pacote);
    const paga = podeAgendarComPacote({ pacote: saldo });
    const preco = comPreco(visita, saldo, paga ? () => valorDaSessao(saldo) : precoDe);
    saldos.set(pacote, paga ? usar(saldo, { ...visita, ...preco }.valor) : saldo);
    return paga ? preco : { ...preco, pacote: null };
  };
}

/** Another price for what the package covers, unless somebody has agreed on one. */
function comPreco(
  { valor, valores }: VisitaPaga,
  pacote: PacoteLancamento,
  precoDe: (servico: string) => number | null | undefined,
): VisitaPaga {
  const { servico } = pacote;
  if (!servico) return {};
  const atual = valores ? valores[servico] : valor;
  const preco = precoDe(servico);
  if (typeof preco !== 'number' || !custaSessao(atual, pacote)) return {};
  return {
    valor: restoReais(somarReais([valor, preco]), atual),
    ...(valores && { valores: { ...valores, [servico]: preco } }),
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
