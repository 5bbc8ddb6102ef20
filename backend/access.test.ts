import { beforeAll, expect, test } from 'vitest';
import { access } from './access';
import { openStores } from './documents/stores';
import type { Condition, Data, Documents, Session } from './types';

let db: Documents;

const people: Record<string, Session | null> = {
  visitor: null,
  stranger: { uid: 'u-stranger', phone: null },
  client: { uid: 'u-client', phone: null },
  staff: { uid: 'u-staff', phone: null },
  admin: { uid: 'u-admin', phone: null },
  general: { uid: 'u-general', phone: null },
};
const EVERYBODY = 'visitor stranger client staff admin general';
const E = '/estabelecimentos/e';
const RECEIPT = { id: 'receipt', doc: `${E}/agendamentos/b`, url: '/receipt.pdf' };
const NOTIFICATION = { id: 'n', usuario: 'client', estabelecimento: 'e', titulo: 'T' };

beforeAll(async () => {
  db = (await openStores(null)).get('teste').documents;
  const roles: Record<string, Data> = {
    stranger: { estabelecimentos: { other: { administrador: true, profissional: true } } },
    client: { estabelecimentos: { e: { cliente: true } } },
    staff: { estabelecimentos: { e: { profissional: true } } },
    admin: { estabelecimentos: { e: { administrador: true } } },
    general: { administradorGeral: true, estabelecimentos: {} },
  };
  await db.commit(
    Object.entries(roles).flatMap(([key, value]) => [
      { set: `/contas/u-${key}`, value: { usuario: key } },
      { set: `/permissoes/${key}`, value: { usuario: key, ...value } },
    ]),
  );
  await db.commit([
    {
      set: E,
      value: { id: 'e', nome: 'E', funcionalidades: ['x'], admin: { ativo: true, nome: 'e' } },
    },
    { set: '/logsBrowser/l', value: { data: new Date(1), valor: { nome: 'C' } } },
    { set: `${E}/agendamentos/b`, value: { usuario: 'client' } },
    { set: '/anexos/receipt', value: RECEIPT },
    { set: `${E}/clientes/client/mensagens/m`, value: { usuario: 'staff' } },
    { set: '/notificacoes/metodos/aplicativo/n', value: NOTIFICATION },
    { set: `${E}/pets/rex`, value: { responsaveis: ['client'] } },
    { set: `${E}/clientes/client`, value: { usuario: 'client', bloqueio: { ativo: true } } },
  ]);
});

const who = (allowed: (session: Session | null) => boolean) =>
  Object.keys(people)
    .filter((name) => allowed(people[name]))
    .join(' ');

test.each([
  ['/versoesAplicativo/atual', EVERYBODY],
  ['/opcoes/estabelecimentos', EVERYBODY],
  [E, EVERYBODY],
  [`${E}/agenda/a/dias/2026-01-01`, EVERYBODY],
  [`${E}/config/termosServicos`, EVERYBODY],
  [`${E}/config/pagamento`, 'admin general'],
  [`${E}/restaurante/cardapio/itens/i`, EVERYBODY],
  [`${E}/restaurante/nfce`, 'admin general'],
  [`${E}/opcoes/servicos`, EVERYBODY],
  [`${E}/opcoes/clientes`, 'staff admin general'],
  [`${E}/agendamentos/b`, 'client staff admin general'],
  [`${E}/pets/rex/controleAnimal/c`, 'client staff admin general'],
  [`${E}/clientes/client/mensagens/m`, 'client staff admin general'],
  [`${E}/profissionais/client`, 'client staff admin general'],
  [`${E}/profissionais/p`, 'client staff admin general'],
  ['/contas/u-client', 'client'],
  ['/usuarios/client', 'client general'],
  ['/permissoes/client', 'client general'],
  ['/logsBrowser/l', ''],
  ['/erros/0.17.5/ocorrencias/o', ''],
  ['/anything/else', ''],
  ['/imagens/i', EVERYBODY],
  ['/anexos/receipt', 'stranger client staff admin general'],
])('%s is read by: %s', (path, expected) => {
  expect(who((session) => access.read(path, session, db))).toBe(expected);
});

test.each<[string, Condition[], string]>([
  [`${E}/agendamentos`, [['usuario', '==', 'client']], 'client staff admin general'],
  [`${E}/agendamentos`, [['usuario', '!=', 'x']], 'staff admin general'],
  [`${E}/agendamentos`, [], 'staff admin general'],
  [`${E}/pets`, [['responsaveis', 'array-contains', 'client']], 'client staff admin general'],
  ['/notificacoes/info/creditos', [['estabelecimento', '==', 'e']], 'staff admin general'],
  ['/notificacoes/info/creditos', [], ''],
  [`${E}/restaurante/**/realizados`, [], 'general'],
  ['/usuarios', [], 'general'],
  // Who could go through them would see the receipts and medical pictures of all.
  ['/imagens', [], ''],
  ['/anexos', [['doc', '>', '']], ''],
])('the query %s %j is answered to: %s', (collection, conditions, expected) => {
  expect(who((session) => access.list(collection, conditions, session, db))).toBe(expected);
});

test.each<[string, Data | null, string]>([
  ['/logsBrowser/new', { data: 1 }, EVERYBODY],
  // The client sends again what was not answered.
  ['/logsBrowser/l', { data: new Date(2), valor: { nome: 'C' } }, EVERYBODY],
  ['/logsBrowser/l', { data: new Date(2), valor: { nome: 'D' } }, ''],
  ['/logsBrowser/l', null, ''],
  ['/permissoes/client', { administradorGeral: true }, ''],
  ['/contas/u-client', { usuario: 'general' }, ''],
  [`${E}/opcoes/servicos`, { opcoes: [] }, ''],
  ['/estabelecimentos/new', { id: 'new' }, 'general'],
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
  [`${E}/administradores/staff`, { usuario: 'staff' }, 'admin general'],
  [`${E}/servicos/s`, { id: 's' }, 'admin general'],
  [`${E}/agendamentos/b`, { usuario: 'client', situacao: 'Realizado' }, 'staff admin general'],
  [`${E}/clientes/client`, { nome: 'C', bloqueio: { ativo: true } }, 'client staff admin general'],
  [`${E}/clientes/client`, { nome: 'C' }, 'staff admin general'],
  [`${E}/clientes/client`, null, 'staff admin general'],
  [`${E}/clientes/client`, { usuario: 'other', bloqueio: { ativo: true } }, 'staff admin general'],
  [`${E}/pets/rex`, { responsaveis: ['client', 'staff'] }, 'client staff admin general'],
  ['/imagens/new', { doc: `${E}/pets/rex` }, 'stranger client staff admin general'],
  ['/imagens/new', { doc: E }, 'staff admin general'],
  ['/anexos/receipt', { ...RECEIPT, url: '/other.pdf' }, 'staff admin general'],
  // What was said stays said, by whom it was.
  [`${E}/clientes/client/mensagens/new`, { usuario: 'client' }, 'client staff admin general'],
  [`${E}/clientes/client/mensagens/new`, { usuario: 'staff' }, 'staff admin general'],
  [`${E}/clientes/client/mensagens/m`, { usuario: 'client', texto: 'x' }, 'staff admin general'],
  [`${E}/clientes/client/mensagens/m`, null, 'staff admin general'],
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
  const change = { path, before: db.get(path), after };
  expect(who((session) => access.write(change, session, db))).toBe(expected);
});
