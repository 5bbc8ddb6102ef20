/** A client's health plan, in a collection below the client's file. */
export interface Convenio {
  id: string;
  nome: string;
  numeroCarteira?: string | null;
  /** Treatments that the plan has authorised. */
  numeroSessoesLiberadas?: number | null;
  /** "yyyy-MM-dd" */
  data?: string | null;
}
