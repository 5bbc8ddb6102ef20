import type { Arquivo } from '../files/arquivo.model';
import type { Imagem } from '../files/imagem.model';

export const TipoConteudo = {
  HTML: 'texto',
  IMAGEM: 'imagem',
  YOUTUBE: 'youtube',
} as const;
export type TipoConteudo = (typeof TipoConteudo)[keyof typeof TipoConteudo];

/** One block of a page that its owner writes. */
export interface BlocoConteudo {
  tipo: TipoConteudo;
  /** Position in the page, from 0; also the block's key. */
  index: number;
  html?: string | null;
  /** The plain text from which `html` was made. */
  texto?: string | null;
  imagem?: Imagem | Arquivo | null;
  /** Address of a video. */
  url?: string | null;
}

/** The blocks by their position. */
export type Conteudo = Record<string, BlocoConteudo>;
