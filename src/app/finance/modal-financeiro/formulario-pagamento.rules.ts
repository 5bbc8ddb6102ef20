import { addMonths } from 'date-fns/addMonths';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import {
  centavos,
  dividirIgual,
  proporcao,
  reais,
  restoReais,
  somarReais,
} from '../../core/format/money';
import { formatarValor } from '../../core/format/numbers';
import type { Opcao } from '../../core/utils/opcao.model';
import type { Pedido } from '../../restaurant/pedido.model';
import { LIMITE_PENDENTES } from '../../scheduling/agendamentos.rules';
import type { DadosPagamento, ModoPagamento, Parcela } from '../plano-pagamento.model';
import { emParcelas } from '../plano-pagamento.rules';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { doTipo, valorEmAberto } from '../registro-financeiro.rules';

/** The amounts of the form. They follow one another as the staff types. */
export interface ValoresPagamento {
  valorTotal: number;
  valorPago: number;
  valorRestante: number;
  /** In whole percent. */
  desconto: number;
}

export const OpcoesPagamento: Opcao<ModoPagamento>[] = [
  { valor: 'total', label: 'Total' },
  { valor: 'parcial', label: 'Parcial' },
  { valor: 'parcelado', label: 'Parcelado' },
  { valor: 'cartao', label: 'Parcelado no Cartão' },
];

/** Tells one choice of records, with what they cost, from another. */
export const escolhaDeRegistros = (
  registros: readonly RegistroFinanceiro[] | null | undefined,
): string => (registros ?? []).map(({ id, valor }) => `${id} ${valor}`).join();

/** Another choice of records starts the amounts anew. */
export function valoresDosRegistros(
  registros: readonly RegistroFinanceiro[] | null | undefined,
): ValoresPagamento {
  const valorTotal = somarReais((registros ?? []).map(({ valor }) => valor));
  return { valorTotal, valorPago: valorTotal, valorRestante: 0, desconto: 0 };
}

/** What is to be paid with a discount in percent. */
export const pagoComDesconto = (valorTotal: number, desconto: number | null | undefined): number =>
  reais(proporcao(centavos(valorTotal), 100 - (desconto ?? 0), 100));

/** The discount and the rest that a typed amount means. */
export function aoMudarPago(
  valorTotal: number,
  valorPago: number | null | undefined,
): Pick<ValoresPagamento, 'desconto' | 'valorRestante'> {
  const [total, pago] = [centavos(valorTotal), centavos(valorPago)];
  return {
    desconto: total && pago ? Math.max(0, Math.round(100 - (100 * pago) / total)) : 0,
    valorRestante: Math.max(0, restoReais(valorTotal, valorPago)),
  };
}

/** One a month from the given day on; in a shorter month on its last day. */
export function criarParcelas(valor: number, quantidade: number, primeira: string): Parcela[] {
  return dividirIgual(centavos(valor), quantidade).map((parcela, i) => ({
    data: format(addMonths(parseISO(primeira), i), 'yyyy-MM-dd'),
    valor: reais(parcela),
  }));
}

/** Why the payment cannot be saved as it was typed; null when it can. */
export function recusaPagamento(dados: DadosPagamento): string | null {
  const { tipo, registros, valorPago, valorRestante, parcelas } = dados;
  const dinheiro = (valor: number) => `R$ ${formatarValor(valor, 'valor')}`;
  if (emParcelas(dados)) {
    const soma = somarReais((parcelas ?? []).map(({ valor }) => valor));
    return restoReais(soma, valorPago)
      ? `As parcelas somam ${dinheiro(soma)}, mas o valor a parcelar é ${dinheiro(valorPago)}!`
      : null;
  }
  // Nobody knows what is left of a visit without a price.
  if (tipo !== 'parcial' || registros.some(({ valor }) => !valor)) return null;
  const aberto = aoMudarPago(valoresDosRegistros(registros).valorTotal, valorPago).valorRestante;
  return restoReais(valorRestante, aberto) > 0
    ? `O valor restante não pode passar de ${dinheiro(aberto)}!`
    : null;
}

/**
 * Who may not see all agendas, but has several, can choose them together: `valor` is then their list. Administrators
 * have the choice of all already.
 */
export function comTodasAsAgendas(opcoes: OpcaoAgenda[]): (OpcaoAgenda | Opcao<string[]>)[] {
  if (opcoes.length < 2 || opcoes[0].valor === true) return opcoes;
  const todas: Opcao<string[]> = {
    valor: opcoes.map(({ valor }) => String(valor)),
    label: 'Todas',
    avatar: '/assets/contato.svg',
    extras: { cidade: '' },
  };
  return [todas, ...opcoes];
}

/** Whether a client may owe for more than the list holds. */
export const listaCheia = (registros: readonly RegistroFinanceiro[] | null | undefined): boolean =>
  (['agendamento', 'lancamento'] as const).some(
    (tipo) => doTipo(registros ?? [], tipo).length >= LIMITE_PENDENTES,
  );

/** What a client's orders still owe. The list has a row for each unpaid item. */
export function pendenciaPedidos(itens: readonly { pedido: Pedido }[]): number {
  const pedidos = new Map(itens.map(({ pedido }) => [pedido.id, pedido]));
  return somarReais(
    [...pedidos.values()].map((registro) => valorEmAberto({ tipo: 'pedido', registro })),
  );
}
