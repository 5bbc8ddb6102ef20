/*
 * Checks which times an agenda has free, in two tables: once for everybody, and once for somebody
 * who changes a stored visit. Rows only name what differs from one plain morning, and results are
 * compared as short text. Busy times are made by tempoDaVisita, so the tables also cover how
 * stages and lengths turn into minutes.
 */
import { horarioDosMinutos, minutosDoHorario } from '../core/format/durations';
import {
  diaSemVisita,
  horariosLivres,
  MINUTOS_DIA,
  tempoDaVisita,
  type DiaTrabalho,
  type TempoVisita,
} from './dia-agenda.rules';
import type { HorarioAgenda } from './horario.model';

/**
 * Writes a slot as its time and what restricts it: "09:00 only x" for hours kept to service x,
 * "09:00 pilates 01:00" for a place in a class. Missing parts are dropped, so an open slot is just
 * its time.
 */
const mostrar = (horarios: HorarioAgenda[]) =>
  horarios
    .map(({ horario, servicos, atende, servico, disponivel }) =>
      [
        horario,
        servicos && `${atende ? 'only' : 'not'} ${servicos}`,
        servico && `${servico} ${disponivel}`,
      ]
        .filter(Boolean)
        .join(' '),
    )
    .join(', ');

/**
 * As an end, 00:00 gives 0 minutes and becomes 1440, the end of the day; as a start it stays 0.
 */
const de = (inicio: string, termino: string, mais = {}) => ({
  inicio: minutosDoHorario(inicio),
  termino: minutosDoHorario(termino) || MINUTOS_DIA,
  ...mais,
});
/**
 * Gives each visit its own id. Parallel visits are counted by distinct ids, so two visits at the
 * same time must not share one, while the stages of a single visit must.
 */
let visitas = 0;
const visita = (inicio: string, duracao: string, mais: TempoVisita = {}) => {
  const id = `${visitas++}`;
  // Seen from agenda a: a stage on b leaves nothing behind.
  const tempo = tempoDaVisita({ inicio, duracao, agendas: ['a'], ...mais }, 'a');
  return tempo.map((um) => ({ ...um, visita: id }));
};
/** On the day before, or the day after. */
const vizinha = (dias: number, inicio: string, duracao: string, mais: TempoVisita = {}) =>
  visita(inicio, duracao, mais).map((um) => ({
    ...um,
    inicio: um.inicio + dias * MINUTOS_DIA,
    termino: um.termino + dias * MINUTOS_DIA,
  }));
const pilates = { servicos: ['pilates'] };
/**
 * Three slots of half an hour, at 09:00, 09:30 and 10:00, for one visit at a time, and a class of
 * an hour with three places.
 */
const MANHA: DiaTrabalho = {
  passo: 30,
  paralelos: 1,
  intervalo: 0,
  abertos: [de('09:00', '10:30')],
  fechados: [],
  ocupados: [],
  turmas: { pilates: { lugares: 3, duracao: 60 } },
};

// Round midnight, the visit of the day before runs from -60 to -5 and with its gap to 5, which
// takes the slot at 00:00. The one of the next day starts at 1455, with its gap at 1445, and takes
// the slot from 1425 to 1455, so 23:45 is missing.
it.each<[string, Partial<DiaTrabalho>, string]>([
  ['hours, before their end', {}, '09:00, 09:30, 10:00'],
  ['until midnight', { abertos: [de('23:00', '00:00')] }, '23:00, 23:30'],
  ['hours that end before they start', { abertos: [de('10:00', '09:00')] }, ''],
  [
    'hours for some services beside hours for all',
    {
      abertos: [
        de('09:00', '10:30', { limites: { servicos: ['x'], atende: true } }),
        de('10:00', '11:00'),
      ],
    },
    '09:00 only x, 09:30 only x, 10:00, 10:30',
  ],
  [
    'exceptions: what is closed stays closed',
    {
      abertos: [de('09:00', '10:30'), de('18:00', '19:00')],
      fechados: [de('10:10', '10:20')],
    },
    '09:00, 09:30, 18:00, 18:30',
  ],
  ['a visit', { ocupados: visita('09:00', '00:45') }, '10:00'],
  ['a visit without a length', { ocupados: visita('09:30', '') }, '09:00, 10:00'],
  ['a visit that ends at the next slot', { ocupados: visita('09:00', '00:30') }, '09:30, 10:00'],
  ['a gap on both sides', { ocupados: visita('09:30', '00:30'), intervalo: 10 }, ''],
  [
    'a gap and a long slot round midnight',
    {
      abertos: [de('00:00', '01:00'), de('22:45', '00:00')],
      ocupados: [...vizinha(-1, '23:00', '00:55'), ...vizinha(1, '00:15', '00:30')],
      intervalo: 10,
    },
    '00:30, 22:45, 23:15',
  ],
  [
    'two at once',
    { paralelos: 2, ocupados: [...visita('09:00', '01:00'), ...visita('09:30', '00:30')] },
    '09:00, 10:00',
  ],
  [
    'stages hold their own agenda and time only',
    {
      ocupados: visita('09:00', '01:30', {
        etapas: [
          { agenda: 'a', inicio: '09:00', termino: '09:30' },
          { agenda: 'b', inicio: '09:30', termino: '10:00' },
        ],
      }),
    },
    '09:30, 10:00',
  ],
  [
    'places left in a class',
    { ocupados: [...visita('09:00', '01:00', pilates), ...visita('09:00', '01:00', pilates)] },
    '09:00 pilates 01:00, 10:00',
  ],
  [
    'a full class',
    { ocupados: [1, 2, 3].flatMap(() => visita('09:00', '01:00', pilates)) },
    '10:00',
  ],
  [
    'a class that something else disturbs',
    { ocupados: [...visita('09:00', '01:00', pilates), ...visita('09:30', '00:30')] },
    '10:00',
  ],
  [
    "tomorrow's class",
    { abertos: [de('23:45', '00:00')], ocupados: vizinha(1, '00:00', '01:00', pilates) },
    '',
  ],
])('free times: %s', (_, dia, esperados) => {
  // A row replaces whole fields of the morning; its lists are not added to those already there.
  expect(mostrar(horariosLivres({ ...MANHA, ...dia }))).toBe(esperados);
});

// The last column is the visit's own time, where it can still stay. In the second row another
// client of the class holds 09:30 to 10:30: that start is offered as a place in the class, with
// one of three taken, but no longer as the visit's own.
it.each<[string, Partial<DiaTrabalho>, string, string]>([
  [
    'its place and its gap are free',
    { ocupados: [], intervalo: 10 },
    '09:00, 09:30, 10:00',
    '09:30',
  ],
  [
    'others in its class stay',
    { ocupados: visita('09:30', '01:00', pilates) },
    '09:00, 09:30 pilates 01:00',
    '',
  ],
  ['a colleague was booked over it', { ocupados: visita('09:45', '00:15') }, '09:00, 10:00', ''],
  ['nobody works there', { fechados: [de('09:00', '12:00')] }, '', '09:30'],
])('free times without a visit that is being changed: %s', (_, dia, esperados, proprio) => {
  // Runs from 09:30 to 10:30 and so covers the last two slots of the morning. Its id cannot match
  // those of the other visits, which are numbers.
  const guardada = {
    id: 'x',
    data: '2027-01-04',
    inicio: '09:30',
    duracao: '01:00',
    agendas: ['a'],
  };
  const ocupados = [
    ...(dia.ocupados ?? []),
    ...tempoDaVisita({ ...guardada, ...pilates }, 'a').map((um) => ({ ...um, visita: 'x' })),
  ];
  // The day is handed over as text because diaSemVisita parses it from the stored occupation.
  const texto = JSON.stringify({ ...MANHA, ...dia, ocupados });
  // The published times are left empty, so the expected ones can only come from working the day
  // out again.
  const { horarios, proprios } = diaSemVisita({ data: guardada.data, agenda: 'a' }, guardada, [], {
    data: guardada.data,
    dia: texto,
  });
  expect(mostrar(horarios)).toBe(esperados);
  expect(proprios!.map(({ inicio }) => horarioDosMinutos(inicio)).join()).toBe(proprio);
});
