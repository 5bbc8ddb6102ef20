/*
 * Writes an inactive operator establishment and, in its cash book, three monthly bills for each of
 * four demo shops. Dates are offsets from today, so the bills keep their age whenever the demo is
 * made. The operator holds the entries, and each one names the billed shop in its fatura field.
 */
import { Funcionalidades } from '../../src/app/core/enums/estabelecimento';
import { SituacoesPagamento, TipoLancamento } from '../../src/app/core/enums/financeiro';
import { addDays, clockOf } from '../domain/clock';
import type { Write } from '../types';

/** What the platform bills the demo's establishments: paid months, and one that is due, or overdue at the restaurant. */
export function demoInvoices(id: (key: string) => string): Write[] {
  const operator = `/estabelecimentos/${id('operadora')}`;
  const clock = clockOf(null);
  const bill = (shop: string, days: number, paid: boolean): Write => {
    const data = addDays(clock.today, days);
    const due = clock.moment(data, '23:59');
    // The key holds the offset, not the date, so the ids stay the same on another day.
    const key = id(`fatura ${shop} ${days}`);
    return {
      set: `${operator}/lancamentos/${key}`,
      value: {
        id: key,
        tipo: TipoLancamento.Entrada,
        descricao: `Mensalidade do aplicativo\n${clock.read(due, 'MM/yyyy')}`,
        valor: 89.9,
        dataLancamento: due,
        mes: clock.read(due, 'yyyy-MM'),
        data,
        situacaoPagamento: paid ? SituacoesPagamento.Pix : SituacoesPagamento.Pendente,
        ...(paid && { dataSituacaoPagamento: clock.moment(data, '09:30') }),
        fatura: { estabelecimento: id(shop), recorrente: true },
      },
    };
  };
  return [
    {
      set: operator,
      value: {
        id: id('operadora'),
        nome: 'Tarvo (faturas)',
        ativo: false,
        funcionalidades: [Funcionalidades.movrel],
      },
    },
    ...['barbearia', 'clinica', 'petshop', 'restaurante'].flatMap((shop) => {
      // The restaurant's bills fall at -64, -34 and -3 days, those of the others at -52, -22 and
      // 9.
      const due = shop === 'restaurante' ? -3 : 9;
      return [bill(shop, due - 61, true), bill(shop, due - 31, true), bill(shop, due, false)];
    }),
  ];
}
