import type { Lancamento, OpcaoPacote } from './lancamento.model';

type Saldo = Pick<Lancamento, 'pacote'>;

/** Visits or money. Two people may have used up more than there was. */
export const temSaldo = ({ pacote }: Saldo): boolean =>
  (pacote?.sessoesSaldo ?? 0) > 0 || (pacote?.valorSaldo ?? 0) > 0;

/** Whether its client may book with it: only the staff decides what money without a visit is good for. */
export const podeAgendarComPacote = ({ pacote }: Saldo): boolean =>
  temSaldo({ pacote }) && !(pacote?.sessoes && (pacote.sessoesSaldo ?? 0) <= 0);

export const PACOTE_SEM_SALDO = 'Este pacote não possui mais saldo!';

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
