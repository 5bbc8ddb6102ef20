import type { Timestamp } from 'firebase/firestore';
import type { EstadoCivil, Sexo } from '../core/enums/cliente';
import type { Imagem } from '../core/files/imagem.model';
import type { Endereco } from '../core/location/endereco.model';
import type { Aniversario } from '../core/utils/dia-mes-ano';
import type { Opcao } from '../core/utils/opcao.model';

/**
 * A client's file at one establishment: document "/estabelecimentos/", its id, "/clientes/" and `usuario`. That is the
 * profile's id of who registered alone, and the phone number of whom the staff entered.
 */
export interface Cliente extends Aniversario {
  usuario: string;
  nome?: string;
  foto?: Imagem | null;
  telefone?: string | null;
  telefone2?: string | null;
  email?: string | null;
  apelido?: string | null;
  estadoCivil?: EstadoCivil | null;
  sexo?: Sexo | null;
  profissao?: string | null;
  cpf?: string | null;
  rg?: string | null;
  cnpj?: string | null;
  endereco?: string | null;
  numero?: string | null;
  complemento?: string | null;
  bairro?: string | null;
  cidade?: string | null;
  cep?: string | null;
  /** Where deliveries go. */
  localizacao?: Endereco | null;
  /** May book where only chosen clients do. */
  permiteAgendar?: boolean;
  bloqueio?: { ativo?: boolean; mensagem?: string | null } | null;
  observacoes?: string | null;
  /** Only who registered alone has it. */
  dataUltimoAcesso?: Timestamp;
  /** What the own profile said when it was last copied into this file. */
  doPerfil?: DadosPerfil | null;

  // Only the server writes what follows.
  nomePets?: string;
  dataUltimaMensagem?: Timestamp;
  ultimaMensagem?: string;
  mensagensNovasParaEstabelecimento?: boolean;
}

/** What a client says in the own profile, and the staff may correct in the file. */
export type DadosPerfil = Pick<
  Cliente,
  'telefone' | 'diaMesAniversario' | 'anoNascimento' | 'localizacao'
>;

/** A client as it can be chosen; made by the server. */
export type OpcaoCliente = Opcao<string, ExtrasCliente>;

export interface ExtrasCliente {
  /** Registered alone. */
  cadastrado?: boolean;
  telefone?: string | null;
  /** For display; only who may see phones gets it. */
  strTelefone?: string | null;
  apelido?: string | null;
  nomePets?: string | null;
  /** "dd/MM" */
  diaMesAniversario?: string | null;
  /** "yyyy-MM-dd" */
  dataUltimoRegistro?: string | null;
}
