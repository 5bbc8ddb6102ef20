import type { Timestamp } from 'firebase/firestore';
import type { Dispositivo } from '../device/device.state';
import type { RespostaInformativo } from '../establishment/servico.model';
import type { Arquivo } from '../files/arquivo.model';
import type { Imagem } from '../files/imagem.model';
import type { Endereco, Localizacao } from '../location/endereco.model';
import type { Aniversario } from '../utils/dia-mes-ano';

/** A person's profile: document "/usuarios/" and its id. Only the server writes it. */
export interface Cadastro extends Aniversario {
  id: string;
  nome: string;
  foto?: Imagem | null;
  /** In the international form. */
  telefone?: string | null;
  /** The identity of the phone sign-in. */
  idContaTelefone?: string | null;
  email?: string | null;
  idContaFacebook?: string | null;
  termosUso?: AceitacaoTermos | null;
  /** Where deliveries go. */
  localizacao?: Endereco | null;
  informativos?: RespostaInformativo[] | null;
  dataUltimoAcesso?: Timestamp;
}

/** Who accepted the platform's terms, from where; the server adds the date. */
export interface AceitacaoTermos {
  dataAceitacao?: Timestamp;
  /** The date of the terms that were shown, for the server. */
  versao?: string;
  device: Partial<Dispositivo> | null;
  localizacao: Localizacao | null;
}

/** A profile as its forms give it: with a picture that is not stored yet. */
export type CadastroEditado<T = Cadastro> = Omit<T, 'foto'> & { foto?: Imagem | Arquivo | null };

/** What somebody has changed of the own profile. */
export type MudancasCadastro = CadastroEditado<Partial<Cadastro>>;

/** A saved card: written by the server, which keeps the number masked. */
export interface Cartao {
  id: string;
  numero: string;
  titular: string;
  /** Null for a card of no known brand. */
  bandeira: string | null;
  /** "MM/AA" */
  validade: string;
}

export interface MensagemAplicativo {
  /** Profile id; empty for somebody who is not signed in. */
  usuario?: string | null;
  nome: string;
  telefone: string;
  mensagem: string;
}
