import { isDeepStrictEqual } from 'node:util';
import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import type { Estabelecimento } from '../src/app/core/establishment/estabelecimento.model';
import type { PermissaoUsuario } from '../src/app/core/identity/permissao-usuario.model';
import { pode, type MembroEquipe } from '../src/app/core/identity/equipe.rules';
import { papeisEm } from '../src/app/core/identity/permissoes.rules';
import { idOf } from './documents/path';
import { movedTo } from './domain/clients';
import { memberOf, profileOf } from './domain/rights';
import type { Change, Condition, Data, Documents, Session } from './types';

/** The conditions that the table of access is made of: who asks, and what for. */

export interface Question {
  /** The parts of the path that stand in braces. */
  keys: Record<string, string>;
  session: Session | null;
  db: Documents;
  /** Of a query; null for a single document. */
  conditions: Condition[] | null;
  /** Those concerned: the stored one when reading, before and after when writing. */
  documents: Data[];
  /** Of a write. */
  change: Change | null;
  /** Whether somebody may read another document. */
  mayRead: (path: string, session: Session | null, db: Documents) => boolean;
  /** Whether the person may change another document, or make it where there is none. */
  mayWrite: (path: string, session: Session | null, db: Documents) => boolean;
}

export type Who = (question: Question) => boolean;

export const anybody: Who = () => true;
export const nobody: Who = () => false;
export const signedIn: Who = ({ session }) => session !== null;
export const generalAdministrator: Who = (question) => roles(question)?.administradorGeral === true;

/** The staff of the path's establishment `{e}`. */
export const administrator: Who = (question) =>
  hasRole(question, question.keys['e'], ['administrador']);
export const staff: Who = (question) =>
  hasRole(question, question.keys['e'], ['administrador', 'profissional']);
/** The staff of any establishment. */
export const worksSomewhere: Who = (question) => {
  const mine = roles(question);
  return (
    mine?.administradorGeral === true ||
    Object.keys(mine?.estabelecimentos ?? {}).some((e) =>
      hasRole(question, e, ['administrador', 'profissional']),
    )
  );
};
/** Who knows a document's id may read it, but nobody goes through all of them. */
export const oneByOne: Who = ({ conditions }) => !conditions;
/** A client may read what a record of his names, one by one. */
export const clientByName: Who = (question) =>
  oneByOne(question) && hasRole(question, question.keys['e'], ['cliente']);
/** A member of the staff who may do this, by the rules that the app follows, too. */
export const memberWho =
  (may: (member: MembroEquipe, question: Question) => boolean): Who =>
  (question) => {
    const member = memberOf(question.keys['e'], profile(question), question.db);
    return member !== null && may(member, question);
  };
export const staffWith = (permission: PermissoesProfissional) =>
  memberWho((member) => pode(member, permission));

/** Only while the establishment has the feature. */
export const whereOn =
  (feature: Funcionalidades): Who =>
  ({ keys, db }) =>
    db
      .get<Pick<Estabelecimento, 'funcionalidades'>>(`/estabelecimentos/${keys['e']}`)
      ?.funcionalidades?.includes(feature) ?? false;

/** What lies below an establishment that does not exist, nobody would ever see. */
export const ofKnown: Who = ({ keys, db }) => db.get(`/estabelecimentos/${keys['e']}`) !== null;

/** Of the menu's categories, those that customers see. */
export const offered: Who = ({ conditions, documents }) =>
  ['publica', 'ativa'].every((field) =>
    conditions
      ? conditions.some(([name, is, value]) => name === field && is === '==' && value === true)
      : documents.every((category) => category[field] === true),
  );

/** The person whose profile id `{p}` is. */
export const self: Who = (question) => question.keys['p'] === profile(question);

/** Records that name the person: queries must ask for these alone. */
export const named =
  (field: string): Who =>
  (question) => {
    const me = profile(question);
    if (!me) return false;
    return question.conditions
      ? question.conditions.some(
          ([name, operator, value]) =>
            name === field && value === me && (operator === '==' || operator === 'array-contains'),
        )
      : question.documents.every(
          ({ [field]: value }) => value === me || (Array.isArray(value) && value.includes(me)),
        );
  };

/**
 * An assessment that the person wrote. A device without a connection may have changed some fields of one that has moved
 * on with its client's file since.
 */
export const ownAssessment: Who = (question) => {
  const { keys, change, db } = question;
  const client = change?.after && !change.before && movedTo(keys['e'], keys['p'], db);
  const moved =
    client && db.get(`/estabelecimentos/${keys['e']}/clientes/${client}/avaliacoes/${keys['id']}`);
  const documents = moved ? [moved, { ...moved, ...change.after }] : question.documents;
  return named('profissional')({ ...question, documents });
};

/** Records that belong to an establishment by their field `estabelecimento`. */
export const ofEstablishment =
  (...wanted: Role[]): Who =>
  (question) => {
    // What does not exist belongs to nobody: who asks for it must learn that it is not there.
    if (!question.conditions && !question.documents.length) return question.session !== null;
    const ids = question.conditions
      ? question.conditions
          .filter(([name, operator]) => name === 'estabelecimento' && operator === '==')
          .map(([, , value]) => value)
      : question.documents.map(({ estabelecimento }) => estabelecimento);
    return ids.length > 0 && ids.every((id) => hasRole(question, String(id), wanted));
  };

export const ownPet: Who = ({ keys: { e, pet }, ...question }) => {
  const stored = question.db.get(`/estabelecimentos/${e}/pets/${pet}`);
  return (
    stored !== null &&
    named('responsaveis')({
      ...question,
      keys: {},
      conditions: null,
      documents: [stored],
    })
  );
};

/** A pet that is new. */
export const ofOneKeeper: Who = ({ change }) =>
  !change?.before && [change?.after?.['responsaveis']].flat().length === 1;

/** The client sends again what was not answered: the same record once more, but for its times, makes nothing new. */
export const creating: Who = ({ change }) =>
  change?.after != null &&
  (change.before === null ||
    isDeepStrictEqual(withoutTimes(change.before), withoutTimes(change.after)));
const withoutTimes = (value: unknown): unknown => {
  if (value instanceof Date) return null;
  if (Array.isArray(value)) return value.map(withoutTimes);
  if (value?.constructor !== Object) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, inner]) => [name, withoutTimes(inner)]),
  );
};
export const deleting: Who = ({ change }) => change?.after === null;
export const changing: Who = ({ change }) => !!change?.before && !!change.after;

/** A change that leaves these fields as they are; an empty one may as well be missing. */
export const keeping =
  (...fields: string[]): Who =>
  ({ change }) =>
    change?.after != null &&
    fields.every((field) =>
      isDeepStrictEqual(filled(change.before?.[field]), filled(change.after?.[field])),
    );
/** A change of nothing but this field. */
export const only =
  (field: string): Who =>
  ({ change }) => {
    const [before, after] = [change?.before, change?.after].map(
      (record) => record && { ...record, [field]: null },
    );
    return !!before && !!after && isDeepStrictEqual(before, after);
  };
/** The field that holds the document's own id names no other document. */
export const holdingOwnId =
  (field: string): Who =>
  ({ change }) =>
    !change?.after || (change.after[field] ?? idOf(change.path)) === idOf(change.path);
const filled = (value: unknown) =>
  value === undefined || value === '' || (Array.isArray(value) && !value.length) ? null : value;

export const either =
  (...ways: Who[]): Who =>
  (question) =>
    ways.some((way) => way(question));
export const both =
  (...demands: Who[]): Who =>
  (question) =>
    demands.every((demand) => demand(question));

export const not =
  (demand: Who): Who =>
  (question) =>
    !demand(question);

/** What the establishment's own administrators may do; those of the platform may do everything. */
export const administratorWho = (...demands: Who[]) =>
  either(generalAdministrator, both(administrator, ...demands));

export type Role = 'administrador' | 'profissional' | 'cliente';

export const profile = ({ session, db }: Question) => profileOf(db, session);

function roles(question: Question): PermissaoUsuario | null {
  const id = profile(question);
  return id ? question.db.get<PermissaoUsuario>(`/permissoes/${id}`) : null;
}

/** General administrators count as having every role. */
export function hasRole(question: Question, establishment: string, wanted: Role[]): boolean {
  const mine = roles(question);
  const here = papeisEm(mine, establishment);
  return mine?.administradorGeral === true || wanted.some((role) => here[role] === true);
}
