import { OpcoesSituacoesPagamento, SituacoesPagamento } from '../core/enums/financeiro';
import { ehArquivoNovo } from '../core/files/arquivo.model';
import { compararPor } from '../core/utils/comparar';
import { diffObjetos } from '../core/utils/diff-objetos';
import type {
  FormaPagamento,
  OpcaoFormaPagamento,
  OpcaoSituacaoPagamento,
  Pagamento,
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

/** Without a way to pay there is no payment to store. A proof that nobody exchanged stays as it was checked. */
export function pagamentoEditado(
  editado: Pagamento | null | undefined,
  guardado: Pagamento | null | undefined,
  situacao: string | null | undefined,
): Pagamento | undefined {
  const { formaPagamento, comprovante } = editado ?? {};
  if (!formaPagamento) return undefined;
  const arquivo = comprovante?.arquivo;
  if (!diffObjetos(arquivo, guardado?.comprovante?.arquivo)) return { ...guardado, formaPagamento };
  const escondido = !!arquivo && ehArquivoNovo(arquivo) && !aceitaComprovante(situacao);
  return arquivo && !escondido ? { formaPagamento, comprovante: { arquivo } } : { formaPagamento };
}
