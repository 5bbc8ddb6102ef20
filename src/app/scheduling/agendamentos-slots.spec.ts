/*
 * Runs the free times and the day view of `AgendamentosService` against a seeded test backend.
 * `montar` sets up one establishment with agenda 'a', open from 09:00 to 10:00 on all weekdays,
 * and signs in an administrator. The tests then follow the live streams and add records, waiting
 * with `vi.waitFor` because the values arrive after short pauses.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import type { Agendamento } from './agendamento.model';
import { AgendamentosService } from './agendamentos.service';
import type { OpcaoHorario, RegistroAgenda } from './horario.model';

const E = '/estabelecimentos/salao';
/**
 * A day ahead, so that none of the times has passed when the test runs. The date is cut from a UTC
 * string and fits the 'UTC' time zone of the seeded establishment.
 */
const amanha = new Date(Date.now() + 24 * 60 * 60 * 1000).toISOString().slice(0, 10);
const agendamento = {
  id: '1',
  estabelecimento: 'salao',
  usuario: 'ana',
  data: amanha,
  inicio: '09:00',
  termino: '09:30',
  duracao: '00:30',
  agendas: ['a'],
  servicos: ['corte'],
  situacao: 'Confirmado',
} as Agendamento;

async function montar() {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await semear(nucleo.ambiente, {
    [E]: { id: 'salao', nome: 'Salão', fusoHorario: 'UTC' },
    [`${E}/agenda/a`]: { id: 'a', nome: 'A', ativa: true },
    [`${E}/horariosAtendimento/h`]: {
      id: 'h',
      agendas: ['a'],
      dias: [0, 1, 2, 3, 4, 5, 6],
      inicio: '09:00',
      termino: '10:00',
    },
  });
  await nucleo.entrar({ administradorGeral: true });
  return { ...nucleo, agendamentos: TestBed.inject(AgendamentosService) };
}

it('offers the free times, and follows what others book', async () => {
  const { agendamentos, ambiente } = await montar();
  const servicos = [
    { valor: 'corte', label: 'Corte', extras: { duracao: '00:30', agendas: ['a'] } },
  ];
  const opcoes = seguir<OpcaoHorario[]>(
    agendamentos.obterOpcoesHorarios('salao', amanha, servicos),
  );
  const inicios = () => opcoes.valor?.map(({ valor }) => valor);
  // Starts lie 15 minutes apart, and 09:30 is the last at which 30 minutes still end by 10:00.
  await vi.waitFor(() => expect(inicios()).toEqual(['09:00', '09:15', '09:30']));

  await semear(ambiente, { [`${E}/agendamentos/1`]: agendamento });
  // The booking lasts until 09:30, so a visit from 09:15 to 09:45 would overlap it as well.
  await vi.waitFor(() => expect(inicios()).toEqual(['09:30']));

  // Handing in the booking's own period counts it as free again, which brings back all three
  // starts.
  const proprio = [{ agenda: 'a', inicio: '09:00', termino: '09:30' }];
  const comProprio = seguir(agendamentos.obterOpcoesHorarios('salao', amanha, servicos, proprio));
  await vi.waitFor(() => expect(comProprio.valor).toHaveLength(3));
  // Under its own id the booking would be left out of the answer, so the question is asked as
  // booking '2'.
  const simultaneos = seguir(agendamentos.obterHorariosSimultaneos({ ...agendamento, id: '2' }));
  await vi.waitFor(() => expect(simultaneos.valor).toMatchObject([{ id: '1' }]));
});

it('shows the day in order of time', async () => {
  const { agendamentos, ambiente } = await montar();
  const almoco = { id: 'x', data: amanha, inicio: '12:00', termino: '13:00', disponivel: false };
  await semear(ambiente, {
    [`${E}/agendamentos/1`]: agendamento,
    [`${E}/agendamentos/2`]: { ...agendamento, id: '2', agendas: ['b'] },
    [`${E}/agenda/a/excecoes/x`]: almoco,
  });
  const dia = seguir<RegistroAgenda[] | null>(agendamentos.obterAgendaData('salao', 'a', amanha));
  // The stream starts with null, before any source has answered.
  expect(dia.valor).toBeNull();
  // The booking on agenda 'b' is absent, and 09:15 has no row because the first booking covers it.
  await vi.waitFor(() =>
    expect(dia.valor?.map(({ tipo, horario }) => `${horario} ${tipo}`)).toEqual([
      '09:00 agendamento',
      ...['09:30', '09:45'].map((horario) => `${horario} disponivel`),
      '12:00 excecao',
    ]),
  );
  const entreOutras = seguir(agendamentos.obterAgendaDataEntreOutras('salao', 'a', amanha));
  await vi.waitFor(() => expect(entreOutras.valor).toEqual(dia.valor));
});
