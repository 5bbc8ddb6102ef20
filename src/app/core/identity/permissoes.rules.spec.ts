/*
 * Checks the pure role rules on two fixed people, a platform administrator and somebody with a
 * different standing in each of four establishments. The tables run ehDaEquipe and podeUsarAgendas
 * over them, and the last tests cover the highest role and the permissions for other agendas.
 */
import { PermissoesProfissional } from '../enums/profissional';
import type { PermissaoUsuario } from './permissao-usuario.model';
import {
  ehDaEquipe,
  estabelecimentosComo,
  permissaoParaAgendas,
  podeUsarAgendas,
} from './permissoes.rules';

const geral: PermissaoUsuario = { usuario: 'g', administradorGeral: true };
/**
 * The establishments go from all roles down to none. In "deixou" the roles are present but false,
 * which must count the same as having no entry.
 */
const pessoa: PermissaoUsuario = {
  usuario: 'p',
  estabelecimentos: {
    administra: { administrador: true, profissional: true, cliente: true },
    trabalha: { profissional: true, cliente: true, agendas: ['a', 'b'] },
    frequenta: { cliente: true },
    deixou: { administrador: false, profissional: false, cliente: false, agendas: null },
  },
};

const tudo = { somenteAdministrador: false, ignorarAdministradorGeral: false };

// The platform administrator has no establishments at all and still passes until
// ignorarAdministradorGeral is set. "constructor" is a name that objects inherit; papeisEm looks
// at own keys alone and finds no roles there.
it.each([
  // person, establishment, [all roles, administrators only, without the platform's, both]
  [geral, 'qualquer', [true, true, false, false]],
  [pessoa, 'administra', [true, true, true, true]],
  [pessoa, 'trabalha', [true, false, true, false]],
  [pessoa, 'frequenta', [false, false, false, false]],
  [pessoa, 'deixou', [false, false, false, false]],
  [pessoa, 'constructor', [false, false, false, false]],
  [pessoa, null, [false, false, false, false]],
  [null, 'administra', [false, false, false, false]],
])('ehDaEquipe %#: %j in %s', (permissoes, estabelecimento, esperado) => {
  // The order of the four calls is that of the columns in the table.
  expect([
    ehDaEquipe(permissoes, estabelecimento),
    ehDaEquipe(permissoes, estabelecimento, { ...tudo, somenteAdministrador: true }),
    ehDaEquipe(permissoes, estabelecimento, { ...tudo, ignorarAdministradorGeral: true }),
    ehDaEquipe(permissoes, estabelecimento, {
      somenteAdministrador: true,
      ignorarAdministradorGeral: true,
    }),
  ]).toEqual(esperado);
});

// One own agenda suffices: of ['c', 'b'] the person works on b. An empty list contains no own
// agenda, so it is refused to a professional.
it.each([
  [geral, 'qualquer', ['c'], true],
  [pessoa, 'administra', ['c'], true],
  [pessoa, 'trabalha', ['c', 'b'], true],
  [pessoa, 'trabalha', ['c'], false],
  [pessoa, 'trabalha', [], false],
  [pessoa, 'frequenta', ['a'], false],
  [pessoa, 'deixou', ['a'], false],
  [null, 'trabalha', ['a'], false],
])('podeUsarAgendas %#', (permissoes, estabelecimento, agendas, esperado) => {
  expect(podeUsarAgendas(permissoes, estabelecimento, agendas)).toBe(esperado);
});

// "administra" has all three roles set but appears under the first alone, and "deixou", with none
// set, appears under no role.
it('lists an establishment only under the highest role', () => {
  expect(estabelecimentosComo(pessoa, 'administrador')).toEqual(['administra']);
  expect(estabelecimentosComo(pessoa, 'profissional')).toEqual(['trabalha']);
  expect(estabelecimentosComo(pessoa, 'cliente')).toEqual(['frequenta']);
  expect(estabelecimentosComo(null, 'cliente')).toEqual([]);
});

it('asks for the permission on other agendas only where there is one', () => {
  const { agendaPodeAgendarHorarios: agendar, agendaPodeExcluirAgendamento: excluir } =
    PermissoesProfissional;
  expect(permissaoParaAgendas(agendar, true)).toBe(agendar);
  expect(permissaoParaAgendas(agendar, false)).toBe(
    'Agenda - Pode agendar horários (outras agendas)',
  );
  // Deleting has no counterpart for other agendas, so the same permission comes back.
  expect(permissaoParaAgendas(excluir, false)).toBe(excluir);
});
