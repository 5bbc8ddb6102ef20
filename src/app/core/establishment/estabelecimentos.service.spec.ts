/*
 * Runs the establishment, agenda and staff services against a seeded test backend. montar sets the
 * app up around one establishment, writes the given documents and hands out the service together
 * with helpers such as entrar, which signs a member in. The tests save or seed records and read
 * the streams back with firstValueFrom, which takes whatever value comes first. Where a newer
 * value may still be on its way, the expectation is repeated in vi.waitFor.
 */
import { TestBed } from '@angular/core/testing';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { Funcionalidades } from '../enums/estabelecimento';
import { AgendasService } from './agendas.service';
import type { Estabelecimento } from './estabelecimento.model';
import { EstabelecimentosService } from './estabelecimentos.service';
import { ProfissionaisService } from './profissionais.service';

const E = 'salao';
/**
 * Joins the ids of the first list to one text, so that a single comparison checks both membership
 * and order. A null list becomes undefined here, so the test for null reads the stream directly.
 */
const ids = async (lista$: Observable<{ id: string }[] | null>) =>
  (await firstValueFrom(lista$))?.map(({ id }) => id).join(' ');

/**
 * The keys are document paths. They are seeded before the service is injected, so its first reads
 * can already find them.
 */
async function montar(documentos: Record<string, object> = {}) {
  const nucleo = montarNucleo({ casca: { estabelecimento: E } });
  await semear(nucleo.ambiente, documentos);
  return { ...nucleo, estabelecimentos: TestBed.inject(EstabelecimentosService) };
}

it('gives a new establishment the defaults of booking, and an old one only what changed', async () => {
  const { estabelecimentos, entrar, ambiente } = await montar();
  await entrar({ administradorGeral: true });
  // Without an id the record counts as new, and comConfigPadrao spreads the defaults over it: the
  // 1 given for mostrarBotaoCancelamento is stored as 6.
  const gravado = await estabelecimentos.salvarEstabelecimento({
    nome: 'Salão',
    funcionalidades: [Funcionalidades.agendamentos],
    mostrarBotaoCancelamento: 1,
  });
  const ler = () => firstValueFrom(estabelecimentos.obterEstabelecimento(gravado?.id));
  expect(await ler()).toMatchObject({
    mostrarBotaoCancelamento: 6,
    limiteAgendamentosConfirmacaoAutomatica: 2,
    agendamentos: { labelBtnAgendeAgora: 'Agende Agora' },
    admin: { ativo: false },
  });

  // With an id the defaults stay out of it: the 2 is kept, and nome, which is not given, must
  // survive the save.
  await estabelecimentos.salvarEstabelecimento({
    id: gravado?.id,
    mostrarBotaoCancelamento: 2,
    admin: { nome: 'salao' },
  });
  await vi.waitFor(async () =>
    expect(await ler()).toMatchObject({ nome: 'Salão', mostrarBotaoCancelamento: 2 }),
  );
  const link = await estabelecimentos.obterLinkLojasEstabelecimento(gravado!.id);
  expect(link).toBe(`${ambiente.dominio}/lojas/salao`);
});

it('finds establishments by id, short name and host name', async () => {
  const { estabelecimentos, ambiente } = await montar({
    '/estabelecimentos/b': { id: 'b', nome: 'Bela', admin: { ativo: true, nome: 'bela' } },
    '/estabelecimentos/a': { id: 'a', nome: 'Ana', admin: { ativo: false, nome: 'bela' } },
    '/estabelecimentos/c': { id: 'c', nome: 'Caio', admin: { ativo: true, dominio: 'caio.com' } },
  });
  // apagado has no document and drops out; the rest is sorted by nome, so Ana comes before Bela
  // although b was asked for first.
  expect(await ids(estabelecimentos.obterEstabelecimentos(['b', 'apagado', 'a']))).toBe('a b');
  expect(await ids(estabelecimentos.obterEstabelecimentos(['b', 'a'], true))).toBe('b');
  expect(await firstValueFrom(estabelecimentos.obterEstabelecimentos([]))).toBeNull();
  // What the device already holds comes first, and is completed.
  const ativos$ = estabelecimentos.obterTodosEstabelecimentos(true);
  expect(await firstValueFrom(ativos$.pipe(filter(({ length }) => length > 1)))).toMatchObject([
    { id: 'b' },
    { id: 'c' },
  ]);
  // Inactive ones count too when names are compared: both a and b hold bela.
  expect((await estabelecimentos.obterEstabelecimentoNome('bela', true))?.length).toBe(2);
  expect(await estabelecimentos.obterEstabelecimentoNome('outra')).toBeNull();
  expect((await estabelecimentos.obterEstabelecimentoDominio('caio.com'))?.id).toBe('c');
  const link = await estabelecimentos.obterLinkLojasEstabelecimento('c');
  expect(link).toBe(`${ambiente.dominio}/lojas/c`);
});

it('lists the services of a level, and offers their tree once the server has made it', async () => {
  const { estabelecimentos, entrar } = await montar({ [`/estabelecimentos/${E}`]: { id: E } });
  await entrar({ administradorGeral: true });
  const base = { agendas: ['ana'], duracao: '00:30', publico: true, ativo: true };
  // Corte has ordem 10 and Barba 2: they must be compared as numbers, since as text 10 would come
  // before 2.
  const corte = await estabelecimentos.salvarServico(E, { ...base, nome: 'Corte', ordem: 10 });
  const filho = { ...base, nome: 'Curto', idServicoPai: corte!.id, agendas: ['bia'] };
  const curto = await estabelecimentos.salvarServico(E, filho);
  const barba = await estabelecimentos.salvarServico(E, {
    ...base,
    nome: 'Barba',
    ordem: 2,
    publico: false,
  });

  // Curto is absent because its idServicoPai is set; the next list also loses Barba, which is not
  // publico.
  expect(await ids(estabelecimentos.obterServicos(E))).toBe(`${barba?.id} ${corte?.id}`);
  expect(await ids(estabelecimentos.obterServicos(E, null, null, false))).toBe(corte?.id);
  expect(await ids(estabelecimentos.obterServicos(E, corte?.id, 'bia'))).toBe(curto?.id);
  // The tree is a record that the server makes after the saves, so it is polled. For bia, Corte
  // remains although it is on ana's agenda, because its child Curto matches.
  await vi.waitFor(async () => {
    const opcoes = await firstValueFrom(estabelecimentos.obterOpcoesServicos(E, 'bia'));
    expect(opcoes.map(({ filhos }) => filhos?.[0].valor)).toEqual([curto?.id]);
  });

  await estabelecimentos.desativarServico(E, barba!.id);
  expect(await ids(estabelecimentos.obterServicos(E))).toBe(corte?.id);
  expect(await firstValueFrom(estabelecimentos.obterServico(E, barba?.id))).not.toBeNull();
});

it("offers agendas with their city, a member's own ones first", async () => {
  const funcionalidades = [Funcionalidades.agendamentos];
  const { entrar, ambiente } = await montar({
    [`/estabelecimentos/${E}`]: { id: E, funcionalidades, fatorHorariosAgenda: '00:20' },
    [`/estabelecimentos/${E}/agenda/a`]: { id: 'a', nome: 'Ana', ativa: true, cidade: 'assis' },
    [`/estabelecimentos/${E}/agenda/b`]: { id: 'b', nome: 'Bia', ativa: true, oculta: true },
    [`/estabelecimentos/${E}/agenda/c`]: { id: 'c', nome: 'Caio', ativa: false },
    '/cidades/assis': { id: 'assis', nome: 'Assis' },
  });
  const agendas = TestBed.inject(AgendasService);
  const profissionais = TestBed.inject(ProfissionaisService);
  const labels = async (opcoes$: Observable<{ label: string }[]>) =>
    (await firstValueFrom(opcoes$)).map(({ label }) => label);

  // The first argument lets hidden agendas in; a false second one leaves the city out of the
  // label.
  expect(await labels(agendas.obterOpcoesAgenda(true))).toEqual(['Ana (Assis)', 'Bia']);
  expect(await labels(agendas.obterOpcoesAgenda(false, false))).toEqual(['Ana']);
  expect(await firstValueFrom(agendas.obterAgendaComCidade('a'))).toMatchObject({
    cidade: 'Assis',
  });
  expect(await firstValueFrom(agendas.obterFatorHorariosAgenda('a'))).toBe('00:20');
  expect(await firstValueFrom(agendas.mostrarValorServicos(['a']))).toBe(false);

  const { id: usuario } = await entrar({ estabelecimentos: { [E]: { profissional: true } } });
  // The staff record lies under the id that entrar returns, so it is seeded after signing in.
  await semear(ambiente, {
    [`/estabelecimentos/${E}/profissionais/${usuario}`]: { usuario, agendas: ['b'] },
  });
  // This member neither administers nor may see other agendas, so he gets his own one, and no
  // Todas although it is asked for.
  expect(await labels(profissionais.obterOpcoesAgenda(true))).toEqual(['Bia']);
  await entrar({ estabelecimentos: { [E]: { administrador: true, profissional: true } } });
  // An administrator sees the rest too, with Bia before Ana because b is on his own staff record.
  await vi.waitFor(async () =>
    expect(await labels(profissionais.obterOpcoesAgenda(true))).toEqual([
      'Todas',
      'Bia',
      'Ana (Assis)',
    ]),
  );
  expect(await labels(profissionais.obterOpcoesAgendaComDesativadas())).toEqual([
    'Bia',
    'Ana (Assis)',
    'Caio (desativada)',
  ]);

  // Without agendamentos among the funcionalidades no agenda is offered, whatever agenda documents
  // were seeded.
  const semAgenda: Partial<Estabelecimento> = { id: E, funcionalidades: [] };
  await semear(ambiente, { [`/estabelecimentos/${E}`]: semAgenda });
  await vi.waitFor(async () => expect(await labels(agendas.obterOpcoesAgenda())).toEqual([]));
});
