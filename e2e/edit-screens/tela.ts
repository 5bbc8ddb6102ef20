/** An edit screen with a stored record, and one change made to it. */
export interface Tela {
  caminho: string;
  /** Below the establishment, unless it begins with "/"; empty for the establishment's own. */
  documento: string;
  registro: Record<string, unknown>;
  /** Label of a text field, and what is typed into it. */
  campo: string;
  texto: string;
  /** All that the save may write; undefined for what it takes away. */
  grava: Record<string, unknown>;
  /** What a person reads whom the establishment no longer knows. */
  recusa?: string;
  /** Instead, the screen offers him no "Salvar" any more. */
  semSalvar?: true;
  /** Only for the platform's administrators. */
  plataforma?: true;
}
