import { format } from 'date-fns/format';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { naZona } from '../../core/time/zones';
import { diffObjetos } from '../../core/utils/diff-objetos';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import type { EtapaAgendamento } from '../agendamento.model';
import type { DiaAgenda, OpcaoHorario, ServicoEscolhido } from '../horario.model';
import { limiteAntecedencia } from '../pedido-agendamento.rules';
import type { SolicitacaoAgendamento } from './solicitacao-agendamento.model';

type Lista<T> = readonly T[] | null | undefined;

// Services and agendas

/** The services without what only agendas outside of the chosen city do. */
export function servicosDasAgendas(
  servicos: OpcaoServico[],
  todas: OpcaoAgenda[],
  oferecidas: OpcaoAgenda[],
): OpcaoServico[] {
  const fora = todas.map(({ valor }) => valor).filter((id) => !acharOpcao(oferecidas, id));
  if (!fora.length) return servicos;
  const filtrar = (opcoes: OpcaoServico[]): OpcaoServico[] =>
    opcoes.flatMap((servico) => {
      const agendas = servico.extras?.agendas?.filter((id) => !fora.includes(id));
      const filhos = servico.filhos && filtrar(servico.filhos);
      if (!agendas?.length || filhos?.length === 0) return [];
      return { ...servico, filhos, extras: { ...servico.extras!, agendas } };
    });
  return filtrar(servicos);
}

/**
 * The chosen services as they are offered now, with their present price and length, and without those that are no longer
 * on offer, or not with their agenda.
 */
export function servicosOferecidos(
  escolhidos: ServicoEscolhido[] | null,
  opcoes: OpcaoServico[],
): ServicoEscolhido[] | null {
  const todas = obterTodasOpcoes(opcoes);
  const atuais = escolhidos?.flatMap((escolhido): ServicoEscolhido[] => {
    const { extras } = escolhido;
    const opcao = acharOpcao(todas, escolhido.valor);
    if (!opcao || (extras?.agenda && !opcao.extras?.agendas?.includes(extras.agenda))) return [];
    return [{ ...escolhido, ...opcao, extras: { ...extras, ...opcao.extras } }];
  });
  if (!diffObjetos(atuais, escolhidos)) return escolhidos;
  return atuais?.length ? atuais : null;
}

/** The cities to choose from; none while all agendas serve in the same one. */
export function cidadesDasAgendas(agendas: Lista<OpcaoAgenda>): string[] {
  const cidades = new Set((agendas ?? []).flatMap(({ extras }) => extras?.cidade || []));
  return cidades.size > 1 ? [...cidades] : [];
}

/** The offered agendas that the chosen services are bound to. */
export function agendasServicos(
  servicos: Lista<ServicoEscolhido>,
  oferecidas: Lista<OpcaoAgenda>,
): OpcaoAgenda[] {
  const ids = (servicos ?? []).map(({ extras }) => {
    const [unica, outra] = extras?.agendas ?? [];
    return extras?.agenda || (outra ? null : unica);
  });
  return [...new Set(ids)].flatMap((id) => acharOpcao(oferecidas, id) ?? []);
}

const acharOpcao = <O extends { valor: unknown }>(opcoes: Lista<O>, id: unknown): O | undefined =>
  opcoes?.find(({ valor }) => valor === id);

// Days and times

/** The agendas whose days are looked at for a visit. */
export interface BuscaDias {
  /** Of the visit: a day counts that serves all its services. */
  agendas: string[];
  /** Each service with the agendas that may do it alone. */
  servicos: { id: string; agendas: string[] }[];
}

export function buscaDias(
  servicos: Lista<ServicoEscolhido>,
  oferecidas: Lista<OpcaoAgenda>,
): BuscaDias {
  const ids = (opcoes: Lista<OpcaoAgenda>) => (opcoes ?? []).map(({ valor }) => String(valor));
  const doServico = ({ extras }: ServicoEscolhido) =>
    extras?.agenda
      ? [extras.agenda]
      : ids(oferecidas).filter((id) => extras?.agendas?.includes(id));
  const fixas = ids(agendasServicos(servicos, oferecidas));
  return {
    agendas: fixas.length ? fixas : ids(oferecidas),
    servicos: (servicos ?? []).map((um) => ({ id: um.valor, agendas: doServico(um) })),
  };
}

/** The days on which one agenda serves all the services, or each service has an agenda that does. */
export function diasDisponiveis(
  dias: Record<string, readonly DiaAgenda[]>,
  { agendas, servicos }: BuscaDias,
): string[] {
  const datas = (ids: string[], escolhidos: string[]) =>
    new Set(
      ids
        .flatMap((id) => dias[id] ?? [])
        .filter((dia) => serveTodos(dia, escolhidos))
        .map(({ data }) => data),
    );
  const [primeiro, ...outros] = servicos.map((um) => datas(um.agendas, [um.id]));
  const juntos = datas(
    agendas,
    servicos.map(({ id }) => id),
  );
  const separados = [...(primeiro ?? [])].filter((data) => outros.every((um) => um.has(data)));
  return [...new Set([...juntos, ...separados])].sort();
}

function serveTodos({ servicos: listados, atende }: DiaAgenda, escolhidos: string[]): boolean {
  if (!listados || !escolhidos.length) return true;
  const achados = escolhidos.filter((servico) => listados.includes(servico));
  return achados.length === (atende ? escolhidos.length : 0);
}

/**
 * The times that leave the establishment its notice.
 *
 * @param zona of the establishment, whose clock counts
 */
export function horariosComAntecedencia(
  horarios: OpcaoHorario[],
  data: string,
  agora: Date,
  antecedencia: number | null | undefined,
  zona: string,
): OpcaoHorario[] {
  const limite = limiteAntecedencia(agora, antecedencia);
  const [dia, hora] = format(naZona(limite, zona), 'yyyy-MM-dd HH:mm').split(' ');
  return horarios.filter(({ valor }) => data > dia || (data === dia && valor > hora));
}

type CamposDoHorario = Pick<
  SolicitacaoAgendamento,
  'termino' | 'duracao' | 'duracaoCliente' | 'etapas' | 'agendas'
>;

/** What the form takes over with a time. Without one it only lets go of the stages. */
export function infoEtapas(
  horario: OpcaoHorario | null,
  mostrarAgendas: boolean | null,
): Partial<CamposDoHorario> {
  if (!horario?.extras) return { etapas: null };
  const { termino, duracao, duracaoCliente, etapas, agendas } = horario.extras;
  return {
    termino,
    duracao,
    duracaoCliente,
    etapas,
    ...(mostrarAgendas === false && { agendas }),
  };
}

/** A stage that keeps several agendas busy is one to the customer. */
export const resumirEtapas = (etapas: Lista<EtapaAgendamento>): EtapaAgendamento[] =>
  (etapas ?? []).filter(({ nome }, i) => etapas!.findIndex((outra) => outra.nome === nome) === i);

// Cashback

/** How much of it can go into a booking of this price. */
export const cashbackUtilizavel = (
  saldo: number | null | undefined,
  valor: number | null,
): number => Math.max(0, Math.min(saldo ?? 0, valor ?? 0));

// What is sent

/** Cashback that is used counts as points lost; without either there is no loyalty entry. */
export function prepararSolicitacao(valor: SolicitacaoAgendamento): SolicitacaoAgendamento {
  const { valorPago, fidelizacao } = valor;
  if (typeof valorPago === 'number') return { ...valor, fidelizacao: { pontos: -valorPago } };
  if (fidelizacao && typeof fidelizacao.pontos !== 'number') return { ...valor, fidelizacao: null };
  return valor;
}
