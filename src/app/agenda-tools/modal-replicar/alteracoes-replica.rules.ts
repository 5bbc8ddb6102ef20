import { FrequenciaAgendamento } from '../../core/enums/agendamento';
import type { Agendamento, ReplicaAgendamento } from '../../scheduling/agendamento.model';
import { datasRepetidas, repetirAgendamento } from '../series.rules';

/** Something that will happen to a series once the changes are saved. */
export interface AlteracaoReplica {
  operacao: 'adicionar' | 'excluir';
  /** Of the booking to delete, or of the new one: saving again after a lost answer makes no second one. */
  id: string;
  /** The booking that a new one copies. */
  idBase: string;
  /** "yyyy-MM-dd", and twice "HH:mm". */
  data: string;
  inicio: string;
  duracao: string;
  frequencia: FrequenciaAgendamento;
  /** The series goes on by itself from here. */
  automatico: boolean;
}

export const originalDaSerie = ({ id, replica }: Pick<Agendamento, 'id' | 'replica'>): string =>
  replica?.original ?? id;

/** @param deixarFora a holiday, or a day that has this start already: repeating twice makes no two of everything */
export function novasReplicas(
  modelo: AlteracaoReplica,
  vezes: number,
  deixarFora: (data: string) => boolean,
  novoId: () => string,
): AlteracaoReplica[] {
  const datas = datasRepetidas({ ...modelo, vezes }, deixarFora);
  return datas.map((data, i) => ({
    ...modelo,
    id: novoId(),
    data,
    automatico: modelo.automatico && i === datas.length - 1,
  }));
}

export function excluirReplica(agendamento: Agendamento): AlteracaoReplica {
  const { id, data, inicio, duracao, replica } = agendamento;
  return {
    operacao: 'excluir',
    id,
    idBase: originalDaSerie(agendamento),
    data,
    inicio,
    duracao,
    frequencia: replica?.frequencia ?? FrequenciaAgendamento.Semanal,
    automatico: replica?.automatico ?? false,
  };
}

/** By day and start; what lacks one of them comes first. */
export function ordenarAlteracoes<T extends Pick<AlteracaoReplica, 'data' | 'inicio'>>(
  alteracoes: readonly T[],
): T[] {
  const chave = ({ data, inicio }: T) => (data && inicio ? data + inicio : '');
  return [...alteracoes].sort(
    (a, b) => Number(chave(a) > chave(b)) || -Number(chave(a) < chave(b)),
  );
}

type MesmoHorario = Partial<Pick<Agendamento, 'agendas' | 'servicos'>>;

/** The same is done by the same. */
export function mesmoAtendimento(a: MesmoHorario, b: MesmoHorario): boolean {
  const chave = ({ agendas, servicos }: MesmoHorario) =>
    JSON.stringify([[...(agendas ?? [])].sort(), [...(servicos ?? [])].sort()]);
  return chave(a) === chave(b);
}

/** A client's bookings count as repetitions of each other when, besides, one package pays for them, or none. */
export const mesmoPacote = (
  a: Pick<Agendamento, 'pacote'>,
  b: Pick<Agendamento, 'pacote'>,
): boolean => (a.pacote || null) === (b.pacote || null);

export function criarReplica(alteracao: AlteracaoReplica, base: Agendamento) {
  const { frequencia, automatico } = alteracao;
  const original = originalDaSerie(base);
  return repetirAgendamento(base, alteracao, { original, frequencia, automatico });
}

/** A booking that is repeated for the first time becomes the first one of its series, by the last change. */
export function replicasDasBases(
  alteracoes: readonly AlteracaoReplica[],
  bases: Record<string, Agendamento>,
): Record<string, ReplicaAgendamento> {
  // Who moves a booking copies it to another day and deletes it.
  const excluidos = alteracoes.filter(({ operacao }) => operacao === 'excluir').map(({ id }) => id);
  return Object.fromEntries(
    alteracoes
      .filter(
        ({ operacao, idBase }) =>
          operacao === 'adicionar' && !bases[idBase]?.replica && !excluidos.includes(idBase),
      )
      .map(({ idBase, frequencia }) => [
        idBase,
        { original: idBase, frequencia, automatico: false },
      ]),
  );
}
