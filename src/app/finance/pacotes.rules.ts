import type { Lancamento, OpcaoPacote } from './lancamento.model';

export const temSaldo = ({ pacote }: Pick<Lancamento, 'pacote'>): boolean =>
  !!pacote?.sessoesSaldo || (pacote?.valorSaldo ?? 0) > 0;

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
