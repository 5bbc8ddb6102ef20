import type { OpcaoEstabelecimento } from '../../core/establishment/estabelecimento.model';
import { filtrarOpcoesEstabelecimentos } from '../../core/establishment/estabelecimento.rules';
import type { Localizacao } from '../../core/location/endereco.model';
import type { Opcao } from '../../core/utils/opcao.model';
import type { CorCategoria, OpcaoCategoria } from '../../platform/categorias.service';
import type { OpcaoCidade } from '../../platform/cidades.service';

/** A card of the directory. What a person is to an establishment makes a group too, without an id. */
export interface Grupo {
  categoria: Opcao<string | null, { cor?: CorCategoria | null }>;
  estabelecimentos: OpcaoEstabelecimento[];
}

/** Ids of the establishments in which the person has each role. */
export interface Papeis {
  administrador: string[];
  profissional: string[];
  cliente: string[];
}

const COR_PAPEIS: CorCategoria = {
  clara: 'color-mix(in srgb, var(--ion-color-dark-tint) 10%, var(--ion-item-background))',
  escura: 'var(--ion-color-dark)',
};

const COR_DESCONHECIDA: CorCategoria = { clara: '#a2a4ab', escura: '#989aa2' };
const COR_SEM_CATEGORIA: CorCategoria = { clara: '#4c77b9', escura: '#3868b1' };

export const corDoGrupo = (categoria: Grupo['categoria'] | null | undefined): CorCategoria =>
  categoria ? (categoria.extras?.cor ?? COR_DESCONHECIDA) : COR_SEM_CATEGORIA;

const clientes = ({ extras }: OpcaoEstabelecimento) => extras?.qtdClientes ?? 0;
const somarClientes = ({ estabelecimentos }: Grupo) =>
  estabelecimentos.reduce((soma, estabelecimento) => soma + clientes(estabelecimento), 0);
const maisClientes = (estabelecimentos: OpcaoEstabelecimento[]) =>
  [...estabelecimentos].sort((a, b) => clientes(b) - clientes(a));

/** The establishments of a city, or of all, by category: what most people use comes first. */
export function agruparPorCategoria(
  estabelecimentos: OpcaoEstabelecimento[],
  categorias: OpcaoCategoria[],
  cidade?: string | null,
): Grupo[] {
  const porCategoria = new Map<string, OpcaoEstabelecimento[]>();
  for (const estabelecimento of estabelecimentos) {
    const { cidades, categorias: ids } = estabelecimento.extras ?? {};
    if (cidade && !cidades?.includes(cidade)) continue;
    for (const id of new Set(ids)) {
      porCategoria.set(id, [...(porCategoria.get(id) ?? []), estabelecimento]);
    }
  }
  return [...porCategoria]
    .map(([id, membros]) => ({
      categoria: categorias.find(({ valor }) => valor === id) ?? { valor: id, label: '' },
      estabelecimentos: maisClientes(membros),
    }))
    .sort((a, b) => somarClientes(b) - somarClientes(a));
}

/** The person's own establishments. The staff also finds what is not open to the public yet. */
export function agruparPorPapel(estabelecimentos: OpcaoEstabelecimento[], papeis: Papeis): Grupo[] {
  const com = (ids: string[], ativos = false) =>
    filtrarOpcoesEstabelecimentos(estabelecimentos, ids, ativos);
  const grupo = (papel: string, membros: OpcaoEstabelecimento[]): Grupo => ({
    categoria: { valor: null, label: `Sou ${papel}`, extras: { cor: COR_PAPEIS } },
    estabelecimentos: membros,
  });
  return [
    grupo('Administrador', com(papeis.administrador)),
    grupo('Profissional', com(papeis.profissional)),
    grupo('Cliente', maisClientes(com(papeis.cliente, true))),
  ].filter((um) => um.estabelecimentos.length > 0);
}

/** The cities that have establishments and a known place, the nearest first. */
export function cidadesProximas(
  cidades: OpcaoCidade[],
  estabelecimentos: OpcaoEstabelecimento[],
  distancia: (lugar: Localizacao | null | undefined) => number,
): OpcaoCidade[] {
  const atendidas = new Set(estabelecimentos.flatMap(({ extras }) => extras?.cidades ?? []));
  return cidades
    .filter(({ valor }) => atendidas.has(valor))
    .map((cidade) => ({ cidade, km: distancia(cidade.extras?.localizacao) }))
    .filter(({ km }) => Number.isFinite(km))
    .sort((a, b) => a.km - b.km)
    .map(({ cidade }) => cidade);
}
