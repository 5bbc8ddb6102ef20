/*
 * Follows dados$ of the agenda against a seeded backend, with a day and an address that the tests
 * control. The cases cover what the form begins with, what midnight and a new agenda may change in
 * it, how a failed list recovers, and how quick taps through the days are held back. Since the
 * stream settles with a delay, results are awaited and not read at once.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { seguir } from '../../../testing/seguir';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { HojeService } from '../../core/time/hoje.service';
import { RegistrosAgendaService } from '../../scheduling/registros-agenda.service';
import { DadosAgenda } from './dados-agenda';

const E = '/estabelecimentos/salao';

async function montar(rota: Record<string, string> = {}) {
  // Stands for the clock: a test makes it midnight by sending the next day.
  const hoje$ = new BehaviorSubject('2027-01-10');
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'salao' },
    providers: [
      DadosAgenda,
      { provide: HojeService, useValue: { hoje$, hoje: () => hoje$.value } },
      { provide: ActivatedRoute, useValue: { paramMap: of(convertToParamMap(rota)) } },
    ],
  });
  await nucleo.entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(nucleo.ambiente, {
    [E]: { funcionalidades: [Funcionalidades.agendamentos] },
    [`${E}/agenda/ana`]: { id: 'ana', nome: 'Ana', ativa: true, ordem: 1 },
    [`${E}/agenda/bia`]: { id: 'bia', nome: 'Bia', ativa: true, ordem: 2 },
  });
  const agenda = TestBed.inject(DadosAgenda);
  // dados$ is followed from here on, so valor holds the latest state whenever a test looks.
  return { agenda, hoje$, nucleo, dados: seguir(agenda.dados$) };
}

it('begins with today on the first agenda, or with what the address names, and moves on at midnight', async () => {
  const { agenda, hoje$, dados } = await montar({ agenda: 'bia' });
  await vi.waitFor(() =>
    expect(dados.valor?.filtro).toMatchObject({ agenda: 'bia', data: '2027-01-10' }),
  );
  // The form still shows the 10th, which was today until now, so it moves along.
  hoje$.next('2027-01-11');
  await vi.waitFor(() => expect(dados.valor?.filtro?.data).toBe('2027-01-11'));
  agenda.formulario.patchValue({ data: '2027-01-20' });
  hoje$.next('2027-01-12');
  // Waiting for the new day to show up makes sure that midnight has been dealt with; without it
  // the check of the form could pass too early.
  await vi.waitFor(() => expect(dados.valor?.hoje).toBe('2027-01-12'));
  expect(agenda.formulario.value.data).toBe('2027-01-20');
});

it('stays on the agenda that somebody chose when another one is added', async () => {
  const { agenda, dados, nucleo } = await montar();
  await vi.waitFor(() => expect(dados.valor?.filtro?.agenda).toBe('ana'));
  const campo = agenda.formulario.controls.agenda;
  campo.setValue(dados.valor!.agendas!.find(({ valor }) => valor === 'bia')!);
  // setValue alone leaves a control pristine, unlike a person's input, so the mark is set by hand.
  campo.markAsDirty();
  // With ordem 0 it comes before Ana's 1, which would tempt a page that proposed the first agenda
  // anew.
  await semear(nucleo.ambiente, {
    [`${E}/agenda/caio`]: { id: 'caio', nome: 'Caio', ativa: true, ordem: 0 },
  });
  // Three agendas make four options, as the list holds one entry more.
  await vi.waitFor(() => expect(dados.valor?.agendas).toHaveLength(4));
  expect(campo.value).toMatchObject({ valor: 'bia' });
});

it('tells of a list that failed, and goes on with the next one', async () => {
  const { agenda, dados } = await montar();
  // The first list has to arrive before the spy is set, so that the failure belongs to the next
  // one.
  await vi.waitFor(() => expect(dados.valor?.horarios?.linhas).toEqual([]));
  expect(dados.valor?.filtro?.agenda).toBe('ana');
  const lista = vi
    .spyOn(TestBed.inject(RegistrosAgendaService), 'obterAgendaAgendamentosMaisRecentes')
    .mockReturnValue(throwError(() => new Error('perdida')));
  agenda.formulario.patchValue({ tipoFiltro: 'maisRecentes' });
  await vi.waitFor(() => expect(dados.valor?.horarios?.falhou).toBe(true));
  // The real service is back before the retry, so the same filter now succeeds: only the signal
  // changes, not the form.
  lista.mockRestore();
  agenda.tentarNovamente$.next(null);
  await vi.waitFor(() => expect(dados.valor?.horarios).toEqual({ linhas: [], falhou: false }));
});

it('reads the day where somebody stops, not those that were tapped through', async () => {
  const { agenda, dados } = await montar();
  await vi.waitFor(() => expect(dados.valor?.horarios?.linhas).toEqual([]));
  const lida = vi.spyOn(TestBed.inject(RegistrosAgendaService), 'obterAgendaData');
  // No moment between two taps may count as a stop, however busy the machine is.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date', 'performance'] });
  // The taps are 90 ms apart, less than the pause of 200 ms, so each cancels the waiting read of
  // the one before.
  for (const dia of ['12', '13', '14', '15', '16']) {
    agenda.formulario.patchValue({ data: `2027-01-${dia}` });
    vi.advanceTimersByTime(90);
  }
  // Long enough for the pause after the last tap to run out while the clock is still the fake one.
  vi.advanceTimersByTime(1_000);
  vi.useRealTimers();
  await vi.waitFor(() => expect(lida).toHaveBeenLastCalledWith('salao', 'ana', '2027-01-16'));
  // Two reads are allowed: the first tap may be read without a wait, and the last one after its
  // pause.
  expect(lida.mock.calls.length).toBeLessThan(3);
  await vi.waitFor(() => expect(dados.valor?.horarios?.linhas).toEqual([]));
});
