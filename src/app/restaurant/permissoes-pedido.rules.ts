import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { somarReais } from '../core/format/money';
import { iguais } from '../core/utils/diff-objetos';
import type { Pedido } from './pedido.model';
import { SITUACOES_BLOQUEIO } from './pedido.rules';

type Gravado = Partial<Pedido> | null;

/**
 * Whether the member may make, correct (from `antes` to `depois`) or delete the order. Everybody on the staff takes
 * orders and moves them on; money that was paid for one is only booked by the server.
 */
export function podeGravarPedido(membro: MembroEquipe, antes: Gravado, depois: Gravado): boolean {
  const { restaurantesPodeAtualizarPedido, restaurantesPodeExcluirPedido } = PermissoesProfissional;
  if (!depois) return pode(membro, restaurantesPodeExcluirPedido);
  if (pagos(depois) > pagos(antes)) return false;
  if (!antes) return true;

  const encerrado =
    SITUACOES_BLOQUEIO.includes(antes.situacao) && antes.situacao !== depois.situacao;
  if (encerrado && !membro.administrador) return false;
  return iguais(antes.itens, depois.itens) || pode(membro, restaurantesPodeAtualizarPedido);
}

const pagos = (pedido: Gravado) =>
  somarReais(Object.values(pedido?.itens ?? {}).map(({ valorPago }) => valorPago));
