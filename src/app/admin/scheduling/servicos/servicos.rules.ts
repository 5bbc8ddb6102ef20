import type { ExtrasEtapa, OpcaoServico, Servico } from '../../../core/establishment/servico.model';
import { somarDuracao } from '../../../core/format/durations';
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

/** What a new specialisation begins with. */
export function especializar(pai: Servico): Partial<Servico> {
  const { id, nome: _nome, ordem: _ordem, ...campos } = pai;
  return { ...campos, idServicoPai: id, nomeCompleto: '' };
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
