/*
 * Runs ConflitosHorarios against a seeded backend and reads the questions it puts to the user.
 * Each stored visit stands on a day of its own and stands for one reason to clash or not, so the
 * dates in the warning tell which reasons took effect. The later calls cover shared places, a
 * visit of several clients and stages that move with a new start.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { ConflitosHorarios } from './conflitos-horarios';

const E = '/estabelecimentos/salao';

/**
 * Fields that a case does not override stay as they are, termino included: the visit of day 3
 * starts at 09:00 with one hour and still says 11:00, yet does not clash at 10:00, so the duration
 * decides.
 */
const visita = (data: string, campos: object = {}) => ({
  estabelecimento: 'salao',
  usuario: 'ana',
  data,
  inicio: '10:00',
  termino: '11:00',
  duracao: '01:00',
  agendas: ['a'],
  servicos: ['corte'],
  situacao: 'Confirmado',
  ...campos,
});

it('says which times another client has, before many visits are made', async () => {
  const { ambiente, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  // Days run on past January, so 40 is 2030-02-09. Building the date in UTC keeps toISOString from
  // shifting it by a day.
  const dia = (n: number) => new Date(Date.UTC(2030, 0, n)).toISOString().slice(0, 10);
  const outras = [
    visita(dia(1), { usuario: 'bia' }),
    visita(dia(2), { usuario: 'bia', inicio: '09:30' }),
    visita(dia(3), { usuario: 'bia', inicio: '09:00' }),
    visita(dia(4), { usuario: 'bia', inicio: '11:00' }),
    visita(dia(5), { usuario: 'bia', situacao: 'Cancelado' }),
    visita(dia(6), { usuario: 'bia', agendas: ['b'] }),
    visita(dia(7)),
    // While it takes effect somebody else is served.
    visita(dia(8), {
      usuario: 'bia',
      inicio: '09:30',
      duracao: '02:00',
      etapas: [
        { agenda: 'a', inicio: '09:30', termino: '10:00' },
        { agenda: 'a', inicio: '11:00', termino: '11:30' },
      ],
    }),
    visita(dia(9), { usuario: 'bia', servicos: ['turma'] }),
    visita(dia(40), { usuario: null, cliente: { nome: 'Caio' } }),
  ];
  await semear(ambiente, {
    [E]: { id: 'salao', nome: 'Salão' },
    [`${E}/servicos/turma`]: { id: 'turma', ativo: true, atendimentosSimultaneos: 2 },
    [`${E}/agenda/dupla`]: { id: 'dupla', ativa: true, atendimentosParalelos: 2 },
    ...Object.fromEntries(outras.map((um, i) => [`${E}/agendamentos/${i}`, { ...um, id: `${i}` }])),
    [`${E}/agendamentos/d`]: visita(dia(1), { id: 'd', usuario: 'bia', agendas: ['dupla'] }),
  });
  await entrar({ administradorGeral: true });
  const conflitos = TestBed.inject(ConflitosHorarios);

  const mes = Array.from({ length: 40 }, (_, i) => visita(dia(i + 1)));
  await conflitos.confirmar('Gerar?', mes);
  // Both have one visit beside them and room for two: the service because the start and the
  // service are the same, the agenda because it takes two at once.
  await conflitos.confirmar('Gerar?', [
    visita(dia(9), { servicos: ['turma'] }),
    visita(dia(1), { agendas: ['dupla'] }),
  ]);
  // One client in common is enough for the stored visit to count as their own.
  await conflitos.confirmar('Gerar?', [visita(dia(1), { usuario: ['ana', 'bia'] })]);
  // Repeated at another time, with the stages that the first visit had.
  const etapas = [{ agenda: 'a', inicio: '07:00', termino: '08:00' }];
  // The stage moves to 09:30 and so meets the visit from 09:00 to 10:00; left at 07:00 it would
  // meet nobody.
  await conflitos.confirmar('Gerar?', [visita(dia(3), { inicio: '09:30', etapas })]);
  expect(modais.alertas.map((texto) => texto.replaceAll('\u00a0', ' '))).toEqual([
    'Gerar?\n\nJá ocupado por outro cliente: 01/01 às 10:00, 02/01 às 10:00, 09/01 às 10:00, 09/02 às 10:00!',
    'Gerar?',
    'Gerar?',
    'Gerar?\n\nJá ocupado por outro cliente: 03/01 às 09:30!',
  ]);
});
