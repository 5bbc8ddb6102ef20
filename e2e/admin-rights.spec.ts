/*
 * Checks who may open which address of the administration. TELAS groups the addresses by the right
 * they need, and PESSOAS tells which groups each kind of person enters. There is one test for each
 * person: it creates them, stores their rights, signs them in and asks for every address of every
 * group. A permitted address must stay open with a way back; any other must lead out of the
 * administration. A screen added to a group is thereby tried with everybody.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import { criarPessoa, semear } from './dados';
import { entrarComTelefone } from './entrar-com-telefone';
import { test } from './journey';

const E = id('barbearia');

/** Every address below "/admin/e", by who may enter; ids of records are made up. */
const TELAS = {
  plataforma: [
    '/admin/e',
    '/admin/e/adicionar',
    ...[
      ...['aplicativo', 'pagamento', 'administradores/adicionar', 'administradores/x'],
      ...['creditoNotificacoes/adicionar', 'creditoNotificacoes/x', 'a/agendas/adicionar'],
    ].map((tela) => `/admin/e/${E}/${tela}`),
  ],
  administrador: [
    ...['editar', 'sobre', 'faturas', 'faturas/pagamento', 'recibos', 'termos-servicos'],
    ...['profissionais/x', 'configuracaoNotificacoes/x', 'feriados/2030-01-01', 'fidelizacao'],
    ...['a', 'a/agendas/x', 'a/servicos/x', 'a/servicos/x/especializacao', 'a/etapas-servicos/x'],
    ...['a/informativos-servicos/x', 'a/horarios-atendimento/x', 'a/modelos-prontuario/x'],
    ...['l/categorias/x', 'l/formasPagamento/x'],
  ].map((tela) => `/admin/e/${E}/${tela}`),
  cardapio: ['r/configuracoes', 'impressora'].map((tela) => `/admin/e/${E}/${tela}`),
  equipe: [`/admin/e/${E}`],
};
/**
 * Derived from the keys of TELAS, so that a misspelt group in PESSOAS does not compile.
 */
type Quem = keyof typeof TELAS;

/**
 * Takes the permissions now and the person later, because the id is known only once criarPessoa
 * has run. The result is the records to store, by path.
 */
const profissional = (permissoes: string[]) => (usuario: string) => ({
  [`/estabelecimentos/${E}/profissionais/${usuario}`]: { usuario, permissoes },
});
/**
 * The establishment is a parameter so that somebody can administer another one and still be kept
 * out of this one.
 */
const administrador = (estabelecimento: string) => (usuario: string) => ({
  [`/estabelecimentos/${estabelecimento}/administradores/${usuario}`]: { usuario },
});

/**
 * The groups do not include one another: an administrator has "equipe" and "cardapio" listed as
 * well. An empty list means that every address must be refused.
 */
const PESSOAS: [
  quem: string,
  telefone: string,
  papel: (usuario: string) => Record<string, Record<string, unknown>>,
  entra: Quem[],
][] = [
  ['a customer', '51988000011', () => ({}), []],
  ['a professional', '51988000012', profissional([]), ['equipe']],
  [
    'a professional who keeps the menu',
    '51988000013',
    profissional([PermissoesProfissional.restaurantesPodeEditarConfiguracoes]),
    ['equipe', 'cardapio'],
  ],
  ['an administrator', '51988000014', administrador(E), ['equipe', 'cardapio', 'administrador']],
  ['an administrator elsewhere', '51988000015', administrador(id('clinica')), []],
  [
    "the platform's administrator",
    '51988000016',
    (usuario) => ({ [`/permissoes/${usuario}`]: { usuario, administradorGeral: true } }),
    ['equipe', 'cardapio', 'administrador', 'plataforma'],
  ],
];

for (const [quem, telefone, papel, entra] of PESSOAS) {
  test(`${quem} enters only what is theirs of the administration`, async ({ page }) => {
    const usuario = await criarPessoa(page, telefone, 'Teste');
    // Rights are stored before signing in, so that the session begins with them.
    await semear(page, papel(usuario));
    await page.goto('/cadastro/login');
    await entrarComTelefone(page, telefone);
    await expect(page).not.toHaveURL(/login/);
    for (const [grupo, enderecos] of Object.entries(TELAS)) {
      for (const endereco of enderecos) {
        await pedir(page, endereco);
        if (entra.includes(grupo as Quem)) {
          await expect(page.getByRole('button', { name: 'Voltar' }).last()).toBeVisible();
          await expect(page).toHaveURL(endereco);
        } else {
          // Until the loading bar is gone the decision may be pending, with the address still the
          // one asked for.
          await expect(page.getByRole('progressbar', { name: 'Carregando' })).toBeHidden();
          await expect(page).not.toHaveURL(/\/admin/);
        }
      }
    }
  });
}

/** Until the app has opened its home, and begun to ask whether this person may go on from there. */
async function pedir(page: Page, endereco: string): Promise<void> {
  // The wait is set up before the navigation, or the message could pass unheard. The colon and the
  // comma make the address match as a whole: ": /admin/e," is not found in a message about
  // /admin/e/adicionar.
  const pedido = page.waitForEvent('console', (linha) => linha.text().includes(`: ${endereco},`));
  // The first visit of its staff binds the app to the establishment, which starts it again at any moment.
  await expect(() => page.goto(endereco, { waitUntil: 'commit' })).toPass();
  await pedido;
  // A bar that has not appeared yet counts as hidden too, so the loading gets a moment to begin
  // before the caller looks.
  await page.waitForTimeout(100);
}
