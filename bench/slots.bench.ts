import { quebrarHorarios } from '../src/app/core/format/durations';
import type { ServicoEscolhido } from '../src/app/scheduling/horario.model';
import { buscarHorarios } from '../src/app/scheduling/slots.rules';
import { plainSlots } from '../src/testing/plain-slots';
import { median, time } from './timing';

/** Ten agendas, free from 08:00 to 18:00 by 15 minutes, and services of 30 minutes that all of them do. */
const IDS = Array.from({ length: 10 }, (_, i) => `agenda${i}`);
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

const ms = (valor: number) => `${valor.toFixed(1)} ms`.padStart(10);

console.log('visits on one day            engine    first run   plain search');
const LIMITES: Record<number, number> = { 5: 20, 6: 100 };
const casos = [1, 2, 3, 4, 5, 6].map((quantos) => {
  const escolhidos = servicos(quantos);
  const { primeira, mediana } = medir(() => buscarHorarios(escolhidos, agendas), 15);
  const simples = quantos <= 4 ? ms(medir(() => plainSlots(escolhidos, agendas), 3).mediana) : '-';
  const limite = LIMITES[quantos];
  console.log(
    `${quantos} service${quantos > 1 ? 's' : ' '}               ${ms(mediana)} ${ms(primeira)}   ${simples.padStart(10)}` +
      (limite ? `   (limit ${limite} ms)` : ''),
  );
  return { mediana, limite };
});

const mes = Array.from({ length: 31 }, () => agendas);
const um = servicos(1);
const { primeira, mediana } = medir(() => mes.map((dia) => buscarHorarios(um, dia)), 31);
const simples = medir(() => mes.map((dia) => plainSlots(um, dia)), 3).mediana;
console.log(
  `1 service, 31 days       ${ms(mediana)} ${ms(primeira)}   ${ms(simples)}   (limit 5 ms)`,
);
casos.push({ mediana, limite: 5 });

if (casos.some(({ mediana, limite }) => limite && mediana >= limite)) {
  process.exitCode = 1;
}
