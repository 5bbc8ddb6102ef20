import { somarDuracaoServicos } from '../../core/establishment/servico.rules';
import { calcularDuracao, somarDuracao } from '../../core/format/durations';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { VisitaGuardada } from '../../scheduling/dia-agenda.rules';
import type { OpcaoHorario, PeriodoLivre, ServicoEscolhido } from '../../scheduling/horario.model';
import type { OfertaHorario } from '../../scheduling/visita.rules';

/** What the free times are looked for with. */
export interface Busca {
  data: string | null;
  inicio: string | null;
  servicos: ServicoEscolhido[];
}

/** Whatever else is known of its services by now. */
export const mesmaEscolha = (a: Busca, b: Busca): boolean =>
  a.data === b.data && a.inicio === b.inicio && juntarServicos(a) === juntarServicos(b);

const juntarServicos = ({ servicos }: Busca) =>
  servicos.map(({ valor, extras }) => `${valor} ${extras?.agenda}`).join();

/** The time of the services from a typed start on, as if everybody were free. */
export function periodoDigitado(
  inicio: string,
  servicos: readonly ServicoEscolhido[],
): PeriodoLivre {
  const { duracao = '00:00', duracaoCliente = '00:00' } = somarDuracaoServicos(servicos);
  const maior = duracao > duracaoCliente ? duracao : duracaoCliente;
  return { inicio, termino: somarDuracao(inicio, maior) };
}

/** Of a free time with its own end: all its services; with another end, the time until then. */
export const duracaoPara = (inicio: string, termino: string, opcao?: OpcaoHorario): string =>
  opcao?.extras?.termino === termino ? opcao.extras.duracao : calcularDuracao(inicio, termino);

/** What keeps an agenda busy, each as if it were a service of its own: no search would arrange them like this. */
export function ofertasDasPartes(
  { data, inicio, duracao, etapas }: Pick<Agendamento, 'data' | 'inicio' | 'duracao' | 'etapas'>,
  servicos: readonly ServicoEscolhido[],
  guardada?: VisitaGuardada,
): OfertaHorario[] {
  const partes = etapas?.length
    ? etapas.map((etapa) => ({
        ...etapa,
        duracao: calcularDuracao(etapa.inicio, etapa.termino),
      }))
    : [{ inicio, duracao, servico: servicos[0].valor, agenda: servicos[0].extras!.agenda! }];
  return partes.map(({ servico, agenda, inicio, duracao }) => ({
    data,
    guardada,
    arranjada: true,
    visita: { inicio, agendas: [agenda] },
    servicos: [{ valor: servico, label: '', extras: { agenda, agendas: [agenda], duracao } }],
  }));
}
