/*
 * Describes the administration screens for scheduling as data: the record each opens on, the one
 * text typed into it and the fields its save may write. The agendas and steps that these records
 * name by id are kept apart and have to be stored before a screen that refers to them opens. An
 * expected write holds more than the typed field where saving also derives or fills in other
 * values.
 */
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import type { Tela } from './tela';

/** An establishment of its own: others book at those of the demo. */
const LOJA = 'lojaDosAgendamentos';
const A = `/admin/e/${LOJA}/a`;
/**
 * Serves both as the stored map and as the base of the expected one: a single label changes, and
 * all other keys, those with null too, have to come back as they were.
 */
const LEGENDAS = {
  labelBtnAgendeAgora: 'Agende Agora',
  labelBtnMeusHorarios: 'Meus Horários',
  labelBtnMarcarHorario: null,
  agendarSomenteComUmaAgenda: true,
  notificarProfissionaisInternamente: false,
  registrarPagamentoAutomaticamente: false,
  intervaloEntreAgendamentos: '00:05',
  regraTotalizadores: null,
  regraPagamentoAgendas: null,
  regraExibicaoProntuariosAvaliacoes: 'Expandidos',
};
/**
 * Stored as the icon of the establishment and as the photo of an agenda. No expected write names
 * it, so saving a text must leave it alone.
 */
const FOTO = { id: 'foto', doc: '/estabelecimentos/x', caminho: 'x.png', url: '/assets/x.png' };
/**
 * Takes the id from the last part of the path: 'agenda/ana' is stored below the establishment with
 * the id 'ana'. An id in the record itself would win, because the record is spread last.
 */
const abaixoDaLoja = (registros: Record<string, Record<string, unknown>>) =>
  Object.fromEntries(
    Object.entries(registros).map(([caminho, registro]) => [
      `/estabelecimentos/${LOJA}/${caminho}`,
      { id: caminho.split('/').pop(), ...registro },
    ]),
  );
/** What the records below refer to. */
export const DA_LOJA = abaixoDaLoja({
  'agenda/ana': { nome: 'Ana', ativa: true, ordem: 2 },
  'agenda/bia': { nome: 'Bia', ativa: true, ordem: 1 },
  'etapasServicos/lavar': {
    nome: 'Lavar',
    duracao: '00:30',
    ocupaQuantasAgendas: 1,
    agendas: ['bia'],
  },
  'etapasServicos/pausa': { nome: 'Pausa', duracao: '00:15', ocupaQuantasAgendas: 0 },
});

/**
 * The service shows how derived fields are expected. Only its name is typed, yet its stored agenda
 * 'ana' and 00:20 give way to what its steps yield: 'lavar' takes 00:30 at 'bia', while 'pausa'
 * takes 00:15 and occupies no agenda. So the agendas become 'bia', the duration 00:30, and the
 * customer's duration 00:30 + 00:15 = 00:45.
 */
export const AGENDAMENTOS: Tela[] = [
  {
    caminho: A,
    documento: '',
    registro: {
      nome: 'Loja',
      fusoHorario: 'America/Sao_Paulo',
      funcionalidades: [Funcionalidades.agendamentos],
      icone: FOTO,
      agendamentos: LEGENDAS,
      mostrarValor: false,
      mostrarAgendas: true,
      horasAntecedenciaAgendamento: 0.5,
      mostrarBotaoCancelamento: true,
      mostrarBotaoAgendeAgora: 'Todos',
      mostrarMesTodoCalendario: true,
      // Only the platform changes these: neither they nor their defaults are written.
      situacoesUtilizadas: ['Realizado', 'Confirmado'],
    },
    campo: "Label p/ botão 'Agende Agora'",
    texto: 'Marque já',
    grava: {
      agendamentos: { ...LEGENDAS, labelBtnAgendeAgora: 'Marque já' },
      mostrarBotaoCancelamento: 6,
      limiteAgendamentosConfirmacaoAutomatica: 2,
    },
  },
  {
    caminho: `${A}/agendas/teste`,
    documento: 'agenda/teste',
    registro: {
      nome: 'Sala',
      foto: FOTO,
      tamanhoAgenda: 60,
      atendimentosParalelos: 2,
      oculta: true,
      ativa: true,
      fatorHorariosAgenda: '00:20',
    },
    campo: 'Nome',
    texto: 'Sala Azul',
    grava: { nome: 'Sala Azul' },
  },
  {
    caminho: `${A}/servicos/teste`,
    documento: 'servicos/teste',
    registro: {
      nome: 'Banho',
      idServicoPai: null,
      // What follows from the steps was stored before they changed.
      etapas: ['pausa', 'lavar'],
      agendas: ['ana'],
      duracao: '00:20',
      duracaoCliente: '00:20',
      valor: 50,
      publico: false,
      ativo: true,
      atendimentosSimultaneos: 1,
    },
    campo: 'Nome',
    texto: 'Banho Morno',
    grava: { nome: 'Banho Morno', agendas: ['bia'], duracao: '00:30', duracaoCliente: '00:45' },
  },
  {
    caminho: `${A}/etapas-servicos/teste`,
    documento: 'etapasServicos/teste',
    registro: {
      nome: 'Secar',
      duracao: '00:10',
      ocupaQuantasAgendas: 1,
      agendas: ['ana', 'bia'],
      agendasObrigatorias: null,
    },
    campo: 'Duração',
    texto: '00:25',
    grava: { duracao: '00:25' },
  },
  {
    caminho: `${A}/informativos-servicos/teste`,
    documento: 'informativosServicos/teste',
    registro: {
      titulo: 'Contato',
      campoPreenchimento: true,
      campoCliente: 'email',
      tipo: 'email',
      obrigatorio: true,
      mostrarJuntoLabelServico: false,
    },
    campo: 'Título',
    texto: 'Seu E-mail',
    grava: { titulo: 'Seu E-mail' },
  },
  {
    caminho: `${A}/horarios-atendimento/teste`,
    documento: 'horariosAtendimento/teste',
    registro: {
      agendas: ['bia', 'ana'],
      dias: [1, 3],
      inicio: '09:00',
      termino: '12:00',
      servicos: null,
      atendeServicos: null,
    },
    campo: 'Inicio',
    texto: '08:30',
    grava: { inicio: '08:30' },
  },
  {
    caminho: `${A}/modelos-prontuario/teste`,
    documento: 'modelosProntuariosAtendimento/teste',
    registro: { nome: 'Corte', descricao: 'Máquina' },
    campo: 'Nome do Modelo',
    texto: 'Corte e Barba',
    grava: { nome: 'Corte e Barba' },
  },
];
