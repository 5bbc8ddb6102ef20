import { somarDuracaoServicos } from '../../core/establishment/servico.rules';
import { calcularDuracao, somarDuracao } from '../../core/format/durations';
import type { OpcaoHorario, PeriodoLivre, ServicoEscolhido } from '../../scheduling/horario.model';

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
