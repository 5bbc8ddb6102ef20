/*
 * Turns the steps of a payment plan into database writes, and throws when the plan is a text
 * instead.
 */
import type { planejarPagamento } from '../../../src/app/finance/plano-pagamento.rules';
import type { Data, Write } from '../../types';

/** What a payment's plan stores. */
export function plannedWrites(plan: ReturnType<typeof planejarPagamento>): Write[] {
  if (typeof plan === 'string') throw new Error(plan);
  return plan.flatMap((write): Write[] => {
    // Deletions and steps without a path yield no write.
    if (write.operacao === 'excluir' || !write.caminho) return [];
    const value = write.valor as Data;
    return [
      write.operacao === 'setar' ? { set: write.caminho, value } : { update: write.caminho, value },
    ];
  });
}
