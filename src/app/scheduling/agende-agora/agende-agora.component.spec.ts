/*
 * Runs the customer's booking screen against a seeded backend and checks what ends up in the form,
 * on the page and among the saved appointments. Each test builds its salon through `montar`,
 * writes to the form controls or presses chips, and then waits, because offers reach the page over
 * debounced streams. Dialog answers are queued ahead in `respostasModal`, and a queued answer has
 * to be there before `agendar` asks for it. Connection failures come from `perderRespostas`, which
 * wraps the real call, so that a lost answer still leaves a booking behind.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, lastValueFrom, NEVER, of, Subject, switchMap, throwError } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { seguir } from '../../../testing/seguir';
import type { BancoDadosService } from '../../core/data/banco-dados.service';
import { ErroRequisicao } from '../../core/data/request';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { EstabelecimentosState } from '../../shell/states/estabelecimentos.state';
import type { Agendamento } from '../agendamento.model';
import { MeusHorariosService } from '../meus-horarios.service';
import { AgendeAgoraComponent } from './agende-agora.component';

const E = '/estabelecimentos/salao';
/**
 * Three days ahead, so the opening hours of that day are still to come whenever the tests run. The
 * cut keeps the `yyyy-mm-dd` part, which is the UTC date.
 */
const dia = new Date(Date.now() + 3 * 24 * 60 * 60 * 1000).toISOString().slice(0, 10);

/**
 * The screen of a signed-in customer, at a salon with one agenda that is open from 09:00 to 12:00.
 *
 * @param mais other documents of the salon
 */
async function montar(mais: Record<string, object> = {}) {
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'salao' },
    estados: [EstabelecimentosState],
  });
  const { ambiente, store } = nucleo;
  // Both services cost 50 and are bound to agenda `a` alone; only the duration differs. The id
  // doubles as the name, so a chip can be looked up by the id.
  const servico = (id: string, duracao: string) => ({
    id,
    nome: id,
    idServicoPai: null,
    ativo: true,
    publico: true,
    valor: 50,
    duracao,
    agendas: ['a'],
  });
  // `mais` is spread last: a document given under the same path replaces the default one as a
  // whole. A test that passes its own `[E]` must therefore repeat the name, the time zone and the
  // features that it needs.
  await semear(ambiente, {
    [E]: {
      id: 'salao',
      nome: 'Salão',
      fusoHorario: 'America/Sao_Paulo',
      mostrarAgendas: false,
      funcionalidades: ['Agendamentos - Agenda'],
    },
    [`${E}/agenda/a`]: { id: 'a', nome: 'A', ativa: true },
    [`${E}/horariosAtendimento/h`]: {
      id: 'h',
      agendas: ['a'],
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '12:00',
    },
    [`${E}/servicos/corte`]: servico('corte', '00:30'),
    [`${E}/servicos/barba`]: servico('barba', '00:45'),
    ...mais,
  });
  const usuario = await nucleo.entrar();
  // Spied on only after signing in, so `caminhos` sees no navigation that belongs to the sign-in.
  // The spy still lets the real dispatch run.
  const dispatch = vi.spyOn(store, 'dispatch');
  const tela = TestBed.createComponent(AgendeAgoraComponent);
  tela.autoDetectChanges();

  // Taken by position: barba comes first in the options although corte is seeded first. Another
  // service in the default salon could shift both names.
  const [barba, corte] = await firstValueFrom(
    TestBed.inject(EstabelecimentosService).obterOpcoesServicos('salao'),
  );
  // The brackets reach the protected members `formulario` and `agendar` while TypeScript keeps
  // checking their types.
  return {
    ...nucleo,
    usuario,
    corte,
    barba,
    meusHorarios: TestBed.inject(MeusHorariosService),
    controles: tela.componentInstance['formulario'].controls,
    agendar: () => tela.componentInstance['agendar'](),
    elemento: tela.nativeElement as HTMLElement,
    /** The chip of a choice, once it is offered. */
    opcao: (texto: string) =>
      vi.waitFor(() => {
        // Queried anew on each attempt, since the chips may be rendered again between two tries.
        // The trimmed text must match entirely, so `10:00` does not find a longer label that
        // contains it.
        const chips = [...tela.nativeElement.querySelectorAll('button')] as HTMLElement[];
        const chip = chips.find(({ textContent }) => textContent?.trim() === texto);
        expect(chip, texto).toBeTruthy();
        return chip!;
      }),
    /** Where the screen has led to. */
    caminhos: () =>
      (dispatch.mock.calls.flat() as object[]).flatMap((acao) =>
        acao instanceof NavegarPara ? acao.payload.caminho : [],
      ),
  };
}

// Follows one chosen time through two changes: a longer visit that still fits, and a booking by
// somebody else that takes the time away.
it('keeps the chosen time while it is offered, and then lets go of its stages alone', async () => {
  const { controles, corte, barba, opcao, ambiente } = await montar();
  controles.servicos.setValue([corte]);
  controles.data.setValue(dia);
  (await opcao('10:00')).click();
  // 10:00 plus the 30 minutes of corte. The agenda is filled in as well, although the customer
  // never picked one.
  expect(controles.termino.value).toBe('10:30');
  expect(controles.agendas.value).toEqual(['a']);

  controles.servicos.setValue([corte, barba]);
  // The time is dropped while the new duration is looked up and comes back once it is still on
  // offer. With 30 + 45 minutes the visit runs from 10:00 to 11:15, which fits before closing at
  // 12:00.
  await vi.waitFor(() => expect(controles.horario.value).toBeNull());
  await vi.waitFor(() => expect(controles.horario.value?.valor).toBe('10:00'));
  await vi.waitFor(() => expect(controles.termino.value).toBe('11:15'));

  // Occupies the only agenda from 10:00 to 10:30, so 10:00 can no longer be offered to anybody
  // else.
  await semear(ambiente, {
    [`${E}/agendamentos/1`]: {
      id: '1',
      estabelecimento: 'salao',
      data: dia,
      inicio: '10:00',
      duracao: '00:30',
      agendas: ['a'],
      servicos: ['corte'],
      situacao: 'Confirmado',
    },
  });
  // Only the time and its stages are emptied. The end from before and both services stay, so the
  // customer has nothing but a time to choose again.
  await vi.waitFor(() => expect(controles.horario.value).toBeNull());
  expect(controles.etapas.value).toBeNull();
  expect(controles.termino.value).toBe('11:15');
  expect(controles.servicos.value).toHaveLength(2);
});

it('closes at once when the establishment becomes inactive', async () => {
  const { opcao, ambiente, elemento } = await montar();
  // Waits until the form is on the page; otherwise its absence at the end would prove nothing.
  await opcao('corte');
  await semear(ambiente, { [E]: { id: 'salao', admin: { ativo: false } } });
  await vi.waitFor(() =>
    expect(elemento.textContent).toContain('Aplicativo está inativo neste momento!'),
  );
  expect(elemento.querySelector('form')).toBeNull();
});

// Covers the short moment in which chips of the old day can still be on the page although the form
// already holds the new day.
it('lets nobody press a time of the day before, once another day is chosen', async () => {
  const { controles, corte, opcao, ambiente } = await montar();
  const outro = new Date(Date.parse(dia) + 24 * 60 * 60 * 1000).toISOString().slice(0, 10);
  // Closes the agenda from 09:00 to 10:30 on the second day only. 09:00 is thus offered on the
  // first day and not on the second, where 10:30 is the first time left.
  await semear(ambiente, {
    [`${E}/agenda/a/excecoes/x`]: {
      id: 'x',
      data: outro,
      inicio: '09:00',
      termino: '10:30',
      disponivel: false,
    },
  });
  controles.servicos.setValue([corte]);
  controles.data.setValue(dia);
  // Kept as an element, not looked up again: the test is about this very button after the day has
  // changed.
  const cedo = await opcao('09:00');
  cedo.click();

  controles.data.setValue(outro);
  // Checked without waiting: the time must be gone in the same turn in which the day changes.
  expect(controles.horario.value).toBeNull();
  // Long enough for a rendering, yet shorter than the 50 ms for which the view data is held back.
  // The old chip must by now be inert or removed.
  await new Promise((feito) => setTimeout(feito, 20));
  expect(cedo.closest('[inert]') || !cedo.isConnected).toBeTruthy();
  await vi.waitFor(() => expect(cedo.isConnected).toBe(false));
  await opcao('10:30');
  // The new day brings its own times, but none of them is taken on the customer's behalf.
  expect(controles.horario.value).toBeNull();
});

it('books once, also when the answer was lost, and then leads to the appointments', async () => {
  const tela = await montar();
  const { controles, modais, usuario } = tela;
  const funcoes = perderRespostas(tela.banco);
  controles.servicos.setValue([tela.corte]);
  controles.data.setValue(dia);
  (await tela.opcao('10:00')).click();
  // No dialog answer is queued yet, so this attempt counts as cancelled and must send nothing.
  await tela.agendar();
  expect(funcoes.chamadas, 'cancelled').toEqual([]);

  modais.respostasModal.push({ role: 'confirmar' }, { role: 'confirmar' });
  // The request is cut off before the server: an error is shown, the screen stays, and the chosen
  // time is kept for another try.
  funcoes.falha = 'pedido';
  await tela.agendar();
  expect(modais.erros).toEqual(['Sem conexão']);
  expect(tela.caminhos()).toEqual([]);
  expect(controles.horario.value?.valor).toBe('10:00');

  // Now the server does book and only its answer is lost. No second error may appear, and the
  // screen leads on to the appointments.
  funcoes.falha = 'resposta';
  await tela.agendar();
  expect(modais.erros).toHaveLength(1);
  await vi.waitFor(() => expect(tela.caminhos()).toEqual(['/e/salao/a/meus-horarios']));
  const [primeira, segunda] = funcoes.chamadas;
  // The retry carries the id of the first attempt, which ties both requests to one and the same
  // booking.
  expect(segunda).toBe(primeira);
  const feitos = await firstValueFrom(tela.meusHorarios.obterMeusHorarios(false, 'salao'));
  // Matching against an array also compares its length, so a second booking would fail here.
  expect(feitos).toMatchObject([
    { id: primeira, inicio: '10:00', agendas: ['a'], usuario: usuario.id } as Agendamento,
  ]);
});

it('books at no higher price than the customer was shown, and at the new one once he has seen it', async () => {
  const tela = await montar();
  const { controles, modais, ambiente, corte } = tela;
  // Lets the agenda show prices; the test then waits for `mostrarValor` in the form, because the
  // refusal concerns a price that was on display.
  await semear(ambiente, {
    [`${E}/agenda/a`]: { id: 'a', nome: 'A', ativa: true, mostrarValor: true },
  });
  controles.servicos.setValue([corte]);
  controles.data.setValue(dia);
  (await tela.opcao('10:00')).click();
  await vi.waitFor(() => expect(controles.mostrarValor.value).toBe(true));
  // Stands in for the confirmation dialog once and raises the price from 50 to 60 while it is
  // open. The customer thus confirms the old price just after it has changed.
  vi.spyOn(modais, 'abrirModal').mockImplementationOnce(async () => {
    const { valor: id, label: nome, extras } = corte;
    // In an option `valor` is the id and `label` the name, while the price sits in `extras`. The
    // price of 60 has to follow the spread, or the old one would win.
    const servico = {
      id,
      nome,
      idServicoPai: null,
      ativo: true,
      publico: true,
      ...extras,
      valor: 60,
    };
    await semear(ambiente, { [`${E}/servicos/${id}`]: servico });
    return { role: 'confirmar' };
  });
  await tela.agendar();
  expect(modais.erros).toEqual([expect.stringContaining('mudou para R$ 60,00')]);

  // After the refusal the form takes up the new price and holds the chosen time again. Both must
  // be there before the next attempt, which then books at 60.
  await vi.waitFor(() => expect(controles.valor.value).toBe(60));
  await vi.waitFor(() => expect(controles.horario.value?.valor).toBe('10:00'));
  modais.respostasModal.push({ role: 'confirmar' });
  await tela.agendar();
  // The refusal stays first in the list; nothing may have been added behind it.
  expect(modais.erros.slice(1)).toEqual([]);
  const feitos = await firstValueFrom(tela.meusHorarios.obterMeusHorarios(false, 'salao'));
  expect(feitos).toMatchObject([{ inicio: '10:00', valor: 60 }]);
});

// The cashback is allowed when it is chosen and withdrawn just before booking. The first attempt
// has to fail and clear the amount, so that the second can pass.
it('lets go of cashback that is no longer allowed, once the server has said so', async () => {
  const tela = await montar({
    [E]: {
      id: 'salao',
      nome: 'Salão',
      fusoHorario: 'America/Sao_Paulo',
      funcionalidades: [Funcionalidades.agendamentos, Funcionalidades.fidelizacao],
    },
    [`${E}/config/fidelizacao`]: {
      formato: 'Cashback (R$)',
      percentual: 10,
      cashback: { utilizacaoCliente: true },
    },
  });
  const { controles, modais, ambiente, usuario, elemento } = tela;
  // The paid visit in the past brings 2 points, which the page offers as R$ 2,00 of cashback.
  await semear(ambiente, {
    [`${E}/clientes/${usuario.id}`]: { usuario: usuario.id, nome: 'Ana' },
    [`${E}/agendamentos/1`]: {
      id: '1',
      estabelecimento: 'salao',
      usuario: usuario.id,
      situacao: 'Realizado',
      data: '2026-01-05',
      inicio: '09:00',
      situacaoPagamento: 'Pago',
      fidelizacao: { pontos: 2 },
    },
  });
  controles.servicos.setValue([tela.corte]);
  controles.data.setValue(dia);
  (await tela.opcao('10:00')).click();
  // `\s` also matches the non-breaking space that currency formatting puts between the symbol and
  // the number.
  await vi.waitFor(() => expect(elemento.textContent).toMatch(/usar meu cashback!\s+R\$\s2,00/));
  elemento.querySelector<HTMLElement>('app-secao-fidelizacao ion-button')!.click();
  await vi.waitFor(() => expect(controles.valorPago.value).toBe(2));

  await semear(ambiente, { [`${E}/config/fidelizacao`]: { formato: 'Pontos', percentual: 10 } });
  // Two answers for two attempts: the refused one and the one after the amount has been let go.
  modais.respostasModal.push({ role: 'confirmar' }, { role: 'confirmar' });
  await tela.agendar();
  expect(modais.erros).toEqual([expect.stringContaining('cashback mudou')]);
  await vi.waitFor(() => expect(controles.valorPago.value).toBeNull());
  await tela.agendar();
  expect(modais.erros).toHaveLength(1);
});

it('shows the booking that exists when another time is asked for before the answer came', async () => {
  const tela = await montar();
  const { controles, modais, meusHorarios } = tela;
  const funcoes = perderRespostas(tela.banco);
  // The lookup stays silent, so the screen cannot find out by itself that the 09:00 request was
  // booked, and the error remains the last word.
  const conferir = vi.spyOn(meusHorarios, 'obterMeuAgendamento').mockReturnValue(NEVER);
  modais.respostasModal.push(...Array.from({ length: 3 }, () => ({ role: 'confirmar' })));
  controles.servicos.setValue([tela.corte]);
  controles.data.setValue(dia);
  (await tela.opcao('09:00')).click();
  funcoes.falha = 'resposta';
  await tela.agendar();
  expect(modais.erros).toEqual(['Sem conexão']);

  // Also after a reload, or in another tab: the id is kept on the device.
  conferir.mockRestore();
  funcoes.falha = null;
  (await tela.opcao('11:00')).click();
  await tela.agendar();
  // The first recorded id belongs to the 09:00 request. The attempt at 11:00 must point to that
  // booking instead of silently making another.
  const [id] = funcoes.chamadas;
  await vi.waitFor(() =>
    expect(modais.erros.at(-1)).toMatch(/pedido anterior foi recebido: .* às 09:00/),
  );
  expect(tela.caminhos()).toEqual([`/e/salao/a/meus-horarios/${id}`]);

  // The customer has now been told about 09:00, so asking for 11:00 again is a wish for a second
  // appointment and goes through.
  await tela.agendar();
  expect(tela.caminhos().at(-1)).toBe('/e/salao/a/meus-horarios');
  const feitos = seguir(meusHorarios.obterMeusHorarios(false, 'salao'));
  await vi.waitFor(() =>
    expect(feitos.valor?.map(({ inicio }) => inicio)).toEqual(['09:00', '11:00']),
  );
});

it('books nothing more when the first booking shows up while another time is being confirmed', async () => {
  const tela = await montar();
  const { controles, modais, meusHorarios } = tela;
  const funcoes = perderRespostas(tela.banco);
  // Lets the test decide when the lost booking shows up; `observed` tells that the screen is
  // already waiting for it.
  const feito$ = new Subject<Agendamento>();
  vi.spyOn(meusHorarios, 'obterMeuAgendamento').mockReturnValue(feito$);
  modais.respostasModal.push({ role: 'confirmar' });
  controles.servicos.setValue([tela.corte]);
  controles.data.setValue(dia);
  (await tela.opcao('09:00')).click();
  funcoes.falha = 'resposta';
  await tela.agendar();
  await vi.waitFor(() => expect(feito$.observed).toBe(true));

  funcoes.falha = null;
  (await tela.opcao('11:00')).click();
  // The earlier booking appears while the dialog is open, and only then is 11:00 confirmed.
  // `agendar` must notice this after the dialog and send nothing.
  vi.spyOn(modais, 'abrirModal').mockImplementationOnce(async () => {
    feito$.next({ id: funcoes.chamadas[0] } as Agendamento);
    return { role: 'confirmar' };
  });
  await tela.agendar();
  // The form hands on a press a moment later, when the screen is already being left.
  modais.respostasModal.push({ role: 'confirmar' });
  await tela.agendar();
  // Only the 09:00 request has ever been sent, although two more attempts were made and a
  // confirmation was still queued.
  expect(funcoes.chamadas).toHaveLength(1);
  // Compared as a set: the screen may be led to the list more than once, but nowhere else.
  expect(new Set(tela.caminhos())).toEqual(new Set(['/e/salao/a/meus-horarios']));
  // Waits for the last navigation to finish, so that it does not run on into the end of the test.
  await lastValueFrom(vi.mocked(tela.store.dispatch).mock.results.at(-1)!.value);
});

/** Cuts calls off, on their way to the server or on their way back, and keeps the ids that they were sent with. */
function perderRespostas(banco: BancoDadosService) {
  // Shared with the test, which changes `falha` between two attempts and reads `chamadas`
  // afterwards.
  const rede = { falha: null as 'pedido' | 'resposta' | null, chamadas: [] as string[] };
  // Bound before the spy takes its place; otherwise the wrapper would call itself.
  const executar = banco.executarFuncao.bind(banco);
  vi.spyOn(banco, 'executarFuncao').mockImplementation((funcao, dados) => {
    // Read once per call, so a later change of `rede.falha` does not alter a request that is under
    // way.
    const { falha } = rede;
    // Noted before any failure, so requests that never arrive are counted too.
    rede.chamadas.push((dados as { id: string }).id);
    const perdida$ = throwError(() => new ErroRequisicao('Sem conexão'));
    if (falha === 'pedido') return perdida$;
    // The server has done its work by the time the answer is swapped for the error; with `falha`
    // at null the answer passes unchanged.
    return executar<never>(funcao, dados).pipe(switchMap((r) => (falha ? perdida$ : of(r))));
  });
  return rede;
}

it('asks for the city before the services, and books with an agenda of that city', async () => {
  // Agenda `a` serves Gramado and `b` Canela. Corte is bound to both, while barba keeps its
  // default binding to `a`.
  const { controles, opcao, elemento } = await montar({
    '/cidades/x': { id: 'x', nome: 'Gramado' },
    '/cidades/y': { id: 'y', nome: 'Canela' },
    [`${E}/agenda/a`]: { id: 'a', nome: 'A', ativa: true, cidade: 'x' },
    [`${E}/agenda/b`]: { id: 'b', nome: 'B', ativa: true, cidade: 'y' },
    [`${E}/horariosAtendimento/h`]: {
      id: 'h',
      agendas: ['a', 'b'],
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '12:00',
    },
    [`${E}/servicos/corte`]: {
      id: 'corte',
      nome: 'corte',
      idServicoPai: null,
      ativo: true,
      publico: true,
      duracao: '00:30',
      agendas: ['a', 'b'],
    },
  });
  const canela = await opcao('Canela');
  expect(controles.cidade.invalid).toBe(true);
  expect(elemento.textContent).not.toContain('Serviços');

  canela.click();
  (await opcao('corte')).click();
  // Barba is only done at agenda `a`, in the other city, so choosing Canela must leave it out.
  expect(elemento.textContent).not.toContain('barba');
  controles.data.setValue(dia);
  (await opcao('10:00')).click();
  // Corte could be done at `a` or `b`, but the city leaves only `b`.
  expect(controles.agendas.value).toEqual(['b']);

  // Pressing the chosen city again takes the choice back. Barba returns, and the field stays valid
  // without a city, since the question has been answered once.
  (await opcao('Canela')).click();
  await opcao('barba');
  expect(controles.cidade.valid).toBe(true);
});

it('offers no package whose last visit is asked for already', async () => {
  const { ambiente, usuario, elemento } = await montar({
    [E]: {
      id: 'salao',
      nome: 'Salão',
      fusoHorario: 'America/Sao_Paulo',
      funcionalidades: ['Agendamentos - Agenda', Funcionalidades.financeiroPacotesCliente],
    },
  });
  // A package for corte with its whole balance still open, whatever has been asked for in the
  // meantime.
  const pacote = (id: string, sessoes: number) => ({
    [`${E}/lancamentos/${id}`]: {
      id,
      tipo: 'Pacote',
      cliente: usuario.id,
      descricao: id,
      dataLancamento: new Date(),
      pacote: { servico: 'corte', sessoes, sessoesSaldo: sessoes },
    },
  });
  // The pending request uses up the single visit of `usado`, though its stored balance still says
  // 1. `livre` has 2 visits and no request against it.
  await semear(ambiente, {
    [`${E}/agendamentos/1`]: {
      id: '1',
      estabelecimento: 'salao',
      usuario: usuario.id,
      data: dia,
      inicio: '10:00',
      duracao: '00:30',
      agendas: ['a'],
      servicos: ['corte'],
      pacote: 'usado',
      situacao: 'Aguardando Confirmação',
    },
    ...pacote('usado', 1),
    ...pacote('livre', 2),
  });
  // Both checks belong to one attempt: seeing `livre` proves that the packages have loaded, so the
  // absence of `usado` means something.
  await vi.waitFor(() => {
    expect(elemento.textContent).toContain('livre');
    expect(elemento.textContent).not.toContain('usado');
  });
});
