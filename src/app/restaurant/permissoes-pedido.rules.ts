import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { restoReais, somarReais } from '../core/format/money';
import { iguais } from '../core/utils/diff-objetos';
import type { Pedido } from './pedido.model';
import { SITUACOES_BLOQUEIO } from './pedido.rules';

type Gravado = Partial<Pedido> | null;

/**
 * Whether the member may make, correct (from `antes` to `depois`) or delete the order. Everybody on the staff takes
 * orders and moves them on; money that was paid for one is only booked by the server.
 *
 * @param ganhos the most points that its items earn by the menu
 */
export function podeGravarPedido(
  membro: MembroEquipe,
  antes: Gravado,
  depois: Gravado,
  ganhos: () => number,
): boolean {
  const {
    restaurantesPodeAtualizarPedido,
    restaurantesPodeAtualizarValoresPedido,
    restaurantesPodeExcluirPedido,
  } = PermissoesProfissional;
  if (!depois) return pode(membro, restaurantesPodeExcluirPedido);
  if (pagos(depois).some((valor, i) => valor > pagos(antes)[i])) return false;
  if (!antes) {
    const pontos = maisPontos(depois);
    return (
      pontos === 0 ||
      pode(membro, restaurantesPodeAtualizarPedido) ||
      pode(membro, restaurantesPodeAtualizarValoresPedido) ||
      pontos <= ganhos()
    );
  }

  const encerrado =
    SITUACOES_BLOQUEIO.includes(antes.situacao) && antes.situacao !== depois.situacao;
  if (encerrado && !membro.administrador) return false;
  return iguais(conta(antes), conta(depois)) || pode(membro, restaurantesPodeAtualizarPedido);
}

/** What is to be paid: cashback is taken off it. */
const conta = ({ itens, valor, fidelizacao }: Partial<Pedido>) => [
  itens ?? null,
  valor || 0,
  fidelizacao?.pontos || 0,
];

/** The next correction counts the points of the items again. */
const maisPontos = ({ itens, fidelizacao }: Partial<Pedido>): number => {
  const porItem = Object.values(itens ?? {}).map((item) => item.fidelizacao?.pontos ?? 0);
  return Math.max(0, fidelizacao?.pontos ?? 0, somarReais(porItem.map((um) => Math.max(0, um))));
};

const pagos = (pedido: Gravado) => [
  pedido?.valorPago ?? 0,
  restoReais(pedido?.valorPago, pedido?.cashbackPago),
  somarReais(Object.values(pedido?.itens ?? {}).map(({ valorPago }) => valorPago)),
];
