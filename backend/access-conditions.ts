import { isDeepStrictEqual } from 'node:util';
import { SituacoesAgendamento } from '../src/app/core/enums/agendamento';
import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import type { Estabelecimento } from '../src/app/core/establishment/estabelecimento.model';
import { CONFIG_DA_PLATAFORMA } from '../src/app/core/establishment/estabelecimento.rules';
import type { PermissaoUsuario } from '../src/app/core/identity/permissao-usuario.model';
import { pode, type MembroEquipe } from '../src/app/core/identity/equipe.rules';
import { papeisEm } from '../src/app/core/identity/permissoes.rules';
import { podeGravarLancamento } from '../src/app/finance/permissoes-lancamento.rules';
import { podeGravarPedido } from '../src/app/restaurant/permissoes-pedido.rules';
import type { Agendamento } from '../src/app/scheduling/agendamento.model';
import {
  podeGravarAgendamento,
  podeGravarProntuario,
} from '../src/app/scheduling/permissoes-agendamento.rules';
import { idOf } from './documents/path';
import { movedTo } from './domain/clients';
import { earnedByBooking, earnedByOrder } from './domain/earnings';
import { spoilsPayouts } from './domain/finance/payouts';
import { expectedOwner, ownerOf } from './domain/pictures';
import * as read from './domain/reading';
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
const memberWho =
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

/** Of a file's record: those who keep the document that the file belongs to. A picture changes what it shows. */
const keeperOfOwner =
  (moment: 'before' | 'after'): Who =>
  (question) => {
    const owner = ownerOf(question.change?.[moment]);
    const [, area, id] = owner?.split('/') ?? [];
    if (area === 'usuarios') return id === profile(question);
    if (area === 'estabelecimentos')
      return (
        hasRole(question, id, ['administrador', 'profissional']) &&
        question.mayWrite(owner!, question.session, question.db)
      );
    return generalAdministrator(question);
  };

/** Any client may look these up. */
const SHOWN_TO_CLIENTS = /^\/estabelecimentos\/[^/]+\/(profissionais|servicos)\/[^/]+$/;

/** Who sees the document that the file belongs to, or is about to make it. A page for everybody is for its keepers. */
const readerOfOwner: Who = ({ change, db, session, mayRead }) => {
  const owner = ownerOf(change?.after);
  if (!owner || mayRead(owner, null, db) || SHOWN_TO_CLIENTS.test(owner)) return false;
  return !db.get(owner) || mayRead(owner, session, db);
};
/** A picture that is shown already, and still on its way, belongs where it is shown. */
const inItsPlace: Who = ({ change, db }) => {
  const expected = expectedOwner(idOf(change!.path), db);
  return !expected || expected === ownerOf(change!.after);
};
/** Pictures and attachments are looked up by the same ids. */
const ofTwoKinds: Who = ({ change, db }) => {
  const [, kind, id] = change!.path.split('/');
  return db.get(`/${kind === 'imagens' ? 'anexos' : 'imagens'}/${id}`) !== null;
};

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

/** Who sends a file makes its record; later changes are for those who keep what it belongs to. */
export const fileRecord = both(
  signedIn,
  not(ofTwoKinds),
  inItsPlace,
  either(
    both(creating, either(readerOfOwner, keeperOfOwner('after'))),
    both(keeperOfOwner('before'), either(deleting, keeperOfOwner('after'))),
  ),
);
export const editsMenu = staffWith(PermissoesProfissional.restaurantesPodeEditarConfiguracoes);

/** Two people may put two categories below each other at one moment: nobody would find either of them again. */
export const notBelowItself: Who = ({ keys: { e, id }, change, db }) => {
  const passed = new Set<unknown>();
  let above = change?.after?.['idCategoriaPai'];
  while (above && !passed.has(above)) {
    passed.add(above);
    above = db.get(`/estabelecimentos/${e}/restaurante/cardapio/categorias/${above}`)?.[
      'idCategoriaPai'
    ];
  }
  return !passed.has(id);
};

/** Settings of an establishment that only the platform's own people change. */
export const PLATFORM_SETTINGS = [
  ...['funcionalidades', 'categorias', 'cidades', 'informativos', 'fusoHorario', 'admin'],
  ...CONFIG_DA_PLATAFORMA,
];

/** What the establishment's own administrators may do; those of the platform may do everything. */
export const administratorWho = (...demands: Who[]) =>
  either(generalAdministrator, both(administrator, ...demands));

/** Of two establishments that take the same short name at one moment, the address leads to the first. */
export const freeShortName: Who = ({ change, db }) => {
  const [before, after] = [change?.before, change?.after].map(
    (one) => (one as Partial<Estabelecimento> | null)?.admin?.nome,
  );
  if (!after || after === before) return true;
  const holders = db.entries('/estabelecimentos', ['admin.nome', '==', after]);
  return holders.every(([id]) => id === idOf(change!.path));
};

/** A message to all clients goes out once the platform has approved it, word for word. */
export const approvedByPlatform: Who = ({ change }) => {
  const [before, after] = [change?.before, change?.after].map((rule) =>
    [rule?.['tipos']].flat().filter((kind) => (kind as Data | null)?.['aprovada'] === true),
  );
  return after.every((kind) => before.some((known) => isDeepStrictEqual(known, kind)));
};

/** Services are deactivated, and moved in their tree, by the platform. */
export const editsServices = administratorWho(
  either(creating, both(changing, keeping('ativo', 'idServicoPai'))),
);

/**
 * Without a connection the staff decides about what a client has cancelled meanwhile, and whose time may be taken, or what
 * a colleague has done, and been paid for.
 */
function decidedBeforeEnded({ before, after }: Change): boolean {
  const { Cancelado, Realizado } = SituacoesAgendamento;
  const [ended, decided] = [before, after].map((one) => read.date(one?.['dataSituacao']));
  return (
    [Cancelado, Realizado].some((end) => end === before?.['situacao']) &&
    after?.['situacao'] !== before?.['situacao'] &&
    !!ended &&
    !!decided &&
    decided < ended
  );
}

export const editsBookings = both(
  // When points were spent decides which of them have run out: the server alone notes it.
  either(deleting, keeping('dataUsoPontos')),
  memberWho(
    (member, { change, keys, db }) =>
      // Its row acts on the booking that these two name.
      (change!.after?.['id'] ?? keys['id']) === keys['id'] &&
      (change!.after?.['estabelecimento'] ?? keys['e']) === keys['e'] &&
      !decidedBeforeEnded(change!) &&
      podeGravarAgendamento(member, change!.before, change!.after, () =>
        earnedByBooking(keys['e'], change!.before, change!.after, db),
      ),
  ),
);
export const editsClinicalRecords = memberWho((member, { keys, change, db }) => {
  const booking = db.get<Agendamento>(`/estabelecimentos/${keys['e']}/agendamentos/${keys['id']}`);
  return podeGravarProntuario(member, booking?.agendas ?? [], !change!.before);
});
export const editsEntries = memberWho((member, question) => {
  const { change, keys, db } = question;
  const own = change!.before?.['usuario'] === profile(question);
  return (
    podeGravarLancamento(member, change!.before, change!.after, own) &&
    !spoilsPayouts(keys['e'], change!, db)
  );
});
export const editsOrders = both(
  // The server counts it. A new order that is sent again, as no answer came, does not have it yet.
  either(({ change }) => !change?.after?.['cashbackPago'], keeping('cashbackPago')),
  memberWho((member, { keys: { e }, change, db }) =>
    podeGravarPedido(member, change!.before, change!.after, () =>
      earnedByOrder(e, change!.after, db),
    ),
  ),
);
/**
 * The phone is how a client signs in, and where messages go. A file that was deleted could be entered again with another
 * one.
 */
export const keepingPhone: Who = ({ change }) =>
  !!change?.after &&
  (!change.before?.['telefone'] || change.before['telefone'] === change.after['telefone']);
type Role = 'administrador' | 'profissional' | 'cliente';

const profile = ({ session, db }: Question) => profileOf(db, session);

function roles(question: Question): PermissaoUsuario | null {
  const id = profile(question);
  return id ? question.db.get<PermissaoUsuario>(`/permissoes/${id}`) : null;
}

/** General administrators count as having every role. */
function hasRole(question: Question, establishment: string, wanted: Role[]): boolean {
  const mine = roles(question);
  const here = papeisEm(mine, establishment);
  return mine?.administradorGeral === true || wanted.some((role) => here[role] === true);
}
