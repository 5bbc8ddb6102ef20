/*
 * Answers the entries of a period as rows of a report. Rights are settled first, then each entry
 * passes a chain of checks that drop it early: the period, what the reader may see, and the
 * filters that were asked for, where one that was not given lets everything through. What is left
 * gets its names through one shared Names and is sorted by time at the end.
 */
import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import { arredondarReais } from '../../../src/app/core/format/money';
import type { LinhaRelatorioLancamentos } from '../../../src/app/reports/relatorios.model';
import type { Route } from '../../wire/rest';
import { withLedger } from '../finance/ledger';
import { isPending } from '../finance/records';
import { Pace } from '../pace';
import { sortByMoment } from '../lists';
import { Names } from './names';
import { maySeeAgenda, questionOf, reportReader } from './question';

const { Pendente } = SituacoesPagamento;

export const routes: Route[] = [
  {
    method: 'POST',
    path: '/financeiro/mensal/lancamentos/:e/:token',
    answer({ path: { e }, body, db, session }) {
      const maySee = maySeeAgenda(reportReader(e, { db, session }));
      const { first, last, agenda, cliente, situacaoPagamento, tipoLancamento, categorias } =
        questionOf(body);
      return withLedger(e, db, async ({ accounts, clock }) => {
        const names = new Names(e, db);
        const rows: LinhaRelatorioLancamentos[] = [];
        const pace = new Pace();
        await pace.each(accounts.around('entries', first, last), (entry) => {
          const { id, data, agendaDestino, agendas = [], descricao, categorias: own = [] } = entry;
          // The defaults are set before the filters run, so an entry without a tipo is found as
          // Entrada and one without a situation as Pendente.
          const { tipo = TipoLancamento.Entrada, situacaoPagamento: situation = Pendente } = entry;
          // Dates are compared as text, and both the first and the last day belong to the period.
          if (!data || data < first || data > last) return;
          // Without an agenda of its own it belongs to those of the bookings that it pays.
          const its = agendaDestino ? [agendaDestino] : agendas;
          // One visible agenda is enough, so an entry of a and b is shown to a member of a. An
          // entry with no agenda at all depends on maySee(null).
          if (!(its.length ? its.some(maySee) : maySee(null))) return;
          // Whoever asks for an agenda must be allowed to see that very one; seeing the entry
          // through another of its agendas is not enough.
          if (agenda && !(its.includes(agenda) && maySee(agenda))) return;
          if (cliente && entry.cliente !== cliente) return;
          if (situacaoPagamento && situation !== situacaoPagamento) return;
          if (tipoLancamento && tipo !== tipoLancamento) return;
          if (categorias && !categorias.some((id) => own.includes(id))) return;
          // A valorPago of 0 is kept, as only a missing one falls back to valor.
          rows.push({
            id,
            tipo,
            descricao,
            dataLancamento: clock.time(entry.dataLancamento),
            categorias: names.list('categoriasLancamentos', own),
            nmAgenda: names.of('agenda', agendaDestino),
            nmCliente: names.of('clientes', entry.cliente),
            valor: arredondarReais(entry.valorPago ?? entry.valor ?? 0),
            situacaoPagamento: situation,
            dataSituacaoPagamento: isPending(entry)
              ? null
              : clock.time(entry.dataSituacaoPagamento),
          });
        });
        return sortByMoment(rows, ({ dataLancamento }) => dataLancamento ?? '', pace);
      });
    },
  },
];
