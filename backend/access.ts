import {
  administrator,
  administratorWho,
  anybody,
  approvedByPlatform,
  editsBookings,
  both,
  changing,
  clientByName,
  editsClinicalRecords,
  creating,
  deleting,
  editsMenu,
  editsServices,
  either,
  editsEntries,
  fileRecord,
  freeShortName,
  generalAdministrator,
  holdingOwnId,
  inTexts,
  keeping,
  keepingPhone,
  leavingRoom,
  named,
  nobody,
  not,
  notBelowItself,
  ofEstablishment,
  ofKnown,
  offered,
  ofOneKeeper,
  oneByOne,
  only,
  editsOrders,
  ownAssessment,
  ownPet,
  PLATFORM_SETTINGS,
  type Question,
  self,
  signedIn,
  staff,
  staffWith,
  stampedNow,
  whereOn,
  type Who,
  withinReason,
} from './access-conditions';
import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { idOf, pathPattern } from './documents/path';
import { expectedOwner } from './domain/pictures';
import type { Access, Documents, Session } from './types';

/** What the form of a tab edits. */
const TAB_FORM = ['data', 'agendas', 'cliente', 'clienteNaoCadastrado', 'observacoes'];

const E = '/estabelecimentos/{e}';

/**
 * Who may read and write which document. The first row that fits a path holds; what no row names is closed.
 * `{...}` at the end of a path stands for whatever lies below. A denied read is asked again by the app for
 * ever: only what its screens never ask for may be closed to somebody who sees them.
 */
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
  [`${E}/agenda/{id}/ocupacao/{day}`, staff, nobody],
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
      both(
        self,
        ofKnown,
        leavingRoom,
        holdingOwnId('usuario'),
        keeping('permiteAgendar', 'bloqueio', 'observacoes'),
        inTexts('nome', 'telefone', 'diaMesAniversario'),
      ),
    ),
  ],
  // Nobody speaks for somebody else.
  [
    `${E}/clientes/{p}/mensagens/{id}`,
    either(staff, self),
    both(
      either(staff, self),
      creating,
      leavingRoom,
      named('usuario'),
      inTexts('mensagem'),
      stampedNow('dataCadastro'),
    ),
  ],
  [
    `${E}/clientes/{p}/avaliacoes/{id}`,
    either(staff, both(self, whereOn(Funcionalidades.mostrarAvaliacoesCliente))),
    either(administrator, both(staff, ownAssessment)),
  ],
  [`${E}/clientes/{p}/{...}`, either(staff, self), staff],
  // Whom else a pet belongs to, the staff says: it shows the names of its keepers.
  [
    `${E}/pets/{id}`,
    either(staff, named('responsaveis')),
    either(
      staff,
      both(named('responsaveis'), leavingRoom, either(keeping('responsaveis'), ofOneKeeper)),
    ),
  ],
  // What the staff wrote down about its health stays as it is.
  [
    `${E}/pets/{pet}/controleAnimal/{id}`,
    either(staff, ownPet),
    either(staff, both(ownPet, leavingRoom, named('usuario'))),
  ],
  [`${E}/agendamentos/{id}`, either(staff, named('usuario')), editsBookings],
  [
    `${E}/prontuariosAtendimento/{id}`,
    either(staff, both(named('cliente'), whereOn(Funcionalidades.mostrarProntuariosCliente))),
    editsClinicalRecords,
  ],
  [`${E}/lancamentos/{id}`, either(staff, named('cliente')), editsEntries],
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
  [
    `${E}/restaurante/pedidos/andamento/{p}`,
    either(staff, self),
    either(staff, both(self, leavingRoom)),
  ],
  [`${E}/restaurante/pedidos/realizados/{id}`, either(staff, named('cliente')), editsOrders],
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

  // What was paid out of deleted records; it follows from their deletion.
  [`${E}/excluidosPagos/{id}`, staff, nobody],

  // Everything else of it
  [`${E}/{...}`, staff, staff],
];

/** The documents that the table calls by their own names. */
const NAMED = [
  ...new Set(TABLE.map(([path]) => idOf(path)).filter((name) => !name.startsWith('{'))),
];

/** For the test that tries each of them. */
export const ROWS = TABLE.map(([path]) => path);

const RULES = TABLE.map(([path, read, write]) => ({ pattern: pathPattern(path), read, write }));

/** The row that holds for a document, and what stands in the braces of its path. */
interface Row {
  rule: (typeof RULES)[number];
  keys: Record<string, string>;
}

function rowOf(path: string): Row | null {
  for (const rule of RULES) {
    const match = rule.pattern.exec(path);
    if (match) return { rule, keys: match.groups ?? {} };
  }
  return null;
}

/** Each live list asks again with every change, for the same few collections. */
const rowsOfCollections = new Map<string, (Row | null)[]>();
const MOST_REMEMBERED = 1000;

/** What may be read of most documents is not enough: a collection may hold one with a row of its own. */
function rowsOf(collection: string): (Row | null)[] {
  const known = rowsOfCollections.get(collection);
  if (known) return known;
  const rows = new Map(
    [...NAMED, '*'].map((id) => {
      const row = rowOf(`${collection}/${id}`);
      return [row?.rule, row];
    }),
  );
  if (rowsOfCollections.size >= MOST_REMEMBERED) rowsOfCollections.clear();
  rowsOfCollections.set(collection, [...rows.values()]);
  return [...rows.values()];
}

export const access: Access = {
  read(path, session, db) {
    const stored = db.get(path);
    return ask('read', rowOf(path), {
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
    return rowsOf(collection).every((row) => ask('read', row, question));
  },
  write(change, session, db) {
    const documents = [change.before, change.after].filter((document) => document !== null);
    return ask('write', rowOf(change.path), { session, db, conditions: null, documents, change });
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

function ask(
  what: 'read' | 'write',
  row: Row | null,
  question: Omit<Question, 'keys' | 'mayRead' | 'mayWrite'>,
): boolean {
  const mayRead: Question['mayRead'] = (other, session) => access.read(other, session, question.db);
  const mayWrite: Question['mayWrite'] = (other) => {
    const before = question.db.get(other);
    return access.write(
      { path: other, before, after: before ?? {} },
      question.session,
      question.db,
    );
  };
  return row !== null && row.rule[what]({ ...question, keys: row.keys, mayRead, mayWrite });
}
