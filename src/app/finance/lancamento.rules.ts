import { formatarData, type Regiao } from '../core/format/dates';
import type { Lancamento } from './lancamento.model';

/** A date of a record may be written as what it is; it is read back as a timestamp. */
export type Campos<T> = { [K in keyof T]?: T[K] | Date };

/** The month and the day of an entry follow the moment for which it counts. */
export function datarLancamento<L extends Campos<Lancamento>>(lancamento: L, regiao: Regiao): L {
  const { dataLancamento } = lancamento;
  return dataLancamento
    ? {
        ...lancamento,
        mes: formatarData(dataLancamento, 'yyyy-MM', regiao),
        data: formatarData(dataLancamento, 'yyyy-MM-dd', regiao),
      }
    : lancamento;
}
