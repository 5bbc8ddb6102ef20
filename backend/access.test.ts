/*
 * Opens a store in memory of the tests, fills it with one establishment `e` and seven kinds of
 * people, and asks the access rules who may read, list or write which document. Each question is
 * put for all of these people, and the names of those who are let through are compared as one
 * string. Reads and lists are checked for every row of the table of access, while writes and
 * queries have lists of chosen cases. The `access` functions only answer whether something is
 * allowed, so a write that is asked about changes nothing. The store is shared, though: what a
 * test commits itself is still there for the next one, which is why settings of `e` are put back
 * after use.
 */
import { beforeAll, expect, test } from 'vitest';
import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { access } from './access';
import { TABLE } from './access-table';
import { idOf, reserved } from './documents/path';
import { openStores } from './documents/stores';
import { triggers as pictures } from './domain/pictures';
import type { Condition, Data, Documents, Session } from './types';

/**
 * Filled in `beforeAll`, so it is still undefined while the lists of `test.each` are being built.
 * Those lists may hold plain values only, and stored documents have to be looked up inside the
 * tests.
 */
let db: Documents;

/**
 * Each key is at once the name in the expected strings, the profile id, and the part of the uid
 * after `u-`. Somebody new needs an entry in `roles` as well, and a place in the strings below
 * that matches the order of the keys here.
 */
const people: Record<string, Session | null> = {
  visitor: null,
  stranger: { uid: 'u-stranger', phone: null },
  client: { uid: 'u-client', phone: null },
  /** Works on one agenda and has no further permission. */
  limited: { uid: 'u-limited', phone: null },
  staff: { uid: 'u-staff', phone: null },
  admin: { uid: 'u-admin', phone: null },
  general: { uid: 'u-general', phone: null },
};
/**
 * The names stand in the order of the keys of `people`, as `who` joins them in that order and the
 * strings are compared as they are.
 */
const EVERYBODY = 'visitor stranger client limited staff admin general';
const E = '/estabelecimentos/e';
/**
 * A booking that ended at 12:00. A decision dated 11:00 comes too late for it and is refused to
 * all, the general administrator included, while the same decision dated 13:00 passes for those
 * with the permission.
 */
const CANCELLED = {
  usuario: 'client',
  situacao: 'Cancelado',
  dataSituacao: new Date('2026-01-05T12:00:00Z'),
};
/**
 * Stored below `/anexos` only. Its id is thereby taken for `/imagens` too, so writing
 * `/imagens/receipt` is refused to everybody, although the staff may change the attachment itself.
 */
const RECEIPT = { id: 'receipt', doc: `${E}/agendamentos/b`, url: '/receipt.pdf' };
/**
 * Repeats `id`, `funcionalidades` and `admin` as they are stored, because an administrator's
 * change must keep them. A case that spreads this one is then decided by the field it adds.
 */
const SHOP = { id: 'e', nome: 'E', funcionalidades: ['x'], admin: { ativo: true, nome: 'e' } };
/**
 * An approved message has to be found unchanged among the stored ones. Adding `nome` to the rule
 * leaves the entry in `tipos` equal, so an administrator may do it; replacing `conteudo` leaves an
 * approved entry without its match, and only the general administrator gets through.
 */
const RULE = {
  estabelecimento: 'e',
  tipos: [{ tipo: 'Notificação Avulsa', aprovada: true, conteudo: 'Oi' }],
};
const ORDER = { situacao: 'Confirmado', itens: { 1: { id: '1', valor: 10, valorPago: 4 } } };
/**
 * The client may change `dataVisualizacao` and nothing else, so a case has to spread the whole
 * record: a field left out would count as a change, just as another `estabelecimento` does.
 */
const NOTIFICATION = { id: 'n', usuario: 'client', estabelecimento: 'e', titulo: 'T' };

// Commits the accounts and roles first, then the documents that the cases are about. It runs once
// for the whole file, not before each test.
beforeAll(async () => {
  db = (await openStores(null, pictures)).get('teste').documents;
  // `limited` and `staff` have the same roles here and are told apart only by `permissoes` in
  // their documents below `profissionais`. The stranger is an administrator too, but of `other`:
  // enough for rules that ask for staff of any establishment, and for nothing that belongs to `e`.
  // The visitor has no entry, as there is no session that could lead to one.
  const roles: Record<string, Data> = {
    stranger: { estabelecimentos: { other: { administrador: true, profissional: true } } },
    client: { estabelecimentos: { e: { cliente: true } } },
    limited: { estabelecimentos: { e: { profissional: true, agendas: ['a'] } } },
    staff: { estabelecimentos: { e: { profissional: true, agendas: ['a'] } } },
    admin: { estabelecimentos: { e: { administrador: true } } },
    general: { administradorGeral: true, estabelecimentos: {} },
  };
  // Two documents for each person: the account below the uid names the profile, and the
  // permissions are stored below that profile's id. Rules start from the session, so without the
  // first the second would not be found.
  await db.commit(
    Object.entries(roles).flatMap(([key, value]) => [
      { set: `/contas/u-${key}`, value: { usuario: key } },
      { set: `/permissoes/${key}`, value: { usuario: key, ...value } },
    ]),
  );
  // `limited` has an empty list of permissions and `staff` every value of the enum, so an expected
  // string with `staff` but without `limited` marks something that needs a permission. The
  // establishment shows the picture `logo`, while no record `/imagens/logo` exists: cases that
  // write it are about a picture that is shown before its record has arrived.
  await db.commit([
    {
      set: E,
      value: {
        id: 'e',
        nome: 'E',
        funcionalidades: ['x'],
        admin: { ativo: true, nome: 'e' },
        logomarca: { id: 'logo', doc: E, caminho: `${E}/logo.jpeg` },
      },
    },
    { set: `${E}/administradores/admin`, value: { usuario: 'admin' } },
    { set: `${E}/agenda/a`, value: { ativa: true } },
    { set: `${E}/servicos/cut`, value: { ativo: true } },
    { set: `${E}/etapasServicos/wash`, value: { nome: 'Wash' } },
    { set: `${E}/clientes/other`, value: { telefone: '+5551999990001' } },
    { set: '/notificacoes/info/configuracoes/rule', value: RULE },
    { set: '/imagens/own', value: { doc: '/usuarios/client' } },
    { set: `${E}/profissionais/limited`, value: { usuario: 'limited', permissoes: [] } },
    {
      set: `${E}/profissionais/staff`,
      value: { usuario: 'staff', permissoes: Object.values(PermissoesProfissional) },
    },
    { set: '/logsBrowser/l', value: { data: new Date(1), valor: { nome: 'C' } } },
    { set: `${E}/agendamentos/b`, value: { usuario: 'client' } },
    { set: `${E}/agendamentos/gone`, value: CANCELLED },
    { set: `${E}/agendamentos/done`, value: { ...CANCELLED, situacao: 'Realizado' } },
    { set: `${E}/restaurante/pedidos/realizados/open`, value: ORDER },
    { set: `${E}/restaurante/pedidos/realizados/done`, value: { ...ORDER, situacao: 'Realizado' } },
    { set: `${E}/restaurante/cardapio/categorias/below`, value: { idCategoriaPai: 'top' } },
    { set: `${E}/comandas/tab`, value: { data: '2027-01-10', situacao: 'Aberta' } },
    { set: '/anexos/receipt', value: RECEIPT },
    { set: `${E}/clientes/client/mensagens/m`, value: { usuario: 'staff' } },
    { set: `${E}/clientes/client/avaliacoes/a`, value: { profissional: 'staff' } },
    { set: '/notificacoes/metodos/aplicativo/n', value: NOTIFICATION },
    { set: `${E}/pets/rex`, value: { responsaveis: ['client'] } },
    { set: `${E}/pets/rex/controleAnimal/vaccine`, value: { usuario: 'staff' } },
    { set: `${E}/clientes/client`, value: { usuario: 'client', bloqueio: { ativo: true } } },
  ]);
});

/**
 * Puts the same question for each person and joins the names of those allowed, in the order of
 * `people`. Nobody at all gives an empty string. For example, a rule that lets only administrators
 * of `e` pass gives `admin general`, never `general admin`.
 */
const who = (allowed: (session: Session | null) => boolean) =>
  Object.keys(people)
    .filter((name) => allowed(people[name]))
    .join(' ');

/**
 * `general` stands beside `admin` because general administrators count as having every role in
 * every establishment, although `roles` gives them none in `e`.
 */
const ADMIN = 'admin general';
const STAFF = `limited staff ${ADMIN}`;
/**
 * Adds the stranger, who works at another establishment. It applies where any staff will do, such
 * as for an entry in `/logsBrowser` that is too long for customers.
 */
const STAFF_ANYWHERE = `stranger ${STAFF}`;
/**
 * The staff and the client whom the document concerns. The stranger is missing, so this also shows
 * that being signed in is not enough.
 */
const OWN = `client ${STAFF}`;
const SIGNED_IN = 'stranger client limited staff admin general';

/** Each row of the access table: who reads one document that concerns the client, and who goes through all. */
const READ: Record<string, [one: string, all: string]> = {
  '/versoesAplicativo/{id}': [EVERYBODY, EVERYBODY],
  '/opcoes/{id}': [EVERYBODY, EVERYBODY],
  '/categorias/{id}': [EVERYBODY, EVERYBODY],
  '/cidades/{id}': [EVERYBODY, EVERYBODY],
  '/configuracoes/termosUso': [EVERYBODY, ''],
  '/site/tarvo/contatos/{id}': ['general', 'general'],
  '/site/{...}': [EVERYBODY, EVERYBODY],
  '/verificacaoSms/{id}': ['general', 'general'],
  '/mensagensAplicativo/{id}': ['general', 'general'],
  '/logsBrowser/{id}': ['', ''],
  '/erros/{version}/ocorrencias/{id}': ['', ''],
  // Who could go through them would see the receipts and medical pictures of all.
  '/imagens/{id}': [EVERYBODY, ''],
  '/anexos/{id}': [SIGNED_IN, ''],

  '/contas/{uid}': ['client', ''],
  '/usuarios/{p}': ['client general', 'general'],
  '/usuarios/{p}/cartoes/{id}': ['client', 'client'],
  '/permissoes/{p}': ['client general', 'general'],
  '/notificacoes/metodos/aplicativo/{id}': ['client', ''],
  '/notificacoes/info/tokens/{id}': ['client', ''],
  '/notificacoes/info/creditos/{id}': [STAFF, ''],
  '/notificacoes/info/configuracoes/{id}': [STAFF, ''],

  '/estabelecimentos/{e}': [EVERYBODY, EVERYBODY],
  '/estabelecimentos/{e}/administradores/{p}': [OWN, STAFF],
  '/estabelecimentos/{e}/profissionais/{p}': [OWN, STAFF],
  '/estabelecimentos/{e}/config/pagamento': [ADMIN, ''],
  '/estabelecimentos/{e}/config/{id}': [EVERYBODY, ''],
  '/estabelecimentos/{e}/sobre/{id}': [EVERYBODY, EVERYBODY],

  '/estabelecimentos/{e}/opcoes/servicos': [EVERYBODY, STAFF],
  '/estabelecimentos/{e}/opcoes/formasPagamento': [EVERYBODY, STAFF],
  '/estabelecimentos/{e}/opcoes/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/servicos/{id}': [SIGNED_IN, STAFF],
  '/estabelecimentos/{e}/etapasServicos/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/informativosServicos/{id}': [EVERYBODY, EVERYBODY],
  '/estabelecimentos/{e}/horariosAtendimento/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/feriados/{id}': [EVERYBODY, EVERYBODY],
  '/estabelecimentos/{e}/agenda/{id}': [EVERYBODY, EVERYBODY],
  '/estabelecimentos/{e}/agenda/{id}/dias/{day}': [EVERYBODY, EVERYBODY],
  '/estabelecimentos/{e}/agenda/{id}/ocupacao/{day}': [STAFF, STAFF],
  '/estabelecimentos/{e}/agenda/{id}/excecoes/{exception}': [STAFF, STAFF],
  '/estabelecimentos/{e}/modelosProntuariosAtendimento/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/categoriasLancamentos/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/formasPagamento/{id}': [STAFF, STAFF],

  '/estabelecimentos/{e}/clientes/{p}': [OWN, STAFF],
  '/estabelecimentos/{e}/clientes/{p}/mensagens/{id}': [OWN, OWN],
  '/estabelecimentos/{e}/clientes/{p}/avaliacoes/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/clientes/{p}/{...}': [OWN, OWN],
  '/estabelecimentos/{e}/pets/{id}': [OWN, STAFF],
  '/estabelecimentos/{e}/pets/{pet}/controleAnimal/{id}': [OWN, OWN],
  '/estabelecimentos/{e}/agendamentos/{id}': [OWN, STAFF],
  '/estabelecimentos/{e}/prontuariosAtendimento/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/lancamentos/{id}': [OWN, STAFF],
  '/estabelecimentos/{e}/transacoes/{id}': ['', ''],
  '/estabelecimentos/{e}/comandas/{id}': [STAFF, STAFF],

  '/estabelecimentos/{e}/restaurante/pedidos/andamento/{p}': [OWN, STAFF],
  '/estabelecimentos/{e}/restaurante/pedidos/realizados/{id}': [OWN, STAFF],
  '/estabelecimentos/{e}/restaurante/pedidos/pagamentos/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/restaurante/pedidos/nfces/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/restaurante/pedidos/{...}': [STAFF, STAFF],
  '/estabelecimentos/{e}/restaurante/nfce': [`staff ${ADMIN}`, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/configImpressao': [STAFF, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/configuracoes': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/cardapio': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/horarios': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/mesas': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/locaisRetirada': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/teleEntregas': [EVERYBODY, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/restaurante/cardapio/categorias/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/restaurante/cardapio/combos/{id}': [EVERYBODY, STAFF],
  '/estabelecimentos/{e}/restaurante/horarios/data/{id}': [STAFF, STAFF],
  '/estabelecimentos/{e}/restaurante/{...}': [STAFF, `staff ${ADMIN}`],
  '/estabelecimentos/{e}/excluidosPagos/{id}': [STAFF, STAFF],

  '/estabelecimentos/{e}/{...}': [STAFF, STAFF],
};

// The cases come from the table itself, so a row that is added there without an entry in `READ`
// fails, as its result is compared with undefined. The order of the rows counts as well: the case
// for `pets/{id}` stores the pet `x`, which names the client as its keeper, and the later case for
// `controleAnimal` needs that pet to let the client read.
test.each(TABLE.map(([path]) => path))(
  '%s is read by whom it concerns, and listed by who may read all',
  async (row) => {
    // Rows that speak of a person are asked about the client. Names that are not listed here, such
    // as `id` or `day`, become `x`.
    const ids: Record<string, string> = { e: 'e', p: 'client', uid: 'u-client' };
    // The pattern takes letters, digits and underscores only, so `{...}` is left for the next
    // step.
    const known = row.replace(/\{(\w+)\}/g, (_, key) => ids[key] ?? 'x');
    // A document's path has an even number of parts, and the slash in front adds an empty one to
    // the split. `/site/{...}` gives 3 pieces and needs one more name, `/site/x`;
    // `/estabelecimentos/e/{...}` gives 4 and needs a collection and an id,
    // `/estabelecimentos/e/x/x`.
    const path = known.replace('{...}', known.split('/').length % 2 ? 'x' : 'x/x');
    // What `beforeAll` has stored stays as it is. Anything else is made with the client in each
    // field by which a rule may look for the owner, so that a client who is refused is refused by
    // the row and not for want of a name. With `publica` false a menu category is not offered to
    // customers, which leaves it to the staff.
    if (!db.get(path)) {
      const owner = { usuario: 'client', cliente: 'client', responsaveis: ['client'] };
      await db.commit([{ set: path, value: { ...owner, estabelecimento: 'e', publica: false } }]);
    }
    // For a row that names a single document this is the whole collection around it, which another
    // row may decide. Everybody reads `opcoes/servicos`, for instance, but only the staff lists
    // `opcoes`; and `/configuracoes` is listed by nobody, as no row covers its other documents.
    const collection = path.slice(0, path.lastIndexOf('/'));
    expect([
      who((session) => access.read(path, session, db)),
      who((session) => access.list(collection, [], session, db)),
    ]).toEqual(READ[row]);
    // A search through all collections of that name is refused to everybody, the general
    // administrator included, even where the plain collection is open to all.
    expect(who((session) => access.list(`/**${collection}`, [], session, db))).toBe('');
  },
);

// With the feature switched off only the staff reads the two documents; with it the client does,
// too. The record is the client's by its field `cliente`, the assessment by the client's id in its
// path.
test('what a clinic shows its clients is up to the clinic', async () => {
  const record = `${E}/prontuariosAtendimento/r`;
  const assessment = `${E}/clientes/client/avaliacoes/r`;
  await db.commit([record, assessment].map((set) => ({ set, value: { cliente: 'client' } })));
  const readers = (path: string) => who((session) => access.read(path, session, db));
  // Kept to be put back after each round, as the feature replaces the whole list.
  const { funcionalidades } = db.get(E)!;
  for (const [feature, path] of [
    [Funcionalidades.mostrarProntuariosCliente, record],
    [Funcionalidades.mostrarAvaliacoesCliente, assessment],
  ]) {
    expect(readers(path)).toBe(STAFF);
    await db.commit([{ update: E, value: { funcionalidades: [feature] } }]);
    expect(readers(path)).toBe(OWN);
    // Later cases write the establishment with `funcionalidades: ['x']` and expect an
    // administrator to pass. That holds only while the stored list is the same, since this field
    // must be kept.
    await db.commit([{ update: E, value: { funcionalidades } }]);
  }
});

// A query is judged by its conditions, not by what it would find. The client has to ask for the
// own id with `==` or `array-contains`; `!=` leaves the query to the staff. For `creditos` the
// establishment is taken from the conditions, so without one even the general administrator gets
// no answer. Menu categories need both `publica` and `ativa`: with one of them missing, customers
// are refused.
test.each<[string, Condition[], string]>([
  [`${E}/agendamentos`, [['usuario', '==', 'client']], 'client limited staff admin general'],
  [`${E}/agendamentos`, [['usuario', '!=', 'x']], 'limited staff admin general'],
  [`${E}/agendamentos`, [], 'limited staff admin general'],
  [
    `${E}/pets`,
    [['responsaveis', 'array-contains', 'client']],
    'client limited staff admin general',
  ],
  ['/notificacoes/info/creditos', [['estabelecimento', '==', 'e']], 'limited staff admin general'],
  ['/notificacoes/info/creditos', [], ''],
  [`${E}/restaurante/**/realizados`, [['cliente', '==', 'client']], ''],
  ['/anexos', [['doc', '>', '']], ''],
  [
    `${E}/restaurante/cardapio/categorias`,
    [
      ['publica', '==', true],
      ['ativa', '==', true],
    ],
    EVERYBODY,
  ],
  [`${E}/restaurante/cardapio/categorias`, [['publica', '==', true]], STAFF],
])('the query %s %j is answered to: %s', (collection, conditions, expected) => {
  expect(who((session) => access.list(collection, conditions, session, db))).toBe(expected);
});

// Each case gives a path, the document as it would be afterwards, with null for a deletion, and
// who may do it. Nothing is committed, so the cases do not influence each other. Values such as
// `new Date()` are made when the file is loaded, and a message must bear a time less than `MINUTE`
// away from the check, so these cases have to run within that time.
test.each<[string, Data | null, string]>([
  ['/logsBrowser/new', { data: 1 }, EVERYBODY],
  // The client sends again what was not answered.
  ['/logsBrowser/l', { data: new Date(2), valor: { nome: 'C' } }, EVERYBODY],
  ['/logsBrowser/l', { data: new Date(2), valor: { nome: 'D' } }, ''],
  ['/logsBrowser/l', null, ''],
  ['/mensagensAplicativo/new', { mensagem: 'Oi', dataCadastro: new Date() }, EVERYBODY],
  ['/mensagensAplicativo/new', { mensagem: 'Oi', dataCadastro: new Date(1) }, 'general'],
  ['/permissoes/client', { administradorGeral: true }, ''],
  ['/contas/u-client', { usuario: 'general' }, ''],
  [`${E}/opcoes/servicos`, { opcoes: [] }, ''],
  ['/estabelecimentos/new', { id: 'new' }, 'general'],
  ['/estabelecimentos/new', { id: 'new', admin: { nome: 'f' } }, 'general'],
  // Its address is taken.
  ['/estabelecimentos/new', { id: 'new', admin: { nome: 'e' } }, ''],
  [
    E,
    {
      id: 'e',
      nome: 'New',
      funcionalidades: ['x'],
      admin: { nome: 'e', ativo: true },
      cidades: [],
    },
    'admin general',
  ],
  [E, { id: 'e', nome: 'E', funcionalidades: ['x', 'y'] }, 'general'],
  // What only the platform decides.
  [E, { ...SHOP, situacoesCobranca: ['Cancelado'] }, 'general'],
  [`${E}/administradores/staff`, { usuario: 'staff' }, 'general'],
  [`${E}/administradores/admin`, { usuario: 'admin', nome: 'New' }, 'general'],
  [`${E}/administradores/admin`, null, 'general'],
  [`${E}/agenda/new`, { ativa: true }, 'general'],
  [`${E}/agenda/a`, { ativa: true, nome: 'New' }, 'admin general'],
  [`${E}/agenda/a`, { ativa: false }, 'general'],
  [`${E}/servicos/cut`, { ativo: true, nome: 'New' }, 'admin general'],
  [`${E}/servicos/cut`, { ativo: false }, 'general'],
  [`${E}/servicos/cut`, null, 'general'],
  [`${E}/comandas/new`, { data: '2027-01-10' }, STAFF],
  [`${E}/comandas/tab`, { data: '2027-01-10', situacao: 'Fechada' }, STAFF],
  [`${E}/comandas/tab`, { data: '2027-01-10', cliente: 'other' }, `staff ${ADMIN}`],
  [`${E}/comandas/tab`, null, `staff ${ADMIN}`],
  [`${E}/etapasServicos/wash`, null, 'general'],
  ['/notificacoes/info/creditos/c', { estabelecimento: 'e', saldo: 5 }, 'general'],
  ['/notificacoes/info/configuracoes/new', { estabelecimento: 'e' }, 'admin general'],
  ['/notificacoes/info/configuracoes/rule', { ...RULE, nome: 'New' }, 'admin general'],
  [
    '/notificacoes/info/configuracoes/rule',
    { ...RULE, tipos: [{ ...RULE.tipos[0], conteudo: 'New' }] },
    'general',
  ],
  [`${E}/formasPagamento/pix`, { nome: 'Pix' }, 'admin general'],
  [`${E}/restaurante/cardapio/categorias/below`, { idCategoriaPai: 'new' }, `staff ${ADMIN}`],
  [`${E}/restaurante/cardapio/categorias/top`, { idCategoriaPai: 'below' }, ''],
  // What a member of the staff needs a permission for.
  [`${E}/agenda/a/excecoes/x`, { data: '2026-01-01' }, 'staff admin general'],
  [`${E}/agendamentos/b`, { usuario: 'client', situacao: 'Cancelado' }, 'staff admin general'],
  [`${E}/agendamentos/b`, null, 'staff admin general'],
  // Decided without a connection, and sent when the client had cancelled, or was served.
  [
    `${E}/agendamentos/gone`,
    { ...CANCELLED, situacao: 'Confirmado', dataSituacao: new Date('2026-01-05T11:00:00Z') },
    '',
  ],
  [`${E}/agendamentos/done`, { ...CANCELLED, dataSituacao: new Date('2026-01-05T11:00:00Z') }, ''],
  [
    `${E}/agendamentos/gone`,
    { ...CANCELLED, situacao: 'Confirmado', dataSituacao: new Date('2026-01-05T13:00:00Z') },
    'staff admin general',
  ],
  // Its row would act on another booking, or on none.
  [`${E}/agendamentos/b`, { usuario: 'client', id: 'other' }, ''],
  [`${E}/agendamentos/b`, { usuario: 'client', estabelecimento: 'other' }, ''],
  [`${E}/restaurante/pedidos/pagamentos/p`, { valor: 1 }, ''],
  [`${E}/restaurante/pedidos/realizados/new`, { situacao: 'Confirmado' }, STAFF],
  [`${E}/restaurante/pedidos/realizados/open`, { ...ORDER, situacao: 'Realizado' }, STAFF],
  [`${E}/restaurante/pedidos/realizados/open`, { ...ORDER, itens: {} }, `staff ${ADMIN}`],
  [`${E}/restaurante/pedidos/realizados/open`, { ...ORDER, valor: 1 }, `staff ${ADMIN}`],
  [
    `${E}/restaurante/pedidos/realizados/open`,
    { ...ORDER, fidelizacao: { pontos: -6 } },
    `staff ${ADMIN}`,
  ],
  [`${E}/restaurante/pedidos/realizados/open`, null, `staff ${ADMIN}`],
  [`${E}/restaurante/pedidos/realizados/done`, ORDER, ADMIN],
  // Money is booked by the server alone.
  [`${E}/restaurante/pedidos/realizados/new`, { itens: { 1: { valorPago: 1 } } }, ''],
  [`${E}/restaurante/pedidos/realizados/open`, { ...ORDER, valorPago: 10 }, ''],
  [`${E}/transacoes/new`, { status: 3, valores: { entry: 1 } }, ''],
  [`${E}/excluidosPagos/new`, { agendamento: {} }, ''],
  [`${E}/agendamentos/new`, { agendas: ['a'] }, 'staff admin general'],
  [`${E}/prontuariosAtendimento/b`, { descricao: 'x' }, 'staff admin general'],
  [`${E}/lancamentos/new`, { tipo: 'Saída' }, 'staff admin general'],
  [`${E}/lancamentos/new`, { tipo: 'Entrada' }, 'limited staff admin general'],
  [`${E}/clientes/other`, { telefone: '+5551999990002' }, 'staff admin general'],
  [`${E}/clientes/other`, { telefone: '+5551999990001', nome: 'N' }, 'limited staff admin general'],
  [`${E}/servicos/s`, { id: 's' }, 'admin general'],
  [
    `${E}/agendamentos/b`,
    { usuario: 'client', situacao: 'Realizado' },
    'limited staff admin general',
  ],
  [
    `${E}/clientes/client`,
    { nome: 'C', bloqueio: { ativo: true } },
    'client limited staff admin general',
  ],
  [`${E}/clientes/client`, { nome: 'C' }, 'limited staff admin general'],
  [
    `${E}/clientes/client`,
    { bloqueio: { ativo: true }, email: 'x'.repeat(600_000) },
    'limited staff admin general',
  ],
  [
    `${E}/clientes/client`,
    { bloqueio: { ativo: true }, observacoes: 'Of the staff' },
    'limited staff admin general',
  ],
  [`${E}/clientes/client`, null, 'staff admin general'],
  ['/estabelecimentos/none/clientes/client', { nome: 'C' }, 'general'],
  [
    `${E}/clientes/client`,
    { usuario: 'other', bloqueio: { ativo: true } },
    'limited staff admin general',
  ],
  [`${E}/pets/rex`, { responsaveis: ['client'], nome: 'Rex' }, OWN],
  // The pet would tell whose phone that is.
  [`${E}/pets/rex`, { responsaveis: ['client', '+5551999990001'] }, STAFF],
  [`${E}/pets/new`, { responsaveis: ['client', '+5551999990001'] }, STAFF],
  [`${E}/pets/new`, { responsaveis: ['client'] }, OWN],
  [`${E}/pets/rex/controleAnimal/new`, { usuario: 'client' }, OWN],
  [`${E}/pets/rex/controleAnimal/vaccine`, { usuario: 'client' }, STAFF],
  [`${E}/pets/rex/controleAnimal/vaccine`, null, STAFF],
  ['/imagens/new', { doc: `${E}/pets/rex` }, 'client limited staff admin general'],
  ['/imagens/new', { doc: `${E}/pets/new` }, 'stranger client limited staff admin general'],
  // Who may not change the establishment changes no picture of it either.
  ['/imagens/new', { doc: E }, 'admin general'],
  ['/imagens/new', { doc: `${E}/profissionais/staff` }, 'admin general'],
  ['/imagens/new', { doc: `${E}/servicos/cut` }, 'admin general'],
  ['/anexos/receipt', { ...RECEIPT, url: '/other.pdf' }, 'limited staff admin general'],
  // Their pictures can be seen, and are still being sent.
  ['/imagens/logo', { doc: '/usuarios/client' }, ''],
  ['/anexos/logo', { doc: '/usuarios/client' }, ''],
  ['/imagens/logo', { doc: E }, 'admin general'],
  ['/imagens/own', { doc: E }, ''],
  // What was said stays said, by whom it was.
  [`${E}/clientes/client/mensagens/new`, { usuario: 'client', dataCadastro: new Date() }, 'client'],
  [`${E}/clientes/client/mensagens/new`, { usuario: 'staff', dataCadastro: new Date() }, 'staff'],
  [`${E}/clientes/client/mensagens/new`, { usuario: 'client', dataCadastro: null }, ''],
  [`${E}/clientes/client/mensagens/new`, { usuario: 'stranger', dataCadastro: new Date() }, ''],
  [`${E}/clientes/client/mensagens/m`, { usuario: 'staff', texto: 'x' }, ''],
  [`${E}/clientes/client/mensagens/m`, null, ''],
  // It would stand first among all conversations, or on no screen.
  [
    `${E}/clientes/client/mensagens/new`,
    { usuario: 'client', dataCadastro: new Date('2099-01-01') },
    '',
  ],
  [`${E}/clientes/client/mensagens/new`, { usuario: 'client', mensagem: 5 }, ''],
  [
    `${E}/clientes/client/mensagens/new`,
    { usuario: 'client', mensagem: 'Oi', dataCadastro: Date.now() },
    '',
  ],
  // Nobody would find what no screen shows.
  [`${E}/clientes/client/mensagens/new`, { usuario: 'client', anexo: 'x' }, ''],
  ['/logsBrowser/long', { valor: 'x'.repeat(30_000) }, STAFF_ANYWHERE],
  ['/mensagensAplicativo/new', { mensagem: 'Oi', dataCadastro: Date.now() }, 'general'],
  // The staff could not open it any more.
  ...[{ diaMesAniversario: 5 }, { anoNascimento: {} }, { cpf: [1] }, { localizacao: 'x' }].map(
    (fields): [string, Data, string] => [
      `${E}/clientes/client`,
      { ...fields, bloqueio: { ativo: true } },
      STAFF,
    ],
  ),
  [
    `${E}/clientes/client`,
    {
      bloqueio: { ativo: true },
      anoNascimento: '1990',
      foto: { id: 'f', comprimida: true },
      localizacao: { endereco: 'Rua A', localizacao: { latitude: -30, longitude: -51 } },
    },
    OWN,
  ],
  // A patient's history is written by whoever examined him.
  [
    `${E}/clientes/client/avaliacoes/a`,
    { profissional: 'staff', diagnostico: 'x' },
    `staff ${ADMIN}`,
  ],
  [`${E}/clientes/client/avaliacoes/a`, null, `staff ${ADMIN}`],
  [`${E}/clientes/client/avaliacoes/new`, { profissional: 'limited' }, `limited ${ADMIN}`],
  // It would be found before the attachment of the same id.
  ['/imagens/receipt', { ...RECEIPT, url: '/other.pdf' }, ''],
  [
    '/notificacoes/metodos/aplicativo/n',
    { ...NOTIFICATION, dataVisualizacao: new Date() },
    'client',
  ],
  ['/notificacoes/metodos/aplicativo/n', { ...NOTIFICATION, estabelecimento: 'x' }, ''],
  ['/notificacoes/info/tokens/t', { id: 't', usuario: 'client' }, 'client'],
  ['/notificacoes/info/tokens/t', { id: 'other', usuario: 'client' }, ''],
])('%s becomes %j by: %s', (path, after, expected) => {
  // `before` is what is stored now, or null where the case makes something new. The category `top`
  // is such a case: its new parent `below` already names `top` as its own parent, so the way up
  // passes `below`, then `top`, and meets the category itself. That is refused to everybody, while
  // `below` may be moved under `new`, from where nothing leads back.
  const change = { path, before: db.get(path), after };
  expect(who((session) => access.write(change, session, db))).toBe(expected);
});

// Checks the limit for `limited`, who may book but has no permission for amounts. The others with
// access to `e` are not bound by it, so each case expects either the whole staff or the staff
// without `limited`, or nobody where only the server may write the field.
test('nobody gives more points than the prices of the house do without the right to amounts', async () => {
  // Builds the write that replaces the person's document below `profissionais`, permissions
  // included. Called without permissions it takes them all away.
  const member = (id: string, ...permissoes: string[]) => ({
    set: `${E}/profissionais/${id}`,
    value: { usuario: id, agendas: ['a'], permissoes },
  });
  // The menu is stored as text in the field `opcoes`, so it is turned into JSON when it is
  // committed.
  const menu = [
    { valor: 'soup', label: 'Soup', extras: { tipo: 'item', categoria: 'c', valor: 40 } },
  ];
  const { funcionalidades } = db.get(E)!;
  // Without the permission to book, `limited` would be refused each new booking, whatever its
  // points. The house gives 5 percent of a price unless a service has points of its own: `trim` at
  // 90 earns 4.5 and `shave` earns its 7, together 11.5.
  await db.commit([
    member('limited', PermissoesProfissional.agendaPodeAgendarHorarios),
    { update: E, value: { funcionalidades: [Funcionalidades.fidelizacao] } },
    { set: `${E}/config/fidelizacao`, value: { percentual: 5 } },
    { set: `${E}/servicos/trim`, value: { valor: 90 } },
    { set: `${E}/servicos/shave`, value: { valor: 30, fidelizacao: { pontos: 7 } } },
    { set: `${E}/restaurante/cardapio`, value: { opcoes: JSON.stringify(menu) } },
  ]);
  // The amount charged is the sum of the prices, 120 for 90 and 30, unless a third argument sets
  // another one. That one serves the case in which the points fit the prices but less is charged.
  const booking = (valores: Record<string, number>, pontos: number, valor?: number) => ({
    agendas: ['a'],
    servicos: ['trim', 'shave'],
    valores,
    valor: valor ?? Object.values(valores).reduce((sum, one) => sum + one, 0),
    fidelizacao: { pontos },
  });
  // `pontos` is what the whole order claims and `own` what its item claims. Three soups at 40 make
  // 120, of which 5 percent are 6 points.
  const order = (pontos: unknown, quantidade = 1, own: unknown = null) => ({
    itens: { 1: { id: '1', item: 'soup', valor: 40, quantidade, fidelizacao: { pontos: own } } },
    fidelizacao: { pontos },
    valor: 40 * quantidade,
  });
  const everybody = STAFF;
  const few = `staff ${ADMIN}`;
  // The limits are met exactly and then passed by a hundredth: 11.5 and 11.51 for bookings, 6 and
  // 6.01 for orders. Raising the price does not help: `trim` at 9000 would earn 450 points by
  // itself, yet 400 are refused, as the house asks 90. Lowering it counts, too: at a price of 1
  // the 11.5 points are more than was earned. `dataUsoPontos` and `cashbackPago` are refused even
  // to administrators.
  const cases: [string, Data, string][] = [
    ['agendamentos', booking({ trim: 90, shave: 30 }, 11.5), everybody],
    ['agendamentos', booking({ trim: 90, shave: 30 }, 11.51), few],
    ['agendamentos', booking({ trim: 1, shave: 30 }, 11.5), few],
    ['agendamentos', booking({ trim: 9000, shave: 30 }, 400), few],
    // Charged with less than that.
    ['agendamentos', booking({ trim: 90, shave: 30 }, 11.5, 1), few],
    ['agendamentos', { agendas: ['a'], dataUsoPontos: new Date(1) }, ''],
    ['restaurante/pedidos/realizados', order(6, 3), everybody],
    ['restaurante/pedidos/realizados', order(6.01, 3), few],
    ['restaurante/pedidos/realizados', { ...order(6, 3), valor: 1 }, few],
    ['restaurante/pedidos/realizados', order(0, 1, 500), few],
    ['restaurante/pedidos/realizados', order(500, 1, NaN), few],
    ['restaurante/pedidos/realizados', { cashbackPago: 5 }, ''],
  ];
  // Each case is a new record that is never stored. The text of the record goes with the
  // expectation to tell which case failed; NaN appears there as null.
  for (const [collection, after, expected] of cases) {
    const change = { path: `${E}/${collection}/new`, before: null, after };
    expect(
      who((session) => access.write(change, session, db)),
      JSON.stringify(after),
    ).toBe(expected);
  }
  // Takes the permission, the feature and the menu away again. The prices and the percentage
  // remain, while the feature they serve is off.
  await db.commit([
    member('limited'),
    { update: E, value: { funcionalidades } },
    { delete: `${E}/restaurante/cardapio` },
  ]);
});

// The client's file has moved from the phone number to the id `client`, but a device may still
// send changes to the old path. The author is then looked up in the assessment at its new place.
test('a professional corrects the own assessment also where it was before the client changed the phone', async () => {
  const former = `${E}/clientes/+5551988880001`;
  // The note of the move, stored under the former id, the last part of the old path. It names the
  // client who has the file now.
  await db.commit([
    {
      set: `${reserved('trocasTelefone')}/e/clientes/${idOf(former)}`,
      value: { novoCliente: 'client' },
    },
  ]);
  // `before` is null, as nothing is stored at the old path. The rule follows the move only for
  // such a write, one that seems to make a new document.
  const writers = (id: string, after: Data) =>
    who((session) =>
      access.write({ path: `${former}/avaliacoes/${id}`, before: null, after }, session, db),
    );
  // The change does not name an author. The stored assessment does, and it is `staff`, so
  // `limited` is refused.
  expect(writers('a', { id: 'a', diagnostico: 'x' })).toBe(`staff ${ADMIN}`);
  // Both the stored author and the one after the change must be the person who writes. Here they
  // are `staff` and `limited`, so neither passes and the administrators remain.
  expect(writers('a', { id: 'a', profissional: 'limited' })).toBe(ADMIN);
  // No assessment `new` exists at the new place either, so only the sent one counts, and `limited`
  // may write in the own name.
  expect(writers('new', { id: 'new', profissional: 'limited' })).toBe(`limited ${ADMIN}`);
});

test('who may delete what was to pay a record may have it owed again', async () => {
  const visit = `${E}/agendamentos/v`;
  // The underscore is needed because `package` is a reserved word in modules.
  const package_ = `${E}/lancamentos/package`;
  const rest = `${E}/lancamentos/rest`;
  const paid = { situacaoPagamento: 'Pago', pgto: { formaPagamento: 'Pix' } };
  const owed = { situacaoPagamento: 'Pendente' };
  // `rest` is to pay both records but has no `valores` yet. The rule counts an entry as a payer
  // only if it holds an amount for the record's id, so these are added before the first check.
  await db.commit([
    { set: visit, value: { usuario: 'client', ...paid } },
    { set: package_, value: { tipo: 'Pacote', valor: 90, usuario: 'admin', ...paid } },
    {
      set: rest,
      value: { tipo: 'Entrada', agendamentos: ['v'], lancamentos: ['package'], valor: 60 },
    },
  ]);
  // Looks the document up at each call, so that the same question can be asked again after the
  // store has changed.
  const writers = (path: string, after: Data | null) =>
    who((session) => access.write({ path, before: db.get(path), after }, session, db));
  // A function, not a list, because it is asked in three states: while the entry is open, once it
  // is paid, and after it is deleted.
  const again = () => [
    writers(visit, { usuario: 'client', ...owed }),
    writers(package_, { tipo: 'Pacote', valor: 90, usuario: 'admin', ...owed, valorPago: null }),
  ];
  const few = `staff ${ADMIN}`;
  // Splits the 60 of the entry into 30 for the visit and 30 for the package, which makes it a
  // payer of both.
  await db.commit([{ update: rest, value: { valores: { v: 30, package: 30 } } }]);
  expect(writers(rest, null)).toBe(STAFF);
  // The whole staff passes because the only payer is open and nothing but the payment changes.
  // `limited` has no permission for either write and gets through by this rule alone.
  expect(again()).toEqual([STAFF, STAFF]);
  // One more field, `valor`, makes it an ordinary change of a booking, for which `limited` lacks
  // the permission.
  expect(writers(visit, { usuario: 'client', ...owed, valor: 1 })).toBe(few);
  // Money came for them.
  await db.commit([{ update: rest, value: { situacaoPagamento: 'Pix' } }]);
  expect(again()).toEqual([few, few]);
  await db.commit([{ delete: rest }]);
  // Without any payer the rule does not apply, so a record that was paid directly cannot be made
  // owed by everybody.
  expect(again()).toEqual([few, few]);
});

test('who is not signed in cannot fill the platform with messages', async () => {
  // One moment serves all the messages. It must be recent for the message to be accepted, and
  // within the last hour for the stored ones to be counted.
  const message = { mensagem: 'Oi', dataCadastro: new Date() };
  const allowed = (session: Session | null) =>
    access.write({ path: '/mensagensAplicativo/new', before: null, after: message }, session, db);
  // Stores a message for as long as a visitor may write one. The limit is 30 in an hour, so the
  // loop ends far below 100; that bound makes the test fail rather than run on if there were no
  // limit.
  for (let i = 0; allowed(null); i++) {
    expect(i).toBeLessThan(100);
    await db.commit([{ set: `/mensagensAplicativo/${i}`, value: message }]);
  }
  // The same message still passes for somebody signed in, so it was the number of messages that
  // stopped the visitor, not the message itself.
  expect(allowed({ uid: 'u-client', phone: null })).toBe(true);
});
