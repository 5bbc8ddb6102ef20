/*
 * Holds the demo's cast as plain data: cities, categories, people, and the establishments with
 * their agendas, services, opening hours and settings. The records point at one another by short
 * keys, or by name where a record has no key, and code elsewhere in the demo turns those keys into
 * ids. These links are mostly plain strings that the compiler does not check, so a renamed key or
 * service has to be changed wherever it is mentioned. Several lists share the same set of
 * features, and the settings that differ are laid over the app's defaults.
 */
import { RegraExibicaoProntuariosAvaliacoes } from '../../src/app/core/enums/agendamento';
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { configPadraoAgendamentos } from '../../src/app/core/establishment/estabelecimento.rules';
import type { Data } from '../types';
import type { Colours, Emblem } from './pictures';

/** Who and what the demo holds. `key` stands for the record's id wherever another one refers to it. */

export interface Person {
  /**
   * Must be unique among people. Establishments use it for their administrator, professionals and
   * customers, agendas for their owner, pets for the person responsible, and the sample orders for
   * `cliente`.
   */
  key: string;
  nome: string;
  telefone: string;
  /**
   * Given as true or left out; the list below never sets it to false.
   */
  cabeloLongo?: boolean;
  /**
   * Day before month and no year, as in 30/05, unlike a pet's date of birth.
   */
  diaMesAniversario: string;
  /** Named in the terminal as a way in. */
  papel?: string;
}

/**
 * A column of bookings, belonging to a professional or to a room. Services refer to it by `key`,
 * while `nome` is what is shown for it.
 */
export interface Agenda {
  key: string;
  nome: string;
  /** The professional whose agenda it is; a room has none. */
  profissional?: string;
  /**
   * Further fields for this agenda alone, such as the establishment's commission or how many
   * bookings may run side by side.
   */
  campos?: Data;
}

/**
 * Has no key of its own: its name is what `pai` and the establishment's `clientes` refer to, so
 * names must be unique within an establishment and a new name must be carried over to both.
 */
export interface Servico {
  nome: string;
  /**
   * Keys of the agendas that offer it, taken from the same establishment. A customer may be seen
   * in any of them, whereas `sala` is needed as well.
   */
  agendas: string[];
  /** The agenda of the room that it also needs. */
  sala?: string;
  /**
   * Hours and minutes as text, with two digits each: 01:30 is ninety minutes.
   */
  duracao: string;
  /**
   * In reais. Null means that no price applies, as with the restaurant's tables, and is not the
   * same as a price of 0.
   */
  valor: number | null;
  /** The name of the service that it is a specialisation of. */
  pai?: string;
  /** The names of the steps that it is made of, and of what is said or asked with it. */
  etapas?: string[];
  /**
   * These match `titulo` in the establishment's own `informativos`, while `etapas` match `nome` in
   * its steps. Text that differs by an accent points at nothing.
   */
  informativos?: string[];
  /**
   * Fields that few services need, kept apart so that the common ones stay short. `duracaoCliente`
   * is an example: the postural assessment holds the agenda for 01:00 but has 00:50 here.
   */
  campos?: Data;
}

/**
 * All that makes up one business. The lists inside it refer to each other, to the people in
 * PESSOAS, and to CIDADES and CATEGORIAS, so an entry can be read from top to bottom but not moved
 * to another business piece by piece.
 */
export interface Estabelecimento {
  /**
   * Typed as an emblem, so the key also chooses the drawing, and it doubles as the key from which
   * the id is made. demoOrders() compares it with `restaurante` to decide whether there are orders
   * to store.
   */
  key: Emblem;
  nome: string;
  /**
   * One text with commas between the words, not a list.
   */
  palavrasChaves: string;
  descricao: string;
  endereco: string;
  /**
   * Decimal degrees; south and west are negative, so both numbers are below zero here.
   */
  localizacao: { latitude: number; longitude: number };
  /**
   * A key from CATEGORIAS, not the name that is shown.
   */
  categoria: string;
  /**
   * A key from CIDADES. The address repeats the city in words, so a move to another city changes
   * both, and the coordinates too.
   */
  cidade: string;
  /**
   * Has to suit theme(): six-digit hex, and dark enough for the white text that it sets on top.
   */
  cores: Colours;
  /**
   * Which features are switched on, by the values of `Funcionalidades`. The sample data should
   * keep to them: pets, for instance, are listed where `petshop` is on.
   */
  funcionalidades: string[];
  /**
   * One person's key. In the restaurant this person also registers the orders taken at a table and
   * receives the payments of the sample orders.
   */
  administrador: string;
  /**
   * Keys of the people who work here, without the administrator. In the data below each of them
   * also owns an agenda.
   */
  profissionais: string[];
  /** People with the app, each with the service that they come for. */
  clientes: Record<string, string>;
  /**
   * Declared here and used by `servicos` and `etapas`; a key that is missing from this list leaves
   * those pointing at nothing.
   */
  agendas: Agenda[];
  servicos: Servico[];
  /**
   * The steps that a service can be split into. A step with no agendas occupies nobody: in the pet
   * shop the two steps with an agenda add up to 01:30, the service's `duracao`, and the pause of
   * 00:15 between them brings the customer's time to 01:45.
   */
  etapas?: { nome: string; duracao: string; agendas: string[] }[];
  /**
   * Notices shown with a service, found by `titulo`. With `campoPreenchimento` in `campos` a
   * notice also asks for an answer, and `obrigatorio` says whether it may be left blank.
   */
  informativos?: { titulo: string; descricao: string; campos?: Data }[];
  /** What the records of appointments begin with. */
  modelos?: { nome: string; descricao: string }[];
  /**
   * Days are numbered from Sunday as 0, so the restaurant's 2 to 6 and 0 are Tuesday to Sunday. A
   * day with a break appears in two entries: 09:00 to 12:00 and 13:00 to 19:00 leave noon free.
   * The same hours are told in words in `sobre`, so both need the same change.
   */
  horarios: { dias: number[]; inicio: string; termino: string }[];
  /** The page about itself, paragraph by paragraph. */
  sobre: string[];
  /**
   * Given by the pet shop alone; the others leave it out.
   */
  pets?: Pet[];
  /** What customers agree to before they book. */
  termos?: string;
  /** Where its settings differ from those of a new establishment. */
  campos?: Data;
}

/**
 * An animal, looked after by one of the customers of the same establishment.
 */
export interface Pet {
  nome: string;
  /**
   * A person's key. Each one used below is also among the pet shop's `clientes`, so the animal's
   * owner has a service to come for.
   */
  responsavel: string;
  /**
   * Breed, sex and the like. `dataNascimento` is text with the year first, as in 2021-08-14.
   */
  campos: Data;
}

/**
 * The keys are what an establishment gives as `cidade`. The coordinates are those of the city as a
 * whole, not of an address, so they differ slightly from the `localizacao` of the businesses in
 * it.
 */
export const CIDADES = [
  { key: 'portoAlegre', nome: 'Porto Alegre', latitude: -30.0346, longitude: -51.2177 },
  { key: 'gramado', nome: 'Gramado', latitude: -29.3747, longitude: -50.8764 },
];

/**
 * One category for each kind of emblem, under a plural key of its own: `barbearias` here,
 * `barbearia` there. `clara` and `escura` are a pale and a dark tone of the same hue.
 */
export const CATEGORIAS = [
  { key: 'barbearias', nome: 'Barbearias', clara: '#e4e9fb', escura: '#3451b2' },
  { key: 'clinicas', nome: 'Clínicas', clara: '#d9f2ee', escura: '#0b7a75' },
  { key: 'petshops', nome: 'Pet shops', clara: '#fdebd3', escura: '#b45d00' },
  { key: 'restaurantes', nome: 'Restaurantes', clara: '#fbdfdc', escura: '#a83232' },
];

/**
 * Pads to four digits so that the numbers all have the same length: 1 ends in 0001 and 103 in
 * 0103. It holds for 0 to 9999; a larger number would make the phone too long.
 */
const phone = (number: number) => `+555199900${String(number).padStart(4, '0')}`;

/**
 * Each number given to phone() is used once, since two people with the same one could not be told
 * apart by it. They go by group: 1 for the general administrator, from 10, 20, 30 and 40 for the
 * staff of the four businesses, and from 100 for customers. The same customers come to several
 * businesses, which shows one account with more than one establishment. The general administrator
 * is not named by any of them.
 */
export const PESSOAS: Person[] = [
  {
    key: 'helena',
    nome: 'Helena Duarte',
    telefone: phone(1),
    cabeloLongo: true,
    diaMesAniversario: '14/03',
    papel: 'Administradora geral',
  },
  {
    key: 'rafael',
    nome: 'Rafael Prado',
    telefone: phone(10),
    diaMesAniversario: '02/07',
    papel: 'Administrador da barbearia',
  },
  {
    key: 'diego',
    nome: 'Diego Nunes',
    telefone: phone(11),
    diaMesAniversario: '21/11',
    papel: 'Barbeiro',
  },
  { key: 'bruno', nome: 'Bruno Teles', telefone: phone(12), diaMesAniversario: '09/01' },
  {
    key: 'lucia',
    nome: 'Lúcia Amaral',
    telefone: phone(20),
    cabeloLongo: true,
    diaMesAniversario: '30/05',
    papel: 'Administradora da clínica',
  },
  {
    key: 'marina',
    nome: 'Marina Sato',
    telefone: phone(21),
    cabeloLongo: true,
    diaMesAniversario: '17/08',
  },
  { key: 'andre', nome: 'André Fontes', telefone: phone(22), diaMesAniversario: '05/12' },
  {
    key: 'paula',
    nome: 'Paula Werner',
    telefone: phone(30),
    cabeloLongo: true,
    diaMesAniversario: '23/02',
    papel: 'Administradora do pet shop',
  },
  { key: 'joao', nome: 'João Lima', telefone: phone(31), diaMesAniversario: '11/10' },
  {
    key: 'marcos',
    nome: 'Marcos Bellini',
    telefone: phone(40),
    diaMesAniversario: '19/06',
    papel: 'Administrador do restaurante',
  },
  {
    key: 'carla',
    nome: 'Carla Rocha',
    telefone: phone(41),
    cabeloLongo: true,
    diaMesAniversario: '28/09',
  },
  {
    key: 'ana',
    nome: 'Ana Beatriz Souza',
    telefone: phone(100),
    cabeloLongo: true,
    diaMesAniversario: '08/04',
    papel: 'Cliente',
  },
  { key: 'pedro', nome: 'Pedro Martins', telefone: phone(101), diaMesAniversario: '15/05' },
  {
    key: 'camila',
    nome: 'Camila Ferreira',
    telefone: phone(102),
    cabeloLongo: true,
    diaMesAniversario: '26/07',
  },
  { key: 'otavio', nome: 'Otávio Ramos', telefone: phone(103), diaMesAniversario: '03/01' },
  {
    key: 'julia',
    nome: 'Júlia Castro',
    telefone: phone(104),
    cabeloLongo: true,
    diaMesAniversario: '12/12',
  },
];

/**
 * Shared by the barber, the clinic and the pet shop, so an entry added here switches on a feature
 * in all three. The restaurant does not spread this list: it names its own, without the receipts,
 * the daily totals, the agenda statements and the spreadsheet reports.
 */
const FINANCEIRO = [
  Funcionalidades.amazonS3,
  Funcionalidades.financeiroEnvioComprovantes,
  Funcionalidades.financeiroFormasPagamento,
  Funcionalidades.financeiroClientes,
  Funcionalidades.financeiroReciboPagamentoClientes,
  Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
  Funcionalidades.financeiroEntradasSaidas,
  Funcionalidades.financeiroTotalDiarioAgenda,
  Funcionalidades.financeiroExtratoPgtoAgendas,
  Funcionalidades.relatoriosXlsx,
];

/**
 * Where `campos` changes one booking setting, it spreads the defaults of `agendamentos` first, so
 * that the object is whole and the rest keep their usual values; the changes must come after the
 * spread to win. The restaurant's services are made from 2, 4 and 8 places, and its `clientes`
 * repeat the resulting names, such as "Mesa para 2 pessoas", so the wording has to change in both.
 * The Pilates class takes 4 people at once and its room allows 4 bookings in parallel; the two
 * numbers belong together.
 */
export const ESTABELECIMENTOS: Estabelecimento[] = [
  {
    key: 'barbearia',
    nome: 'Barbearia Navalha',
    palavrasChaves: 'barbeiro, corte masculino, barba',
    descricao: 'Corte, barba e conversa boa no Bom Fim.',
    endereco: 'Rua Fernandes Vieira, 412, Bom Fim, Porto Alegre',
    localizacao: { latitude: -30.0339, longitude: -51.2113 },
    categoria: 'barbearias',
    cidade: 'portoAlegre',
    cores: { primary: '#2f3e5c', secondary: '#a83232' },
    funcionalidades: [
      Funcionalidades.agendamentos,
      ...FINANCEIRO,
      Funcionalidades.financeiroPacotesCliente,
      Funcionalidades.comandas,
      Funcionalidades.fidelizacao,
      Funcionalidades.agendamentosGerarEmMassa,
      Funcionalidades.agendamentosHistoricoSituacoes,
    ],
    administrador: 'rafael',
    profissionais: ['diego', 'bruno'],
    clientes: {
      ana: 'Sobrancelha',
      pedro: 'Corte na máquina',
      otavio: 'Barba',
      camila: 'Corte na tesoura',
    },
    agendas: [
      {
        key: 'agendaDiego',
        nome: 'Diego',
        profissional: 'diego',
        campos: { comissaoEstabelecimento: 50 },
      },
      {
        key: 'agendaBruno',
        nome: 'Bruno',
        profissional: 'bruno',
        campos: { comissaoEstabelecimento: 40 },
      },
    ],
    servicos: [
      { nome: 'Corte', agendas: ['agendaDiego', 'agendaBruno'], duracao: '00:30', valor: 50 },
      {
        nome: 'Corte na tesoura',
        pai: 'Corte',
        agendas: ['agendaDiego'],
        duracao: '00:45',
        valor: 65,
      },
      {
        nome: 'Corte na máquina',
        pai: 'Corte',
        agendas: ['agendaDiego', 'agendaBruno'],
        duracao: '00:30',
        valor: 45,
      },
      {
        nome: 'Barba',
        agendas: ['agendaDiego', 'agendaBruno'],
        duracao: '00:30',
        valor: 40,
        campos: { fidelizacao: { pontos: 4 } },
      },
      { nome: 'Sobrancelha', agendas: ['agendaBruno'], duracao: '00:15', valor: 20 },
    ],
    horarios: [
      { dias: [1, 2, 3, 4, 5], inicio: '09:00', termino: '12:00' },
      { dias: [1, 2, 3, 4, 5], inicio: '13:00', termino: '19:00' },
      { dias: [6], inicio: '09:00', termino: '14:00' },
    ],
    sobre: [
      'A Navalha abriu em 2014, em uma antiga alfaiataria do Bom Fim. As cadeiras são de 1958 e o café é por conta da casa.',
      'Atendemos de segunda a sexta, das 9h às 19h, com pausa ao meio-dia, e aos sábados até as 14h.',
      'Há um bicicletário na porta e estacionamento conveniado na mesma quadra.',
    ],
  },
  {
    key: 'clinica',
    nome: 'Clínica Bem Viver',
    palavrasChaves: 'fisioterapia, pilates, massagem, postura',
    descricao: 'Fisioterapia e pilates com acompanhamento de perto.',
    endereco: 'Av. Borges de Medeiros, 2205, Centro, Gramado',
    localizacao: { latitude: -29.3788, longitude: -50.8739 },
    categoria: 'clinicas',
    cidade: 'gramado',
    cores: { primary: '#0b6e69', secondary: '#3f6fae' },
    funcionalidades: [
      Funcionalidades.agendamentos,
      ...FINANCEIRO,
      Funcionalidades.financeiroPacotesCliente,
      Funcionalidades.convenciosCliente,
      Funcionalidades.avaliacoesCliente,
      Funcionalidades.mostrarAvaliacoesCliente,
      Funcionalidades.mostrarProntuariosCliente,
      Funcionalidades.agendamentosParaTerceiros,
    ],
    administrador: 'lucia',
    profissionais: ['marina', 'andre'],
    clientes: { ana: 'Fisioterapia', julia: 'Pilates', otavio: 'Avaliação postural' },
    agendas: [
      { key: 'agendaMarina', nome: 'Dra. Marina', profissional: 'marina' },
      { key: 'agendaAndre', nome: 'Dr. André', profissional: 'andre' },
      {
        key: 'salaPilates',
        nome: 'Sala de pilates',
        campos: { oculta: true, atendimentosParalelos: 4 },
      },
    ],
    servicos: [
      {
        nome: 'Avaliação postural',
        agendas: ['agendaMarina', 'agendaAndre'],
        duracao: '01:00',
        valor: 180,
        campos: { duracaoCliente: '00:50' },
      },
      {
        nome: 'Fisioterapia',
        agendas: ['agendaMarina', 'agendaAndre'],
        duracao: '00:45',
        valor: 120,
      },
      {
        nome: 'Pilates',
        agendas: ['agendaMarina'],
        duracao: '01:00',
        valor: 80,
        sala: 'salaPilates',
        campos: { atendimentosSimultaneos: 4 },
      },
    ],
    modelos: [
      { nome: 'Sessão', descricao: 'Queixa de hoje:\nExercícios:\nPara fazer em casa:' },
      { nome: 'Alta', descricao: 'Evolução:\nRecomendações:' },
    ],
    horarios: [
      { dias: [1, 2, 3, 4, 5], inicio: '08:00', termino: '12:00' },
      { dias: [1, 2, 3, 4, 5], inicio: '13:30', termino: '18:30' },
    ],
    sobre: [
      'Somos uma clínica pequena: cada paciente é acompanhado pelo mesmo fisioterapeuta, da avaliação à alta.',
      'Venha com roupa confortável e chegue dez minutos antes da primeira consulta. Traga exames, se tiver.',
      'O prédio tem elevador e acesso para cadeira de rodas.',
    ],
    campos: {
      agendamentos: {
        ...configPadraoAgendamentos.agendamentos,
        regraExibicaoProntuariosAvaliacoes: RegraExibicaoProntuariosAvaliacoes.Expandidos,
      },
    },
  },
  {
    key: 'petshop',
    nome: 'Amigo Fiel Pet Shop',
    palavrasChaves: 'banho, tosa, cachorro, gato',
    descricao: 'Banho e tosa sem pressa e com carinho.',
    endereco: 'Av. Wenceslau Escobar, 1823, Tristeza, Porto Alegre',
    localizacao: { latitude: -30.1098, longitude: -51.2566 },
    categoria: 'petshops',
    cidade: 'portoAlegre',
    cores: { primary: '#a04f00', secondary: '#2d7a4f' },
    funcionalidades: [
      Funcionalidades.agendamentos,
      ...FINANCEIRO,
      Funcionalidades.petshop,
      Funcionalidades.fidelizacao,
      Funcionalidades.termosServicos,
    ],
    administrador: 'paula',
    profissionais: ['joao'],
    clientes: { camila: 'Banho e tosa', julia: 'Banho', pedro: 'Corte de unhas' },
    agendas: [
      {
        key: 'agendaBanho',
        nome: 'Banho e tosa',
        profissional: 'joao',
        campos: { atendimentosParalelos: 2 },
      },
    ],
    servicos: [
      { nome: 'Banho', agendas: ['agendaBanho'], duracao: '01:00', valor: 60 },
      { nome: 'Banho e tosa', agendas: ['agendaBanho'], duracao: '01:30', valor: 95 },
      { nome: 'Corte de unhas', agendas: ['agendaBanho'], duracao: '00:15', valor: 20 },
      {
        nome: 'Hidratação e tosa',
        agendas: ['agendaBanho'],
        duracao: '01:30',
        valor: 140,
        campos: { duracaoCliente: '01:45' },
        etapas: ['Banho', 'Pausa do creme', 'Tosa'],
        informativos: ['Antes de vir', 'Medo do secador'],
      },
    ],
    etapas: [
      { nome: 'Banho', duracao: '00:45', agendas: ['agendaBanho'] },
      { nome: 'Pausa do creme', duracao: '00:15', agendas: [] },
      { nome: 'Tosa', duracao: '00:45', agendas: ['agendaBanho'] },
    ],
    informativos: [
      { titulo: 'Antes de vir', descricao: 'Passeie com o seu amigo: ele fica mais calmo.' },
      {
        titulo: 'Medo do secador',
        descricao: 'Conte como ele reage.',
        campos: { campoPreenchimento: true, tipo: 'texto-simples', obrigatorio: false },
      },
    ],
    horarios: [{ dias: [1, 2, 3, 4, 5, 6], inicio: '09:00', termino: '18:00' }],
    sobre: [
      'Cada animal tem a sua hora: ninguém espera na gaiola. Você pode acompanhar o banho pelo vidro.',
      'Usamos produtos neutros. Conte-nos se o seu amigo tem alergia, medo do secador ou dor nas juntas.',
      'A carteira de vacinação precisa estar em dia.',
    ],
    termos:
      'Animais com pulgas recebem um banho antipulgas, cobrado à parte. Nós muito fechados podem precisar de tosa: antes de cortar, ligamos para você.',
    pets: [
      {
        nome: 'Thor',
        responsavel: 'camila',
        campos: { raca: 'Golden retriever', sexo: 'Macho', dataNascimento: '2021-08-14' },
      },
      {
        nome: 'Mel',
        responsavel: 'julia',
        campos: { raca: 'Shih-tzu', sexo: 'Fêmea', dataNascimento: '2019-03-02', castrado: true },
      },
      {
        nome: 'Frajola',
        responsavel: 'pedro',
        campos: { raca: 'Sem raça definida', sexo: 'Macho', dataNascimento: '2023-11-20' },
      },
    ],
  },
  {
    key: 'restaurante',
    nome: 'Cantina da Serra',
    palavrasChaves: 'massas, pizza, tele-entrega, almoço',
    descricao: 'Massas da casa, no salão e na sua mesa.',
    endereco: 'Rua Garibaldi, 98, Centro, Gramado',
    localizacao: { latitude: -29.3801, longitude: -50.8762 },
    categoria: 'restaurantes',
    cidade: 'gramado',
    cores: { primary: '#8f2f2a', secondary: '#52702f' },
    funcionalidades: [
      Funcionalidades.agendamentos,
      Funcionalidades.restaurantes,
      Funcionalidades.comandas,
      Funcionalidades.amazonS3,
      Funcionalidades.financeiroEnvioComprovantes,
      Funcionalidades.financeiroFormasPagamento,
      Funcionalidades.financeiroClientes,
      Funcionalidades.financeiroEntradasSaidas,
      Funcionalidades.pedidosImpressao,
      Funcionalidades.pedidosEmissaoNFCe,
      Funcionalidades.pedidosUsuarioNaoCadastrado,
      Funcionalidades.fidelizacao,
    ],
    administrador: 'marcos',
    profissionais: ['carla'],
    clientes: {
      ana: 'Mesa para 2 pessoas',
      camila: 'Mesa para 4 pessoas',
      otavio: 'Mesa para 2 pessoas',
      julia: 'Mesa para 8 pessoas',
    },
    agendas: [
      { key: 'salao', nome: 'Salão', profissional: 'carla', campos: { atendimentosParalelos: 10 } },
    ],
    servicos: [2, 4, 8].map((lugares) => ({
      nome: `Mesa para ${lugares} pessoas`,
      agendas: ['salao'],
      duracao: '02:00',
      valor: null,
    })),
    horarios: [
      { dias: [2, 3, 4, 5, 6, 0], inicio: '11:30', termino: '15:00' },
      { dias: [2, 3, 4, 5, 6], inicio: '19:00', termino: '23:00' },
    ],
    sobre: [
      'A massa é aberta toda manhã, como a nonna Bellini fazia em 1962. O molho leva seis horas e nenhuma pressa.',
      'Almoço de terça a domingo, das 11h30 às 15h. Jantar de terça a sábado, das 19h às 23h.',
      'Temos cadeirão, opções sem glúten e vinho da casa em taça.',
    ],
    campos: {
      agendamentos: {
        ...configPadraoAgendamentos.agendamentos,
        labelBtnAgendeAgora: 'Reservar Mesa',
        labelBtnMeusHorarios: 'Minhas Reservas',
        labelBtnMarcarHorario: 'Reservar!',
        agendarSomenteComUmaAgenda: true,
      },
      mostrarValor: false,
      mostrarAgendas: false,
      fatorHorariosAgenda: '00:30',
    },
  },
];
