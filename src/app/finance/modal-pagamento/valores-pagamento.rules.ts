import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { restoReais, somarReais } from '../../core/format/money';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { RetornoPagamento } from '../pagamento.model';

/** One service of the booking, with the names that stand before its amount. */
export interface LinhaServico {
  id: string;
  servico: string;
  agenda: string;
}

/** Of a service in several stages the first one names the agenda; without stages the booking's first agenda does. */
export function linhasServicos(
  { servicos, agendas, etapas }: Partial<Pick<Agendamento, 'servicos' | 'agendas' | 'etapas'>>,
  opcoesServicos: Record<string, OpcaoServico>,
  opcoesAgendas: readonly OpcaoAgenda[],
): LinhaServico[] {
  const agendaPorServico = new Map(
    etapas
      ? [...etapas].reverse().map(({ servico, agenda }) => [servico, agenda])
      : servicos?.map((servico) => [servico, agendas?.[0]]),
  );
  const ids = etapas ? etapas.map(({ servico }) => servico) : (servicos ?? []);
  return [...new Set(ids)].map((id) => ({
    id,
    servico: opcoesServicos[id]?.label ?? '',
    agenda: opcoesAgendas.find(({ valor }) => valor === agendaPorServico.get(id))?.label ?? '',
  }));
}

export const somarValores = (valores: RetornoPagamento['valores'] | null | undefined): number =>
  somarReais(Object.values(valores ?? {}));

/** What is left to pay in money after the points that the client spends; null when none are spent. */
export function valorAposPontos({
  valores,
  valor,
  fidelizacao,
}: Pick<RetornoPagamento, 'valores' | 'valor' | 'fidelizacao'>): number | null {
  const pontos = fidelizacao?.pontos ?? 0;
  const base = somarValores(valores) || valor;
  return pontos < 0 && base ? somarReais([base, pontos]) : null;
}

/** What nobody owes any more once an open entry is paid with this amount; 0 while the amount is still to be typed. */
export const valorPerdoado = (
  emAberto: number | null | undefined,
  valor: number | null | undefined,
): number => (typeof valor === 'number' ? Math.max(0, restoReais(emAberto, valor)) : 0);
