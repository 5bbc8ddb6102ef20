import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import type { Agendamento, EtapaAgendamento } from '../../scheduling/agendamento.model';
import type { ServicoEscolhido } from '../../scheduling/horario.model';
import { criarEscolha } from '../../scheduling/servicos-escolhidos.rules';

type Etapas = readonly EtapaAgendamento[] | null | undefined;
type Servicos = readonly ServicoEscolhido[] | null | undefined;

/** Who is busy with the booking: by its stages, or else by its services. */
export function agendasOcupadas(servicos: Servicos, etapas: Etapas): string[] {
  const agendas = etapas?.length
    ? etapas.map(({ agenda }) => agenda)
    : (servicos ?? []).map(({ extras }) => extras?.agenda);
  return [...new Set(agendas)].filter((agenda): agenda is string => !!agenda);
}

/** Whose permission it takes to change a stored booking: a room or resource is nobody's own. */
export const agendasDaPermissao = (agendas: string[] | undefined, etapas: Etapas): string[] =>
  etapas?.length
    ? etapas.filter(({ editavel }) => editavel !== false).map(({ agenda }) => agenda)
    : (agendas ?? []);

/** The services of a stored booking as choices, each with the agenda that does it. */
export function servicosGravados(
  { servicos, etapas, agendas }: Partial<Pick<Agendamento, 'servicos' | 'etapas' | 'agendas'>>,
  opcoes: readonly OpcaoServico[],
  todasAgendas: readonly OpcaoAgenda[],
): ServicoEscolhido[] {
  return (servicos ?? []).flatMap((id) => {
    const opcao = opcoes.find(({ valor }) => valor === id);
    const agenda = agendasDoServico(id, etapas)[0] ?? agendas?.[0];
    return opcao ? escolher(opcao, agenda, todasAgendas) : [];
  });
}

/**
 * The services after somebody gave a stage to another agenda: a service goes along once its own agenda does nothing of
 * it any more.
 */
export function servicosDasEtapas(
  servicos: readonly ServicoEscolhido[],
  etapas: Etapas,
  todasAgendas: readonly OpcaoAgenda[],
): ServicoEscolhido[] {
  return servicos.map((servico) => {
    const agendas = agendasDoServico(servico.valor, etapas);
    const atual = servico.extras?.agenda;
    return !agendas.length || (atual && agendas.includes(atual))
      ? servico
      : escolher(servico as OpcaoServico, agendas[0], todasAgendas);
  });
}

/** A room or resource is nobody's choice. */
const agendasDoServico = (id: string, etapas: Etapas): string[] =>
  (etapas ?? [])
    .filter(({ servico, editavel }) => servico === id && editavel !== false)
    .map(({ agenda }) => agenda);

function escolher(
  servico: OpcaoServico,
  id: string | undefined,
  agendas: readonly OpcaoAgenda[],
): ServicoEscolhido {
  const agenda = agendas.find(({ valor }) => valor === id);
  return criarEscolha(servico, agenda ?? { valor: id ?? '', label: '' });
}
