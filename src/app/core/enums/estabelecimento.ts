/*
 * Choices that configure an establishment: the features it has switched on, its kind of document,
 * the form of its terms of service and who sees the booking button. Constants and type share a
 * name, and opcoesEnum makes the options from the same object, so a new entry is written in one
 * place.
 */
import { opcoesEnum } from './opcoes-enum';

/** What an establishment can switch on; its document lists the values. */
export const Funcionalidades = {
  agendamentos: 'Agendamentos - Agenda',
  petshop: 'Petshop - Meus Pets',
  convenciosCliente: 'Clínicas - Convênios dos Clientes',
  avaliacoesCliente: 'Clínicas - Avaliações dos Clientes',
  financeiroFormasPagamento: 'Financeiro - Formas Pagamento',
  financeiroEnvioComprovantes: 'Financeiro - Envio de Comprovantes',
  financeiroClientes: 'Financeiro - Situação Financeira dos Clientes',
  financeiroReciboPagamentoClientes: 'Financeiro - Recibo Pagamento dos Clientes',
  financeiroImpressaoReciboPagamentoClientes:
    'Financeiro - Impressão Recibo Pagamento dos Clientes',
  agendamentosParaTerceiros: 'Agendamentos - Agendamento em nome de outra pessoa/dependente',
  agendamentosGerarEmMassa: 'Agendamentos - Gerar Agendamentos em Massa',
  agendamentosHistoricoSituacoes: 'Agendamentos - Histórico de Situações Agendamento',
  restaurantes: 'Restaurantes - Cardápio / Pedidos',
  comandas: 'Comandas - Gestão de Comandas',
  financeiroTotalDiarioAgenda: 'Financeiro - Mostrar total diário na Agenda',
  financeiroEntradasSaidas: 'Financeiro - Entradas e Saídas',
  financeiroPacotesCliente: 'Financeiro - Caixa / Pacotes do cliente',
  financeiroExtratoPgtoAgendas: 'Financeiro - Extrato Pgto Agendas',
  mostrarAvaliacoesCliente: 'Clínicas - Mostrar Avaliações dos Clientes',
  mostrarProntuariosCliente: 'Clínicas - Mostrar Prontuários dos Clientes',
  fidelizacao: 'Fidelização / Pontos',
  relatoriosXlsx: 'Relatórios XLSX',
  amazonS3: 'Integração - Amazon S3',
  integracaoPagamentos: 'Integração - Pagamentos',
  pedidosImpressao: 'Pedidos - Impressão',
  pedidosImpressaoBluetooth: 'Pedidos - Impressão (Bluetooth)',
  pedidosEmissaoNFCe: 'Pedidos - Emissão de NFC-e',
  pedidosEnderecoCompleto: 'Pedidos - Obrigar o Preenchimento do Endereço Completo',
  pedidosUsuarioNaoCadastrado: 'Pedidos - Permitir realização pedidos Usuário s/ Cadastro',
  filiais: 'Filiais - Acesso as filiais no mesmo Aplicativo',
  termosServicos: 'Termos Uso / Serviços',
  /** Marks the establishment of the platform's own operator. */
  movrel: 'Movrel - Nunca utilizar esta funcionalidade!',
} as const;
/**
 * A union of the long texts, not of the short keys: "Agendamentos - Agenda" belongs to it,
 * "agendamentos" does not. As an establishment's document lists these texts, rewording one would
 * leave documents with the former text without that feature. The part before the dash can't be
 * relied on as a group, since "Relatórios XLSX" has none.
 */
export type Funcionalidades = (typeof Funcionalidades)[keyof typeof Funcionalidades];

/**
 * Handed the whole object, the last entry included, which its own text says never to use.
 */
export const OpcoesFuncionalidades = opcoesEnum(Funcionalidades);

/**
 * Keys and values are alike here, so either can be compared with the same text.
 */
export const TipoDoc = {
  CPF: 'CPF',
  CNPJ: 'CNPJ',
} as const;
export type TipoDoc = (typeof TipoDoc)[keyof typeof TipoDoc];

export const OpcoesTipoDoc = opcoesEnum(TipoDoc);

/**
 * Tells whether the terms are given as text or as a link.
 */
export const TipoTermosServicos = {
  Texto: 'Texto',
  Link: 'Link',
} as const;
export type TipoTermosServicos = (typeof TipoTermosServicos)[keyof typeof TipoTermosServicos];

export const OpcoesTipoTermosServicos = opcoesEnum(TipoTermosServicos);

/** Who sees the button for booking at once. */
export const MostrarBotaoAgendeAgora = {
  Todos: 'Todos',
  SomenteClientesHabilitados: 'Somente clientes habilitados',
} as const;
/**
 * The type admits just the two texts above; a misspelt one fails to compile.
 */
export type MostrarBotaoAgendeAgora =
  (typeof MostrarBotaoAgendeAgora)[keyof typeof MostrarBotaoAgendeAgora];

export const OpcoesMostrarBotaoAgendeAgora = opcoesEnum(MostrarBotaoAgendeAgora);
