import type { ExtrasEtapa, OpcaoServico, Servico } from '../../../core/establishment/servico.model';
import { horarioDosMinutos, minutosDoHorario, somarDuracao } from '../../../core/format/durations';
import { compararTextos } from '../../../core/utils/comparar';
import type { Opcao } from '../../../core/utils/opcao.model';
import { obterTodasOpcoes } from '../../../core/utils/opcoes';

/** How long a service made of steps takes, and who performs it: the agendas in the order of the steps. */
export function juntarEtapas(
  etapas: Opcao<string, ExtrasEtapa>[],
): Pick<Servico, 'duracao' | 'duracaoCliente' | 'agendas'> {
  const extras = etapas.flatMap((etapa) => etapa.extras ?? []);
  const somar = (partes: ExtrasEtapa[]) =>
    partes.reduce((soma, { duracao }) => somarDuracao(soma, duracao || '00:00'), '00:00');
  return {
    // An interval occupies no agenda, but the customer waits.
    duracao: somar(extras.filter(({ ocupa }) => ocupa)),
    duracaoCliente: somar(extras),
    agendas: [...new Set(extras.flatMap(({ agendas }) => agendas ?? []))],
  };
}

/**
 * The first step at whose start none of its agendas has a time; nobody would find a free time for the service.
 * `passo` tells how far apart the times of an agenda are.
 */
export function etapaSemHorario(
  etapas: Opcao<string, ExtrasEtapa>[],
  passo: (agenda: string) => string | undefined,
): { nome: string; inicio: string; passo: string } | null {
  let inicio = 0;
  for (const { label, extras } of etapas) {
    const passos = (extras?.ocupa && extras.agendas?.flatMap((id) => passo(id) ?? [])) || [];
    if (passos.length && passos.every((um) => inicio % minutosDoHorario(um))) {
      return { nome: label, inicio: horarioDosMinutos(inicio), passo: passos[0] };
    }
    inicio += minutosDoHorario(extras?.duracao || '00:00');
  }
  return null;
}

/** What a new specialisation begins with. */
export function especializar(pai: Servico): Partial<Servico> {
  const { id, nome: _nome, ordem: _ordem, ...campos } = pai;
  return { ...campos, idServicoPai: id, nomeCompleto: '' };
}

/** @param especializacoes those below it, which go along */
export function perguntaDesativar(
  especializacoes: readonly OpcaoServico[],
  comSaldo: boolean,
): string {
  const nomes = especializacoes.map(({ label, labelCompleto }) => labelCompleto || label);
  return [
    'Você tem certeza que deseja desativar este Serviço?',
    nomes.length && `Com ele também deixam de ser oferecidos: ${nomes.join(', ')}!`,
    comSaldo && 'Ainda há clientes com saldo em pacotes deste Serviço!',
  ]
    .filter(Boolean)
    .join('\n\n');
}

/** The services below which one can stand: neither itself nor what stands below it. */
export function possiveisPais(opcoes: OpcaoServico[], id: string | undefined): OpcaoServico[] {
  const fora = obterTodasOpcoes(obterTodasOpcoes(opcoes).filter(({ valor }) => valor === id)).map(
    ({ valor }) => valor,
  );
  return obterTodasOpcoes(opcoes)
    .filter(({ valor }) => !fora.includes(valor))
    .map((opcao) => ({ ...opcao, filhos: null }))
    .sort((a, b) => compararTextos(a.labelCompleto || a.label, b.labelCompleto || b.label));
}
