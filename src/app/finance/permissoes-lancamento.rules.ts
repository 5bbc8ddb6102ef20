import { TipoLancamento } from '../core/enums/financeiro';
import { PermissoesProfissional } from '../core/enums/profissional';
import { pode, type MembroEquipe } from '../core/identity/equipe.rules';
import { iguais } from '../core/utils/diff-objetos';
import type { Lancamento } from './lancamento.model';
import { pagaOutros, pendente } from './quem-deve.rules';

type Gravado = Partial<Lancamento> | null;

/** What nobody changes of an advance that a payout has deducted. */
export const CAMPOS_DO_VALE = ['valor', 'agendaDestino', 'situacaoPagamento'] as const;

/** Proof, receipt and what others pay of it come to a received entry by whoever works with it. */
const LIVRES: Partial<Lancamento> = {
  pgto: null,
  dataImpressao: null,
  quitado: false,
  valorPendente: null,
};
/** Registering a payment changes these fields, too. */
const PAGAMENTO: Partial<Lancamento> = {
  ...LIVRES,
  situacaoPagamento: null,
  dataSituacaoPagamento: null,
  valor: null,
  valorPago: null,
  valores: null,
};

/**
 * Whether the member may make, change (from `antes` to `depois`) or delete the entry. What clients pay is everybody's
 * to enter.
 *
 * @param proprio the member has entered it
 */
export function podeGravarLancamento(
  membro: MembroEquipe,
  antes: Gravado,
  depois: Gravado,
  proprio = false,
): boolean {
  const tipos = [antes?.tipo, depois?.tipo];
  const {
    agendaPodeAtualizarSituacaoPagamento,
    agendaPodeExcluirAgendamento,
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
  const saida = tipos.includes(TipoLancamento.Saida);
  const recebido = !!antes && !pendente(antes);
  if (!saida && (!recebido || proprio)) return true;
  const mudaSo = (campos: Partial<Lancamento>) =>
    !!antes && !!depois && iguais({ ...antes, ...campos }, { ...depois, ...campos });
  return (
    pode(membro, financeiroEntradasSaidasLancamento) ||
    (!saida && mudaSo(LIVRES)) ||
    // A client's visits are deleted together with the package that they belong to.
    (antes?.tipo === TipoLancamento.Pacote &&
      !depois &&
      pode(membro, agendaPodeExcluirAgendamento)) ||
    (mudaSo(PAGAMENTO) && pode(membro, agendaPodeAtualizarSituacaoPagamento))
  );
}

/** What a member of the staff may do with a stored entry: its form offers that, and nothing else. */
export interface DireitosLancamento {
  /** All of it. */
  alterar: boolean;
  /** Only how it is paid. */
  pagar: boolean;
  duplicar: boolean;
  excluir: boolean;
}

export function direitosSobre(
  membro: MembroEquipe,
  lancamento: Lancamento,
  proprio: boolean,
): DireitosLancamento {
  const podeGravar = (depois: Gravado) => podeGravarLancamento(membro, lancamento, depois, proprio);
  return {
    alterar: podeGravar({ ...lancamento, descricao: `${lancamento.descricao ?? ''}.` }),
    pagar: podeGravar({ ...lancamento, valor: (lancamento.valor ?? 0) + 1 }),
    duplicar: podeGravarLancamento(membro, null, lancamento),
    // Then the payment of the others is taken back.
    excluir: pagaOutros(lancamento)
      ? pode(membro, PermissoesProfissional.financeiroDesfazerPagamento)
      : podeGravar(null),
  };
}
