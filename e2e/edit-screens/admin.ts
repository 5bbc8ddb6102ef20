/*
 * Describes four screens of an establishment's administration for the common edit check: a
 * professional, a notification setting, a holiday and the loyalty programme. DA_ADMINISTRACAO is
 * seeded first and holds the agenda and the client that the records point to. Each entry then
 * pairs a full record with one typed change and the fields that this change alone may alter. LOJA
 * ties paths, seeds and records together.
 */
import type { Tela } from './tela';

/** An establishment of its own: others book at those of the demo. */
const LOJA = 'lojaDaAdministracao';

/** What the records below refer to. */
export const DA_ADMINISTRACAO = {
  [`/estabelecimentos/${LOJA}`]: {
    id: LOJA,
    nome: 'Loja',
    funcionalidades: ['Agendamentos - Agenda'],
    admin: { ativo: true },
  },
  [`/estabelecimentos/${LOJA}/agenda/ana`]: { id: 'ana', nome: 'Ana', ativa: true },
  [`/estabelecimentos/${LOJA}/clientes/teste`]: {
    usuario: 'teste',
    nome: 'Teste Silva',
    dataUltimoAcesso: '2026-01-01T00:00:00.000Z',
  },
};

/**
 * The agenda "ana" must exist in the seeds above, as the professional and the notification both
 * name it. The notification's documento starts with a slash, because it is kept outside the
 * establishment, which it names in a field instead. The professional's id is undefined to cancel
 * the one the check would add. For the holiday a refused save is reported as a missing connection,
 * hence its own recusa. In the loyalty programme the text "12" must be stored as the number 12.
 */
export const ADMINISTRACAO: Tela[] = [
  {
    caminho: `/admin/e/${LOJA}/profissionais/teste`,
    documento: 'profissionais/teste',
    registro: {
      id: undefined,
      usuario: 'teste',
      nome: 'Teste',
      permissoes: ['Agenda - Pode agendar horários'],
      agendas: ['ana'],
      ordem: 9,
    },
    campo: 'Nome',
    texto: 'Teste S.',
    grava: { nome: 'Teste S.' },
  },
  {
    caminho: `/admin/e/${LOJA}/configuracaoNotificacoes/teste`,
    documento: '/notificacoes/info/configuracoes/teste',
    registro: {
      estabelecimento: LOJA,
      nome: 'Lembretes',
      metodo: 'Aplicativo',
      horario: { inicio: '08:00', termino: '20:00' },
      agendas: ['ana'],
      servicos: null,
      clientes: null,
      whatsapp: { somenteNaoCadastrados: false, contato: null, telefone: null },
      tiposNotificacao: ['Lembrete do Agendamento', 'Situação do Agendamento'],
      tipos: [
        {
          tipo: 'Lembrete do Agendamento',
          notificacao: { titulo: 'Até já', conteudo: 'Olá [cliente]' },
          horasAntecedencia: 3,
        },
        {
          tipo: 'Situação do Agendamento',
          notificacao: { titulo: 'Novidade', conteudo: 'Agora: [situacao]' },
          situacoes: ['Cancelado'],
        },
      ],
    },
    campo: 'Nome',
    texto: 'Lembretes e avisos',
    grava: { nome: 'Lembretes e avisos' },
  },
  {
    caminho: `/admin/e/${LOJA}/feriados/2031-04-21`,
    documento: 'feriados/2031-04-21',
    registro: { data: '2031-04-21', nome: 'Tiradentes' },
    campo: 'Nome',
    texto: 'Dia de Tiradentes',
    grava: { nome: 'Dia de Tiradentes' },
    recusa: 'Sem conexão',
  },
  {
    caminho: `/admin/e/${LOJA}/fidelizacao`,
    documento: 'config/fidelizacao',
    registro: {
      apenasRegistrosCliente: true,
      formato: 'Pontos',
      cashback: { utilizacaoCliente: true, limiteUtilizacaoPorVez: 15 },
      percentual: 10,
      mesesValidade: 6,
      informacoes: null,
    },
    campo: 'Validade',
    texto: '12',
    grava: { mesesValidade: 12 },
  },
];
