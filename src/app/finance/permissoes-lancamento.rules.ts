import { TipoLancamento } from '../core/enums/financeiro';
import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { iguais } from '../core/utils/diff-objetos';
import type { Lancamento } from './lancamento.model';

type Gravado = Partial<Lancamento> | null;

/** What registering a payment changes, and what the server keeps. */
const PAGAMENTO: (keyof Lancamento)[] = [
  ...(['situacaoPagamento', 'dataSituacaoPagamento', 'valor', 'pgto', 'quitado'] as const),
];

/**
 * Whether the member may make, change (from `antes` to `depois`) or delete the entry. What clients pay is everybody's
 * to enter.
 */
export function podeGravarLancamento(
  membro: MembroEquipe,
  antes: Gravado,
  depois: Gravado,
): boolean {
  const tipos = [antes?.tipo, depois?.tipo];
  const {
    agendaPodeAtualizarSituacaoPagamento,
    financeiroEntradasSaidasLancamento,
    financeiroExtratoPgtoAgendas,
    financeiroLancamentoPagamentoAgenda,
  } = PermissoesProfissional;

  if (tipos.includes(TipoLancamento.Pagamento)) {
    return (
      pode(membro, financeiroLancamentoPagamentoAgenda) ||
      pode(membro, financeiroExtratoPgtoAgendas)
    );
  }
  if (!tipos.includes(TipoLancamento.Saida)) return true;
  const soPagamento =
    !!antes &&
    !!depois &&
    iguais({ ...antes, ...semPagamento }, { ...depois, ...semPagamento }) &&
    pode(membro, agendaPodeAtualizarSituacaoPagamento);
  return soPagamento || pode(membro, financeiroEntradasSaidasLancamento);
}

const semPagamento = Object.fromEntries(PAGAMENTO.map((campo) => [campo, null]));
