import type { InformativoServico, RespostaInformativo } from '../core/establishment/servico.model';
import { timestampToDate } from '../core/format/timestamps';
import { iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import type { Agendamento } from './agendamento.model';
import type { ServicoEscolhido } from './horario.model';

/** Of an answer that is a moment; a day alone is a text. */
export const TIPO_MOMENTO = 'datahora';

/** Several services may ask the same. */
export function informativosUnicos(
  informativos: readonly InformativoServico[] | null | undefined,
): InformativoServico[] {
  const vistos = new Set<string>();
  return (informativos ?? []).filter(({ id }) => !vistos.has(id) && vistos.add(id));
}

/** What the chosen services ask and tell; null for nothing. */
export function informativosDosServicos(
  servicos: readonly ServicoEscolhido[] | null | undefined,
): InformativoServico[] | null {
  const informativos = informativosUnicos(
    (servicos ?? []).flatMap(({ extras }) => extras?.informativos ?? []),
  );
  return informativos.length ? informativos : null;
}

export function responderInformativo(
  { id, titulo, tipo, mostrarJuntoLabelServico }: InformativoServico,
  dado: unknown,
): RespostaInformativo {
  const valor = tipo === TIPO_MOMENTO ? (timestampToDate(dado) ?? dado) : dado;
  return { id, titulo, ...(tipo && { tipo }), mostrar: !!mostrarJuntoLabelServico, valor };
}

export const exigeResposta = ({ campoPreenchimento, obrigatorio }: InformativoServico): boolean =>
  !!campoPreenchimento && !!obrigatorio;

/** Long and short texts are one kind. */
const tipoResposta = (tipo: string | null | undefined) =>
  !tipo || tipo.startsWith('texto') ? 'texto' : tipo;

/** Not once the question has become one of another kind: then its field looks empty. */
export const respondeAoTipo = (
  resposta: RespostaInformativo,
  pergunta: InformativoServico,
): boolean => tipoResposta(resposta.tipo) === tipoResposta(pergunta.tipo);

/**
 * For the control that holds the answers: names every field that still has to be filled.
 *
 * @param guardadas of a stored record, which can be saved with what was asked in its time
 */
export function validarInformativosObrigatorios(
  informativos: readonly InformativoServico[],
  guardadas?: readonly RespostaInformativo[] | null,
) {
  const obrigatorios = informativosUnicos(informativos).filter(exigeResposta);
  return ({ value }: { value: unknown }) => {
    const respostas = (value ?? []) as RespostaInformativo[];
    const respondida = (pergunta: InformativoServico) => {
      const resposta = respostas.find(({ id }) => id === pergunta.id);
      if (!resposta?.valor) return false;
      return (
        respondeAoTipo(resposta, pergunta) || !!guardadas?.some((uma) => iguais(uma, resposta))
      );
    };
    const mensagem = obrigatorios
      .filter((pergunta) => !respondida(pergunta))
      .map(({ titulo }) => `Preencha o campo obrigatório: '${titulo}'`)
      .join('\n');
    return mensagem ? { customizado: { mensagem } } : null;
  };
}

/** The answers that the client's file already holds. */
export function respostasDoCliente(
  informativos: readonly InformativoServico[] | null | undefined,
  cliente: object | null | undefined,
): RespostaInformativo[] {
  return (informativos ?? []).flatMap((informativo) => {
    const valor = informativo.campoCliente && lerCaminho(cliente, informativo.campoCliente);
    return isNull(valor) ? [] : [responderInformativo(informativo, valor)];
  });
}

/** The known answers first; what the customer has answered stays. */
export function juntarRespostas(
  conhecidas: RespostaInformativo[],
  dadas: readonly RespostaInformativo[] | null | undefined,
): RespostaInformativo[] {
  const dada = (id: string) => dadas?.find((uma) => uma.id === id && !isNull(uma.valor));
  return [
    ...conhecidas.map((uma) => dada(uma.id) ?? uma),
    ...(dadas ?? []).filter(({ id }) => !conhecidas.some((uma) => uma.id === id)),
  ];
}

/** The answers of the form, and those of the stored record to questions that nobody asks any more, in their old order. */
export function comRespostasGuardadas(
  dadas: RespostaInformativo[] | null | undefined,
  guardadas: readonly RespostaInformativo[] | null | undefined,
  informativos: readonly InformativoServico[] | null | undefined,
): RespostaInformativo[] | null {
  const conhecidas = new Set([...(informativos ?? []), ...(dadas ?? [])].map(({ id }) => id));
  const mantidas = (guardadas ?? []).filter(({ id }) => !conhecidas.has(id));
  if (!mantidas.length) return dadas ?? null;
  const lugares = new Map(guardadas!.map(({ id }, lugar) => [id, lugar]));
  const lugar = ({ id }: RespostaInformativo) => lugares.get(id) ?? lugares.size;
  return [...(dadas ?? []), ...mantidas].sort((uma, outra) => lugar(uma) - lugar(outra));
}

/** Asked about a dependent, they say nothing about the client. */
export const respostasDoTitular = ({
  informativos,
  extras,
}: Partial<Pick<Agendamento, 'informativos' | 'extras'>>): RespostaInformativo[] | null =>
  (!extras?.nomePessoa && informativos) || null;

/** Somebody else was chosen: the answers about the person before go with him, or they would end up in the other's file. */
export const semRespostasDaPessoa = (
  informativos: readonly InformativoServico[] | null | undefined,
  dadas: readonly RespostaInformativo[] | null | undefined,
): RespostaInformativo[] =>
  (dadas ?? []).filter(({ id }) => !informativos?.some((um) => um.id === id && um.campoCliente));

const lerCaminho = (registro: unknown, caminho: string): unknown =>
  caminho
    .split('.')
    .reduce((valor, campo) => (valor as Record<string, unknown> | null)?.[campo], registro);
