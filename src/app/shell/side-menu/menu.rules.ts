/** What the menu depends on. Null until it has been read. */
export interface VisaoMenu {
  /** Id of the current establishment. */
  estabelecimento?: string | null;
  /** The establishment is listed and reachable. */
  ativo?: boolean | null;
  /** The establishment that the running app belongs to. */
  estabelecimentoAplicativo?: string | null;
  /** The user pinned the open app to an establishment. */
  tarvo?: boolean | null;
  /** The establishment's own word for "Meus Horários". */
  labelBtnMeusHorarios?: string | null;
  logado?: boolean | null;

  administradorGeral?: boolean | null;
  administradorEstabelecimento?: boolean | null;
  profissionalEstabelecimento?: boolean | null;

  agendamentos?: boolean | null;
  restaurantes?: boolean | null;
  comandas?: boolean | null;
  meusPets?: boolean | null;
  financeiroEnvioComprovantes?: boolean | null;

  entradasSaidaProfissional?: boolean | null;
  financeiroValidarComprovantes?: boolean | null;
  notificacoesPodeVisualizarRelatorio?: boolean | null;
  restaurantesPodeEditarConfiguracoes?: boolean | null;
  extratoPgtoAgendas?: boolean | null;
}

export interface EntradaMenu {
  texto: string;
  icone: string;
  /** Without one, the entry leaves the pinned establishment. */
  caminho?: string;
  nivel?: number;
}

type Opcional = EntradaMenu | false | null | undefined;

/** The entries in groups: the establishment's pages, the person's and the platform's, the rest. */
export function entradasMenu(visao: VisaoMenu): EntradaMenu[][] {
  const { logado, administradorGeral } = visao;
  return [
    [entrada('Início', 'home', '/', 1), ...paginasEstabelecimento(visao)],
    [
      logado && entrada('Configurações / Perfil', 'person', '/cadastro', 2),
      logado === false && entrada('Login', 'log-in', '/cadastro/login', 2),
      administradorGeral &&
        !visao.estabelecimentoAplicativo &&
        entrada('Estabelecimentos', 'business', '/admin/e', 2),
      administradorGeral && entrada('Configurações Tarvo', 'settings', '/admin/configuracoes', 2),
    ],
    [
      visao.tarvo && entrada('Outros Estabelecimentos', 'apps'),
      entrada('Sobre o Aplicativo', 'information-circle', '/sobre-aplicativo', 2),
      logado && entrada('Sair / Deslogar', 'log-out', '/cadastro/sair', 2),
    ],
  ].map((grupo: Opcional[]) => grupo.filter((opcional) => !!opcional));
}

function paginasEstabelecimento(visao: VisaoMenu): Opcional[] {
  const { estabelecimento, ativo, agendamentos, restaurantes } = visao;
  if (!estabelecimento) return [];

  const e = `/e/${estabelecimento}`;
  // In the open app the directory and the establishment's home stay below.
  const nivel = visao.estabelecimentoAplicativo ? 2 : 3;
  const administrador = visao.administradorEstabelecimento;
  const configurar = entrada('Estabelecimento', 'storefront', `/admin/e/${estabelecimento}`, nivel);
  // A new establishment is set up before it is switched on.
  if (!ativo) return [ativo === false && administrador && configurar];

  const daEquipe = administrador || visao.profissionalEstabelecimento;

  const equipe: Opcional[] = [
    agendamentos && entrada('Agenda', 'calendar', `${e}/a/agenda`, nivel),
    agendamentos && entrada('Grid Agendas', 'grid', `${e}/a/agenda/grid-agendas`, nivel),
    agendamentos && entrada('Agenda (modo Cliente)', 'add', `${e}/a/agende-agora`, nivel),
    restaurantes && entrada('Gestão de Pedidos', 'receipt', `${e}/r/gestao`),
    visao.comandas && entrada('Gestão de Comandas', 'clipboard', `${e}/comandas`),
    visao.entradasSaidaProfissional &&
      entrada('Entradas e Saídas', 'cash', `${e}/financeiro/lancamentos`, nivel),
    visao.financeiroEnvioComprovantes &&
      visao.financeiroValidarComprovantes &&
      entrada('Validar Comprovantes', 'checkmark-done', `${e}/financeiro/comprovantes`, nivel),
    entrada('Clientes', 'people', `${e}/clientes`, nivel),
    visao.meusPets && entrada('Pets', 'paw', `${e}/pets`, nivel),
    entrada('Relatório Mensal', 'bar-chart', `${e}/relatorios/mensal`, nivel),
  ];
  const meusHorarios =
    agendamentos &&
    entrada(
      visao.labelBtnMeusHorarios || 'Meus Horários',
      'calendar',
      `${e}/a/meus-horarios`,
      nivel,
    );
  const podeConfigurar =
    administrador || (restaurantes && visao.restaurantesPodeEditarConfiguracoes);

  return [
    ...(daEquipe ? equipe : [meusHorarios]),
    visao.notificacoesPodeVisualizarRelatorio &&
      entrada('Relatório Notificações', 'notifications', `${e}/relatorios/notificacoes`, nivel),
    visao.extratoPgtoAgendas &&
      entrada('Pgto Agendas', 'wallet', `${e}/relatorios/extrato/pgto/agendas`, nivel),
    podeConfigurar && configurar,
  ];
}

const entrada = (texto: string, icone: string, caminho?: string, nivel?: number): EntradaMenu => ({
  texto,
  icone: `${icone}-outline`,
  caminho,
  nivel,
});

/** Screens that need the whole width: beside them the menu never stays open. */
const TELAS_FULL = [
  /^\/localizacao$/,
  /^\/manutencao$/,
  /\/e\/[^/]+\/(a\/agenda\/grid-agendas|r\/gestao|comandas|relatorios\/)/,
];

export const menuAoLado = (tela: string): boolean => !TELAS_FULL.some((full) => full.test(tela));
