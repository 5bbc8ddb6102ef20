/*
 * Covers the two directions of money in the barbershop: a client who pays a visit in two parts,
 * and an agenda that receives its share of one. Each test writes a visit that already took place,
 * signs in with the same phone and goes through the payment screens. What is settled must not be
 * open for payment again, which both tests check at their end.
 */
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { ler, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

const BARBEARIA = `/e/${id('barbearia')}`;
const DOCS = `/estabelecimentos/${id('barbearia')}`;
const RAFAEL = '51999000010';

/**
 * The same control may be a link or a button. The last match is used because Ionic can keep
 * earlier pages in the DOM.
 */
const botao = (page: Page, name: string | RegExp) =>
  page.getByRole('link', { name }).or(page.getByRole('button', { name })).last();
/**
 * The en-CA format gives year-month-day, as the records need. The time zone matters in the
 * evening: at 22:00 in São Paulo the UTC date is already the next day.
 */
const hoje = () =>
  new Intl.DateTimeFormat('en-CA', { timeZone: 'America/Sao_Paulo' }).format(new Date());

/** A visit of today that took place. */
const visita = (campos: Record<string, unknown>) => ({
  estabelecimento: id('barbearia'),
  data: hoje(),
  inicio: '00:10',
  termino: '00:20',
  situacao: 'Realizado',
  agendas: [id('agendaBruno')],
  ...campos,
});

test('a visit is paid in part, and the rest later', async ({ page }) => {
  // The fields passed to visita are spread last, so they would also replace its defaults.
  await semear(page, {
    [`${DOCS}/clientes/parcial`]: { id: 'parcial', nome: 'Horácio Parcial' },
    [`${DOCS}/agendamentos/parcial`]: visita({
      id: 'parcial',
      usuario: 'parcial',
      situacaoPagamento: 'Pendente',
      valor: 100,
    }),
  });
  await abrirAppLogado(page, RAFAEL);
  await page.goto(`${BARBEARIA}/clientes/parcial/financeiro`);

  // The entries are marked before the caller fills in anything, because the amounts follow from
  // what is marked. Waiting for the dialog to close keeps a second call from picking up the old
  // one.
  const pagar = async (preencher?: (dialogo: ReturnType<Page['locator']>) => Promise<void>) => {
    await botao(page, 'Efetuar Pag./Rec.').click();
    const dialogo = page.locator('ion-modal').last();
    await dialogo.getByRole('checkbox', { name: 'Marcar Todos' }).check();
    await preencher?.(dialogo);
    await dialogo.getByRole('button', { name: 'Salvar' }).click();
    await page.getByRole('button', { name: 'Confirmar' }).click();
    await expect(dialogo).toBeHidden();
  };
  await pagar(async (dialogo) => {
    // The pattern demands the whole text; a plain string would also match a longer label that
    // contains the word.
    await dialogo.locator('ion-segment-button', { hasText: /^\s*Parcial\s*$/ }).click();
    await dialogo.getByRole('textbox', { name: 'Valor Pago (R$)' }).fill('60,00');
    await expect(dialogo.getByRole('textbox', { name: 'Valor Restante (R$)' })).toHaveValue(
      '40,00',
    );
  });
  // Of the 100,00 the first round paid 60,00, so marking everything now must give exactly the
  // remaining 40,00.
  await pagar(async (dialogo) => {
    await expect(dialogo.getByText('Restante a pagar de horários.')).toBeVisible();
    await expect(dialogo.getByRole('textbox', { name: /^Valor Total/ })).toHaveValue('40,00');
  });
  await botao(page, 'Atualizar tela').click();
  await expect(
    page.getByText('Nenhuma registro com situação de pagamento pendente encontrado!'),
  ).toBeVisible();
  await expect
    .poll(() => ler(page, `${DOCS}/agendamentos/parcial`))
    .toMatchObject({ quitado: true });
});

test('an agenda is paid its part of a visit, once', async ({ page }) => {
  await semear(page, {
    [`${DOCS}/servicos/acerto`]: { id: 'acerto', nome: 'Corte do acerto', ativo: false },
    [`${DOCS}/agendamentos/acerto`]: visita({
      id: 'acerto',
      servicos: ['acerto'],
      situacaoPagamento: 'Pix',
      valor: 200,
    }),
  });
  await abrirAppLogado(page, RAFAEL);
  await page.goto(`${BARBEARIA}/a`);
  await botao(page, 'Menu').click();
  await botao(page, 'Pgto Agendas').click();
  await botao(page, /^Bruno/).click();

  // On a phone only the columns in sight exist: a press on the middle of the row may scroll this one away.
  const servico = page.getByRole('gridcell', { name: /Corte do acerto/ });
  // The agenda's share is proposed once the row is chosen: 200,00 less 40 % is 120,00.
  await servico.click();
  // The house keeps 40 %.
  await expect(page.getByRole('textbox', { name: 'Valor (R$)' })).toHaveValue('120,00');
  await botao(page, 'Comissão').click();
  await expect(page.getByRole('textbox', { name: 'Descrição do Pagamento' })).toHaveValue(
    'Comissão',
  );
  await botao(page, 'Pagar Agora').click();
  await botao(page, 'Sim').click();

  // The message must be seen before its absence counts. Checked alone, the second line could pass
  // before the payment had even begun.
  await expect(page.getByText('Registrando Pagamento...')).toBeVisible();
  await expect(page.getByText('Registrando Pagamento...')).toBeHidden();
  await expect(servico).toBeVisible();
  // Choosing the same service again must leave the button disabled, which is what keeps the share
  // from being paid twice.
  await servico.click();
  await expect(botao(page, 'Pagar Agora')).toBeDisabled();
});
