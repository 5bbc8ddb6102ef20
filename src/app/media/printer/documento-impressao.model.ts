/** What is to be printed: sections, with a blank line between them. */
export type DocumentoImpressao = SecaoImpressao[];
export type SecaoImpressao = ItemImpressao[];

export interface ItemImpressao {
  tipo: 'imagem' | 'titulo' | 'cabecalho' | 'info' | 'linha';
  /** A text, or the picture as the printer's plug-in takes it; a separator ("linha") needs none. */
  valor?: string | number | null;
  /** Stands before the value of an "info". */
  label?: string | null;
}

export type FonteImpressao = 'grande' | 'media' | 'pequena';

/** What the printer does for one line. */
export type LinhaImpressa =
  | { tipo: 'texto'; texto: string; alinhamento: 'esquerda' | 'centro'; fonte: FonteImpressao }
  | { tipo: 'imagem'; imagem: string; alinhamento: 'centro'; largura: number }
  | { tipo: 'separador' }
  | { tipo: 'vazia' };
