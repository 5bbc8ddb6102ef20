/*
 * Checks the pure grouping and ordering rules of the directory against one small set of
 * establishments. The groups are flattened to strings such as "Barbearias: tesoura navalha", so
 * that one comparison covers the order of the groups, their labels and the order inside each.
 */
import { describe, expect, it } from 'vitest';
import type { OpcaoEstabelecimento } from '../../core/establishment/estabelecimento.model';
import {
  agruparPorCategoria,
  agruparPorPapel,
  cidadesProximas,
  type Grupo,
} from './diretorio.rules';

/**
 * Categories and cities are written as words split on spaces. Without `qtdClientes` an
 * establishment counts as having no clients.
 */
const estabelecimento = (
  valor: string,
  categorias: string,
  cidades: string,
  qtdClientes?: number,
  ativo = true,
): OpcaoEstabelecimento => ({
  valor,
  label: valor,
  extras: { ativo, categorias: categorias.split(' '), cidades: cidades.split(' '), qtdClientes },
});

/**
 * The equal counts of tesoura and pente and the category missing from `CATEGORIAS` are deliberate
 * inputs: they exercise ties and the empty label.
 */
const TODOS = [
  estabelecimento('navalha', 'barba', 'poa', 5),
  estabelecimento('tesoura', 'barba cabelo', 'poa gramado', 9),
  estabelecimento('pente', 'barba', 'gramado', 9),
  estabelecimento('vida', 'saude', 'gramado'),
  estabelecimento('raro', 'desconhecida', 'gramado'),
];
const CATEGORIAS = [
  { valor: 'saude', label: 'Saúde' },
  { valor: 'barba', label: 'Barbearias' },
  { valor: 'cabelo', label: 'Salões' },
];
const emTexto = (grupos: Grupo[]) =>
  grupos.map(
    ({ categoria, estabelecimentos }) =>
      `${categoria.label}: ${estabelecimentos.map(({ valor }) => valor).join(' ')}`,
  );

describe('directory of establishments', () => {
  it.each([
    ['poa', ['Barbearias: tesoura navalha', 'Salões: tesoura']],
    ['gramado', ['Barbearias: tesoura pente', 'Salões: tesoura', 'Saúde: vida', ': raro']],
    [null, ['Barbearias: tesoura pente navalha', 'Salões: tesoura', 'Saúde: vida', ': raro']],
    ['longe', []],
  ])('groups by category what the city %s has, the most used first', (cidade, esperado) => {
    // For gramado, barba sums 9 + 9 = 18, cabelo 9 and the other two 0. Sorting is stable, so ties
    // keep the input order: tesoura before pente, Saúde before the unlabelled group.
    expect(emTexto(agruparPorCategoria(TODOS, CATEGORIAS, cidade))).toEqual(esperado);
  });

  it('shows the staff its closed establishments, and clients only open ones', () => {
    const fechado = estabelecimento('fechado', 'barba', 'poa', 99, false);
    const meus = (...ids: string[]) => ids;
    const grupos = agruparPorPapel([fechado, ...TODOS], {
      administrador: meus('navalha', 'fechado'),
      profissional: [],
      cliente: meus('fechado', 'navalha', 'pente'),
    });
    // The administrator's group keeps the order of the list, not that of the ids. The client's
    // group is sorted by count, 9 before 5, and drops the closed one despite its 99.
    expect(emTexto(grupos)).toEqual([
      'Sou Administrador: fechado navalha',
      'Sou Cliente: pente navalha',
    ]);
  });

  it('offers the cities with establishments, the nearest first', () => {
    const cidade = (valor: string, latitude?: number) => ({
      valor,
      label: valor,
      extras: { localizacao: latitude === undefined ? null : { latitude, longitude: 0 } },
    });
    const cidades = [cidade('gramado', 7), cidade('vazia', 1), cidade('poa', 2), cidade('longe')];
    const emLonge = estabelecimento('x', 'barba', 'longe');
    const proximas = cidadesProximas(cidades, [...TODOS, emLonge], (lugar) =>
      lugar ? lugar.latitude : NaN,
    );
    // vazia is nearest but has no establishment, and longe has one but no position, so its
    // distance is NaN. That leaves poa at 2 and gramado at 7.
    expect(proximas.map(({ valor }) => valor)).toEqual(['poa', 'gramado']);
  });
});
