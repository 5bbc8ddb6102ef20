import type { OpcaoCliente } from '../../src/app/clients/cliente.model';
import { OpcoesPaisesTelefone } from '../../src/app/core/enums/geral';
import { formatarCelular } from '../../src/app/core/format/phones';
import { idOf, reserved } from '../documents/path';
import type { Change, Data, Documents, Write } from '../types';
import { on } from './on';
import * as read from './reading';

/**
 * All clients of an establishment as choices, for its staff. Ten thousand are some megabytes, and every device of the
 * staff follows them: so they stand in several documents, each with the names from `desde` on, and a changed client
 * rewrites one of them alone. There each option has a line of its own, found without reading the others.
 */
const E = '/estabelecimentos/{e}';
/** What clients come for, with the field that names them: the one who enters an entry is no visitor. */
const CLIENT_OF: Record<string, string> = {
  agendamentos: 'usuario',
  lancamentos: 'cliente',
  'restaurante/pedidos/realizados': 'cliente',
};

export const triggers = [
  on(`${E}/clientes`, ({ e }, changes, db) => {
    const shown = (id: string, stored: Data | null) => stored && toLine(id, stored, null);
    const changed = changes.filter(
      ({ path, before, after }) => shown(idOf(path), before) !== shown(idOf(path), after),
    );
    return changed.length ? (republish(e, changed, db) ?? publishAll(e, db)) : [];
  }),
  ...Object.entries(CLIENT_OF).map(([kind, field]) =>
    on(`${E}/${kind}`, ({ e }, changes, db) => {
      const before = changes.flatMap((change) => visitOf(change.before, field));
      const after = changes.flatMap((change) => visitOf(change.after, field));
      return noteLatest(e, after, db, withdrawn(e, before, after, db));
    }),
  ),
];

const readClient = read.record({
  nome: read.text,
  apelido: read.text,
  nomePets: read.text,
  telefone: read.text,
  diaMesAniversario: read.text,
  dataUltimoAcesso: read.date,
  foto: read.record({ id: read.text, url: read.text }),
});

function toLine(id: string, stored: Data, dataUltimoRegistro: string | null): string {
  const { nome = '', foto, telefone, dataUltimoAcesso, ...shown } = readClient(stored);
  const option = {
    // First, so that the line is known by how it begins.
    valor: id,
    label: nome,
    ...(foto?.id && { avatar: foto }),
    extras: {
      cadastrado: !!dataUltimoAcesso,
      ...shown,
      ...(telefone && {
        telefone,
        // As the app shows it everywhere else.
        strTelefone: formatarCelular(telefone, OpcoesPaisesTelefone),
      }),
      ...(dataUltimoRegistro && { dataUltimoRegistro }),
    },
  };
  return JSON.stringify(option);
}

/** Where a client stands in the list: by name, then by id. */
type Place = [name: string, id: string];

const { compare } = new Intl.Collator('pt-BR');
const comparePlaces = (a: Place, b: Place) =>
  compare(a[0], b[0]) || Number(a[1] > b[1]) - Number(a[1] < b[1]);
const placeOf = (id: string, stored: Data): Place => [readClient(stored).nome ?? '', id];
function placeOfLine(line: string): Place {
  const { label, valor } = JSON.parse(line) as OpcaoCliente;
  return [label, valor];
}

/** One published document. */
interface Part {
  /** The first one has none: it begins with the list. */
  desde: Place | null;
  opcoes: string;
}

/** Characters in a document: each change sends one to every device of the staff, which reads it while somebody types. */
const FULL = 100_000;

const partPath = (e: string, part: number) =>
  `/estabelecimentos/${e}/opcoes/clientes${part ? `-${part}` : ''}`;
const toText = (lines: string[]) => `[\n${lines.join(',\n')}\n]`;
const toLines = (text: string) => (text.length > 4 ? text.slice(2, -2).split(',\n') : []);

/** Only the documents that the changed clients stand in; null when the list must be made anew. */
function republish(e: string, changes: Change[], db: Documents): Write[] | null {
  const { particoes } = db.get<{ particoes?: number }>(partPath(e, 0)) ?? {};
  if (!particoes) return null;
  const stored = Array.from({ length: particoes }, (_, i) => db.get<Part>(partPath(e, i))!);
  const open = new Map<Part, string[]>();
  const linesAt = (place: Place) => {
    const part = stored.findLast(({ desde }) => !desde || comparePlaces(desde, place) <= 0)!;
    if (!open.has(part)) open.set(part, toLines(part.opcoes));
    return open.get(part)!;
  };

  for (const { path, before, after } of changes) {
    const id = idOf(path);
    if (before) {
      const lines = linesAt(placeOf(id, before));
      const start = `{"valor":${JSON.stringify(id)},`;
      const line = lines.findIndex((one) => one.startsWith(start));
      if (line < 0) return null;
      lines.splice(line, 1);
    }
    if (after) {
      const place = placeOf(id, after);
      const lines = linesAt(place);
      lines.splice(positionOf(place, lines), 0, toLine(id, after, latestOf(e, id, db)));
    }
  }
  const parts = stored.flatMap((part) => {
    const lines = open.get(part);
    return lines ? divide(lines, part.desde, FULL) : [part];
  });
  return write(e, parts, stored, db);
}

function positionOf(place: Place, lines: string[]): number {
  let [first, last] = [0, lines.length];
  while (first < last) {
    const middle = (first + last) >> 1;
    if (comparePlaces(placeOfLine(lines[middle]), place) < 0) first = middle + 1;
    else last = middle;
  }
  return first;
}

/** As few documents as hold the lines, alike in size. */
function divide(lines: string[], desde: Place | null, most: number): Part[] {
  const length = lines.reduce((sum, line) => sum + line.length + 2, 0);
  const each = Math.ceil(lines.length / Math.ceil(length / most)) || 1;
  const parts = [{ desde, opcoes: toText(lines.slice(0, each)) }];
  for (let from = each; from < lines.length; from += each) {
    const desde = placeOfLine(lines[from]);
    parts.push({ desde, opcoes: toText(lines.slice(from, from + each)) });
  }
  return parts;
}

function write(e: string, parts: Part[], stored: Part[], db: Documents): Write[] {
  const particoes = parts.length;
  const writes = parts.flatMap((part, i): Write[] =>
    part === stored[i] && (i > 0 || particoes === stored.length)
      ? []
      : [{ set: partPath(e, i), value: i ? { ...part } : { ...part, particoes } }],
  );
  for (let i = particoes; db.get(partPath(e, i)); i++) writes.push({ delete: partPath(e, i) });
  return writes;
}

function publishAll(e: string, db: Documents): Write[] {
  const path = `/estabelecimentos/${e}/clientes`;
  const first = !db.get(partPath(e, 0));
  const lines = db
    .ids(path)
    .map((id) => ({ id, stored: db.get(`${path}/${id}`)! }))
    .map(({ id, stored }) => ({
      place: placeOf(id, stored),
      line: toLine(id, stored, latestOf(e, id, db)),
    }))
    .sort((a, b) => comparePlaces(a.place, b.place))
    .map(({ line }) => line);
  return [
    // With room for more.
    ...write(e, divide(lines, null, FULL * 0.7), [], db),
    ...(first ? noteLatest(e, allVisits(e, db), db) : []),
  ];
}

const allVisits = (e: string, db: Documents): Visit[] =>
  Object.entries(CLIENT_OF).flatMap(([kind, field]) =>
    db.list<Data>(`/estabelecimentos/${e}/${kind}`).flatMap((stored) => visitOf(stored, field)),
  );

/** The day of each client's latest booking, order or entry; "novos" are those that the list doesn't show yet. */
const LATEST = reserved('registros');

const latestOf = (e: string, client: string, db: Documents): string | null =>
  db.get<{ data: string }>(`${LATEST}/${e}/clientes/${client}`)?.data ?? null;

interface Visit {
  client: string;
  data: string;
}

function visitOf(stored: Data | null, field: string): Visit[] {
  const client = read.id(stored?.[field]);
  const data = read.day(stored?.['data']);
  return client && data ? [{ client, data }] : [];
}

/** The day before it of each client whose latest one was deleted, or moved to an earlier day. */
function withdrawn(e: string, before: Visit[], after: Visit[], db: Documents): Map<string, string> {
  const gone = before.filter(
    ({ client, data }) =>
      data === latestOf(e, client, db) &&
      !after.some((one) => one.client === client && one.data >= data),
  );
  const days = (client: string) =>
    Object.entries(CLIENT_OF).flatMap(([kind, field]) =>
      db
        .list<Data>(`/estabelecimentos/${e}/${kind}`, [field, '==', client])
        .flatMap((stored) => visitOf(stored, field).map(({ data }) => data)),
    );
  return new Map(gone.map(({ client }) => [client, days(client).sort().at(-1) ?? '']));
}

/** Every visit changes it: the list follows once a minute, not with each of them. */
function noteLatest(
  e: string,
  visits: Visit[],
  db: Documents,
  latest = new Map<string, string>(),
): Write[] {
  for (const { client, data } of visits) {
    if (data > (latest.get(client) ?? latestOf(e, client, db) ?? '')) latest.set(client, data);
  }
  return [...latest].flatMap(([client, data]) =>
    ['clientes', 'novos'].map((kind) => ({
      set: `${LATEST}/${e}/${kind}/${client}`,
      value: { data },
    })),
  );
}

/** To be called every minute. */
export function publishLatest(e: string, db: Documents): Write[] {
  const noted = `${LATEST}/${e}/novos`;
  const clients = db.ids(noted);
  if (!clients.length && (db.get(partPath(e, 0)) || !db.count(`/estabelecimentos/${e}/clientes`))) {
    return [];
  }
  const changes = clients.flatMap((client) => {
    const path = `/estabelecimentos/${e}/clientes/${client}`;
    const stored = db.get(path);
    return stored ? [{ path, before: stored, after: stored }] : [];
  });
  return [
    ...(republish(e, changes, db) ?? publishAll(e, db)),
    ...clients.map((client) => ({ delete: `${noted}/${client}` })),
  ];
}
