import {
  limit,
  orderBy,
  query,
  where,
  type OrderByDirection,
  type Query,
  type QueryConstraint,
  type WhereFilterOp,
} from 'firebase/firestore';

/** The document store takes no more values in one condition. */
const MAIOR_LISTA = 30;

/** Narrows a query, or returns it unchanged: so a caller makes a condition optional. */
export interface PassoConsulta {
  (consulta: Query): Query;
  /** The same for conditions that say the same: equal queries share one stream. */
  readonly chave?: string;
}

/** A field may be a path into maps: "admin.ativo". */
export const onde = (campo: string, operador: WhereFilterOp, valor: unknown): PassoConsulta =>
  passo([campo, operador, valor], () => where(campo, operador, valor));

/** That the field has one of the values: a condition for each query that this takes. */
export const ondeUmDe = (campo: string, valores: readonly unknown[]): PassoConsulta[] =>
  Array.from({ length: Math.ceil(valores.length / MAIOR_LISTA) }, (_, i) =>
    onde(campo, 'in', valores.slice(i * MAIOR_LISTA, (i + 1) * MAIOR_LISTA)),
  );

export const ordenar = (campo: string, direcao: OrderByDirection = 'asc'): PassoConsulta =>
  passo([campo, direcao], () => orderBy(campo, direcao));

export const limitar = (quantidade: number): PassoConsulta =>
  passo([quantidade], () => limit(quantidade));

const passo = (partes: unknown[], criar: () => QueryConstraint): PassoConsulta =>
  Object.assign((consulta: Query) => query(consulta, criar()), {
    chave: JSON.stringify(partes, distinguir),
  });

/** In JSON a moment would be the same as its text, and a missing value the same as null. */
function distinguir(this: Record<string, unknown>, campo: string, valor: unknown): unknown {
  if (this[campo] instanceof Date) return { data: valor };
  return valor === undefined ? { falta: true } : valor;
}
