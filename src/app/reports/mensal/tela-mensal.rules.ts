/*
 * Works out the whole state of the monthly report form from what is chosen and what the person may
 * see, with no state of its own. The report is settled first, because the filters and groupings on
 * offer depend on it. The choices are then corrected against those offers, and both the
 * adjustments and the request come from the corrected set. The caller applies the adjustments and
 * asks again until there are none, while the request is already right in the first round.
 */
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import type { Opcao } from '../../core/utils/opcao.model';
import type { RelatorioMensal } from '../relatorios.model';

/** What the form holds, as plain values. */
export type Escolhas = Omit<RelatorioMensal, 'tipo' | 'agenda' | 'filtros' | 'atualizar'> & {
  tipo: string | null;
  /**
   * True means all agendas, null that nothing was chosen yet.
   */
  agenda: string | true | null;
  filtros: string[] | null;
};

/** What the person may see, and what there is to choose. */
export interface Contexto {
  /** Access to all that the establishment takes and spends. */
  relatorios: boolean;
  agendamentos: boolean;
  agendamentosContinuos: boolean;
  restaurantes: boolean;
  entradasSaidas: boolean;
  extratoAgendas: boolean;
  agendas: OpcaoAgenda[];
  /** "yyyy-MM" */
  meses: string[];
  /**
   * Preselected only if it is also in `meses`.
   */
  mesAtual: string | null;
}

export interface TelaMensal {
  relatorios: Opcao<string>[];
  filtros: Opcao<string>[];
  /** Only of the cash reports. */
  agrupamentos: Opcao<string>[];
  /** Where the form has to follow: what it holds is not offered any more, or something is to be chosen. */
  ajustes: Partial<Escolhas> | null;
  /** Null until all that was asked for is filled in. */
  pedido: RelatorioMensal | null;
}

/**
 * The order counts: the first report on offer is the one taken when none, or one no longer
 * offered, is chosen.
 */
const RELATORIOS: (Opcao<string> & { oferecido: (contexto: Contexto) => boolean })[] = [
  { valor: 'agendamentos', label: 'Agendamentos', oferecido: ({ agendamentos }) => agendamentos },
  {
    valor: 'agendamentos-continuos',
    label: 'Agend. Contínuos',
    oferecido: ({ agendamentosContinuos }) => agendamentosContinuos,
  },
  {
    valor: 'pedidos',
    label: 'Pedidos',
    oferecido: ({ relatorios, restaurantes }) => relatorios && restaurantes,
  },
  {
    valor: 'lancamentos',
    label: 'Entradas / Saídas',
    oferecido: ({ relatorios, entradasSaidas }) => relatorios && entradasSaidas,
  },
  {
    valor: 'ranking-clientes',
    label: 'Ranking de Clientes',
    oferecido: ({ relatorios }) => relatorios,
  },
  {
    valor: 'extrato-agendas',
    label: 'Extrato Agendas / Profissionais',
    oferecido: ({ extratoAgendas }) => extratoAgendas,
  },
  {
    valor: 'financeiro',
    label: 'Financeiro / Caixa',
    oferecido: ({ relatorios }) => relatorios,
  },
  {
    valor: 'visao-financeira',
    label: 'Financeiro / Caixa c/ Totalizadores',
    oferecido: ({ relatorios }) => relatorios,
  },
];

/**
 * Apart from the two time filters, each `valor` must be the name of a field of Escolhas, because
 * pedidoCompleto looks the entered value up by it.
 */
const FILTROS: Opcao<string>[] = [
  { valor: 'mensal', label: 'Mensal' },
  { valor: 'periodo', label: 'Período' },
  { valor: 'servico', label: 'Serviço' },
  { valor: 'produto', label: 'Produto' },
  { valor: 'cliente', label: 'Cliente' },
  { valor: 'situacaoPagamento', label: 'Situação Pagamento' },
  { valor: 'tipoLancamento', label: 'Tipo Lançamento' },
  { valor: 'categorias', label: 'Categorias' },
];
/**
 * Filters that a report does not offer. A report without an entry here, such as "financeiro", goes
 * without "tipoLancamento" and "categorias".
 */
const SEM_FILTROS: Record<string, string[]> = {
  pedidos: ['servico', 'tipoLancamento', 'categorias'],
  agendamentos: ['produto', 'tipoLancamento', 'categorias'],
  'extrato-agendas': ['produto', 'tipoLancamento', 'categorias'],
  lancamentos: ['servico', 'produto'],
};

/**
 * "cliente" has to stay last, since agrupamentosDe cuts it off by position.
 */
const AGRUPAMENTOS: Opcao<string>[] = [
  { valor: 'caixa', label: 'Data Pagamento (Caixa)' },
  { valor: 'lancamento', label: 'Data Lançamento (Agenda)' },
  { valor: 'cliente', label: 'Cliente' },
];

/** Everything that the page shows, requires and sends follows from what is chosen and who looks. */
export function telaMensal(escolhas: Escolhas, contexto: Contexto): TelaMensal {
  const relatorios = RELATORIOS.filter(({ oferecido }) => oferecido(contexto));
  // Null only when no report is offered at all, and then there is no request either.
  const tipo = oferecida(relatorios, escolhas.tipo) ?? relatorios[0]?.valor ?? null;
  const semFiltros = SEM_FILTROS[tipo ?? ''] ?? ['tipoLancamento', 'categorias'];
  const filtros = FILTROS.filter(({ valor }) => !semFiltros.includes(valor));
  const agrupamentos = agrupamentosDe(tipo);

  // The choices as they should be. Values of filters that are not offered stay in place, and a
  // month already chosen is kept. A grouping that is not offered becomes "caixa", but an empty one
  // becomes "lancamento" for visao-financeira.
  const certas: Escolhas = {
    ...escolhas,
    tipo,
    agenda: agendaCerta(escolhas.agenda, contexto.agendas),
    filtros: umTempo((escolhas.filtros ?? []).filter((filtro) => oferecida(filtros, filtro))),
    mes: escolhas.mes ?? (contexto.meses.includes(contexto.mesAtual!) ? contexto.mesAtual : null),
    agrupamento: agrupamentos.length
      ? (oferecida(agrupamentos, escolhas.agrupamento) ??
        (tipo === 'visao-financeira' && !escolhas.agrupamento ? 'lancamento' : 'caixa'))
      : escolhas.agrupamento,
  };
  // Compared as text because `filtros` is a new array on each call: by identity it would always
  // differ and the form would never come to rest. Null against ["mensal"] gives "null" and
  // "mensal", so that counts as a change.
  const ajustes = Object.entries(certas).filter(
    ([campo, valor]) => String(valor) !== String(escolhas[campo as keyof Escolhas]),
  );
  return {
    relatorios,
    filtros,
    agrupamentos,
    ajustes: ajustes.length ? Object.fromEntries(ajustes) : null,
    // As the form will be in a moment.
    pedido: pedidoCompleto(certas),
  };
}

function agrupamentosDe(tipo: string | null): Opcao<string>[] {
  if (tipo === 'visao-financeira') return AGRUPAMENTOS.slice(0, 2);
  return tipo === 'financeiro' ? AGRUPAMENTOS : [];
}

/** Without a choice all are meant, for those who may choose that. */
function agendaCerta(agenda: string | true | null, agendas: OpcaoAgenda[]): string | true | null {
  // With "all" on offer, null is left alone and only the request turns it into true. Otherwise the
  // first agenda is filled in, or null stays when there are none.
  const todas = agendas.some(({ valor }) => valor === true);
  return agenda === null && !todas ? (agendas[0]?.valor ?? null) : agenda;
}

/** Either a month or a period: what was chosen last stays. */
function umTempo(filtros: string[]): string[] {
  // Relies on later choices standing later in the list: ["mensal", "cliente", "periodo"] loses
  // "mensal" and becomes ["cliente", "periodo"]. With neither of the two, "mensal" is put in
  // front.
  const [anterior, ultimo] = filtros.filter(
    (filtro) => filtro === 'mensal' || filtro === 'periodo',
  );
  if (!anterior) return ['mensal', ...filtros];
  return ultimo ? filtros.filter((filtro) => filtro !== anterior) : filtros;
}

function pedidoCompleto({ tipo, agenda, filtros, ...campos }: Escolhas): RelatorioMensal | null {
  // Only chosen filters have to be filled in, and a period needs both its ends. An empty `cliente`
  // does no harm while "cliente" is not among the filters.
  const falta = filtros?.some((filtro) => {
    if (filtro === 'mensal') return !campos.mes;
    if (filtro === 'periodo') return !campos.periodo.inicio || !campos.periodo.termino;
    return !campos[filtro as 'cliente'];
  });
  if (!tipo || !filtros || falta) return null;
  return { tipo, agenda: agenda ?? true, filtros, ...campos, atualizar: false };
}

/**
 * Gives back the value itself or undefined, so it serves both as a test in a filter and as the
 * left side of `??`.
 */
const oferecida = (opcoes: Opcao<string>[], valor: string | null): string | undefined =>
  opcoes.find((opcao) => opcao.valor === valor)?.valor;
