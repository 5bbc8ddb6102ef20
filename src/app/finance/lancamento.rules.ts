import type { Editado } from '../core/data/record-service';
import { formatarData, type Regiao } from '../core/format/dates';
import type { Lancamento } from './lancamento.model';

/** The month and the day of an entry follow the moment for which it counts. */
export function datarLancamento<L extends Editado<Lancamento>>(lancamento: L, regiao: Regiao): L {
  const { dataLancamento } = lancamento;
  return dataLancamento
    ? {
        ...lancamento,
        mes: formatarData(dataLancamento, 'yyyy-MM', regiao),
        data: formatarData(dataLancamento, 'yyyy-MM-dd', regiao),
      }
    : lancamento;
}
