import { somarDuracaoServicos } from '../../core/establishment/servico.rules';
import { calcularDuracao, somarDuracao } from '../../core/format/durations';
import type { Agendamento } from '../../scheduling/agendamento.model';
import type { OpcaoHorario, PeriodoLivre, ServicoEscolhido } from '../../scheduling/horario.model';

type Guardado = Partial<
  Pick<Agendamento, 'id' | 'data' | 'inicio' | 'duracao' | 'agendas' | 'etapas'>
>;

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

/** The booking itself is no obstacle to its own times, on its own day. */
export function periodosProprios(
  guardado: Guardado | null | undefined,
  data: string,
): PeriodoLivre[] {
  const { id, inicio, duracao, agendas, etapas } = guardado ?? {};
  if (!id || guardado?.data !== data) return [];
  if (etapas?.length) {
    return etapas.map((etapa) => ({
      agenda: etapa.agenda,
      inicio: etapa.inicio,
      termino: etapa.termino,
    }));
  }
  if (!inicio || !duracao) return [];
  const termino = somarDuracao(inicio, duracao);
  return (agendas ?? []).slice(0, 1).map((agenda) => ({ agenda, inicio, termino }));
}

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
