/*
 * Exercises roles and staff permissions through the real services, the store and the router, on
 * the test back end. Each test starts from montar, then signs people in one after another or
 * switches the establishment, and asks again after each step. Answers come as the first value of a
 * stream, so they also show that no stale answer is given after a change. Where a staff record is
 * seeded during a session, the check is repeated until it has taken effect.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { criarIdentidade, semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../enums/estabelecimento';
import { PermissoesProfissional } from '../enums/profissional';
import { ProfissionaisService } from '../establishment/profissionais.service';
import { Deslogar, LoginComToken } from './auth.actions';
import { type Acesso, acessoGuard } from './acesso.guard';
import { PermissoesService } from './permissoes.service';

/**
 * One phone number for each identity, so that consecutive sign-ins are different people.
 */
const [ANA, BIA, NOVATA] = ['+5511900000001', '+5511900000002', '+5511900000003'];
const { agendamentos, petshop } = Funcionalidades;
const {
  agendaPodeAgendarHorarios: agendar,
  agendaPodeAgendarHorariosOutrasAgendas: agendarOutras,
  agendaPodeExcluirAgendamento: excluir,
} = PermissoesProfissional;

/**
 * The role alone, without a staff record: enough to belong to the staff, but it grants no single
 * permission.
 */
const ANA_NO_SALAO = { profissional: true, agendas: ['sala1'] };

/**
 * The given establishment is current from the start; mudarCasca switches it later. The services
 * come from the same injector as the core, so they share its session.
 */
function montar(estabelecimento: string) {
  const nucleo = montarNucleo({ casca: { estabelecimento } });
  return {
    ...nucleo,
    permissoes: TestBed.inject(PermissoesService),
    profissionais: TestBed.inject(ProfissionaisService),
    sair: () => firstValueFrom(nucleo.store.dispatch(new Deslogar())),
  };
}

it('follows the person and the establishment', async () => {
  const { permissoes, entrar, sair, mudarCasca } = montar('salao');
  // Subscribes anew at each call, so every check sees the state of that moment.
  const equipe = () => firstValueFrom(permissoes.possuiPermissaoEstabelecimento());
  expect(await equipe()).toBe(false);
  expect(await permissoes.obterIdUsuarioLogin()).toBeNull();

  // Whoever asks right after a sign-in gets the new person's answer, never the last one's.
  const ana = await entrar({ estabelecimentos: { salao: ANA_NO_SALAO } }, ANA);
  expect(await equipe()).toBe(true);
  expect(await permissoes.obterIdUsuarioLogin()).toBe(ana.id);
  const bia = await entrar({ estabelecimentos: { clinica: { administrador: true } } }, BIA);
  expect(await permissoes.obterIdUsuarioLogin()).toBe(bia.id);
  // Bia administers "clinica" while "salao" is still the current one, so her role does not count
  // until the switch below.
  expect(await equipe()).toBe(false);

  mudarCasca({ estabelecimento: 'clinica' });
  expect(await equipe()).toBe(true);
  await sair();
  expect(await equipe()).toBe(false);
});

it('opens screens by role, also right after a sign-in', async () => {
  const { ambiente, entrar, sair } = montar('salao');
  // The keys become the paths of the routes and the values their required access. The entry
  // agendar asks for a staff permission, the others for a role.
  const acessos = {
    plataforma: 'administradorGeral',
    admin: 'administrador',
    agendar,
    equipe: 'equipe',
  } satisfies Record<string, Acesso>;
  const rotas = TestBed.inject(Router);
  // The last route names no access in its data. It is expected to stay closed to everybody, the
  // platform administrator included.
  rotas.resetConfig([
    { path: '', pathMatch: 'full', children: [] },
    ...Object.entries(acessos).map(([path, acesso]) => ({
      path,
      canActivate: [acessoGuard],
      data: { acesso },
      children: [],
    })),
    { path: 'sem-dono', canActivate: [acessoGuard], children: [] },
  ]);
  const abertas = async () => {
    const telas = [];
    for (const tela of [...Object.keys(acessos), 'sem-dono']) {
      // Each attempt starts from the home route, because the router ignores a navigation to the
      // address it is already on, and that would look like a refusal.
      await rotas.navigateByUrl('/');
      if (await rotas.navigateByUrl(`/${tela}`)) telas.push(tela);
    }
    return telas.join(' ');
  };
  expect(await abertas()).toBe('');
  const ana = await entrar({ estabelecimentos: { salao: ANA_NO_SALAO } }, ANA);
  // Being a professional opens the staff screen; the booking screen waits for the permission in
  // the staff record that is seeded next.
  expect(await abertas()).toBe('equipe');
  await semear(ambiente, {
    [`/estabelecimentos/salao/profissionais/${ana.id}`]: { usuario: ana.id, permissoes: [agendar] },
  });
  await vi.waitFor(async () => expect(await abertas()).toBe('agendar equipe'));
  await entrar({ estabelecimentos: { salao: { administrador: true } } }, BIA);
  // Bia has no staff record; administering the establishment opens the booking screen by itself.
  expect(await abertas()).toBe('admin agendar equipe');
  await entrar({ administradorGeral: true }, NOVATA);
  // No establishment is given here: the platform role alone opens all four screens.
  expect(await abertas()).toBe('plataforma admin agendar equipe');
  await sair();
  expect(await abertas()).toBe('');
});

it('answers for the features of the current establishment', async () => {
  const { permissoes, ambiente, mudarCasca } = montar('salao');
  await semear(ambiente, {
    '/estabelecimentos/salao': { id: 'salao', funcionalidades: [agendamentos] },
    '/estabelecimentos/clinica': { id: 'clinica' },
  });
  const habilitada = (f: Funcionalidades | Funcionalidades[]) =>
    firstValueFrom(permissoes.funcionalidadeHabilitada(f));
  expect(await habilitada(agendamentos)).toBe(true);
  // A list asks for all of its features, and petshop is not enabled here. An empty list asks for
  // nothing and is therefore granted.
  expect(await habilitada([agendamentos, petshop])).toBe(false);
  expect(await habilitada([])).toBe(true);
  mudarCasca({ estabelecimento: 'clinica' });
  // The record of "clinica" has no list of features, which counts as none enabled.
  expect(await habilitada(agendamentos)).toBe(false);
});

it('grants staff permissions by record, and all of them to administrators', async () => {
  const { profissionais, ambiente, entrar } = montar('salao');
  const possui = (permissao: PermissoesProfissional) =>
    firstValueFrom(profissionais.possuiPermissao(permissao));
  const podeAgendar = (agendas: string[]) =>
    firstValueFrom(profissionais.possuiPermissaoAgendamento(agendar, agendas));
  // Seeds the staff record of the person, always with sala1 as the own agenda, so that the tests
  // below vary in the permissions alone.
  const permitir = (usuario: string, permissoes: string[]) =>
    semear(ambiente, {
      [`/estabelecimentos/salao/profissionais/${usuario}`]: {
        usuario,
        permissoes,
        agendas: ['sala1'],
      },
    });

  const ana = await entrar({ estabelecimentos: { salao: ANA_NO_SALAO } }, ANA);
  expect(await possui(agendar)).toBe(false);
  await permitir(ana.id, [agendar]);
  await vi.waitFor(async () => expect(await possui(agendar)).toBe(true));
  // One own agenda among those of the booking makes it an own booking, so agendar is enough. For
  // sala2 alone the permission for other agendas is asked, which Ana gets only further down.
  expect(await podeAgendar(['sala2', 'sala1'])).toBe(true);
  expect(await podeAgendar(['sala2'])).toBe(false);
  await permitir(ana.id, [agendarOutras]);
  await vi.waitFor(async () => expect(await podeAgendar(['sala2'])).toBe(true));

  await entrar({ estabelecimentos: { salao: { administrador: true } } }, BIA);
  // Granted without any staff record for Bia, and for a permission that nobody was given in this
  // test.
  expect(await possui(excluir)).toBe(true);
});

it('tells who is registered from who may register', async () => {
  const { permissoes, ambiente, store, entrar } = montar('salao');
  const ana = await entrar({}, ANA);
  expect(await permissoes.verificarUsuarioCadastrado()).toMatchObject({ id: ana.id });

  // An identity that can sign in but has no profile yet: the sign-in succeeds, and the null below
  // is what tells a newcomer from a registered person.
  const { customToken } = await criarIdentidade(ambiente, NOVATA);
  await firstValueFrom(store.dispatch(new LoginComToken(customToken)));
  expect(await permissoes.verificarUsuarioCadastrado()).toBeNull();
});
