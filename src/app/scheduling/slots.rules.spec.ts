/*
 * Checks buscarHorarios in two ways. The first block uses small days whose free times can be
 * worked out by hand, built with the short helpers below. The second generates 1500 days from
 * fixed seeds and demands the same answer as plainSlots, then moves the days without extra periods
 * by twelve hours to test the end at midnight.
 */
import { plainSlots } from '../../testing/plain-slots';
import { quebrarHorarios, somarDuracao } from '../core/format/durations';
import type { HorarioAgenda, ServicoEscolhido } from './horario.model';
import { buscarHorarios, type AgendaDoDia } from './slots.rules';

/**
 * A text becomes a slot open to any service; an object goes in as it is, for bound or restricted
 * slots. Without arguments the agenda exists but has nothing free.
 */
const agenda = (...horarios: (string | HorarioAgenda)[]): AgendaDoDia => ({
  fator: '00:15',
  horarios: horarios.map((h) => (typeof h === 'string' ? { horario: h } : h)),
});
/**
 * The end is not a slot itself: 09:00 to 10:00 gives 09:45 as the last one, so 30 minutes can
 * begin at 09:30 at the latest.
 */
const aberta = (inicio: string, termino: string) =>
  agenda(...quebrarHorarios(inicio, termino, '00:15'));

/**
 * The given extras come last and may replace the 30 minutes. Without agendas, stages or a room
 * nobody can do the service, so it is never on offer.
 */
const servico = (valor: string, extras: ServicoEscolhido['extras']): ServicoEscolhido => ({
  valor,
  label: valor,
  extras: { duracao: '00:30', ...extras },
});
/**
 * With ocupa 0 the stage is an interval: time passes, but no agenda is taken.
 */
const etapa = (valor: string, duracao: string, ocupa: number, agendas: string[] = []) => ({
  valor,
  label: valor,
  extras: { duracao, ocupa, agendas },
});

/**
 * Agenda A is chosen here, so B may not stand in for it although it is listed.
 */
const corte = servico('corte', { agendas: ['A', 'B'], agenda: 'A', duracao: '00:45' });
const x = servico('x', { agendas: ['A'] });
const y = servico('y', { agendas: ['B'] });

describe('the times that are on offer', () => {
  // Four slots in a row are free until 10:00, and 10:30 stands alone. For 45 minutes 09:15 is just
  // early enough, while 09:30 has only 30 left.
  const livreNaManha = ['09:00', '09:15', '09:30', '09:45', '10:30'];

  // Some rows turn on one detail. With a fator of 00:30, slots 15 minutes apart don't join up, so
  // each offers 30 minutes and 45 never fit. Before a slot bound at 14:00, the one at 13:45 counts
  // for 15 minutes only. In the restricted slots, atende true admits the listed services, false
  // admits all others, and a missing atende admits none: 09:00 and 09:15 are open to x and
  // together make its 30 minutes.
  it.each<[string, ServicoEscolhido[], Record<string, AgendaDoDia>, string[]]>([
    ['whole length free', [corte], { A: agenda(...livreNaManha) }, ['09:00', '09:15']],
    ['another slot length', [corte], { A: { ...aberta('09:00', '10:00'), fator: '00:30' } }, []],
    ['no services', [], { A: aberta('09:00', '10:00') }, []],
    ['without extras', [{ valor: 'v', label: 'v' }], { A: aberta('09:00', '10:00') }, []],
    ['no stages at all', [servico('v', { etapas: [] })], { A: aberta('09:00', '10:00') }, []],
    [
      'the chosen agenda is busy, another one free',
      [corte],
      { A: agenda(), B: aberta('09:00', '10:00') },
      [],
    ],
    [
      'a slot bound to the only service ends the free time before it',
      [{ ...corte, extras: { ...corte.extras, duracao: '01:00' } }],
      { A: agenda('13:45', { horario: '14:00', servico: 'corte', disponivel: '01:00' }) },
      ['14:00'],
    ],
    [
      'a bound slot does not serve two services',
      [x, servico('z', { agendas: ['B'] })],
      {
        A: agenda({ horario: '14:00', servico: 'x', disponivel: '01:00' }),
        B: aberta('14:30', '15:00'),
      },
      [],
    ],
    [
      'restricted slots',
      [x],
      {
        A: agenda(
          { horario: '09:00', servicos: ['x'], atende: true },
          { horario: '09:15', servicos: ['y'], atende: false },
          { horario: '09:30', servicos: ['x'], atende: false },
          { horario: '09:45', servicos: ['x'] },
        ),
      },
      ['09:00'],
    ],
    [
      'with two services, each uses the slots that are open to it',
      [x, y],
      {
        A: agenda(
          ...['09:00', '09:15'].map((h) => ({ horario: h, servicos: ['x'], atende: true })),
        ),
        B: agenda(
          ...['09:30', '09:45'].map((h) => ({ horario: h, servicos: ['x'], atende: false })),
        ),
      },
      ['09:00'],
    ],
    [
      'the other order where only that fits',
      [x, y],
      { A: aberta('09:30', '10:00'), B: aberta('09:00', '09:30') },
      ['09:00'],
    ],
    [
      'a stage of two takes the chosen agenda or nothing',
      [servico('v', { agenda: 'A', etapas: [etapa('e', '00:30', 2, ['A', 'B', 'C'])] })],
      { A: aberta('09:00', '09:30'), B: aberta('09:00', '10:00'), C: aberta('09:00', '10:00') },
      ['09:00'],
    ],
    ['the last slot before midnight', [x], { A: agenda('23:30', '23:45') }, ['23:30']],
    [
      'an agenda that is open day and night',
      [servico('v', { agendas: ['A'], duracao: '12:00' })],
      { A: { ...agenda('00:00', '12:00'), fator: '12:00' } },
      ['00:00', '12:00'],
    ],
  ])('%s', (_, servicos, agendas, inicios) => {
    // The order counts too: the starts must come sorted by time.
    expect(buscarHorarios(servicos, agendas).map(({ valor }) => valor)).toEqual(inicios);
  });

  it('tells the client the end, and the agenda how long it is busy', () => {
    // The agenda must be free for 45 minutes, but the client is told 30: termino is 09:30 while
    // duracao stays 00:45. As one agenda does the service in a single step of the same id, etapas
    // is null.
    const paraCliente = { ...corte, extras: { ...corte.extras, duracaoCliente: '00:30' } };
    const [opcao] = buscarHorarios([paraCliente], { A: agenda(...livreNaManha) });
    expect(opcao).toEqual({
      valor: '09:00',
      label: '09:00',
      extras: {
        etapas: null,
        agendas: ['A'],
        inicio: '09:00',
        termino: '09:30',
        duracaoCliente: '00:30',
        duracao: '00:45',
      },
    });
  });

  it('puts two services on two agendas one after the other', () => {
    // Only x before y fits, as A is free until 09:30 and B from then on. Two agendas take part, so
    // etapas is filled.
    const [{ extras }, ...outras] = buscarHorarios([x, y], {
      A: agenda('09:00', '09:15'),
      B: agenda('09:30', '09:45'),
    });
    expect(outras).toEqual([]);
    expect(extras).toMatchObject({
      agendas: ['A', 'B'],
      termino: '10:00',
      duracaoCliente: '01:00',
      duracao: '01:00',
    });
    expect(extras!.etapas).toMatchObject([
      { servico: 'x', agenda: 'A', inicio: '09:00', termino: '09:30', editavel: true },
      { servico: 'y', agenda: 'B', inicio: '09:30', termino: '10:00', editavel: true },
    ]);
  });

  it('does many services one after the other, and finds that at once', () => {
    // This is more than the eight services that are still combined in any order, so they are only
    // tried in the order chosen. They need 24 times 15 minutes, six hours, which leaves three
    // starts in a window of six and a half.
    const muitos = Array.from({ length: 24 }, (_, i) =>
      servico(`s${i}`, { duracao: '00:15', agendas: i % 2 ? ['A'] : ['B'] }),
    );
    const horarios = buscarHorarios(muitos, {
      A: aberta('08:00', '14:30'),
      B: aberta('08:00', '14:30'),
    });
    expect(horarios.map(({ valor }) => valor)).toEqual(['08:00', '08:15', '08:30']);
    expect(horarios[0].extras).toMatchObject({ termino: '14:00', duracao: '06:00' });
  });

  it('does a service in the interval of another', () => {
    const tintura = servico('tintura', {
      duracao: '01:30',
      etapas: [
        etapa('aplicar', '00:30', 1, ['A']),
        etapa('esperar', '00:30', 0),
        etapa('lavar', '00:30', 1, ['A']),
      ],
    });
    // The day is exactly as long as tintura, so x fits nowhere but in the wait from 09:30 to
    // 10:00. The wait itself takes no agenda and therefore doesn't appear among the stages.
    const opcoes = buscarHorarios([tintura, x], { A: aberta('09:00', '10:30') });
    expect(opcoes.map(({ extras }) => extras!.etapas!.map(({ id }) => id))).toEqual([
      ['aplicar', 'x', 'lavar'],
    ]);
  });

  it('leaves a stage to those who do it, also where it names agendas that it must have', () => {
    const { extras, ...peeling } = etapa('peeling', '00:30', 1, ['A', 'B']);
    const etapas = [{ ...peeling, extras: { ...extras!, agendasObrigatorias: ['R'] } }];
    // R is free as well, but candidates come only from the stage's own agendas, and A is the first
    // of them.
    const [livre] = buscarHorarios([servico('v', { etapas })], {
      A: aberta('09:00', '10:00'),
      B: aberta('09:00', '10:00'),
      R: aberta('09:00', '10:00'),
    });
    expect(livre.extras!.agendas).toEqual(['A']);
  });

  it('needs the room and somebody in it, chosen or not', () => {
    const agendas = { R: aberta('09:00', '10:00'), A: agenda(), B: aberta('09:30', '10:00') };
    // Nobody is chosen, so the step needs two agendas at once: the room R, and either A or B. B is
    // free from 09:30, which leaves that one start.
    const pilates = servico('pilates', { agendas: ['A', 'B'], agendaAmbiente: 'R' });
    const [livre, ...outras] = buscarHorarios([pilates], agendas);
    expect(outras).toEqual([]);
    expect(livre.extras!.etapas).toMatchObject([
      { agenda: 'R', inicio: '09:30', editavel: false },
      { agenda: 'B', inicio: '09:30', editavel: true },
    ]);
    // Now both R and A are mandatory, and A has no slots; B can't replace it.
    const comA = { ...pilates, extras: { ...pilates.extras, agenda: 'A' } };
    expect(buscarHorarios([comA], agendas)).toEqual([]);
    // With no candidates besides the room, the room alone is enough.
    const soSala = servico('sala', { agendaAmbiente: 'R' });
    expect(buscarHorarios([soSala], agendas).map(({ valor }) => valor)).toEqual([
      '09:00',
      '09:15',
      '09:30',
    ]);
  });

  it('counts given periods as free', () => {
    const noPeriodo = (periodo: { agenda?: string; inicio: string; termino: string }) =>
      buscarHorarios([x], { A: agenda(), B: agenda() }, [periodo]).map(({ valor }) => valor);
    // The period is cut into slots from its own start, 09:05 and 09:20, so starts off the usual
    // grid are possible. Without an agenda it counts for all of them; x can't use one that is
    // given to B.
    expect(noPeriodo({ inicio: '09:05', termino: '09:35' })).toEqual(['09:05']);
    expect(noPeriodo({ agenda: 'B', inicio: '09:05', termino: '09:35' })).toEqual([]);
    // A booking that ends at midnight keeps its own time.
    expect(noPeriodo({ inicio: '23:30', termino: '00:00' })).toEqual(['23:30']);
  });
});

describe('the fast search', () => {
  /** Always the same numbers, so that a failure can be looked at. */
  function sorteio(semente: number) {
    // The seed must not be 0, or every number drawn would be 0. The products stay small enough to
    // be exact.
    let estado = semente;
    return (ate: number) => {
      estado = (estado * 48271) % 2147483647;
      return estado % ate;
    };
  }

  // Only times of day are moved; lengths such as fator, disponivel and duracao stay. Since valor
  // and label count as times here, this suits agendas and offers but not services.
  const HORAS = ['horario', 'valor', 'label', 'inicio', 'termino'];
  const dozeHorasDepois = <T>(valor: T): T =>
    JSON.parse(JSON.stringify(valor), (campo, texto) =>
      HORAS.includes(campo) ? somarDuracao(texto, '12:00') : texto,
    );

  it('finds what the plain one finds', () => {
    let ofertas = 0;
    for (let caso = 1; caso <= 1500; caso++) {
      // All draws of a case come from one sequence, so adding, removing or reordering a call to
      // ate changes the rest of that case.
      const ate = sorteio(caso * 7919);
      const ids = ['A', 'B', 'C'].slice(0, 1 + ate(3));
      const algumas = () => ids.filter(() => ate(3) > 0);
      const duracao = () => ['00:15', '00:30', '00:45'][ate(3)];
      const agendas = Object.fromEntries(
        ids.map((id) => {
          const passo = ['00:15', '00:15', '00:10', '00:20'][ate(4)];
          const horarios = quebrarHorarios('09:00', '12:00', passo)
            .filter(() => ate(8) > 0)
            .map((horario): HorarioAgenda => {
              const tipo = ate(12);
              if (tipo === 0) return { horario, servico: 's0', disponivel: '00:45' };
              if (tipo === 1) return { horario, servicos: ['s0', 's1'], atende: ate(2) === 0 };
              return { horario };
            });
          // About one agenda in nine gets a fator that differs from the spacing of its slots.
          return [id, { fator: ate(9) ? passo : '00:30', horarios }];
        }),
      );
      // The names s0 and s1 match those in the bound and restricted slots above. With four
      // services at most, the search that combines them in any order is the one tested.
      const servicos = Array.from({ length: 1 + ate(4) }, (_, i) =>
        servico(`s${i}`, {
          duracao: duracao(),
          agendas: algumas(),
          agenda: ate(4) ? undefined : ids[ate(ids.length)],
          agendaAmbiente: ate(6) ? undefined : ids[ate(ids.length)],
          etapas: ate(4)
            ? undefined
            : Array.from({ length: 1 + ate(3) }, (_, n) =>
                etapa(`e${i}${n}`, duracao(), ate(3), algumas()),
              ),
        }),
      );
      // One case in four gets a period for all agendas that reaches beyond the last slot.
      const periodos = ate(4) ? [] : [{ inicio: '11:30', termino: '12:30' }];
      const esperado = plainSlots(servicos, agendas, periodos);
      ofertas += esperado.length;
      expect(buscarHorarios(servicos, agendas, periodos), `caso ${caso}`).toEqual(esperado);

      // Twelve hours later the same day ends at midnight, where the plain search would be lost.
      if (periodos.length) continue;
      // The services go in unchanged, as their valor is a name and not a time.
      const noite = buscarHorarios(servicos, dozeHorasDepois(agendas));
      expect(noite, `caso ${caso} à noite`).toEqual(dozeHorasDepois(esperado));
    }
    // Two empty answers would also be equal, so this makes sure that enough cases really offered
    // something.
    expect(ofertas).toBeGreaterThan(2000);
  });
});
