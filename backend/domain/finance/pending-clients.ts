import { SituacoesPagamento, TipoLancamento } from '../../../src/app/core/enums/financeiro';
import type { Route } from '../../wire/rest';
import type { Condition, Data } from '../../types';
import { staffProfile } from '../rights';

export const routes: Route[] = [
  {
    // The clients who owe for past visits or entries; the staff sees them marked.
    method: 'GET',
    path: '/financeiro/clientes/pendentes/:e/:token',
    answer({ path: { e }, db, session }) {
      staffProfile(e, { db, session });
      const now = new Date();
      const open: Condition[] = [
        ['situacaoPagamento', '==', SituacoesPagamento.Pendente],
        ['valor', '>', 0],
      ];
      const path = `/estabelecimentos/${e}`;
      const clients = [
        ...db
          .list<Data>(
            `${path}/agendamentos`,
            ...open,
            ['cobrado', '==', true],
            ['dataHoraInicio', '<=', now],
          )
          .map(({ usuario }) => usuario),
        ...db
          .list<Data>(
            `${path}/lancamentos`,
            ...open,
            ['tipo', 'in', [TipoLancamento.Entrada, TipoLancamento.Pacote]],
            ['dataLancamento', '<=', now],
          )
          .map(({ cliente }) => cliente),
      ];
      return Object.fromEntries(clients.filter(Boolean).map((id) => [id, true]));
    },
  },
];
