import type { Timestamp } from 'firebase/firestore';
import type { BlocoConteudo, Conteudo } from '../content/bloco-conteudo.model';
import type {
  RegraExibicaoProntuariosAvaliacoes,
  RegraPagamentoAgendas,
  RegraTotalizadores,
  SituacoesAgendamento,
} from '../enums/agendamento';
import type {
  Funcionalidades,
  MostrarBotaoAgendeAgora,
  TipoTermosServicos,
} from '../enums/estabelecimento';
import type { Imagem } from '../files/imagem.model';
import type { Endereco } from '../location/endereco.model';
import type { Opcao } from '../utils/opcao.model';

/** Document "/estabelecimentos/" and its id; everything of the establishment lies below it. */
export interface Estabelecimento extends ConfigAgendamento {
  id: string;
  nome: string;
  /** Search words, separated by commas. */
  palavrasChaves?: string | null;
  descricao?: string | null;
  endereco?: string | null;
  localizacao?: Endereco | null;
  fusoHorario: string;
  icone: Imagem | null;
  logomarca: Imagem | null;
  papelParede: Imagem | null;
  /** Ids of platform categories. */
  categorias?: string[] | null;
  /** Ids of the cities that it serves. */
  cidades?: string[] | null;
  /** What is switched on. */
  funcionalidades?: Funcionalidades[] | null;
  /** Ids of the extra fields of a client's registration. */
  informativos?: string[] | null;
  /** Branches that are reached from the same app, by establishment id. */
  filiais?: Opcao<string>[] | null;
  bucketAmazonS3?: string | null;
  admin?: AppProprio | null;
}

/** The establishment's own app and address. */
export interface AppProprio {
  /** Listed and reachable. */
  ativo?: boolean;
  /** For shared links and the stores. */
  descricao?: string | null;
  /** Short name in addresses; no two establishments share one. */
  nome?: string | null;
  /** Its own web host name. */
  dominio?: string | null;
  /** Colour theme, as style-sheet text. */
  coresDesign?: string | null;
  metatags?: string | null;
  /** Web app manifest, as JSON text. */
  manifest?: string | null;
  googleplay?: string | null;
  appstore?: string | null;
}

/** How customers book, and how the agenda counts. */
export interface ConfigAgendamento {
  agendamentos?: {
    labelBtnAgendeAgora?: string | null;
    labelBtnMeusHorarios?: string | null;
    labelBtnMarcarHorario?: string | null;
    /** All services of a customer's booking are on one agenda. */
    agendarSomenteComUmaAgenda?: boolean;
    /** Professionals hear of a booking that another member puts on their agenda. */
    notificarProfissionaisInternamente?: boolean;
    /** A booking becomes done and paid once its time has passed. */
    registrarPagamentoAutomaticamente?: boolean;
    /** "HH:mm" kept free between bookings. */
    intervaloEntreAgendamentos?: string | null;
    regraTotalizadores?: RegraTotalizadores | null;
    regraPagamentoAgendas?: RegraPagamentoAgendas | null;
    regraExibicaoProntuariosAvaliacoes?: RegraExibicaoProntuariosAvaliacoes | null;
  } | null;
  /** Customers see prices. */
  mostrarValor?: boolean;
  /** Customers choose the agenda; otherwise the free time does. */
  mostrarAgendas?: boolean;
  /** Least notice of a customer's booking; 0.5 is half an hour. */
  horasAntecedenciaAgendamento?: number | null;
  /** Least hours of notice for a customer to cancel; 0 for never. Old records hold true for 6, or false. */
  mostrarBotaoCancelamento?: number | boolean | null;
  /** How many bookings of one customer are confirmed at once; with 0 each waits for the staff. */
  limiteAgendamentosConfirmacaoAutomatica?: number | null;
  mostrarBotaoAgendeAgora?: MostrarBotaoAgendeAgora | null;
  /** Otherwise customers see this week and the next two. */
  mostrarMesTodoCalendario?: boolean;
  /** Services shown before the customer asks for all; without it all are. */
  quantidadeOpcoesServicos?: number | null;
  /** Slot length, "HH:mm". */
  fatorHorariosAgenda?: string | null;
  situacoesUtilizadas?: SituacoesAgendamento[] | null;
  /** Count as performed. */
  situacoesRealizacao?: SituacoesAgendamento[] | null;
  /** Are charged, even when not performed. */
  situacoesCobranca?: SituacoesAgendamento[] | null;
}

/** Receipts for clients. */
export interface ConfigReciboPagamentoClientes {
  /** Printed at the top; without it the establishment's own icon is. */
  icone?: Imagem | null;
  /** Print the date of the next payment. */
  dataProximoPagamento?: boolean;
  imprimeDuasVias?: boolean;
  cabecalho?: string | null;
  rodape?: string | null;
}

/** Terms of use: an address, or a text of its own. Old records hold plain HTML. */
export interface TermosServicos {
  tipo: TipoTermosServicos;
  link?: string | null;
  texto?: BlocoConteudo | string | null;
}

/** The establishment's page about itself. */
export interface SobreEstabelecimento {
  titulo?: string | null;
  conteudo?: Conteudo | null;
  ativo?: boolean;
}

export interface Administrador {
  /** Profile id, also the document's. */
  usuario: string;
  nome?: string | null;
  dataCadastro?: Timestamp;
}

/** An establishment as lists and searches show it; made by the server. */
export type OpcaoEstabelecimento = Opcao<string, ExtrasEstabelecimento>;

export interface ExtrasEstabelecimento {
  ativo?: boolean;
  cidades?: string[] | null;
  categorias?: string[] | null;
  qtdClientes?: number | null;
  nomeCidade?: string | null;
  /** The text that searches look at. */
  infoBusca?: string | null;
  filiais?: Opcao<string>[] | null;
}
