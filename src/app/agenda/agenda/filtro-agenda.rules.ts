/*
 * Turns the raw values of a form into one flat filter and tells whether it is enough to search
 * with. Choices are first reduced to their plain values, then the kind of list decides which other
 * field has to be filled.
 */
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';

/** What the agenda can list. */
export const tiposFiltro: Opcao<string>[] = [
  { valor: 'data', label: 'Data' },
  { valor: 'novasMensagens', label: 'Novas Mensagens' },
  { valor: 'maisRecentes', label: 'Mais Recentes' },
  { valor: 'alteracoesClientes', label: 'Feitos p/ clientes' },
  { valor: 'proximosAgendamentos', label: 'Próximos Registros' },
  { valor: 'cliente', label: 'Cliente' },
];

export interface Filtro {
  tipoFiltro: string | null;
  estabelecimento: string | null;
  /** True for all. */
  agenda: string | true | null;
  /** "yyyy-MM-dd" */
  data: string | null;
  /** The client's id. */
  cliente: string | null;
  /**
   * False as well while no agenda is chosen, even if the kind is 'data'.
   */
  tipoData: boolean;
  tipoCliente: boolean;
  /** Nothing is missing to look for rows. */
  completo: boolean;
}

/** The form's values, in which choices may be options. */
export function montarFiltro(
  estabelecimento: string | null,
  valores: Record<'tipoFiltro' | 'agenda' | 'data' | 'cliente', unknown>,
): Filtro {
  const tipoFiltro = converterOptionValor(valores.tipoFiltro) as string | null;
  const agenda = converterOptionValor(valores.agenda) as string | true | null;
  const cliente = converterOptionValor(valores.cliente) as string | null;
  const data = (valores.data || null) as string | null;
  // Only 'data' and 'cliente' depend on a field of their own; otherwise this is true, so
  // 'maisRecentes' is complete with data null once establishment and agenda are there.
  const escolhido = tipoFiltro === 'data' ? data : tipoFiltro === 'cliente' ? cliente : true;
  return {
    tipoFiltro,
    estabelecimento,
    agenda,
    data,
    cliente,
    tipoData: !!agenda && tipoFiltro === 'data',
    tipoCliente: !!agenda && tipoFiltro === 'cliente',
    completo: !!estabelecimento && !!agenda && !!escolhido,
  };
}
