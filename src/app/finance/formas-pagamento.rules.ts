import { OpcoesSituacoesPagamento, SituacoesPagamento } from '../core/enums/financeiro';
import { compararPor } from '../core/utils/comparar';
import type {
  FormaPagamento,
  OpcaoFormaPagamento,
  OpcaoSituacaoPagamento,
} from './pagamento.model';

const SITUACOES = Object.values(SituacoesPagamento);

/** Paid outside the app, so that a picture of the payment proves it. */
const COM_COMPROVANTE: SituacoesPagamento[] = [
  SituacoesPagamento.Online,
  SituacoesPagamento.Boleto,
  SituacoesPagamento.Pix,
];

/** In the order of the payment situations, then by name. */
export function compararFormasPagamento(a: FormaPagamento, b: FormaPagamento): number {
  return posicao(a) - posicao(b) || compararPor<FormaPagamento>('nome')(a, b);
}

function posicao({ formaPadrao }: FormaPagamento): number {
  const indice = SITUACOES.indexOf(formaPadrao);
  return indice < 0 ? SITUACOES.length : indice;
}

/**
 * The payment situations to choose from. An establishment with ways to pay of its own offers only those situations that
 * have one, with their ways in `extras`; "Pendente" stays.
 */
export function opcoesSituacaoPagamento(
  formas: readonly OpcaoFormaPagamento[],
  excluidas: readonly SituacoesPagamento[] = [],
): OpcaoSituacaoPagamento[] {
  const situacoes = OpcoesSituacoesPagamento.filter(({ valor }) => !excluidas.includes(valor));
  if (!formas.length) return situacoes;
  return situacoes.flatMap((situacao): OpcaoSituacaoPagamento[] => {
    if (situacao.valor === SituacoesPagamento.Pendente) return [situacao];
    const formasPagamento = formas.filter(({ extras }) => extras?.formaPadrao === situacao.valor);
    return formasPagamento.length
      ? [{ ...situacao, extras: { ...situacao.extras, formasPagamento } }]
      : [];
  });
}

export const aceitaComprovante = (situacao: string | null | undefined): boolean =>
  COM_COMPROVANTE.some((aceita) => aceita === situacao);

/** What a client can pay with by himself, sending the proof afterwards. */
export const formasParaClientes = (formas: readonly OpcaoFormaPagamento[]): OpcaoFormaPagamento[] =>
  formas.filter(({ extras }) => extras?.publica && aceitaComprovante(extras.formaPadrao));
