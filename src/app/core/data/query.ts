import {
  limit,
  orderBy,
  query,
  where,
  type OrderByDirection,
  type Query,
  type WhereFilterOp,
} from 'firebase/firestore';

/** Narrows a query, or returns it unchanged: so a caller makes a condition optional. */
export type PassoConsulta = (consulta: Query) => Query;

/** A field may be a path into maps: "admin.ativo". */
export const onde =
  (campo: string, operador: WhereFilterOp, valor: unknown): PassoConsulta =>
  (consulta) =>
    query(consulta, where(campo, operador, valor));

export const ordenar =
  (campo: string, direcao: OrderByDirection = 'asc'): PassoConsulta =>
  (consulta) =>
    query(consulta, orderBy(campo, direcao));

export const limitar =
  (quantidade: number): PassoConsulta =>
  (consulta) =>
    query(consulta, limit(quantidade));
