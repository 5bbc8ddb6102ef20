import type { TipoDoc } from '../enums/estabelecimento';

/** How an establishment pays the platform: document "/estabelecimentos/", its id, "/config/pagamento". */
export interface ConfigPagamentoPlataforma {
  /** The client who pays. */
  usuario?: string | null;
  nome: string;
  sobrenome: string;
  email: string;
  tipoDocumento: TipoDoc;
  numeroDocumento: string;
  rua?: string | null;
  numero?: string | null;
  complemento?: string | null;
  bairro?: string | null;
  cep?: string | null;
  /** The city's name. */
  cidade?: string | null;
  /** "yyyy-MM-dd" */
  dataImplantacao?: string | null;
  valorMensal?: number | null;
  boleto: BoletoPlataforma;
}

export interface BoletoPlataforma {
  diaVencimento?: number | null;
  exibirMensagemCobranca?: boolean | null;
  descricao?: string | null;
  valor?: number | null;
  url?: string | null;
  codigoBarras?: string | null;
  /** "yyyy-MM-dd" */
  vencimento?: string | null;
  telefone?: string | null;
}
