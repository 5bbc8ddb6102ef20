/*
 * Measures the search for free times, `buscarHorarios`, for one to six services on one day and for
 * one service over 31 days. `medir` repeats each search and gives the first run and the median;
 * the median is held against the limit, and the first run stands beside it. Where it is run, the
 * plain search shows what the same question costs without the faster way.
 */
import { quebrarHorarios } from '../src/app/core/format/durations';
import type { ServicoEscolhido } from '../src/app/scheduling/horario.model';
import { buscarHorarios } from '../src/app/scheduling/slots.rules';
import { plainSlots } from '../src/testing/plain-slots';
import { report, text } from './report';
import { median, time } from './timing';

/** Ten agendas, free from 08:00 to 18:00 by 15 minutes, and services of 30 minutes that all of them do. */
const IDS = Array.from({ length: 10 }, (_, i) => `agenda${i}`);
/**
 * One array serves all agendas, and later all days, so a search that altered it would spoil the
 * runs after it.
 */
const livres = quebrarHorarios('08:00', '18:00', '00:15').map((horario) => ({ horario }));
const agendas = Object.fromEntries(IDS.map((id) => [id, { fator: '00:15', horarios: livres }]));
const servicos = (quantos: number): ServicoEscolhido[] =>
  Array.from({ length: quantos }, (_, i) => ({
    valor: `servico${i}`,
    label: `Serviço ${i}`,
    extras: { duracao: '00:30', agendas: IDS },
  }));

/** The first run is the one that a customer waits for; the median is what it costs from then on. */
function medir(acao: () => unknown, vezes: number): { primeira: number; mediana: number } {
  const tempos = Array.from({ length: vezes }, () => time(acao).ms);
  return { primeira: tempos[0], mediana: median(tempos) };
}

/**
 * Only five and six services have a limit; for the others the lookup gives undefined, and `report`
 * prints no goal.
 */
const LIMITES: Record<number, number> = { 5: 20, 6: 100 };
for (const quantos of [1, 2, 3, 4, 5, 6]) {
  const escolhidos = servicos(quantos);
  const { primeira, mediana } = medir(() => buscarHorarios(escolhidos, agendas), 15);
  // Beyond four services the plain search is not run, and `beside` leaves it out.
  const simples = quantos <= 4 && medir(() => plainSlots(escolhidos, agendas), 3).mediana;
  const beside = `first run ${text(primeira)}${simples ? `, plain search ${text(simples)}` : ''}`;
  report(`${quantos} services on one day`, mediana, 'ms', { atMost: LIMITES[quantos], beside });
}

const mes = Array.from({ length: 31 }, () => agendas);
const um = servicos(1);
const { primeira, mediana } = medir(() => mes.map((dia) => buscarHorarios(um, dia)), 31);
const simples = medir(() => mes.map((dia) => plainSlots(um, dia)), 3).mediana;
report('1 service, 31 days', mediana, 'ms', {
  atMost: 5,
  beside: `first run ${text(primeira)}, plain search ${text(simples)}`,
});
