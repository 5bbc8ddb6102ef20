import { opcoesEnum, type Tabela } from './opcoes-enum';

/** What a staff member may do. The twins "(outras agendas)" hold for bookings without any agenda of the member. */
export const PermissoesProfissional = {
  financeiroEntradasSaidasLancamento: 'Financeiro - Entradas e Saídas (Lançamento)',
  financeiroEntradasSaidasListagem: 'Financeiro - Entradas e Saídas (Listagem)',
  financeiroValidarComprovantes: 'Financeiro - Validar Comprovantes Pagamento Online',
  financeiroDesfazerPagamento: 'Financeiro - Cancelar/Desfazer Pagamento',
  financeiroLancamentoPagamentoAgenda:
    'Financeiro - Pagamento Agenda (Lançamento Entradas / Saídas)',
  financeiroExtratoPgtoAgendasRelatorio: 'Financeiro - Extrato Pgto Agendas (Relatório)',
  financeiroExtratoPgtoAgendas: 'Financeiro - Extrato Pgto Agendas (Tela Pagamento Agendas)',
  financeiroPodeVisualizarRelatoriosMensais: 'Financeiro - Pode visualizar relatórios mensais',
  financeiroRelatoriosMensaisAgendamentosMostrarTotalizador:
    'Financeiro - Relatório Mensal - Na aba Agendamentos mostrar totalizador',
  agendaPodeVisualizarTodasAgendas: 'Agenda - Pode visualizar todas as agendas',
  agendaPodeVisualizarSuaComissao: 'Agenda - Pode visualizar sua comissão / porcentagem',
  agendaPodeAgendarHorarios: 'Agenda - Pode agendar horários',
  agendaPodeAtualizarSituacaoHorarios: 'Agenda - Pode atualizar a situação dos horários',
  agendaPodeAtualizarProntuarioAtendimentos:
    'Agenda - Pode atualizar o prontuário dos atendimentos',
  agendaPodeAgendarHorariosOutrasAgendas: 'Agenda - Pode agendar horários (outras agendas)',
  agendaPodeAtualizarSituacaoHorariosOutrasAgendas:
    'Agenda - Pode atualizar a situação dos horários (outras agendas)',
  agendaPodeAtualizarProntuarioAtendimentosOutrasAgendas:
    'Agenda - Pode atualizar o prontuário dos atendimentos (outras agendas)',
  agendaPodeAtualizarSituacaoPagamento: 'Agenda - Pode atualizar situação pagamento horário',
  agendaPodeExcluirAgendamento: 'Agenda - Pode excluir horário',
  agendaPodeAtualizarValoresAgendamento: 'Agenda - Pode atualizar valores horário',
  agendaPodeIndisponibilizarHorarios: 'Agenda - Pode indisponibilizar/disponibilizar horários',
  podeVisualizarChat: 'Chat - Pode visualizar conversas no chat',
  clientesPodeAtualizarTelefone: 'Clientes - Pode atualizar telefone',
  clientesPodeVisualizarTelefone: 'Clientes - Pode visualizar telefone',
  notificacoesPodeVisualizarRelatorio: 'Notificações - Pode visualizar relatório',
  restaurantesPodeEditarConfiguracoes: 'Restaurantes - Pode editar configurações',
  restaurantesPainelPedidos: 'Restaurantes - Painel Pedidos',
  restaurantesExecucaoPedidos: 'Restaurantes - Execução Pedidos',
  restaurantesTelaPagamentos: 'Restaurantes - Tela pagamentos',
  restaurantesTelaCaixa: 'Restaurantes - Tela caixa',
  restaurantesTelaNFCe: 'Restaurantes - Tela NFC-e',
  restaurantesPodeAtualizarPedido: 'Restaurantes - Pode atualizar pedidos',
  restaurantesPodeAtualizarValoresPedido: 'Restaurantes - Pode atualizar valores pedidos',
  restaurantesPodeExcluirPedido: 'Restaurantes - Pode excluir pedidos',
  comandaPodeAdicionar: 'Comanda - Pode cadastrar/editar comandas',
  comandaPodeExcluir: 'Comanda - Pode excluir comandas',
} as const;
export type PermissoesProfissional =
  (typeof PermissoesProfissional)[keyof typeof PermissoesProfissional];

/** Labels that say more than the stored value. */
export const DescricaoPermissoes: Tabela = {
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

export const OpcoesPermissoes = opcoesEnum(PermissoesProfissional, { labels: DescricaoPermissoes });
