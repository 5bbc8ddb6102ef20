/*
 * Derives the option documents from stored records whenever a commit touches the collections they
 * draw on. A trigger hands the database to a builder, which reads its collection whole, drops and
 * sorts records, and returns one write that replaces the published list, so the changes themselves
 * are hardly looked at. A commit on services, stages or notices does more: two functions first
 * return updates for the service records themselves, and a third publishes the tree of active
 * services. These share the reading schemas and one helper that turns a service's stage ids into
 * stages.
 */
import { isDeepStrictEqual } from 'node:util';
import { juntarEtapas } from '../../src/app/admin/scheduling/servicos/servicos.rules';
import { compararServicos } from '../../src/app/core/establishment/servico.rules';
import type { Change, Data, Documents, Write } from '../types';
import { on } from './on';
import * as read from './reading';

/** The lists that pickers, searches and the booking form read: one document each. */
export const triggers = [
  on('/categorias', (_, __, db) => [categories(db)]),
  on('/cidades', (_, __, db) => [cities(db)]),
  on(
    ['/estabelecimentos', '/categorias', '/cidades', '/estabelecimentos/{...}/clientes'],
    (_, changes, db) =>
      // Of its clients an establishment only shows how many there are.
      changes.some(({ path, before, after }) => !path.includes('/clientes/') || !before || !after)
        ? [establishments(db)]
        : [],
  ),
  on(
    ['servicos', 'etapasServicos', 'informativosServicos'].map(
      (kind) => `/estabelecimentos/{e}/${kind}`,
    ),
    ({ e }, changes, db) => [...parents(e, db), ...madeOfStages(e, changes, db), services(e, db)],
  ),
  on('/estabelecimentos/{e}/formasPagamento', ({ e }, _, db) => [paymentMethods(e, db)]),
];

/**
 * The list is stored as one string, and JSON.stringify leaves out fields that are undefined while
 * it keeps those that are null.
 */
const json = (path: string, options: unknown[]): Write => ({
  set: path,
  value: { opcoes: JSON.stringify(options) },
});

interface Named {
  id: string;
  nome?: string;
}
/** A change that was made offline may come after somebody has deleted the record: then it is all that is stored. */
const named = ({ nome }: Named) => !!nome;
/**
 * Brazilian collation puts "Ágata" beside "Agata" instead of after "Z". A missing name compares as
 * an empty string, so it comes first.
 */
const byName = (a: Named, b: Named) => (a.nome ?? '').localeCompare(b.nome ?? '', 'pt-BR');
/**
 * Looking up an id whose record was deleted gives undefined, which the callers have to allow for.
 */
const byId = <T extends Named>(records: T[]) => new Map(records.map((one) => [one.id, one]));

/**
 * The keywords don't appear in the list of categories; they go into the search text of the
 * establishments.
 */
const category = read.record({ nome: read.text, palavrasChaves: read.text, cor: read.anything });
const city = read.record({ nome: read.text, localizacao: read.anything });

function categories(db: Documents): Write {
  const options = read
    .all(db, '/categorias', category)
    .filter(named)
    .sort(byName)
    .map(({ id, nome, cor }) => ({ valor: id, label: nome, extras: { cor } }));
  return json('/opcoes/categorias', options);
}

function cities(db: Documents): Write {
  const options = read
    .all(db, '/cidades', city)
    .filter(named)
    .sort(byName)
    .map(({ id, nome, localizacao }) => ({ valor: id, label: nome, extras: { localizacao } }));
  return json('/opcoes/cidades', options);
}

const establishment = read.record({
  nome: read.text,
  admin: read.record({ ativo: read.flag }),
  palavrasChaves: read.text,
  cidades: read.listOf(read.id),
  categorias: read.listOf(read.id),
  icone: read.record({ id: read.text, doc: read.text, caminho: read.text, url: read.text }),
  filiais: read.listOf(read.option),
});

/**
 * City and category names are copied into the entries, so renaming one means building this list
 * again. That is why the trigger also listens to those two collections.
 */
function establishments(db: Documents): Write {
  const cityById = byId(read.all(db, '/cidades', city));
  const categoryById = byId(read.all(db, '/categorias', category));
  const options = read
    .all(db, '/estabelecimentos', establishment)
    .filter(named)
    .sort(byName)
    .map(({ id, nome = '', admin, icone, palavrasChaves, ...lists }) => {
      // The rest object holds the three lists, and a missing one becomes empty so that the mapping
      // and spreading below work.
      const { cidades = [], categorias = [], filiais = [] } = lists;
      // A city that was deleted drops out of the names, though its id stays in the published ids.
      const cityNames = cidades.map((city) => cityById.get(city)?.nome).filter(Boolean);
      // May hold undefined for deleted categories; the search text below skips those.
      const kinds = categorias.map((kind) => categoryById.get(kind));
      return {
        valor: id,
        label: nome,
        avatar: icone?.id ? icone : null,
        extras: {
          ativo: admin?.ativo ?? false,
          cidades,
          categorias,
          qtdClientes: db.count(`/estabelecimentos/${id}/clientes`),
          nomeCidade: cityNames.join(', '),
          infoBusca: [
            nome,
            palavrasChaves,
            ...kinds.flatMap((kind) => [kind?.nome, kind?.palavrasChaves]),
            ...cityNames,
          ]
            .filter(Boolean)
            .join(' '),
          ...(filiais.length && { filiais: withItself(filiais, id, nome) }),
        },
      };
    });
  return json('/opcoes/estabelecimentos', options);
}

/** The app that switches between branches must find the one that it is in. */
const withItself = (branches: { valor: string }[], valor: string, label: string) =>
  branches.some((branch) => branch.valor === valor) ? branches : [{ valor, label }, ...branches];

const service = read.record({
  nome: read.text,
  nomeCompleto: read.text,
  idServicoPai: read.id,
  ativo: read.flag,
  publico: read.flag,
  ordem: read.number(),
  agendas: read.listOf(read.id),
  agendaAmbiente: read.id,
  duracao: read.time,
  duracaoCliente: read.time,
  valor: read.number(),
  fidelizacao: read.record({ pontos: read.number() }),
  etapas: read.listOf(read.id),
  informativos: read.listOf(read.id),
  possuiEspecializacaoAdmin: read.flag,
  agendasProprias: read.listOf(read.id),
});
type Service = ReturnType<typeof service> & { id: string };

const stage = read.record({
  nome: read.text,
  duracao: read.time,
  ocupaQuantasAgendas: read.number(0),
  agendas: read.listOf(read.id),
});

/**
 * A service with specialisations is done by whoever does one of them. Its own agendas are kept meanwhile, and hold again
 * when the last specialisation is gone.
 */
function parents(e: string, db: Documents): Write[] {
  // Inactive services are read too: they may be parents themselves, though they don't count as
  // children.
  const all = read.all(db, `/estabelecimentos/${e}/servicos`, service);
  const stages = stagesOf(e, db);
  return all.flatMap((one) => {
    const { id, possuiEspecializacaoAdmin: had, agendas, agendasProprias } = one;
    // Direct children only. With children on [b] and [b, c], a service on [a] gets agendas [b, c]
    // and keeps [a] in agendasProprias.
    const children = all.filter((child) => child.ativo && child.idServicoPai === id);
    // Without children now or before there is nothing to switch or restore.
    if (!children.length && !had) return [];
    // The old flag tells whether the agendas were already put aside. Without that check, a second
    // run would take the union [b, c] for the service's own agendas and lose [a].
    const value = children.length
      ? {
          possuiEspecializacaoAdmin: true,
          agendas: union(children.map((child) => child.agendas)),
          agendasProprias: had ? agendasProprias : agendas,
        }
      : {
          possuiEspecializacaoAdmin: false,
          // Its steps may have been chosen anew meanwhile.
          agendas: stages(one).length
            ? juntarEtapas(stages(one)).agendas
            : (agendasProprias ?? agendas),
          agendasProprias: undefined,
        };
    return [{ update: `/estabelecimentos/${e}/servicos/${id}`, value }];
  });
}

/** The stages of a service, in its order; one that was deleted is left out. */
function stagesOf(e: string, db: Documents) {
  // The stages are read once here, and the returned function is then called for one service after
  // another without reading them again.
  const stageById = byId(read.all(db, `/estabelecimentos/${e}/etapasServicos`, stage));
  return ({ etapas = [] }: Service) =>
    present(etapas.map((id) => stageById.get(id))).map(({ id, nome = '', ...one }) => ({
      valor: id,
      label: nome,
      extras: {
        duracao: one.duracao ?? '00:00',
        ocupa: one.ocupaQuantasAgendas ?? 1,
        agendas: one.agendas ?? [],
      },
    }));
}

/** Who performs a service made of stages, and how long it takes, changes with them. */
function madeOfStages(e: string, changes: Change[], db: Documents): Write[] {
  const path = `/estabelecimentos/${e}`;
  // A new name leaves alone what was typed for the service.
  const follows = ({ before, after }: Change) =>
    ['duracao', 'ocupaQuantasAgendas', 'agendas'].some(
      (field) => !isDeepStrictEqual(before?.[field], after?.[field]),
    );
  // Paths of stages whose duration, number of agendas or agendas differ. A deleted stage has no
  // state after the change, so its stored fields count as different. Changed services and notices
  // may land here too, but their paths match no stage below.
  const changed = new Set(changes.filter(follows).map((change) => change.path));
  const stages = stagesOf(e, db);
  return read
    .all(db, `${path}/servicos`, service)
    .filter(({ etapas }) => etapas?.some((id) => changed.has(`${path}/etapasServicos/${id}`)))
    .flatMap((one) => {
      // When no stage is left, the service keeps the times and agendas it had.
      const left = stages(one);
      if (!left.length) return [];
      const { agendas, ...times } = juntarEtapas(left);
      // The agendas of a service with specialisations are the union of its children's, so what its
      // stages yield goes to the agendas kept aside.
      const field = one.possuiEspecializacaoAdmin ? 'agendasProprias' : 'agendas';
      return [{ update: `${path}/servicos/${one.id}`, value: { ...times, [field]: agendas } }];
    });
}

function services(e: string, db: Documents): Write {
  const path = `/estabelecimentos/${e}`;
  // Sorted once, before the tree is built: children are filtered from this list and so keep its
  // order.
  const active = read
    .all(db, `${path}/servicos`, service)
    .filter(({ ativo }) => ativo)
    .sort((a, b) => compararServicos({ nome: '', ...a }, { nome: '', ...b }));
  const stagesOfService = stagesOf(e, db);
  const notice = (id: string) => db.get(`${path}/informativosServicos/${id}`);

  // `above` is the path from the root down to and including `one`. Without a full name of its own,
  // a child "Curto" under "Corte" gets "Corte Curto".
  const node = (
    one: Service,
    above: Service[],
  ): Data & { extras: Data & { agendas: string[] } } => {
    // A service that is already on the path is not entered again, so the recursion ends. The
    // children are built first because the parent's agendas are the union of theirs.
    const children = active
      .filter((child) => child.idServicoPai === one.id && !above.includes(child))
      .map((child) => node(child, [...above, child]));
    const { duracao = '00:00' } = one;
    const stages = stagesOfService(one);
    // With active children, the service's own agendas are ignored. An empty or missing client
    // duration falls back to the duration, and a missing price becomes null.
    return {
      valor: one.id,
      label: one.nome,
      labelCompleto: one.nomeCompleto || above.map(({ nome }) => nome).join(' '),
      filhos: children.length ? children : null,
      extras: {
        publico: one.publico ?? true,
        agendas: children.length
          ? union(children.map(({ extras }) => extras.agendas))
          : (one.agendas ?? []),
        duracao,
        duracaoCliente: one.duracaoCliente || duracao,
        valor: one.valor ?? null,
        fidelizacao: one.fidelizacao?.pontos === undefined ? null : one.fidelizacao,
        ...(one.agendaAmbiente && { agendaAmbiente: one.agendaAmbiente }),
        // An empty list of stages would mean that the service has no times at all.
        ...(stages.length && { etapas: stages }),
        informativos: present((one.informativos ?? []).map(notice)),
      },
    };
  };
  // Roots are services without a parent id. An active service whose parent is inactive or deleted
  // is therefore in no branch of the tree.
  const options = active.filter((one) => !one.idServicoPai).map((one) => node(one, [one]));
  return json(`${path}/opcoes/servicos`, options);
}

/**
 * Unlike filter(Boolean), this keeps empty strings and zeros.
 */
const present = <T>(list: (T | null | undefined)[]) =>
  list.filter((one) => one !== null && one !== undefined);

/**
 * Keeps the order of first appearance: [a, b] and [b, c] give [a, b, c]. A missing list counts as
 * empty.
 */
function union(lists: (string[] | undefined)[]): string[] {
  return [...new Set(lists.flatMap((list) => list ?? []))];
}

const paymentMethod = read.record({
  nome: read.text,
  ordem: read.number(),
  ativa: read.flag,
  formaPadrao: read.text,
  publica: read.flag,
  descricao: read.text,
  informacoes: read.listOf(read.option),
});

function paymentMethods(e: string, db: Documents): Write {
  const path = `/estabelecimentos/${e}`;
  // A method without the flag counts as active, whereas a service without its flag does not.
  // Methods without an order come last; for two of them Infinity minus Infinity is NaN, which is
  // falsy, so the name decides. Nameless methods stay in and show formaPadrao as their label.
  const options = read
    .all(db, `${path}/formasPagamento`, paymentMethod)
    .filter(({ ativa }) => ativa ?? true)
    .sort((a, b) => (a.ordem ?? Infinity) - (b.ordem ?? Infinity) || byName(a, b))
    .map(({ id, nome, formaPadrao, publica = true, descricao, informacoes }) => ({
      valor: id,
      label: nome || formaPadrao,
      extras: { formaPadrao, publica, descricao, informacoes },
    }));
  return json(`${path}/opcoes/formasPagamento`, options);
}
