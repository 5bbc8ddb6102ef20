import { horarioDosMinutos, minutosDoHorario } from '../format/durations';
import { compararPor, compararTextos } from '../utils/comparar';
import type { Opcao } from '../utils/opcao.model';
import { obterTodasOpcoes } from '../utils/opcoes';
import type {
  EtapaServico,
  ExtrasEtapa,
  ExtrasServico,
  HorarioAtendimento,
  InformativoServico,
  OpcaoServico,
  Servico,
} from './servico.model';

type Ordenado = Pick<Servico, 'nome' | 'ordem'>;

/** By `ordem`, then by name. */
export function compararServicos(a: Ordenado, b: Ordenado): number {
  return compararPor<Ordenado>('ordem')(a, b) || compararTextos(a.nome, b.nome);
}

/** By first day, start and end. */
export function compararHorarios(a: HorarioAtendimento, b: HorarioAtendimento): number {
  const [chaveA, chaveB] = [a, b].map(({ dias, inicio, termino }) =>
    [dias?.[0], inicio, termino].join(' '),
  );
  return Number(chaveA > chaveB) - Number(chaveA < chaveB);
}

/**
 * The tree without what is not offered: services for the staff only, and services of other agendas. An option goes with
 * all its children.
 */
export function filtrarOpcoesServicos(
  opcoes: OpcaoServico[] | null | undefined,
  { agendas, todos }: { agendas?: string[] | null; todos: boolean },
): OpcaoServico[] {
  return (opcoes ?? [])
    .filter(
      ({ extras }) =>
        (todos || extras?.publico) &&
        (!agendas?.length || agendas.some((agenda) => extras?.agendas?.includes(agenda))),
    )
    .map((opcao) => {
      const filhos = filtrarOpcoesServicos(opcao.filhos, { agendas, todos });
      return { ...opcao, filhos: filhos.length ? filhos : null };
    });
}

/** Of a chosen service that has specialisations by now, these in its place. */
export function trocarPorEspecializacoes(
  ids: string[] | null | undefined,
  opcoes: Record<string, OpcaoServico>,
): string[] | null {
  const trocados = (ids ?? []).flatMap((id) => {
    const abaixo = obterTodasOpcoes(opcoes[id]?.filhos).filter(({ filhos }) => !filhos);
    return abaixo.length ? abaixo.map(({ valor }) => valor) : [id];
  });
  return trocados.length ? [...new Set(trocados)] : null;
}

/** On a clock: 23:30 and one hour make 00:30. */
export function somarDuracaoServicos(
  servicos:
    | readonly { extras?: Partial<Pick<ExtrasServico, 'duracao' | 'duracaoCliente'>> | null }[]
    | null
    | undefined,
): {
  duracao?: string;
  duracaoCliente?: string;
} {
  if (!servicos) {
    return {};
  }
  const extras = servicos.flatMap((servico) => servico.extras ?? []);
  return {
    duracao: somarHoras(extras.map(({ duracao }) => duracao)),
    // Services that tell customers nothing else last as long for them.
    duracaoCliente: somarHoras(extras.map((e) => e.duracaoCliente || e.duracao)),
  };
}

function somarHoras(horas: (string | null | undefined)[]): string {
  return horarioDosMinutos(
    horas.reduce((soma, hora) => soma + (hora ? minutosDoHorario(hora) : 0), 0),
  );
}

export function opcaoEtapa(etapa: EtapaServico): Opcao<string, ExtrasEtapa> {
  const { id, nome, duracao, ocupaQuantasAgendas: ocupa, agendas } = etapa;
  return {
    valor: id,
    label: `${nome} (${duracao} - ${ocupa} agendas)`,
    extras: { duracao, ocupa, agendas },
  };
}

/** The first step that takes more agendas at once than there are to do it: nobody can book a service with it. */
export const etapaSemAgendas = (
  etapas: readonly Opcao<string, ExtrasEtapa>[] | null | undefined,
  existe: (agenda: string) => boolean,
): Opcao<string, ExtrasEtapa> | undefined =>
  etapas?.find(
    ({ extras }) => (extras?.agendas ?? []).filter(existe).length < (extras?.ocupa ?? 0),
  );

export function opcaoInformativo(informativo: InformativoServico): Opcao<string> {
  const { id, titulo, descricao, campoPreenchimento, campoCliente, obrigatorio } = informativo;
  const tipo = campoPreenchimento
    ? `Campo p/ Preenchimento (${obrigatorio ? 'Obrigatório' : 'Opcional'})`
    : 'Texto Informativo';
  return {
    valor: id,
    label: titulo,
    extras: { descricao, campoPreenchimento, campoCliente, obrigatorio, tipo },
  };
}

/** In the order of the ids; one that no longer exists is left out. */
export function escolherInformativos(
  informativos: InformativoServico[],
  ids: string[],
): InformativoServico[] {
  return ids.flatMap((id) => informativos.find((informativo) => informativo.id === id) ?? []);
}
