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
/**
 * Union of the permission texts, not of the member names: 'Comanda - Pode excluir comandas'
 * belongs to it, 'comandaPodeExcluir' does not. `as const` keeps the texts literal; without it the
 * union would widen to string and a mistyped permission would compile. The value is what
 * identifies a permission, so rewording one makes it a different permission, and a list that holds
 * the former text no longer matches. To change only what is displayed, give the permission a label
 * in the table beside its option list, which is keyed by these values.
 */
export type PermissoesProfissional =
  (typeof PermissoesProfissional)[keyof typeof PermissoesProfissional];
