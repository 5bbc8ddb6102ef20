/*
 * Runs the booking dialog against a seeded salon and checks what it shows, asks and stores. One
 * helper signs in, fills the database, opens the dialog and hands back its fields together with
 * functions to choose a service, wait for the free times and write bookings as somebody else
 * would. The tests then change fields, save, and read the record again. Questions are answered
 * from a queue, and what was asked is collected in a list. Many steps depend on whether the free
 * times have already come, so the waits between them matter.
 */
import { TestBed } from '@angular/core/testing';
import { delay, filter, firstValueFrom, Subject } from 'rxjs';
import { page } from 'vitest/browser';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { PetshopService } from '../../clients/petshop.service';
import { onde } from '../../core/data/query';
import { EdicoesRecusadas } from '../../core/data/edicoes-recusadas';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import type { Agendamento, EtapaAgendamento } from '../../scheduling/agendamento.model';
import { HorariosAgendasService } from '../../scheduling/horarios-agendas.service';
import { HorariosLivres } from './horarios-livres';
import { ModalAgendamentoComponent } from './modal-agendamento.component';

const E = '/estabelecimentos/salao';
const DIA = 24 * 60 * 60 * 1000;
/**
 * Days in UTC, like the salon's time zone. They lie ahead because a start that has passed would be
 * saved without the question that several tests expect.
 */
const [amanha, depois] = [1, 2].map((n) =>
  new Date(Date.now() + n * DIA).toISOString().slice(0, 10),
);
const agenda = (id: string) => ({ id, nome: id.toUpperCase(), ativa: true });
/**
 * Differs on purpose from what the services would give: 01:00 and 00:15 from 09:00 end at 10:15,
 * not 10:30, and the prices are 70 and 20 instead of 50 and 30. A search that overwrote the stored
 * booking would show at once.
 */
const guardado = {
  id: 'dela',
  estabelecimento: 'salao',
  usuario: 'ana',
  data: amanha,
  inicio: '09:00',
  // The database hands out the fields in an order of its own: the end may well come last.
  duracao: '01:15',
  termino: '10:30',
  agendas: ['a'],
  servicos: ['corte', 'barba'],
  etapas: null,
  valores: { corte: 70, barba: 20 },
  valor: 90,
  informativos: [{ id: 'alergia', titulo: 'Alergia', mostrar: false, valor: 'Látex' }],
  fidelizacao: { pontos: -20 },
  situacao: 'Confirmado',
} satisfies Partial<Agendamento>;

/**
 * Signs in and seeds before the dialog is created, so that its first reads already find the salon.
 * Seeds that a test adds afterwards reach a dialog that is open.
 */
async function abrir(agendamento: object, receita = false, papel = 'administrador') {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const { ambiente, banco } = nucleo;
  await nucleo.entrar({ estabelecimentos: { salao: { [papel]: true } } });
  // Both agendas work from 09:00 to 12:00 on all days, so 08:00 is not free. The second stage of
  // the colouring can be done by b alone, which makes a visit begun with a go on with b. The
  // points rule gives 10 percent: a price of 50 earns 5.
  await semear(ambiente, {
    [E]: {
      id: 'salao',
      nome: 'Salão',
      fusoHorario: 'UTC',
      funcionalidades: ['Agendamentos - Agenda', 'Fidelização / Pontos'],
    },
    [`${E}/config/fidelizacao`]: { percentual: 10 },
    [`${E}/agenda/a`]: agenda('a'),
    [`${E}/agenda/b`]: agenda('b'),
    [`${E}/clientes/ana`]: { usuario: 'ana', nome: 'Ana' },
    [`${E}/etapasServicos/tinta`]: {
      id: 'tinta',
      nome: 'Tinta',
      duracao: '00:30',
      ocupaQuantasAgendas: 1,
      agendas: ['a', 'b'],
    },
    [`${E}/etapasServicos/lavar`]: {
      id: 'lavar',
      nome: 'Lavar',
      duracao: '00:30',
      ocupaQuantasAgendas: 1,
      agendas: ['b'],
    },
    [`${E}/informativosServicos/alergia`]: {
      id: 'alergia',
      titulo: 'Alergia',
      campoPreenchimento: true,
    },
    [`${E}/servicos/corte`]: {
      id: 'corte',
      nome: 'Corte',
      informativos: ['alergia'],
      ativo: true,
      idServicoPai: null,
      agendas: ['a', 'b'],
      duracao: '01:00',
      valor: 50,
    },
    [`${E}/servicos/barba`]: {
      id: 'barba',
      nome: 'Barba',
      ativo: true,
      idServicoPai: null,
      agendas: ['a', 'b'],
      duracao: '00:15',
      valor: 30,
    },
    [`${E}/servicos/cor`]: {
      id: 'cor',
      nome: 'Coloração',
      ativo: true,
      idServicoPai: null,
      agendas: ['a', 'b'],
      etapas: ['tinta', 'lavar'],
      duracao: '01:00',
      valor: 200,
    },
    [`${E}/horariosAtendimento/h`]: {
      id: 'h',
      agendas: ['a', 'b'],
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '12:00',
    },
    // What she has to spend.
    [`${E}/agendamentos/antes`]: {
      ...guardado,
      id: 'antes',
      data: '2026-01-05',
      inicio: '08:00',
      situacao: 'Realizado',
      situacaoPagamento: 'Pix',
      fidelizacao: { pontos: 20 },
    },
    [`${E}/agendamentos/dela`]: guardado,
  });
  // The inputs have to be set before change detection starts, as the dialog reads its booking from
  // them.
  const tela = TestBed.createComponent(ModalAgendamentoComponent);
  const fechar = vi.fn(async () => undefined);
  tela.componentRef.setInput('agendamento', { estabelecimento: 'salao', ...agendamento });
  tela.componentRef.setInput('receita', receita);
  tela.componentRef.setInput('fechar', fechar);
  tela.autoDetectChanges();
  const modal = tela.componentInstance;
  const campos = modal['formulario'].controls;
  // Taken from the dialog's own injector, because the free times belong to one dialog and hold its
  // state.
  const horarios = tela.debugElement.injector.get(HorariosLivres);
  // Waits for the options to load, then chooses one with the agenda filled in, as a person picking
  // a service and who does it. It replaces the services chosen before.
  const escolher = async (id: string, da: string) => {
    const opcao = await vi.waitUntil(() =>
      modal['servicos'].opcoes()?.find(({ valor }) => valor === id),
    );
    campos.servicos.setValue([
      { ...opcao, extras: { ...opcao.extras!, agenda: da } },
    ] as typeof campos.servicos.value);
  };
  // For a person it gives up after a while.
  const pronto = () => expect.poll(() => horarios.pronto()).toBe(true);
  // Whatever is not given comes from the stored booking above, among it the day, agenda a and the
  // duration of 01:15.
  const reservar = (id: string, mais: object) =>
    semear(ambiente, { [`${E}/agendamentos/${id}`]: { ...guardado, id, ...mais } });
  // Finds bookings by their start alone, so those of other people at the same hour are in the
  // list, too.
  const feitos = async (inicio: string) =>
    (await firstValueFrom(
      banco.obterDocs<Agendamento>(`${E}/agendamentos`, [onde('inicio', '==', inicio)], false),
    ))!;
  const ler = (id: string) => banco.obterDocServer<Agendamento>(`${E}/agendamentos/${id}`);
  return {
    ...nucleo,
    modal,
    campos,
    horarios,
    escolher,
    pronto,
    reservar,
    ler,
    feitos,
    fechar,
    tela,
  };
}

const inicios = (horarios: HorariosLivres) => horarios.opcoes().map(({ valor }) => valor);

// The first list after a choice sets end and duration; later lists for the same choice replace the
// options and leave the fields alone.
it('takes the end from the free time once; what others book changes the list alone', async () => {
  const { campos, escolher, horarios, pronto, reservar, modal, modais, fechar, feitos } =
    await abrir({
      data: amanha,
      inicio: '10:00',
      agendas: ['b'],
    });
  // One hour of service from 10:00 gives the end at 11:00, and 10 percent of the price of 50 gives
  // the 5 points.
  await escolher('corte', 'b');
  await pronto();
  expect(campos.termino.value).toBe('11:00');
  await vi.waitFor(() => expect(campos.fidelizacao.value).toEqual({ pontos: 5 }));

  // An end that is not the slot's own makes the duration the time between the two, here 01:30.
  campos.termino.setValue('11:30');
  expect(campos.duracao.value).toBe('01:30');
  campos.usuario.setValue('ana');
  // The waiting is for 09:30 to go: an hour from there would run into the visit at 10:00. That
  // proves the new list has arrived before the fields are looked at.
  await reservar('outra', { agendas: ['b'], inicio: '10:00', termino: '11:00' });
  await vi.waitFor(() => expect(inicios(horarios)).not.toContain('09:30'));
  expect([campos.termino.value, campos.duracao.value]).toEqual(['11:30', '01:30']);

  // It was free when it was chosen: who comes second is asked, and nothing is written before the answer.
  modais.respostas.push(false, true);
  // The time still counts as offered, since later lists do not touch the choice. So the clash is
  // found by the write, and the question is the one for a time just taken.
  await modal['salvar']();
  expect(modais.alertas).toEqual(['Este horário acabou de ser ocupado. Agendar mesmo assim?']);
  expect(fechar).not.toHaveBeenCalled();
  // The second press takes the yes from the queue and writes the booking beside the other one.
  await modal['salvar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  // Two bookings start at 10:00 now, in no promised order, so the new one is looked for among
  // them.
  expect((await feitos('10:00')).map(({ termino, valor }) => [termino, valor])).toEqual(
    expect.arrayContaining([['11:30', 50]]),
  );
});

// A booking that was written although the dialog heard nothing keeps its id at the next press, so
// it is changed instead of stored twice.
it('keeps what was paid for a booking whose answer was lost, wherever it is moved', async () => {
  const { banco, campos, escolher, feitos, horarios, ler, modais, modal, pronto, reservar } =
    await abrir({ data: amanha, inicio: '10:00', usuario: 'ana' });
  await escolher('corte', 'b');
  await pronto();
  // Bound before the spy replaces it, so the mock can still do the real write and lose just its
  // answer.
  const gravar = banco.conferirEGravar.bind(banco);
  vi.spyOn(banco, 'conferirEGravar').mockImplementationOnce((...escrita) =>
    gravar(...escrita).then(() => null),
  );
  await modal['salvar']();
  const [{ id }] = await feitos('10:00');
  // The record is read and spread again, or the defaults of the helper would cover what the dialog
  // has stored.
  await reservar(id, { ...(await ler(id)), situacaoPagamento: 'Pix' });

  campos.inicio.setValue('09:00');
  await pronto();
  // Taken after it was chosen as free, so that the repeated save also has to pass the question,
  // and with it the second write.
  await reservar('outra', { agendas: ['b'], inicio: '09:00', termino: '10:00' });
  await vi.waitFor(() => expect(inicios(horarios)).not.toContain('09:00'));
  modais.respostas.push(true);
  await modal['salvar']();
  expect(modais.alertas).toEqual(['Este horário acabou de ser ocupado. Agendar mesmo assim?']);
  // The payment was entered behind the dialog's back and must outlive both the move and the
  // overbooking.
  expect(await ler(id)).toMatchObject({ inicio: '09:00', situacaoPagamento: 'Pix' });
});

// Lists that come during a save are held back and applied when it ends without closing the dialog.
it('no longer offers what was taken while a save came to nothing', async () => {
  const { escolher, horarios, modal, pronto, reservar, tela } = await abrir({
    data: amanha,
    inicio: '10:00',
  });
  await escolher('corte', 'b');
  await pronto();
  const { enviando, servicos } = modal['form'];
  // A second reader of the same query. It tells when the change has come through, which the
  // held-back dialog cannot show.
  const livres$ = TestBed.inject(HorariosAgendasService).obterOpcoesHorarios(
    'salao',
    amanha,
    servicos,
    [],
    true,
  );
  enviando.set(true);
  await reservar('outra', { agendas: ['b'], inicio: '10:00', termino: '11:00' });
  await firstValueFrom(
    livres$.pipe(filter((livres) => !livres.some(({ valor }) => valor === '10:00'))),
  );
  // The dialog hears of it a moment later.
  await new Promise((seguir) => setTimeout(seguir, 300));
  // Still there, because the form and its options must not change under a save that is running.
  expect(inicios(horarios)).toContain('10:00');
  enviando.set(false);
  await vi.waitFor(() => expect(inicios(horarios)).not.toContain('10:00'));

  // Once it is saved the dialog closes, and what still waits ends without an error.
  enviando.set(true);
  await reservar('terceira', { agendas: ['b'], inicio: '11:00', termino: '12:00' });
  await new Promise((seguir) => setTimeout(seguir, 300));
  // The stream waiting for the end of the save completes here without a value. It uses take(1),
  // which ends quietly, where first() would raise an EmptyError.
  tela.destroy();
  // One more turn of the event loop, so that an error reported late still falls into this test.
  await new Promise((seguir) => setTimeout(seguir));
});

// 09:04 is not among the day's slots, so a second search runs with the typed period of 09:04 to
// 10:04 and supplies the end.
it('gives a visit that begins between two free times its end', async () => {
  // End equal to start and no duration: the state of a visit that is entered without an end yet.
  const agora = { inicio: '09:04', termino: '09:04', duracao: '00:00' };
  const { campos, escolher, pronto } = await abrir({ data: amanha, ...agora });
  await escolher('corte', 'b');
  await pronto();
  expect([campos.termino.value, campos.duracao.value]).toEqual(['10:04', '01:00']);
});

// 08:00 lies before opening, so the warning appears; the save then dismisses it.
it('takes back its warning of a time that is not free once the booking is saved', async () => {
  const { escolher, fechar, modais, modal, pronto } = await abrir({
    data: amanha,
    inicio: '08:00',
  });
  // Replaced by a toast whose dismissal can be watched.
  const dismiss = vi.fn(async () => true);
  const toast = vi.fn(async () => ({ dismiss }));
  Object.assign(modais, { mostrarToast: toast });
  await escolher('corte', 'b');
  await pronto();
  // The warning waits 500 ms and then 1500 ms more for the person to settle on a time, so the
  // usual waiting time could be too short.
  await vi.waitFor(() => expect(toast).toHaveBeenCalled(), 5_000);
  // No question is queued for this save: the warning was for this very day, start, end and choice
  // of services, which counts as having been told.
  await modal['salvar']();
  expect(fechar).toHaveBeenCalled();
  expect(dismiss).toHaveBeenCalled();
});

// Covers both ways to overlap a visit: a start that was never free, and a free start whose end was
// pushed too far.
it('books nobody over a visit or a later end unasked, however soon somebody saves', async () => {
  const indisponivel = 'Este horário aparenta não estar disponível na agenda. Agendar mesmo assim?';
  const { ambiente, campos, escolher, fechar, feitos, modais, modal, pronto, reservar } =
    await abrir({ data: amanha, inicio: '10:15', usuario: 'ana' });
  // An hour from 10:15 would end at 11:15 and cover this visit from 10:30 to 11:00, so 10:15 is
  // not offered.
  await reservar('outra', { agendas: ['b'], inicio: '10:30', termino: '11:00', duracao: '00:30' });
  await escolher('corte', 'b');
  await pronto();
  // Saved before the warning has had its two seconds, so the question must come from the save. No
  // answer is queued, which counts as a no.
  await modal['salvar']();
  // Taking the alerts out empties the list, so the next check sees new ones alone.
  expect(modais.alertas.splice(0)).toEqual([indisponivel]);

  campos.inicio.setValue('09:15');
  await pronto();
  // The start at 09:15 is on offer with an hour, and 01:30 is longer than that. So the whole span
  // is checked as a part of its own, and it runs 15 minutes into the next visit.
  campos.termino.setValue('10:45');
  await modal['salvar']();
  expect(modais.alertas.splice(0), 'until the next visit has begun').toEqual([indisponivel]);
  expect(fechar).not.toHaveBeenCalled();
  // Ending exactly when the next visit begins is no overlap: 09:15 to 10:30 is stored with 01:15
  // and without a question.
  campos.termino.setValue('10:30');
  await modal['salvar']();
  expect(modais.alertas).toEqual([]);
  expect(await feitos('09:15')).toMatchObject([{ termino: '10:30', duracao: '01:15' }]);

  // What is entered on a tab is being done already.
  await semear(ambiente, {
    [`${E}/comandas/c`]: { id: 'c', data: amanha, numero: 1, situacao: 'Aberta' },
  });
  // A second dialog with its own form and its own free times. Its day is tomorrow, so it is the
  // tab and not a start in the past that spares the question.
  const outro = TestBed.createComponent(ModalAgendamentoComponent);
  const doBalcao = { estabelecimento: 'salao', comanda: 'c', data: amanha, usuario: 'ana' };
  outro.componentRef.setInput('agendamento', { ...doBalcao, inicio: '10:35', servicos: ['barba'] });
  outro.componentRef.setInput('fechar', fechar);
  outro.autoDetectChanges();
  const livres = outro.debugElement.injector.get(HorariosLivres);
  await expect.poll(() => livres.pronto()).toBe(true);
  await outro.componentInstance['salvar']();
  expect(modais.alertas).toEqual([]);
  expect(await feitos('10:35')).toHaveLength(1);
});

// Two different questions guard a paid booking: one for deleting it, one for changing its price.
it('asks before another price counts as paid, too, or what was paid is deleted', async () => {
  const pago = { ...guardado, situacaoPagamento: 'Pix' as const };
  const { campos, fechar, ler, modais, modal, pronto, reservar } = await abrir(pago);
  // The helper has seeded the booking without a payment, so it is stored again with one.
  await reservar('dela', pago);
  await pronto();
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 70, barba: 20 }));
  // Both questions depend on the linked entries and on the current record, which arrive on their
  // own; pressing earlier would test a dialog that does not know of the payment.
  await vi.waitUntil(() => modal['lancamentos']() && modal['atual']().situacaoPagamento);
  // With no answer queued this is refused, and the booking is still there for the second half.
  await modal['excluir']();
  expect(modais.alertas.splice(0)).toEqual([expect.stringContaining('também sairá do caixa')]);
  // 80 and 20 make the 100 that is expected at the end. The no that comes first must leave the
  // dialog open.
  campos.valores.controls['corte'].setValue(80);
  modais.respostas.push(false, true);
  await modal['salvar']();
  expect(modais.alertas).toEqual([expect.stringContaining('já foi pago')]);
  expect(fechar).not.toHaveBeenCalled();
  await modal['salvar']();
  await expect.poll(() => ler('dela')).toMatchObject({ valor: 100 });
});

// Opening must not change a field, and saving must not write back fields that somebody else has
// changed since.
it('leaves a stored booking as it is, and writes only what was changed', async () => {
  const { campos, pronto, modal, horarios, reservar, ler, fechar, tela } = await abrir(guardado);
  await pronto();
  // Its own visit occupies 09:00, yet the start is offered because the booking being edited does
  // not stand in its own way.
  expect(inicios(horarios)).toContain('09:00');
  // The services would end at 10:15; the first times found leave a stored end alone.
  expect(campos.termino.value).toBe('10:30');
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 70, barba: 20 }));
  expect(campos.fidelizacao.value).toEqual({ pontos: -20 });

  campos.valores.controls['corte'].setValue(80);
  // Done by somebody else while the dialog is open. Since the save sends differences, this status
  // and this tab must survive it.
  await reservar('dela', { situacao: 'Cancelado', comanda: 'c1' });
  // Who is about to move it sees that.
  await vi.waitFor(() =>
    expect((tela.nativeElement as HTMLElement).textContent).toMatch(/Situação:.*Cancelado/),
  );
  await modal['salvar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  // The new price and its total of 100 stand beside the status and tab of the other person, and
  // the time of last handling is added by the update.
  await expect
    .poll(() => ler('dela'))
    .toMatchObject({
      termino: '10:30',
      duracao: '01:15',
      valor: 100,
      valores: { corte: 80, barba: 20 },
      informativos: guardado.informativos,
      situacao: 'Cancelado',
      comanda: 'c1',
      dataSituacao: expect.anything(),
    });
});

// One answer belongs to a question that none of the services ask, the other to one whose title and
// type have changed since.
it('keeps answers to questions that its services no longer ask, or ask otherwise', async () => {
  const informativos = [
    { id: 'peso', titulo: 'Peso (kg)', mostrar: true, valor: '31' },
    { id: 'alergia', titulo: 'Última crise', tipo: 'data', mostrar: false, valor: '2026-01-02' },
  ];
  const { campos, pronto, modal, reservar, ler, fechar } = await abrir({
    ...guardado,
    informativos,
  });
  await reservar('dela', { informativos });
  await pronto();
  // What the field reports: the answers to what is asked.
  await vi.waitFor(() => expect(campos.informativos.value).toHaveLength(1));
  // A change elsewhere, so that there is something to save. The shorter list in the field must not
  // count as a change of the answers.
  campos.termino.setValue('10:45');
  await modal['salvar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  await expect.poll(() => ler('dela')).toMatchObject({ termino: '10:45', informativos });
});

// Runs once with an answer and once without: the first must not carry the answer over, the second
// must not leave the field required.
it('neither takes an answer along to another service, nor goes on asking for it', async () => {
  const { campos, escolher, modal } = await abrir({ data: amanha });
  const servicos = modal['servicos'];
  await vi.waitUntil(() => !servicos.carregando());
  // Made obligatory here, unlike in the seed, so that a missing answer makes the field invalid.
  const alergia = { id: 'alergia', titulo: 'Alergia', campoPreenchimento: true, obrigatorio: true };
  for (const resposta of [guardado.informativos, null]) {
    campos.servicos.setValue([
      { valor: 'corte', label: 'Corte', extras: { agenda: 'a', informativos: [alergia] } },
    ] as unknown as typeof campos.servicos.value);
    await vi.waitFor(() => expect(campos.informativos.invalid).toBe(true));
    campos.informativos.setValue(resposta);
    campos.servicos.setValue(null);
    // The questions have to be gone before the next service comes, or the check below could meet
    // those of the old one.
    await vi.waitUntil(() => !servicos.informativos());
    await escolher('barba', 'a');
    await vi.waitFor(() =>
      expect([campos.informativos.value, campos.informativos.valid]).toEqual([null, true]),
    );
  }
});

// The end at the start of a search is compared with the end when its result comes; if they differ,
// somebody has typed and the typed one stays.
it('keeps an end that is typed while the free times are on their way', async () => {
  const { campos, escolher, pronto } = await abrir({ data: amanha, inicio: '10:00' });
  const horarios = TestBed.inject(HorariosAgendasService);
  // Bound first, so the spy can pass the call on and merely delay it by 300 ms.
  const ler = horarios.obterOpcoesHorarios.bind(horarios);
  const busca = vi.spyOn(horarios, 'obterOpcoesHorarios');
  busca.mockImplementation((...dados) => ler(...dados).pipe(delay(300)));
  await escolher('corte', 'b');
  // The search starts after a pause of 100 ms. Typed before that, the end would count as the old
  // one and be replaced by 11:00.
  await vi.waitUntil(() => busca.mock.calls.length);
  campos.termino.setValue('11:30');
  await pronto();
  expect([campos.termino.value, campos.duracao.value]).toEqual(['11:30', '01:30']);
});

// Without an id it is a new booking, but it comes with services, so its first times are treated
// like those of a stored one. The services alone would end at 11:15.
it('brings back a booking that could not be saved with the end that was typed', async () => {
  const { id: _, ...recusado } = {
    ...guardado,
    inicio: '10:00',
    termino: '11:30',
    duracao: '01:30',
  };
  const { campos, pronto } = await abrir(recusado);
  await pronto();
  expect([campos.termino.value, campos.duracao.value]).toEqual(['11:30', '01:30']);
});

// Follows a refused change the whole way: caught, named, opened again from what was kept, and
// saved.
it('brings back changes that were refused, which can be saved then', async () => {
  const { campos, fechar, ler, modais, modal, pronto, tela } = await abrir(guardado);
  await pronto();
  campos.termino.setValue('10:45');
  // Answers once in place of the real sending, so nothing is written and the edit can be taken
  // from the call.
  const enviar = vi.spyOn(TestBed.inject(EdicoesRecusadas), 'enviar').mockResolvedValueOnce(null);
  await modal['salvar']();
  // The first dialog is gone before the second opens, so the change can come back only from what
  // was handed over.
  tela.destroy();

  const [edicao] = enviar.mock.calls[0];
  // Built from the client's name and the stored day and start, with the day before the month.
  expect(await (edicao.titulo as () => Promise<string>)()).toBe(
    `Ana, ${amanha.slice(8)}/${amanha.slice(5, 7)} às 09:00`,
  );
  if ('abrir' in edicao) await edicao.abrir();
  const outra = TestBed.createComponent(ModalAgendamentoComponent);
  // The inputs are those the reopening passed to the dialog, the stored booking among them; just
  // the closing function is swapped for the one being watched.
  const entradas = { ...(modais.modaisAbertos[0].entradas as object), fechar };
  for (const [nome, valor] of Object.entries(entradas)) outra.componentRef.setInput(nome, valor);
  outra.autoDetectChanges();
  const livres = outra.debugElement.injector.get(HorariosLivres);
  await expect.poll(() => livres.pronto()).toBe(true);
  // Saved without touching a field: the typed end must still be seen as a difference from the
  // stored booking.
  await outra.componentInstance['salvar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'fechar' });
  // The open form follows the record, and a read may give what it has seen last.
  await expect.poll(() => ler('dela')).toMatchObject({ termino: '10:45', valor: 90 });
});

// What is kept at opening is tied to the services that were stored. With another service the
// choice is a new one, and the stored end of 10:30 gives way to 10:00.
it('gives a service its time that is added before the free times have come', async () => {
  const { campos, escolher, modal, pronto } = await abrir(guardado);
  // Waits for the stored services but not for the times, which is the short gap this test is
  // about.
  await vi.waitUntil(() => !modal['servicos'].carregando());
  await escolher('cor', 'b');
  await pronto();
  expect([campos.termino.value, campos.duracao.value]).toEqual(['10:00', '01:00']);
});

// The stored visit is left out of the busy times on its own day; on another day somebody else's
// visit at the same hour does count.
it('counts its own time as free on its own day alone', async () => {
  const { campos, pronto, horarios, reservar } = await abrir(guardado);
  await reservar('outra', { data: depois });
  await pronto();
  campos.data.setValue(depois);
  await pronto();
  // The other visit starts at 09:00 with a duration of 01:15, which makes 10:15 the first start.
  expect(inicios(horarios)[0]).toBe('10:15');
  // 09:00 is taken there, so the end comes from the second search with the typed start: 01:15 of
  // services, not the old 10:30.
  expect(campos.termino.value, 'overbooked on purpose').toBe('10:15');
  expect(horarios.oferta(), 'not on offer there').toBeUndefined();
});

// Goes through both directions: an end that is typed moves the last stage, and stages that are
// moved set start, end, duration and the agenda of the service.
it('follows a stage to another agenda, and keeps what was arranged', async () => {
  const { campos, escolher, pronto, modal, feitos, fechar } = await abrir({
    data: amanha,
    inicio: '10:00',
    usuario: 'ana',
  });
  await escolher('cor', 'a');
  await pronto();
  const etapas = campos.etapas.value!;
  // Half an hour with a, then half an hour with b, who alone can do the second stage.
  expect(etapas.map(({ agenda: quem, inicio }) => `${quem} ${inicio}`)).toEqual([
    'a 10:00',
    'b 10:30',
  ]);
  const fim = () => campos.etapas.value!.map(({ termino }) => termino);
  // The last stage follows the end to 11:20. 10:15 lies before that stage begins at 10:30, so the
  // stages stay as they were, and 11:00 moves it back.
  for (const [termino, esperado] of [
    ['11:20', '11:20'],
    ['10:15', '11:20'],
    ['11:00', '11:00'],
  ]) {
    campos.termino.setValue(termino);
    expect(fim(), `ends at ${termino}`).toEqual(['10:30', esperado]);
  }
  // Both are set before the search starts, while the stages still begin at 10:00. Those must not
  // be cut to the new end; the times for 09:00 then replace them, and the slot's own end replaces
  // 10:15.
  campos.inicio.setValue('09:00');
  campos.termino.setValue('10:15');
  await pronto();
  expect([campos.inicio.value, ...fim()], 'before the times have come').toEqual([
    '09:00',
    '09:30',
    '10:00',
  ]);
  campos.inicio.setValue('10:00');
  await pronto();

  // The first stage goes to b and the second starts half an hour later, leaving a gap that no free
  // time would have.
  const arranjadas: EtapaAgendamento[] = [
    { ...etapas[0], agenda: 'b' },
    { ...etapas[1], inicio: '11:00', termino: '11:30' },
  ];
  campos.etapas.setValue(arranjadas);
  await pronto();
  // Setting stages also moves the start and end fields, which may start a search; its result must
  // not put the found stages back.
  expect(campos.etapas.value).toEqual(arranjadas);
  expect(campos.servicos.value).toMatchObject([{ extras: { agenda: 'b' } }]);
  // From the start of the first stage to the end of the last, the gap included.
  expect([campos.termino.value, campos.duracao.value]).toEqual(['11:30', '01:30']);

  // Moves the first stage alone, which has to pull the start of the visit along to 09:15.
  const antes = [{ ...arranjadas[0], inicio: '09:15', termino: '09:45' }, arranjadas[1]];
  campos.etapas.setValue(antes);
  await pronto();
  expect(campos.etapas.value).toEqual(antes);
  expect([campos.inicio.value, campos.termino.value]).toEqual(['09:15', '11:30']);
  campos.etapas.setValue(arranjadas);
  await pronto();

  // Rearranged stages are checked one by one. B is free for both, so no question is needed before
  // the dialog closes.
  await modal['salvar']();
  expect(fechar).toHaveBeenCalled();
  expect(await feitos('10:00')).toMatchObject([{ agendas: ['b'], etapas: arranjadas }]);
});

// Pet, package, package price, answers from the client's record and spent points all have to go
// when the client changes.
it('leaves what belongs to a client with him when another one is chosen', async () => {
  const { ambiente, campos, modal } = await abrir({ data: amanha });
  // Linked to a field of the client's record, from which the answer is filled in.
  const email = { id: 'email', titulo: 'E-mail', campoPreenchimento: true, campoCliente: 'email' };
  await semear(ambiente, {
    [`${E}/clientes/ana`]: { usuario: 'ana', nome: 'Ana', email: 'ana@exemplo.com' },
    [`${E}/clientes/bia`]: { usuario: 'bia', nome: 'Bia' },
    [`${E}/lancamentos/dez`]: {
      id: 'dez',
      tipo: 'Pacote',
      descricao: 'Dez cortes',
      cliente: 'ana',
      pacote: { servico: 'corte', sessoes: 10, valorSessao: 33 },
    },
  });
  await vi.waitUntil(() => !modal['servicos'].carregando());
  campos.usuario.setValue('ana');
  campos.pet.setValue('rex');
  campos.pacote.setValue('dez');
  // The package must be loaded before the service is chosen, since it sets the price: 33 for a
  // session instead of 50.
  await vi.waitUntil(() => modal['cliente'].pacote());
  campos.servicos.setValue([
    { valor: 'corte', label: 'Corte', extras: { agenda: 'a', valor: 50, informativos: [email] } },
  ] as unknown as typeof campos.servicos.value);
  await vi.waitFor(() => expect(campos.informativos.value?.[0].valor).toBe('ana@exemplo.com'));
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 33 }));
  campos.fidelizacao.setValue({ pontos: -20 });

  // She has no e-mail on record, so no answer is left. The price returns to 50, and the 20 points
  // to be spent become the 5 that are earned.
  campos.usuario.setValue('bia');
  await vi.waitFor(() => expect(campos.informativos.value).toEqual([]));
  expect([campos.pacote.value, campos.pet.value]).toEqual([null, null]);
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 50 }));
  expect(campos.fidelizacao.value).toEqual({ pontos: 5 });
});

// Switches to another client and back again, and expects the stored values to return although the
// fields were emptied in between.
it('gives back to the client of a stored booking what is his, and to nobody else', async () => {
  const dela = { ...guardado, pet: 'rex', pacote: 'dez' };
  const { ambiente, campos, modal } = await abrir(dela);
  // The session price of 70 equals the stored price of the cut, so returning to this client brings
  // back the same figure.
  const pacote = (id: string, cliente: string) => ({
    [`${E}/lancamentos/${id}`]: {
      id,
      cliente,
      tipo: 'Pacote',
      descricao: id,
      valor: 330,
      dataLancamento: new Date(),
      pacote: { sessoes: 10, sessoesSaldo: 9, servico: 'corte', valorSessao: 70 },
    },
  });
  await semear(ambiente, {
    [E]: {
      id: 'salao',
      fusoHorario: 'UTC',
      funcionalidades: [
        ...['Agendamentos - Agenda', 'Fidelização / Pontos', 'Petshop - Meus Pets'],
        'Financeiro - Caixa / Pacotes do cliente',
      ],
    },
    [`${E}/clientes/bia`]: { usuario: 'bia', nome: 'Bia' },
    [`${E}/pets/rex`]: { id: 'rex', nome: 'Rex', responsaveis: ['ana'] },
    ...pacote('dez', 'ana'),
    ...pacote('cinco', 'bia'),
  });
  const { pet, pacote: campoPacote, fidelizacao } = campos;
  // The fields may hold a bare value or a whole option; both are brought down to the value.
  const plano = () => [pet.value, campoPacote.value].map(converterOptionValor);
  await vi.waitFor(() => expect(modal['cliente'].pets()).toHaveLength(1));
  await vi.waitFor(() => expect(modal['cliente'].pacotes()).toHaveLength(1));
  await vi.waitFor(() => expect(plano()).toEqual(['rex', 'dez']));

  // Her own package is offered but not chosen for her. The cut loses the session price, while the
  // other service keeps its stored 20.
  campos.usuario.setValue('bia');
  await vi.waitFor(() => expect(modal['cliente'].pets()).toEqual([]));
  await vi.waitFor(() => expect(modal['cliente'].pacotes()?.[0].valor).toBe('cinco'));
  expect(plano()).toEqual([null, null]);
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 50, barba: 20 }));
  expect(fidelizacao.value.pontos).toBeGreaterThan(0);
  // A name typed for the other client, which must be gone when the first one returns with a pet of
  // his own.
  campos.cliente.controls.pet.setValue('Mel');

  campos.usuario.setValue('ana');
  await vi.waitFor(() => expect(modal['cliente'].pets()).toHaveLength(1));
  await vi.waitFor(() => expect(plano()).toEqual(['rex', 'dez']));
  await vi.waitFor(() => expect(campos.valores.value).toEqual({ corte: 70, barba: 20 }));
  expect(fidelizacao.value).toEqual({ pontos: -20 });
  expect(campos.cliente.value.pet).toBeNull();

  // The dog has moved to somebody else since: the visit is still his.
  await semear(ambiente, {
    [`${E}/pets/rex`]: { id: 'rex', nome: 'Rex', responsaveis: ['bia'] },
    [`${E}/pets/mia`]: { id: 'mia', nome: 'Mia', responsaveis: ['ana'] },
  });
  // The list holds her present pets, and the one of this visit stays in it although somebody else
  // is now responsible for him.
  const ids = () => modal['cliente'].pets()?.map(({ valor }) => valor);
  await vi.waitFor(() => expect(ids()).toEqual(['mia', 'rex']));
  expect(plano()).toEqual(['rex', 'dez']);
});

// Until the list of pets arrives, a typed name is required in place of a choice.
it('takes the name of a pet while nobody can say which ones the client has', async () => {
  const { ambiente, campos, modal } = await abrir({ data: amanha });
  // Stays silent until the test emits, which holds the dialog in the state where the pets are not
  // known.
  const pets$ = new Subject<Opcao[]>();
  vi.spyOn(TestBed.inject(PetshopService), 'obterOpcoesPets').mockReturnValue(pets$);
  await semear(ambiente, {
    [E]: { id: 'salao', fusoHorario: 'UTC', funcionalidades: [Funcionalidades.petshop] },
  });
  campos.usuario.setValue('ana');
  const nome = page.getByRole('textbox', { name: 'Pet' });
  await expect.element(nome).toBeVisible();
  // The choice must not be demanded while there is nothing to choose from; the typed name is what
  // makes the form invalid.
  expect(campos.pet.valid).toBe(true);
  expect(campos.cliente.controls.pet.valid).toBe(false);
  campos.cliente.controls.pet.setValue('Thor');
  expect(campos.cliente.valid).toBe(true);

  // As soon as the list is there, the choice takes the place of the text field.
  pets$.next([{ valor: 'mel', label: 'Mel' }]);
  await expect.element(page.getByRole('button', { name: 'Mel' })).toBeVisible();
  expect(modal['cliente'].petsNaoLidos()).toBe(false);
});

// The tab belongs to one day. Moving the visit clears the field, and moving it back restores the
// tab it was opened with.
it('leaves the tab of its day for another day, and comes back to it', async () => {
  const { ambiente, campos, modal } = await abrir({ data: amanha, comanda: 'c1' });
  await semear(ambiente, { [`${E}/comandas/c1`]: { id: 'c1', numero: 1, data: amanha } });
  await vi.waitFor(() => expect(modal['cliente'].comandas()).toHaveLength(1));
  campos.data.setValue(depois);
  await vi.waitFor(() => expect(campos.comanda.value).toBeNull());
  campos.data.setValue(amanha);
  await vi.waitFor(() => expect(campos.comanda.value).toBeTruthy());
});

// In this mode the client field holds a list, and saving closes the dialog with the values instead
// of writing them.
it('hands back what many bookings are made from, and stores nothing', async () => {
  const { id: _, ...padrao } = guardado;
  const { modal, feitos, fechar } = await abrir(
    { ...padrao, inicio: '10:30', usuario: ['ana'] },
    true,
  );
  await vi.waitFor(() => expect(modal['servicos'].carregando()).toBe(false));
  // Pressed before the free times have come: it waits for them.
  await modal['salvar']();
  // 10:30 and 01:15 give 11:45. The end in the template is not kept here, as it would be for a
  // stored booking, and waiting for the times keeps the old 10:30 from being handed back.
  expect(fechar).toHaveBeenCalledWith({
    role: 'receita',
    data: expect.objectContaining({
      usuario: ['ana'],
      termino: '11:45',
      fidelizacao: { pontos: -20 },
    }),
  });
  expect(await feitos('10:30')).toEqual([]);
});

// The role is the one difference from the other tests with this booking. The total of 90 and the
// names are shown although the form is disabled.
it('is locked for who may only look at the booking', async () => {
  const { modal, tela } = await abrir(guardado, false, 'profissional');
  const elemento: HTMLElement = tela.nativeElement;
  await vi.waitFor(() => expect(elemento.textContent).toContain('apenas para visualizar'));
  // The currency sign is followed by a non-breaking space; an ordinary one would not match.
  await vi.waitFor(() => expect(elemento.textContent).toContain('Total R$\u00a090,00'));
  expect(elemento.textContent).toContain('A - Corte');
  expect(modal['formulario'].disabled).toBe(true);
  expect(elemento.textContent).not.toContain('Salvar');
});

// Repeating closes the dialog, so unsaved changes would be lost without the question.
it('asks before it repeats a visit whose changes are not saved', async () => {
  const { modal, campos, modais, fechar } = await abrir(guardado);
  // Marked by hand, since setting a value from code does not make a field dirty.
  campos.termino.markAsDirty();
  campos.termino.markAsTouched();
  // No answer is queued, so the first press is a no and the dialog stays open.
  await modal['replicar']();
  expect(modais.alertas.pop()).toContain('sem salvar');
  expect(fechar).not.toHaveBeenCalled();
  modais.respostas.push(true);
  await modal['replicar']();
  expect(fechar).toHaveBeenCalledWith({ role: 'replicar' });
});
