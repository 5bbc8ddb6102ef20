import { comMudancas } from '../core/data/writes';
import type { Prontuario } from './prontuario.model';

type Texto = string | null | undefined;

const juntar = (...textos: Texto[]) => textos.filter(Boolean).join('\n');

/** The record as it is read, with all its texts in one. */
export function comTextoInteiro(prontuario: Prontuario): Prontuario {
  const { descricao, textos } = prontuario;
  return textos
    ? { ...prontuario, descricao: juntar(descricao, ...Object.values(textos)) }
    : prontuario;
}

export const semConteudo = (prontuario: Prontuario): boolean =>
  !comTextoInteiro(prontuario).descricao && !Object.keys(prontuario.imagens ?? {}).length;

/** What to write where the text of a record, as it was read, becomes another one. */
export function mudancasTexto(
  texto: Texto,
  { descricao, textos = {} }: Pick<Prontuario, 'descricao' | 'textos'>,
): Partial<Prontuario> {
  const ids = Object.keys(textos);
  if ((texto ?? '') === (descricao ?? '')) return {};
  if (!ids.length) return { descricao: texto };
  // A colleague's text may be there and not have come yet.
  return descricao === juntar(...Object.values(textos))
    ? { textos: comMudancas({ [ids[0]]: texto ?? '' }, ids) }
    : { descricao: texto, textos: comMudancas({}, ids) };
}
