import { isDeepStrictEqual } from 'node:util';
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
import { paidBefore } from './domain/finance/payouts';
import { expectedOwner, ownerOf } from './domain/pictures';
import { memberOf, profileOf } from './domain/rights';
import type { Access, Change, Condition, Data, Documents, Session } from './types';

/**
 * Who may read and write which document. The first row that fits a path holds; what no row names is closed.
 * `{...}` at the end of a path stands for whatever lies below. A denied read is asked again by the app for
 * ever: only what its screens never ask for may be closed to somebody who sees them.
 */

interface Question {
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
}

type Who = (question: Question) => boolean;

const anybody: Who = () => true;
const nobody: Who = () => false;
const signedIn: Who = ({ session }) => session !== null;
const generalAdministrator: Who = (question) => roles(question)?.administradorGeral === true;

/** The staff of the path's establishment `{e}`. */
const administrator: Who = (question) => hasRole(question, question.keys['e'], ['administrador']);
const staff: Who = (question) =>
  hasRole(question, question.keys['e'], ['administrador', 'profissional']);
/** Who knows a document's id may read it, but nobody goes through all of them. */
const oneByOne: Who = ({ conditions }) => !conditions;
/** A client may read what a record of his names, one by one. */
const clientByName: Who = (question) =>
  oneByOne(question) && hasRole(question, question.keys['e'], ['cliente']);
/** A member of the staff who may do this, by the rules that the app follows, too. */
const memberWho =
  (may: (member: MembroEquipe, question: Question) => boolean): Who =>
  (question) => {
    const member = memberOf(question.keys['e'], profile(question), question.db);
    return member !== null && may(member, question);
  };
const staffWith = (permission: PermissoesProfissional) =>
  memberWho((member) => pode(member, permission));

/** Only while the establishment has the feature. */
const whereOn =
  (feature: Funcionalidades): Who =>
  ({ keys, db }) =>
    db
      .get<Pick<Estabelecimento, 'funcionalidades'>>(`/estabelecimentos/${keys['e']}`)
      ?.funcionalidades?.includes(feature) ?? false;

/** Of the menu's categories, those that customers see. */
const offered: Who = ({ conditions, documents }) =>
  ['publica', 'ativa'].every((field) =>
    conditions
      ? conditions.some(([name, is, value]) => name === field && is === '==' && value === true)
      : documents.every((category) => category[field] === true),
  );

/** The person whose profile id `{p}` is. */
const self: Who = (question) => question.keys['p'] === profile(question);

/** Records that name the person: queries must ask for these alone. */
const named =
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

/** Records that belong to an establishment by their field `estabelecimento`. */
const ofEstablishment =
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

const ownPet: Who = ({ keys: { e, pet }, ...question }) => {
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
const ofOneKeeper: Who = ({ change }) =>
  !change?.before && [change?.after?.['responsaveis']].flat().length === 1;

/** The client sends again what was not answered: the same record once more, but for its times, makes nothing new. */
const creating: Who = ({ change }) =>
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
const deleting: Who = ({ change }) => change?.after === null;
const changing: Who = ({ change }) => !!change?.before && !!change.after;

const MINUTE = 60_000;
const LONGEST_MESSAGE = 20_000;
const UNKNOWN_SENDERS_PER_HOUR = 30;

/** Anybody may write to the platform; those who are not signed in share what an hour has room for. */
const withinReason: Who = ({ session, change, db }) => {
  const now = Date.now();
  const sent = Number(change?.after?.['dataCadastro']);
  const lastHour = new Date(now - 60 * MINUTE);
  return (
    // Who gave it another time would not be counted.
    Math.abs(sent - now) < MINUTE &&
    JSON.stringify(change!.after).length < LONGEST_MESSAGE &&
    (session !== null ||
      db.list('/mensagensAplicativo', ['dataCadastro', '>', lastHour]).length <
        UNKNOWN_SENDERS_PER_HOUR)
  );
};

/** A change that leaves these fields as they are; an empty one may as well be missing. */
const keeping =
  (...fields: string[]): Who =>
  ({ change }) =>
    change?.after != null &&
    fields.every((field) =>
      isDeepStrictEqual(filled(change.before?.[field]), filled(change.after?.[field])),
    );
/** A change of nothing but this field. */
const only =
  (field: string): Who =>
  ({ change }) => {
    const [before, after] = [change?.before, change?.after].map(
      (record) => record && { ...record, [field]: null },
    );
    return !!before && !!after && isDeepStrictEqual(before, after);
  };
/** The field that holds the document's own id names no other document. */
const holdingOwnId =
  (field: string): Who =>
  ({ change }) =>
    !change?.after || (change.after[field] ?? idOf(change.path)) === idOf(change.path);
const filled = (value: unknown) =>
  value === undefined || value === '' || (Array.isArray(value) && !value.length) ? null : value;

/** Of a file's record: those who keep the document that the file belongs to. */
const keeperOfOwner =
  (moment: 'before' | 'after'): Who =>
  (question) => {
    const [, area, id] = ownerOf(question.change?.[moment])?.split('/') ?? [];
    if (area === 'usuarios') return id === profile(question);
    if (area === 'estabelecimentos')
      return hasRole(question, id, ['administrador', 'profissional']);
    return generalAdministrator(question);
  };

/** Who sees the document that the file belongs to, or is about to make it. A page for everybody is for its keepers. */
const readerOfOwner: Who = ({ change, db, session }) => {
  const owner = ownerOf(change?.after);
  if (!owner || access.read(owner, null, db)) return false;
  return !db.get(owner) || access.read(owner, session, db);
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

const either =
  (...ways: Who[]): Who =>
  (question) =>
    ways.some((way) => way(question));
const both =
  (...demands: Who[]): Who =>
  (question) =>
    demands.every((demand) => demand(question));

const not =
  (demand: Who): Who =>
  (question) =>
    !demand(question);

/** Who sends a file makes its record; later changes are for those who keep what it belongs to. */
const fileRecord = both(
  signedIn,
  not(ofTwoKinds),
  inItsPlace,
  either(
    both(creating, either(readerOfOwner, keeperOfOwner('after'))),
    both(keeperOfOwner('before'), either(deleting, keeperOfOwner('after'))),
  ),
);
const editsMenu = staffWith(PermissoesProfissional.restaurantesPodeEditarConfiguracoes);

/** Two people may put two categories below each other at one moment: nobody would find either of them again. */
const notBelowItself: Who = ({ keys: { e, id }, change, db }) => {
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
const PLATFORM_SETTINGS = [
  ...['funcionalidades', 'categorias', 'cidades', 'informativos', 'fusoHorario', 'admin'],
  ...CONFIG_DA_PLATAFORMA,
];

/** What the establishment's own administrators may do; those of the platform may do everything. */
const administratorWho = (...demands: Who[]) =>
  either(generalAdministrator, both(administrator, ...demands));

/** Of two establishments that take the same short name at one moment, the address leads to the first. */
const freeShortName: Who = ({ change, db }) => {
  const [before, after] = [change?.before, change?.after].map(
    (one) => (one as Partial<Estabelecimento> | null)?.admin?.nome,
  );
  if (!after || after === before) return true;
  const holders = db.entries('/estabelecimentos', ['admin.nome', '==', after]);
  return holders.every(([id]) => id === idOf(change!.path));
};

/** A message to all clients goes out once the platform has approved it, word for word. */
const approvedByPlatform: Who = ({ change }) => {
  const [before, after] = [change?.before, change?.after].map((rule) =>
    [rule?.['tipos']].flat().filter((kind) => (kind as Data | null)?.['aprovada'] === true),
  );
  return after.every((kind) => before.some((known) => isDeepStrictEqual(known, kind)));
};

/** Services are deactivated, and moved in their tree, by the platform. */
const editsServices = administratorWho(
  either(creating, both(changing, keeping('ativo', 'idServicoPai'))),
);

const bookings = memberWho((member, { change }) =>
  podeGravarAgendamento(member, change!.before, change!.after),
);
const clinicalRecords = memberWho((member, { keys, change, db }) => {
  const booking = db.get<Agendamento>(`/estabelecimentos/${keys['e']}/agendamentos/${keys['id']}`);
  return podeGravarProntuario(member, booking?.agendas ?? [], !change!.before);
});
const entries = memberWho(
  (member, { keys: { e }, change, db }) =>
    podeGravarLancamento(member, change!.before, change!.after) &&
    // No agenda is paid twice for the same.
    !(change!.after && paidBefore(e, idOf(change!.path), change!.after, db)),
);
const orders = memberWho((member, { change }) =>
  podeGravarPedido(member, change!.before, change!.after),
);
/** The phone is how a client signs in, and where messages go. */
const keepingPhone: Who = ({ change }) =>
  !change?.before?.['telefone'] ||
  change.before['telefone'] === (change.after ?? change.before)['telefone'];

/** What the form of a tab edits. */
const TAB_FORM = ['data', 'agendas', 'cliente', 'clienteNaoCadastrado', 'observacoes'];

const E = '/estabelecimentos/{e}';

const TABLE: [path: string, read: Who, write: Who][] = [
  // The platform
  ['/versoesAplicativo/{id}', anybody, generalAdministrator],
  ['/opcoes/{id}', anybody, nobody],
  ['/categorias/{id}', anybody, generalAdministrator],
  ['/cidades/{id}', anybody, generalAdministrator],
  ['/configuracoes/termosUso', anybody, generalAdministrator],
  ['/site/tarvo/contatos/{id}', generalAdministrator, generalAdministrator],
  ['/site/{...}', anybody, generalAdministrator],
  ['/verificacaoSms/{id}', generalAdministrator, nobody],
  [
    '/mensagensAplicativo/{id}',
    generalAdministrator,
    either(both(creating, withinReason), generalAdministrator),
  ],
  ['/logsBrowser/{id}', nobody, creating],
  ['/erros/{version}/ocorrencias/{id}', nobody, creating],
  ['/imagens/{id}', oneByOne, fileRecord],
  ['/anexos/{id}', both(signedIn, oneByOne), fileRecord],

  // A person
  ['/contas/{uid}', ({ keys, session }) => session?.uid === keys['uid'], nobody],
  ['/usuarios/{p}', either(self, generalAdministrator), nobody],
  ['/usuarios/{p}/cartoes/{id}', self, both(self, deleting)],
  ['/permissoes/{p}', either(self, generalAdministrator), nobody],
  [
    '/notificacoes/metodos/aplicativo/{id}',
    named('usuario'),
    both(named('usuario'), only('dataVisualizacao')),
  ],
  ['/notificacoes/info/tokens/{id}', named('usuario'), both(named('usuario'), holdingOwnId('id'))],
  [
    '/notificacoes/info/creditos/{id}',
    ofEstablishment('administrador', 'profissional'),
    generalAdministrator,
  ],
  [
    '/notificacoes/info/configuracoes/{id}',
    ofEstablishment('administrador', 'profissional'),
    either(generalAdministrator, both(ofEstablishment('administrador'), approvedByPlatform)),
  ],

  // An establishment and its settings
  [
    E,
    anybody,
    both(freeShortName, administratorWho(changing, keeping('id', ...PLATFORM_SETTINGS))),
  ],
  [`${E}/administradores/{p}`, either(staff, self), generalAdministrator],
  [`${E}/profissionais/{p}`, either(staff, self, clientByName), administrator],
  [`${E}/config/pagamento`, administrator, generalAdministrator],
  [`${E}/config/{id}`, oneByOne, administrator],
  [`${E}/sobre/{id}`, anybody, administrator],

  // What it offers
  [`${E}/opcoes/servicos`, anybody, nobody],
  [`${E}/opcoes/formasPagamento`, anybody, nobody],
  [`${E}/opcoes/{id}`, staff, nobody],
  // Customers see the names in their bookings; what a professional earns with each is not for everybody.
  [`${E}/servicos/{id}`, either(staff, both(signedIn, oneByOne)), editsServices],
  [`${E}/etapasServicos/{id}`, staff, administratorWho(not(deleting))],
  [`${E}/informativosServicos/{id}`, anybody, administratorWho(not(deleting))],
  [`${E}/horariosAtendimento/{id}`, staff, administrator],
  [`${E}/feriados/{id}`, anybody, administrator],
  [`${E}/agenda/{id}`, anybody, administratorWho(changing, keeping('ativa'))],
  [`${E}/agenda/{id}/dias/{day}`, anybody, nobody],
  [
    `${E}/agenda/{id}/excecoes/{exception}`,
    staff,
    staffWith(PermissoesProfissional.agendaPodeIndisponibilizarHorarios),
  ],
  [`${E}/modelosProntuariosAtendimento/{id}`, staff, administrator],
  [`${E}/categoriasLancamentos/{id}`, staff, administrator],
  [`${E}/formasPagamento/{id}`, staff, administrator],

  // Its customers, who see what is theirs
  [
    `${E}/clientes/{p}`,
    either(staff, self),
    either(
      staffWith(PermissoesProfissional.clientesPodeAtualizarTelefone),
      both(staff, keepingPhone),
      both(self, holdingOwnId('usuario'), keeping('permiteAgendar', 'bloqueio', 'observacoes')),
    ),
  ],
  // Nobody speaks for somebody else.
  [
    `${E}/clientes/{p}/mensagens/{id}`,
    either(staff, self),
    both(either(staff, self), creating, named('usuario')),
  ],
  [
    `${E}/clientes/{p}/avaliacoes/{id}`,
    either(staff, both(self, whereOn(Funcionalidades.mostrarAvaliacoesCliente))),
    staff,
  ],
  [`${E}/clientes/{p}/{...}`, either(staff, self), staff],
  // Whom else a pet belongs to, the staff says: it shows the names of its keepers.
  [
    `${E}/pets/{id}`,
    either(staff, named('responsaveis')),
    either(staff, both(named('responsaveis'), either(keeping('responsaveis'), ofOneKeeper))),
  ],
  // What the staff wrote down about its health stays as it is.
  [
    `${E}/pets/{pet}/controleAnimal/{id}`,
    either(staff, ownPet),
    either(staff, both(ownPet, named('usuario'))),
  ],
  [`${E}/agendamentos/{id}`, either(staff, named('usuario')), bookings],
  [
    `${E}/prontuariosAtendimento/{id}`,
    either(staff, both(named('cliente'), whereOn(Funcionalidades.mostrarProntuariosCliente))),
    clinicalRecords,
  ],
  [`${E}/lancamentos/{id}`, either(staff, named('cliente')), entries],
  // Reported as done, one of them pays entries: the payment provider alone says so.
  [`${E}/transacoes/{id}`, nobody, nobody],

  [
    `${E}/comandas/{id}`,
    staff,
    either(
      // Everybody opens tabs and closes them.
      both(staff, either(creating, keeping(...TAB_FORM))),
      both(not(deleting), staffWith(PermissoesProfissional.comandaPodeAdicionar)),
      both(deleting, staffWith(PermissoesProfissional.comandaPodeExcluir)),
    ),
  ],

  // A restaurant: its menu and places are published, its orders are not
  [`${E}/restaurante/pedidos/andamento/{p}`, either(staff, self), either(staff, self)],
  [`${E}/restaurante/pedidos/realizados/{id}`, either(staff, named('cliente')), orders],
  [`${E}/restaurante/pedidos/pagamentos/{id}`, staff, nobody],
  [`${E}/restaurante/pedidos/nfces/{id}`, staff, nobody],
  [`${E}/restaurante/pedidos/{...}`, staff, staff],
  [`${E}/restaurante/nfce`, editsMenu, editsMenu],
  [`${E}/restaurante/configImpressao`, staff, editsMenu],
  [`${E}/restaurante/configuracoes`, anybody, editsMenu],
  [`${E}/restaurante/cardapio`, anybody, nobody],
  [`${E}/restaurante/horarios`, anybody, nobody],
  [`${E}/restaurante/mesas`, anybody, nobody],
  [`${E}/restaurante/locaisRetirada`, anybody, nobody],
  [`${E}/restaurante/teleEntregas`, anybody, nobody],
  [
    `${E}/restaurante/cardapio/categorias/{id}`,
    either(staff, offered),
    both(editsMenu, either(keeping('idCategoriaPai'), notBelowItself)),
  ],
  [`${E}/restaurante/cardapio/combos/{id}`, either(staff, oneByOne), editsMenu],
  [`${E}/restaurante/horarios/data/{id}`, staff, staff],
  [`${E}/restaurante/{...}`, staff, editsMenu],

  // Everything else of it
  [`${E}/{...}`, staff, staff],
];

/** The documents that the table calls by their own names. */
const NAMED = [
  ...new Set(TABLE.map(([path]) => idOf(path)).filter((name) => !name.startsWith('{'))),
];

/** For the test that tries each of them. */
export const ROWS = TABLE.map(([path]) => path);

const RULES = TABLE.map(([path, read, write]) => ({ pattern: toPattern(path), read, write }));

export const access: Access = {
  read(path, session, db) {
    const stored = db.get(path);
    return ask('read', path, {
      session,
      db,
      conditions: null,
      change: null,
      documents: stored ? [stored] : [],
    });
  },
  list(collection, conditions, session, db) {
    const question = { session, db, conditions, documents: [], change: null };
    // A search through collections at any depth would cross rows of the table; the app never needs one.
    if (collection.includes('/**/')) return false;
    // What may be read of most documents is not enough: a collection may hold one with a row of its own.
    return ['*', ...NAMED].every((id) => ask('read', `${collection}/${id}`, question));
  },
  write(change, session, db) {
    const documents = [change.before, change.after].filter((document) => document !== null);
    return ask('write', change.path, { session, db, conditions: null, documents, change });
  },
};

/**
 * Whether the person may store a new file under this name. The names of pictures that are being sent stand in the
 * documents that show them; who came first with a file of that name would keep the right one out.
 */
export function maySend(name: string, session: Session, db: Documents): boolean {
  const [, id] = /(?:^|\/)([^/_.]+)[_.][^/]*$/.exec(name) ?? [];
  const doc = id ? expectedOwner(id, db) : null;
  const change = { path: `/imagens/${id}`, before: null, after: { doc } };
  return !doc || access.write(change, session, db);
}

function ask(what: 'read' | 'write', path: string, question: Omit<Question, 'keys'>): boolean {
  for (const { pattern, [what]: who } of RULES) {
    const match = pattern.exec(path);
    if (match) return who({ ...question, keys: match.groups ?? {} });
  }
  return false;
}

function toPattern(path: string): RegExp {
  const text = path.replace('{...}', '.+').replace(/\{(\w+)\}/g, '(?<$1>[^/]+)');
  return new RegExp(`^${text}$`);
}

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
