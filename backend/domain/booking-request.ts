import type { Opcao } from '../../src/app/core/utils/opcao.model';
import type { ServicoEscolhido } from '../../src/app/scheduling/horario.model';
import type { PedidoAgendamento } from '../../src/app/scheduling/pedido-agendamento.rules';
import type { VisitaOferecida } from '../../src/app/scheduling/visita.rules';
import type { Data } from '../types';
import { ErroNegocio } from './call';
import * as read from './reading';

/** A customer's request. Where the call lacks something, or holds what the form never sends, it is null or empty. */
export interface BookingRequest extends PedidoAgendamento {
  servicos: ServicoEscolhido[];
  /** The visit that was on offer. */
  visita: Omit<VisitaOferecida, 'inicio'> & { termino: string };
  /** The price that the customer was shown, if any. */
  valorVisto: number | null;
  valorPago: number | null;
  informativos: { id: string; valor: unknown }[];
  termosServicos: { dataAceitacao: string; device: string; localizacao: string };
}

export function readRequest(params: Data): BookingRequest {
  const horario = record(params['horario']);
  const visita = record(horario['extras']);
  const { valor, valorPago, mostrarValor } = params;
  return {
    data: text(params['data']),
    horario: { valor: text(horario['valor']) },
    servicos: records(params['servicos']).map((one) => {
      const { agenda } = texts(record(one['extras']), 'agenda');
      return { ...option(text(one['valor'])), extras: agenda ? { agenda } : {} };
    }),
    pet: chosen(params['pet']),
    pacote: chosen(params['pacote']),
    extras: texts(record(params['extras']), 'nomePessoa'),
    visita: {
      agendas: list(visita['agendas']).map(text),
      termino: text(visita['termino']),
      etapas: records(visita['etapas']).map((one) =>
        texts(one, 'id', 'agenda', 'inicio', 'termino'),
      ),
    },
    valorVisto: mostrarValor === true && typeof valor === 'number' ? valor : null,
    valorPago: typeof valorPago === 'number' ? valorPago : null,
    informativos: answers(params['informativos']),
    termosServicos: texts(
      record(params['termosServicos']),
      ...(['dataAceitacao', 'device', 'localizacao'] as const),
    ),
  };
}

/** Their values are stored as they come, so nothing else may be among them. */
function answers(sent: unknown): BookingRequest['informativos'] {
  const given = records(sent).map(({ id, valor }) => ({ id: text(id), valor: valor ?? null }));
  const isList = Array.isArray(sent) || (sent ?? null) === null;
  if (!isList || !given.every(({ id, valor }) => id && isAnswer(valor))) {
    throw new ErroNegocio('Confira as suas respostas e tente novamente!');
  }
  return given;
}

/** More than anybody types: every list of the staff loads it. */
const LONGEST_ANSWER = 10_000;

/** A text, a number, or an address, which holds its parts and its place on the map as records. */
export function isAnswer(value: unknown, levels = 2): boolean {
  if (value === null || typeof value !== 'object') return String(value).length <= LONGEST_ANSWER;
  return (
    levels > 0 &&
    !Array.isArray(value) &&
    Object.entries(value).every(
      ([name, inner]) => /^[a-z]\w*$/i.test(name) && isAnswer(inner, levels - 1),
    )
  );
}

const text = (value: unknown): string => read.text(value) ?? '';

const texts = <K extends string>(from: Data, ...names: K[]) =>
  Object.fromEntries(names.map((name) => [name, text(from[name])])) as Record<K, string>;

const record = (value: unknown): Data =>
  value !== null && typeof value === 'object' && !Array.isArray(value) ? (value as Data) : {};

const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
const records = (value: unknown): Data[] => list(value).map(record);

const option = (valor: string): Opcao<string> => ({ valor, label: valor });

/** An option is sent whole. */
function chosen(sent: unknown): Opcao<string> | null {
  const valor = text(record(sent)['valor']);
  return valor ? option(valor) : null;
}
