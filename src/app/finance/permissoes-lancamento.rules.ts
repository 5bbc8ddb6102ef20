import { TipoLancamento } from '../core/enums/financeiro';
import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { iguais } from '../core/utils/diff-objetos';
import type { Lancamento } from './lancamento.model';

type Gravado = Partial<Lancamento> | null;

/** Registering a payment changes these fields, the last of them by the server. */
const SEM_PAGAMENTO: Partial<Lancamento> = {
  situacaoPagamento: null,
  dataSituacaoPagamento: null,
  valor: null,
  pgto: null,
  quitado: false,
};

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
    iguais({ ...antes, ...SEM_PAGAMENTO }, { ...depois, ...SEM_PAGAMENTO }) &&
    pode(membro, agendaPodeAtualizarSituacaoPagamento);
  return soPagamento || pode(membro, financeiroEntradasSaidasLancamento);
}
