import { isDeepStrictEqual } from 'node:util';
import type { Who } from './access-conditions';
import { HOUR, MINUTE } from './domain/clock';

/**
 * What customers may store in records that others work with. The staff's forms could not open a record with a list in the
 * place of a name, and what no screen shows nobody would ever find.
 */

/** Says whether a field may hold the value. An empty one may as well be missing. */
type Kind = (value: unknown) => boolean;

/** Longer than anybody writes, and short enough for a record to grow. */
const LONGEST_TEXT = 20_000;
const LONGEST_DETAILS = 5_000;
/** Of a record that customers make any number of. */
const LONGEST_SHORT_RECORD = 20_000;
/** A full record could not be changed any more: this leaves room for what the staff adds. */
const LONGEST_RECORD = 500_000;
const UNKNOWN_SENDERS_PER_HOUR = 30;

const text: Kind = (value) => typeof value === 'string' && value.length <= LONGEST_TEXT;
const flag: Kind = (value) => typeof value === 'boolean';
const moment: Kind = (value) => value instanceof Date;
/** The server's time, not one that somebody chose. */
const now: Kind = (value) =>
  value instanceof Date && Math.abs(value.getTime() - Date.now()) < MINUTE;
const texts: Kind = (value) => Array.isArray(value) && value.every(text);
const simple: Kind = (value) =>
  value === null || typeof value === 'number' || text(value) || flag(value) || moment(value);
/** A record of simple values, such as what names a picture. */
const details: Kind = (value) =>
  value?.constructor === Object &&
  Object.values(value).every(simple) &&
  JSON.stringify(value).length < LONGEST_DETAILS;
/** An address has two records in it. */
const address: Kind = (value) =>
  value?.constructor === Object &&
  Object.values(value).every((part) => simple(part) || details(part));

/** What the own profile says is copied with its address. */
const ofProfile: Kind = (value) =>
  value?.constructor === Object &&
  Object.values(value).every((part) => simple(part) || address(part));

interface Fields {
  [field: string]: Kind;
}
/** All other fields of a record, which has none unless this is given. */
const OTHERS = Symbol('others');
type Shape = Fields & { [OTHERS]?: Kind };

export const CLIENT: Shape = {
  nome: text,
  telefone: text,
  telefone2: text,
  email: text,
  diaMesAniversario: text,
  anoNascimento: text,
  apelido: text,
  estadoCivil: text,
  sexo: text,
  profissao: text,
  cpf: text,
  rg: text,
  cnpj: text,
  endereco: text,
  numero: text,
  complemento: text,
  bairro: text,
  cidade: text,
  cep: text,
  foto: details,
  localizacao: address,
  doPerfil: ofProfile,
  [OTHERS]: (value) => simple(value) || address(value),
};

export const MESSAGE: Shape = {
  id: text,
  usuario: text,
  estabelecimento: flag,
  mensagem: text,
  ref: details,
  // It would stand first among all conversations, or on no screen.
  dataCadastro: now,
};

export const PET: Shape = {
  id: text,
  responsaveis: texts,
  nome: text,
  foto: details,
  raca: text,
  pelagem: text,
  dataNascimento: text,
  sexo: text,
  castrado: flag,
  racao: text,
  observacoes: text,
};

export const PET_CARE: Shape = {
  id: text,
  usuario: text,
  data: moment,
  categoria: text,
  nome: text,
  descricao: text,
};

export const NOTIFICATION: Shape = { dataVisualizacao: moment };

export const TO_THE_PLATFORM: Shape = {
  id: text,
  usuario: text,
  nome: text,
  telefone: text,
  mensagem: text,
  dataCadastro: now,
  emailEnviado: flag,
};

/** The fields that the write changes hold what they should. */
export const written =
  (shape: Shape): Who =>
  ({ change }) =>
    Object.entries(change?.after ?? {}).every(
      ([field, value]) =>
        value === null ||
        isDeepStrictEqual(value, change?.before?.[field]) ||
        (Object.hasOwn(shape, field) ? shape[field] : shape[OTHERS])?.(value) === true,
    );

const shorterThan =
  (length: number): Who =>
  ({ change }) =>
    JSON.stringify(change?.after ?? null).length < length;
export const short = shorterThan(LONGEST_SHORT_RECORD);
export const leavingRoom = shorterThan(LONGEST_RECORD);

/** Without its time a message would not be counted, and a chat would have no place for it. */
export const sentNow: Who = ({ change }) => now(change?.after?.['dataCadastro']);

/** Anybody may write to the platform; those who are not signed in share what an hour has room for. */
export const withinReason: Who = ({ session, db }) =>
  session !== null ||
  db.list('/mensagensAplicativo', ['dataCadastro', '>', new Date(Date.now() - HOUR)]).length <
    UNKNOWN_SENDERS_PER_HOUR;
