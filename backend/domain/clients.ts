import { PermissoesProfissional } from '../../src/app/core/enums/profissional';
import { celularToSys } from '../../src/app/core/format/phones';
import { idOf, reserved } from '../documents/path';
import type { Change, Condition, Data, Documents, Write } from '../types';
import { documentId, ErroNegocio, type Call, type ServerFunction } from './call';
import { WAITING } from './client-notifications/news';
import { WHATSAPP } from './client-notifications/post';
import { RULES } from './client-notifications/rules';
import { on } from './on';
import * as read from './reading';
import { checkPermission } from './rights';

/** The files of clients and pets: the names that they show of each other, and the move to another phone. */
export const functions: Record<string, ServerFunction> = { atualizarTelefoneCliente };

const E = '/estabelecimentos/{e}';

/** What lies below a client's file. */
const BELOW = ['mensagens', 'convenios', 'avaliacoes'];

/** Who names a client by the file's id. */
const REFERENCES = [
  ['agendamentos', 'usuario'],
  ['lancamentos', 'cliente'],
  ['prontuariosAtendimento', 'cliente'],
  ['restaurante/pedidos/realizados', 'cliente'],
  ['comandas', 'cliente'],
];

export const triggers = [
  on(`${E}/pets`, ({ e }, changes, db) => {
    const clients = changes.flatMap(({ before, after }) => [...keepers(before), ...keepers(after)]);
    return [
      ...[...new Set(clients)].flatMap((client) => petNames(e, client, db)),
      ...changes.flatMap(({ path, after }) => (after ? keeperNames(e, path, after, db) : [])),
    ];
  }),
  on(`${E}/clientes`, ({ e }, changes, db) =>
    changes
      .filter((change) => differs(change, 'nome') || differs(change, 'nomePets'))
      .flatMap(({ path }) => [
        ...petNames(e, idOf(path), db),
        ...petsOf(e, idOf(path), db).flatMap((pet) => keeperNames(e, pet, db.get(pet)!, db)),
      ]),
  ),
  on(`${E}/agendamentos`, ({ e }, changes, db) => firstPets(e, changes, db)),
  // A window that was open, or a device without a connection, still names the client by the former phone.
  on(`${E}/pets`, ({ e }, changes, db) =>
    changes.flatMap(({ path, after }) => {
      const moved = keepers(after).map((client) => movedTo(e, client, db));
      if (!moved.some(Boolean)) return [];
      const responsaveis = keepers(after).map((client, i) => moved[i] ?? client);
      return [{ update: path, value: { responsaveis: [...new Set(responsaveis)] } }];
    }),
  ),
  ...BELOW.map((kind) =>
    on(`${E}/clientes/{client}/${kind}`, ({ e, client }, changes, db) => {
      const files = `/estabelecimentos/${e}/clientes`;
      const moved = movedTo(e, client, db);
      return changes.flatMap(({ path, after }) =>
        moved && after ? moveDocument(path, `${files}/${client}`, `${files}/${moved}`, db) : [],
      );
    }),
  ),
  ...REFERENCES.map(([collection, field]) =>
    on(`${E}/${collection}`, ({ e }, changes, db) =>
      changes.flatMap(({ path, before, after }) => {
        const named = read.id(after?.[field]);
        const moved = named && named !== before?.[field] && movedTo(e, named, db);
        return moved ? [{ update: path, value: { [field]: moved } }] : [];
      }),
    ),
  ),
];

const readPet = read.record({ responsaveis: read.listOf(read.id) });
const keepers = (pet: Data | null): string[] => readPet(pet).responsaveis ?? [];
const differs = ({ before, after }: Change, field: string) => before?.[field] !== after?.[field];

const petsOf = (e: string, client: string, db: Documents): string[] =>
  db
    .entries(`/estabelecimentos/${e}/pets`, ['responsaveis', 'array-contains', client])
    .map(([pet]) => `/estabelecimentos/${e}/pets/${pet}`);

const visit = read.record({
  usuario: read.id,
  pet: read.id,
  cliente: read.record({ nome: read.text, telefone: read.text, pet: read.text }),
});

/** For a client without pets the staff types the name of one when booking: it gets a file, and the visit names it. */
function firstPets(e: string, changes: Change[], db: Documents): Write[] {
  const made = new Map<string, string>();
  return changes.flatMap(({ path, after }) => {
    const { usuario, pet, cliente } = visit(after);
    const nome = cliente?.pet?.trim();
    if (!usuario || pet || !nome) return [];
    const key = `${usuario} ${nome}`;
    const known =
      made.get(key) ??
      petsOf(e, usuario, db).find((one) => read.named(db.get(one)).nome?.trim() === nome);
    const file = known ?? `/estabelecimentos/${e}/pets/${db.newId()}`;
    made.set(key, file);
    return [
      ...(known ? [] : [{ set: file, value: { id: idOf(file), nome, responsaveis: [usuario] } }]),
      {
        update: path,
        value: {
          pet: idOf(file),
          cliente: cliente?.nome ? { ...(after!['cliente'] as Data), pet: null } : null,
        },
      },
    ];
  });
}

/** Customers enter their pets themselves, and every list of the staff loads the names. */
const MOST_NAMED = 100;

const namesOf = (paths: string[], db: Documents): string | undefined => {
  const names = paths
    .slice(0, MOST_NAMED)
    .flatMap((path) => read.named(db.get(path)).nome ?? [])
    .sort((a, b) => a.localeCompare(b, 'pt-BR'));
  return read.text(names.join(', ')) || undefined;
};

function petNames(e: string, client: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}/clientes/${client}`;
  // Customers name the keepers of their pets: looking for those who don't exist would take long.
  if (!db.get(path)) return [];
  return [{ update: path, value: { nomePets: namesOf(petsOf(e, client, db), db) } }];
}

function keeperNames(e: string, path: string, pet: Data, db: Documents): Write[] {
  const files = keepers(pet).map((client) => `/estabelecimentos/${e}/clientes/${client}`);
  return [{ update: path, value: { nomeResponsaveis: namesOf(files, db) } }];
}

/** Where files went, for whoever asks again because the answer was lost. */
const MOVES = reserved('trocasTelefone');

/**
 * A file that the staff made has the phone as its id: with another phone it moves, and everything that names it goes
 * along. Who has the app keeps the own id.
 */
async function atualizarTelefoneCliente(params: Data, call: Call): Promise<Data> {
  const { db } = call;
  const e = documentId(params['estabelecimento']);
  checkPermission(e, PermissoesProfissional.clientesPodeAtualizarTelefone, call);
  const client = documentId(params['usuario']);
  const phone = celularToSys(read.text(params['telefoneNovo']));
  if (!phone) throw new ErroNegocio('Informe um número de telefone válido!');

  const files = `/estabelecimentos/${e}/clientes`;
  const move = `${MOVES}/${e}/clientes/${client}`;
  const stored = db.get(`${files}/${client}`);
  if (!stored) {
    const gone = db.get(move)?.['novoCliente'] === phone && db.get(`${files}/${phone}`);
    if (!gone) throw new ErroNegocio('Este cliente não existe mais!');
    await db.commit([]);
    return { novoCliente: phone };
  }
  if (stored['dataUltimoAcesso'] || client === phone) {
    await db.commit([{ update: `${files}/${client}`, value: { telefone: phone } }]);
    return { novoCliente: client };
  }
  const other = db.get(`${files}/${phone}`);
  if (other) {
    const { nome = 'outro cliente' } = read.named(other);
    throw new ErroNegocio(`Este telefone já está no cadastro de ${nome}!`);
  }
  await db.commit([
    ...moveFile(`${files}/${client}`, `${files}/${phone}`, { usuario: phone, telefone: phone }, db),
    ...renameClient(e, client, phone, db),
    { set: move, value: { novoCliente: phone } },
  ]);
  return { novoCliente: phone };
}

/** Where the file is by now; null when it is still there, or never was. */
export function movedTo(e: string, client: string, db: Documents): string | null {
  const passed = new Set<string>();
  let id = client;
  while (!db.get(`/estabelecimentos/${e}/clientes/${id}`)) {
    const next = read.id(db.get(`${MOVES}/${e}/clientes/${id}`)?.['novoCliente']);
    if (!next || passed.has(next)) return null;
    passed.add(next);
    id = next;
  }
  return id === client ? null : id;
}

function moveFile(from: string, to: string, changes: Data, db: Documents): Write[] {
  const below = BELOW.flatMap((kind) => db.ids(`${from}/${kind}`).map((id) => `${kind}/${id}`));
  return [
    ...moveDocument(from, from, to, db, changes),
    ...below.flatMap((path) => moveDocument(`${from}/${path}`, from, to, db)),
  ];
}

/** One document of a file, with its pictures. An old window may send only what it has changed of one that went ahead. */
function moveDocument(
  path: string,
  from: string,
  to: string,
  db: Documents,
  changes?: Data,
): Write[] {
  const target = to + path.slice(from.length);
  const owned = db
    .entries('/imagens', ['doc', '==', path])
    .map(([id]) => ({ update: `/imagens/${id}`, value: { doc: target } }));
  const moved = withOwner(db.get(path), from, to) as Data;
  const value = { ...db.get(target), ...moved, ...changes };
  return [{ set: target, value }, { delete: path }, ...owned];
}

/** Pictures name the document that they belong to. Their files stay where they are. */
function withOwner(value: unknown, from: string, to: string): unknown {
  if (value?.constructor !== Object) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, inner]) => [
      name,
      name === 'doc' && typeof inner === 'string' && inner.startsWith(from)
        ? to + inner.slice(from.length)
        : withOwner(inner, from, to),
    ]),
  );
}

function renameClient(e: string, client: string, phone: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  return [
    ...REFERENCES.flatMap(([collection, field]) =>
      db
        .entries(`${path}/${collection}`, [field, '==', client])
        .map(([id]) => ({ update: `${path}/${collection}/${id}`, value: { [field]: phone } })),
    ),
    ...petsOf(e, client, db).map((pet) => {
      const responsaveis = keepers(db.get(pet)).map((id) => (id === client ? phone : id));
      return { update: pet, value: { responsaveis } };
    }),
    ...renameInMessages(e, client, phone, db),
  ];
}

/** The rules that choose this client, what they have told him, and what still waits to be sent. */
function renameInMessages(e: string, client: string, phone: string, db: Documents): Write[] {
  const ofShop = inShop(e);
  return [
    ...db
      .entries<{ clientes: string[] }>(RULES, ofShop, ['clientes', 'array-contains', client])
      .map(([id, { clientes }]) => ({
        update: `${RULES}/${id}`,
        value: { clientes: clientes.map((one) => (one === client ? phone : one)) },
      })),
    ...[WHATSAPP, WAITING].flatMap((collection) =>
      db
        .entries(collection, ofShop, ['usuario', '==', client])
        .map(([id]) => ({ update: `${collection}/${id}`, value: { usuario: phone } })),
    ),
  ];
}

const inShop = (e: string): Condition => ['estabelecimento', '==', e];
