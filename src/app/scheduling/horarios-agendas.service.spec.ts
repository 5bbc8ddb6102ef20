/*
 * Runs the free times, the day's rows and the exceptions of an agenda against a seeded test
 * backend. Each test calls montar for its own setup, opens live results with seguir, then polls
 * with vi.waitFor until a write has come through. The order of the writes matters, since later
 * expectations build on what was stored before.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import type { Agendamento } from './agendamento.model';
import { ConsultasAgendamentosService } from './consultas-agendamentos.service';
import type { OpcaoHorario, RegistroAgenda } from './horario.model';
import { HorariosAgendasService } from './horarios-agendas.service';
import { RegistrosAgendaService } from './registros-agenda.service';

const E = '/estabelecimentos/salao';
/**
 * toISOString gives the UTC date, which fits the UTC time zone that the establishment is seeded
 * with.
 */
const emDias = (distancia: number) =>
  new Date(Date.now() + distancia * 24 * 60 * 60 * 1000).toISOString().slice(0, 10);
const [ontem, amanha, depois] = [emDias(-1), emDias(1), emDias(2)];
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

/**
 * Agenda a works from 09:00 to 10:00 on all seven weekdays, so the results do not depend on which
 * one tomorrow is.
 */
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
  return { ...nucleo, horarios: TestBed.inject(HorariosAgendasService) };
}

it('offers the free times, and follows what others book', async () => {
  const { horarios, ambiente } = await montar();
  const servicos = [
    { valor: 'corte', label: 'Corte', extras: { duracao: '00:30', agendas: ['a'] } },
  ];
  const opcoes = seguir<OpcaoHorario[]>(horarios.obterOpcoesHorarios('salao', amanha, servicos));
  const inicios = () => opcoes.valor?.map(({ valor }) => valor);
  // A service of 00:30 must end by 10:00, so 09:30 is the last start. The options are debounced,
  // hence the polling.
  await vi.waitFor(() => expect(inicios()).toEqual(['09:00', '09:15', '09:30']));

  await semear(ambiente, { [`${E}/agendamentos/1`]: agendamento });
  // The visit holds 09:00 to 09:30, and a start at 09:15 would still run into it.
  await vi.waitFor(() => expect(inicios()).toEqual(['09:30']));

  // Who moves the visit is in nobody's way, but may find somebody else there.
  const semVisita = seguir<OpcaoHorario[]>(
    horarios.obterOpcoesHorarios('salao', amanha, servicos, [], true, agendamento),
  );
  // Passing the stored visit gives its own half hour back, so all three starts return.
  await vi.waitFor(() => expect(semVisita.valor).toHaveLength(3));
  await semear(ambiente, { [`${E}/agendamentos/2`]: { ...agendamento, id: '2' } });
  // The second booking has the same time but another id, so it is not given back and only 09:30
  // stays.
  await vi.waitFor(() => expect(semVisita.valor).toHaveLength(1));
  const simultaneos = seguir(
    TestBed.inject(ConsultasAgendamentosService).obterHorariosSimultaneos({
      ...agendamento,
      id: '2',
    }),
  );
  await vi.waitFor(() => expect(simultaneos.valor).toMatchObject([{ id: '1' }]));
});

it('shows the day in order of time', async () => {
  const { ambiente } = await montar();
  const registros = TestBed.inject(RegistrosAgendaService);
  const almoco = { id: 'x', data: amanha, inicio: '12:00', termino: '13:00', disponivel: false };
  await semear(ambiente, {
    [`${E}/agendamentos/1`]: agendamento,
    [`${E}/agendamentos/2`]: { ...agendamento, id: '2', agendas: ['b'] },
    [`${E}/agenda/a/excecoes/x`]: almoco,
    [`${E}/agenda/a/excecoes/y`]: { ...almoco, id: 'y', data: depois },
    [`${E}/agenda/a/excecoes/z`]: { ...almoco, id: 'z', data: ontem },
  });
  const dia = seguir<RegistroAgenda[] | null>(registros.obterAgendaData('salao', 'a', amanha));
  expect(dia.valor).toBeNull();
  // Free rows are single slots, not starts for a service: 09:45 is listed although 00:30 would no
  // longer fit. The exception shows even outside the working hours.
  await vi.waitFor(() =>
    expect(dia.valor?.map(({ tipo, horario }) => `${horario} ${tipo}`)).toEqual([
      '09:00 agendamento',
      ...['09:30', '09:45'].map((horario) => `${horario} disponivel`),
      '12:00 excecao',
    ]),
  );
  const entreOutras = seguir(registros.obterAgendaDataEntreOutras('salao', 'a', amanha));
  await vi.waitFor(() => expect(entreOutras.valor).toEqual(dia.valor));
  const passado = seguir(registros.obterAgendaDataEntreOutras('salao', 'a', ontem));
  // toMatchObject also compares the length of an array, so yesterday has its exception and no
  // other row.
  await vi.waitFor(() => expect(passado.valor).toMatchObject([{ registro: { id: 'z' } }]));
});

it('keeps one exception for each start', async () => {
  const { horarios, modais } = await montar();
  const excecao = { data: amanha, inicio: '09:00', termino: '10:00', disponivel: false };
  await horarios.salvarExcecaoAgenda('salao', 'a', excecao);
  await horarios.salvarExcecaoAgenda('salao', 'a', { ...excecao, termino: '11:00' });
  const proximas = seguir(horarios.obterProximasExcecoesAgenda('salao', 'a'));
  const id = `${excecao.data}T09:00`;
  // No id was given, so it is made from the date and start. Both saves hit the same document, and
  // the second replaces the first.
  await vi.waitFor(() => expect(proximas.valor).toMatchObject([{ id, termino: '11:00' }]));
  await horarios.excluirExcecaoAgenda('salao', 'a', id);
  expect(
    await firstValueFrom(horarios.obterAgendaExcecoesAgenda('salao', 'a', excecao.data)),
  ).toEqual([]);

  // Somebody has deleted it while it was being changed.
  const mudar = (...datas: string[]) =>
    horarios.salvarExcecoesAgenda(
      'salao',
      'a',
      datas.map((data) => ({ ...excecao, data, id: `${data}T09:00` })),
      true,
    );
  // One date takes the single update, two take the joint write. In both the first exception must
  // still exist, and it was deleted above, so each call resolves to null.
  expect([await mudar(excecao.data), await mudar(excecao.data, depois)]).toEqual([null, null]);
  expect(modais.erros).toHaveLength(2);
});
