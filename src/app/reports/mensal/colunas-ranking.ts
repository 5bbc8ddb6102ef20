/*
 * Builds the columns of the client ranking from what an establishment sells. Two small helpers
 * give the count and money columns the same look everywhere, and `GRUPOS` holds a ready column
 * group for each kind of sale. `colunasRanking` picks from these and puts the client in front.
 */
import type { ColDef, ColGroupDef } from 'ag-grid-community';
import type { ColunaGrade } from '../../core/display/utils-grade/utils-grade.component';
import type { LinhaRankingClientes } from '../relatorios.model';

type Grupo = 'agendamentos' | 'pacotes' | 'pedidos';

/**
 * A field such as "pacotes.qtPacotes" is a path: ag-Grid follows the dots into the nested object
 * of the row.
 */
const quantidade = (headerName: string, field: ColDef<LinhaRankingClientes>['field']) => ({
  headerName,
  field,
  type: 'inteiro',
  width: 132,
});
const total = (field: ColDef<LinhaRankingClientes>['field']) => ({
  headerName: 'Total',
  field,
  type: 'valor',
  width: 110,
});

/**
 * The order of the keys here is the order of the groups on the screen.
 */
const GRUPOS: Record<Grupo, ColGroupDef<LinhaRankingClientes>> = {
  agendamentos: {
    headerName: 'Agendamentos',
    children: [
      quantidade('Qtd. Agendamentos', 'agendamentos.qtAgendamentos'),
      quantidade('Qtd. Servicos', 'agendamentos.qtServicos'),
      total('agendamentos.vlTotal'),
    ],
  },
  pacotes: {
    headerName: 'Pacotes',
    children: [
      quantidade('Qtd. Pacotes', 'pacotes.qtPacotes'),
      quantidade('Qtd. Agendamentos', 'pacotes.qtAgendamentos'),
      quantidade('Qtd. Servicos', 'pacotes.qtServicos'),
      total('pacotes.vlTotal'),
    ],
  },
  pedidos: {
    headerName: 'Pedidos',
    children: [
      quantidade('Qtd. Pedidos', 'pedidos.qtPedidos'),
      quantidade('Qtd. Itens', 'pedidos.qtItens'),
      total('pedidos.vlTotal'),
    ],
  },
};

/** What the establishment sells; a total of its own only where it sums up several. */
export function colunasRanking(
  vende: Partial<Record<Grupo, boolean>>,
): ColunaGrade<LinhaRankingClientes>[] {
  // Goes through the keys of `GRUPOS`, not of `vende`, so the order stays the same however `vende`
  // was built; a missing kind counts as not sold. With pedidos alone there are two entries, client
  // and group; with pacotes too, the overall total makes four.
  const grupos = (Object.keys(GRUPOS) as Grupo[]).filter((grupo) => vende[grupo]);
  return [
    { headerName: 'Cliente', field: 'nmCliente', flex: 1, minWidth: 200 },
    ...grupos.map((grupo) => GRUPOS[grupo]),
    ...(grupos.length > 1 ? [total('vlTotal')] : []),
  ];
}
