/*
 * Builds the list of permissions to choose from, replacing the label where the stored value is too
 * terse to explain the right. The table is keyed by the permission's value, not by its member
 * name, because the option builder looks labels up by value. Rewording a label here leaves the
 * stored permissions as they are.
 */
import { opcoesEnum, type Tabela } from './opcoes-enum';
import { PermissoesProfissional } from './profissional';

/** Labels that say more than the stored value. */
const DescricaoPermissoes: Tabela = {
  [PermissoesProfissional.financeiroEntradasSaidasLancamento]:
    'Financeiro - Entradas e Saídas (Lançamento, pode apenas lançar registros)',
  [PermissoesProfissional.financeiroEntradasSaidasListagem]:
    'Financeiro - Entradas e Saídas (Pode visualizar a Listagem de todos os lançamentos)',
  [PermissoesProfissional.financeiroLancamentoPagamentoAgenda]:
    'Financeiro - Pagamento Agenda (Lançamento Entradas / Saídas) Usuário pode efetuar o lançamento de Vales/Adiantamentos a profissionais',
  [PermissoesProfissional.financeiroExtratoPgtoAgendasRelatorio]:
    'Financeiro - Relatório Mensal - Extrato Agenda/Profissional (Profissional pode ver sua comissão no relatório de extrato referente aos seus agendamentos)',
  [PermissoesProfissional.financeiroExtratoPgtoAgendas]:
    'Financeiro - Tela Extrato Pgto Agendas (Usuário pode efetuar o pagamento dos percentuais para o profissional/agenda)',
  [PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios]:
    'Agenda - Pode atualizar a situação dos horários (pode alterar para: confirmado, cancelado, realizado, recuperado...)',
  [PermissoesProfissional.agendaPodeAtualizarSituacaoHorariosOutrasAgendas]:
    'Agenda - Pode atualizar a situação dos horários (outras agendas) (pode alterar para: confirmado, cancelado, realizado, recuperado...)',
  [PermissoesProfissional.agendaPodeAtualizarSituacaoPagamento]:
    'Agenda - Pode atualizar situação pagamento/recebimento do horário (pode alterar o agendamento para pago (dinheiro, cartão, pix...))',
};

/**
 * Eight permissions take their text from the table; the other 28 fall back to their own value. A
 * permission added to the enumeration therefore appears here without further work, in its place
 * among the members.
 */
export const OpcoesPermissoes = opcoesEnum(PermissoesProfissional, { labels: DescricaoPermissoes });
