import { compararServicos } from '../../src/app/core/establishment/servico.rules';
import type { Data, Documents, Write } from '../types';
import { on } from './on';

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
    ({ e }, _, db) => [...parents(e, db), services(e, db)],
  ),
];

interface Named extends Data {
  id: string;
  nome: string;
}

interface Establishment extends Named {
  admin?: { ativo?: boolean };
  palavrasChaves?: string;
  cidades?: string[];
  categorias?: string[];
  icone?: Data;
  filiais?: Data[];
}

interface Service extends Named {
  nomeCompleto?: string;
  idServicoPai: string | null;
  ativo: boolean;
  publico?: boolean;
  ordem?: number | null;
  agendas?: string[];
  agendaAmbiente?: string | null;
  duracao?: string;
  duracaoCliente?: string | null;
  valor?: number | null;
  fidelizacao?: Data | null;
  etapas?: string[] | null;
  informativos?: string[] | null;
}

const byName = (a: Named, b: Named) => (a.nome ?? '').localeCompare(b.nome ?? '', 'pt-BR');
const byId = (records: Named[]) => new Map(records.map((record) => [record.id, record]));
const json = (path: string, options: unknown[]): Write => ({
  set: path,
  value: { opcoes: JSON.stringify(options) },
});

function categories(db: Documents): Write {
  const options = db
    .list<Named>('/categorias')
    .sort(byName)
    .map(({ id, nome, cor }) => ({ valor: id, label: nome, extras: { cor } }));
  return json('/opcoes/categorias', options);
}

function cities(db: Documents): Write {
  const options = db
    .list<Named>('/cidades')
    .sort(byName)
    .map(({ id, nome, localizacao }) => ({ valor: id, label: nome, extras: { localizacao } }));
  return json('/opcoes/cidades', options);
}

function establishments(db: Documents): Write {
  const cityById = byId(db.list<Named>('/cidades'));
  const categoryById = byId(db.list<Named>('/categorias'));
  const names = (known: Map<string, Named>, ids: string[] = []) =>
    ids.map((id) => known.get(id)?.nome).filter(Boolean);
  const options = db
    .list<Establishment>('/estabelecimentos')
    .filter(({ nome }) => nome)
    .sort(byName)
    .map(({ id, nome, admin, icone, cidades, categorias, filiais, palavrasChaves }) => {
      const cityNames = names(cityById, cidades);
      return {
        valor: id,
        label: nome,
        avatar: icone ?? null,
        extras: {
          ativo: admin?.ativo ?? false,
          cidades: cidades ?? [],
          categorias: categorias ?? [],
          qtdClientes: db.count(`/estabelecimentos/${id}/clientes`),
          nomeCidade: cityNames.join(', '),
          infoBusca: [nome, palavrasChaves, ...names(categoryById, categorias), ...cityNames]
            .filter(Boolean)
            .join(' '),
          ...(filiais?.length && { filiais: withItself(filiais, id, nome) }),
        },
      };
    });
  return json('/opcoes/estabelecimentos', options);
}

/** The app that switches between branches must find the one that it is in. */
const withItself = (branches: Data[], valor: string, label: string) =>
  branches.some((branch) => branch['valor'] === valor) ? branches : [{ valor, label }, ...branches];

/** A service with specialisations is done by whoever does one of them. */
function parents(e: string, db: Documents): Write[] {
  const all = db.list<Service>(`/estabelecimentos/${e}/servicos`);
  return all.flatMap((service) => {
    const children = all.filter((child) => child.ativo && child.idServicoPai === service.id);
    const possuiEspecializacaoAdmin = children.length > 0;
    if (!possuiEspecializacaoAdmin && !service['possuiEspecializacaoAdmin']) return [];
    const value = possuiEspecializacaoAdmin
      ? { possuiEspecializacaoAdmin, agendas: union(children.map(({ agendas }) => agendas)) }
      : { possuiEspecializacaoAdmin };
    return [{ update: `/estabelecimentos/${e}/servicos/${service.id}`, value }];
  });
}

function services(e: string, db: Documents): Write {
  const path = `/estabelecimentos/${e}`;
  const active = db.list<Service>(`${path}/servicos`, ['ativo', '==', true]).sort(compararServicos);
  const stageById = byId(db.list<Named>(`${path}/etapasServicos`));
  const noticeById = byId(db.list<Named>(`${path}/informativosServicos`));
  const pick = (known: Map<string, Named>, ids?: string[] | null) =>
    (ids ?? []).map((id) => known.get(id)).filter((record) => record !== undefined);

  const node = (service: Service, above: Service[]): Data => {
    const children = active
      .filter((child) => child.idServicoPai === service.id && !above.includes(child))
      .map((child) => node(child, [...above, child]));
    const { duracao = '00:00' } = service;
    const stages = pick(stageById, service.etapas).map((stage) => ({
      valor: stage.id,
      label: stage.nome,
      extras: {
        duracao: stage['duracao'],
        ocupa: stage['ocupaQuantasAgendas'] ?? 1,
        agendas: stage['agendas'] ?? [],
      },
    }));
    return {
      valor: service.id,
      label: service.nome,
      labelCompleto: service.nomeCompleto || above.map(({ nome }) => nome).join(' '),
      filhos: children.length ? children : null,
      extras: {
        publico: service.publico ?? true,
        agendas: children.length
          ? union(children.map((child) => (child['extras'] as Service).agendas))
          : (service.agendas ?? []),
        duracao,
        duracaoCliente: service.duracaoCliente || duracao,
        valor: service.valor ?? null,
        fidelizacao: service.fidelizacao ?? null,
        ...(service.agendaAmbiente && { agendaAmbiente: service.agendaAmbiente }),
        // An empty list of stages would mean that the service has no times at all.
        ...(stages.length && { etapas: stages }),
        informativos: pick(noticeById, service.informativos),
      },
    };
  };
  const options = active
    .filter(({ idServicoPai }) => !idServicoPai)
    .map((service) => node(service, [service]));
  return json(`${path}/opcoes/servicos`, options);
}

function union(lists: (string[] | undefined)[]): string[] {
  return [...new Set(lists.flatMap((list) => list ?? []))];
}
