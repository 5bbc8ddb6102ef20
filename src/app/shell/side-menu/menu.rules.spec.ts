/*
 * Pins down which entries entradasMenu offers to whom, how deep their pages lie and beside which
 * screens menuAoLado lets the menu stay. All of it works on plain values, without Angular.
 */
import { entradasMenu, menuAoLado, type VisaoMenu } from './menu.rules';

/**
 * The features of an establishment, as opposed to the rights of a person below.
 */
const FUNCOES = {
  agendamentos: true,
  restaurantes: true,
  comandas: true,
  meusPets: true,
  financeiroEnvioComprovantes: true,
};
/**
 * A signed-in customer of an active establishment. Cases that spread it change single fields
 * afterwards, so ativo: false has to come after it.
 */
const LOJA: VisaoMenu = { estabelecimento: 'x', ativo: true, logado: true };
/**
 * The right to edit the restaurant's settings is left out: an administrator gets Estabelecimento
 * without it.
 */
const PERMISSOES = {
  entradasSaidaProfissional: true,
  financeiroValidarComprovantes: true,
  notificacoesPodeVisualizarRelatorio: true,
  extratoPgtoAgendas: true,
};
/**
 * The end of the list for everybody signed in who doesn't administer the platform.
 */
const CONTA = 'Configurações / Perfil; Sobre o Aplicativo; Sair / Deslogar';

/**
 * Joins the groups into one line, so the cases check texts and order but not where a group ends.
 */
const textos = (visao: VisaoMenu) =>
  entradasMenu(visao)
    .flat()
    .map(({ texto }) => texto)
    .join('; ');

// The first two cases differ on purpose: Login needs logado to be false, and while it is undefined
// neither Login nor the account entries appear.
it.each<[string, VisaoMenu, string]>([
  ['nothing is known yet', {}, 'Início; Sobre o Aplicativo'],
  ['a visitor', { logado: false }, 'Início; Login; Sobre o Aplicativo'],
  [
    'a customer, in the words of the establishment',
    { ...LOJA, agendamentos: true, labelBtnMeusHorarios: 'Minhas aulas' },
    `Início; Minhas aulas; ${CONTA}`,
  ],
  [
    'a member of the staff without permissions',
    { ...LOJA, agendamentos: true, profissionalEstabelecimento: true },
    `Início; Agenda; Grid Agendas; Agenda (modo Cliente); Clientes; Relatório Mensal; ${CONTA}`,
  ],
  [
    'an administrator of an establishment that uses everything',
    { ...LOJA, ...FUNCOES, ...PERMISSOES, administradorEstabelecimento: true },
    'Início; Agenda; Grid Agendas; Agenda (modo Cliente); Gestão de Pedidos; Gestão de Comandas; ' +
      'Entradas e Saídas; Validar Comprovantes; Clientes; Pets; Relatório Mensal; ' +
      `Relatório Notificações; Pgto Agendas; Estabelecimento; ${CONTA}`,
  ],
  [
    'an administrator of an establishment that is switched off',
    { ...LOJA, ...FUNCOES, ativo: false, administradorEstabelecimento: true },
    `Início; Estabelecimento; ${CONTA}`,
  ],
  [
    'a member of the staff of one that is switched off',
    { ...LOJA, ...FUNCOES, ativo: false, profissionalEstabelecimento: true },
    `Início; ${CONTA}`,
  ],
  [
    'a platform administrator in the open app',
    { logado: true, administradorGeral: true },
    'Início; Configurações / Perfil; Estabelecimentos; Configurações Tarvo; Sobre o Aplicativo; Sair / Deslogar',
  ],
  [
    "a platform administrator in an establishment's own app, pinned",
    { logado: true, administradorGeral: true, estabelecimentoAplicativo: 'x', tarvo: true },
    'Início; Configurações / Perfil; Configurações Tarvo; Outros Estabelecimentos; Sobre o Aplicativo; Sair / Deslogar',
  ],
])('offers %s', (_quem, visao, entradas) => {
  expect(textos(visao)).toBe(entradas);
});

it("leaves the directory and the establishment's home below its pages", () => {
  // Takes the entry right after Início, which for this customer is Meus Horários.
  const nivel = (visao: VisaoMenu) => entradasMenu(visao)[0][1].nivel;
  const cliente = { ...LOJA, agendamentos: true };
  expect(nivel(cliente)).toBe(3);
  expect(nivel({ ...cliente, estabelecimentoAplicativo: 'x' })).toBe(2);
});

// The pattern for full-width screens has no end, so comandas/12 counts as comandas does. The plain
// agenda keeps the menu; only its grid needs the width.
it.each([
  ['/', true],
  ['/e/x/a/agenda', true],
  ['/e/x/financeiro/lancamentos', true],
  ['/manutencao', false],
  ['/e/x/a/agenda/grid-agendas', false],
  ['/e/x/r/gestao', false],
  ['/e/x/comandas/12', false],
  ['/e/x/relatorios/mensal', false],
])('%s leaves room for the menu: %s', (tela, aoLado) => {
  expect(menuAoLado(tela)).toBe(aoLado);
});
