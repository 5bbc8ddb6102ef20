import type { ValidatorFn } from '@angular/forms';
import type { InformativoServico } from '../core/establishment/servico.model';
import type { RespostaInformativo } from './agendamento.model';

/** Several services may ask the same. */
export function informativosUnicos(
  informativos: readonly InformativoServico[] | null | undefined,
): InformativoServico[] {
  const vistos = new Set<string>();
  return (informativos ?? []).filter(({ id }) => !vistos.has(id) && vistos.add(id));
}

export function responderInformativo(
  { id, titulo, tipo, mostrarJuntoLabelServico }: InformativoServico,
  valor: unknown,
): RespostaInformativo {
  return { id, titulo, ...(tipo && { tipo }), mostrar: !!mostrarJuntoLabelServico, valor };
}

export const exigeResposta = ({ campoPreenchimento, obrigatorio }: InformativoServico): boolean =>
  !!campoPreenchimento && !!obrigatorio;

/** For the control that holds the answers: names every field that still has to be filled. */
export function validarInformativosObrigatorios(
  informativos: readonly InformativoServico[],
): ValidatorFn {
  const obrigatorios = informativosUnicos(informativos).filter(exigeResposta);
  return ({ value }) => {
    const respostas = (value ?? []) as RespostaInformativo[];
    const mensagem = obrigatorios
      .filter(({ id }) => !respostas.find((resposta) => resposta.id === id)?.valor)
      .map(({ titulo }) => `Preencha o campo obrigatório: '${titulo}'`)
      .join('\n');
    return mensagem ? { customizado: { mensagem } } : null;
  };
}
