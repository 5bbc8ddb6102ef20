/*
 * Opens the monthly report of the demo barbershop as different members of its staff and checks
 * what they get to see. The owner's journey compares the totals of two tabs, downloads the sheet,
 * narrows the period and goes down to one visit. A professional finds the own agenda only, and
 * another one is moved to a new agenda while the report is open. All of them go through
 * abrirRelatorio, which returns once the tab 'Agendamentos' is visible.
 */
import { readFile } from 'node:fs/promises';
import { expect, type Page } from '@playwright/test';
import { id } from '../backend/demo/demo';
import { criarPessoa, semear } from './dados';
import { abrirAppLogado } from './entrar-com-telefone';
import { test } from './journey';

const BARBEARIA = `/e/${id('barbearia')}`;
const RAFAEL = '51999000010';
const DIEGO = '51999000011';

async function abrirRelatorio(page: Page, telefone: string): Promise<void> {
  await page.setViewportSize({ width: 1600, height: 900 });
  await abrirAppLogado(page, telefone);
  await page.goto(`${BARBEARIA}/a`);
  await page.getByText('Relatório Mensal', { exact: true }).first().click();
  await expect(page.getByRole('tab', { name: 'Agendamentos', exact: true })).toBeVisible();
}

/**
 * The exact text matters: 'Financeiro / Caixa' is also the beginning of 'Financeiro / Caixa c/
 * Totalizadores'.
 */
const segmento = (page: Page, texto: string) =>
  page.locator('ion-segment-button').filter({ has: page.getByText(texto, { exact: true }) });

/**
 * Drops everything but the digits, so 'R$ 1.234,50' becomes 123450. Whole cents add up without
 * rounding errors, and a text without digits counts as 0.
 */
const centavos = (texto: string): number => Number(texto.replace(/\D/g, ''));

test('the owner sees how the month went, and the same total twice', async ({ page }) => {
  await abrirRelatorio(page, RAFAEL);
  await page.getByRole('button', { name: 'Todas', exact: true }).click();
  await expect(page.getByRole('gridcell', { name: 'Bruno', exact: true }).first()).toBeVisible();
  // Others may work at the same time.
  await expect(async () => {
    await segmento(page, 'Financeiro / Caixa c/ Totalizadores').click();
    const secoes = page.locator('tbody').filter({ has: page.getByText(/^AGENDA( PACOTES)?$/) });
    await expect(secoes.first()).toBeVisible();
    // allInnerTexts does not wait for anything, hence the check before it. That check also makes
    // sure of at least one part, which the reduce without a start value needs.
    const partes = await secoes.locator('tr:last-child td:last-child').allInnerTexts();
    await segmento(page, 'Agendamentos').click();
    const total = page.getByRole('row', { name: /^Totalizador/ }).locator('[col-id=valor]');
    // Only the presses and checks of the next try put a notice aside that covers the page by now.
    expect(centavos(await total.innerText({ timeout: 5_000 }))).toBe(
      partes.map(centavos).reduce((soma, parte) => soma + parte),
    );
  }).toPass();

  // Listening starts before the press, or a quick download could be over before anybody waits for
  // it.
  const baixado = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Baixar planilha' }).click();
  const arquivo = await baixado;
  expect(arquivo.suggestedFilename()).toBe('Agendamentos.csv');
  expect(await readFile(await arquivo.path(), 'utf8')).toContain('"Início";"Término";"Cliente"');

  // A single day in place of the month.
  await page.getByRole('button', { name: 'Período', exact: true }).click();
  // The grid goes away until both dates are chosen, so seeing it again below means that the new
  // period was taken.
  await expect(page.locator('utils-grade')).toHaveCount(0);
  for (const campo of ['Início', 'Término']) {
    await page.getByRole('group', { name: campo }).getByRole('button').click();
    await page.locator('form-campo-calendario').getByText('02', { exact: true }).click();
  }
  await expect(page.locator('utils-grade')).toBeVisible();
  await page.getByRole('button', { name: 'Mensal', exact: true }).click();

  // From the whole down to a single visit.
  await segmento(page, 'Financeiro / Caixa').click();
  await segmento(page, 'Data Lançamento (Agenda)').click();
  await page
    .getByRole('button', { name: /\d\d\/\d\d à \d\d\/\d\d/ })
    .first()
    .click();
  await page
    .getByRole('button', { name: /\d\d \/ \w+ - \w+/ })
    .first()
    .click();
  const visita = page
    .locator('app-registro-do-dia')
    .filter({ hasText: /Diego|Bruno/ })
    .first();
  await visita.getByRole('button').first().click();
  await expect(visita.locator('app-registro-agendamento')).toContainText(/Confirmado|Realizado/);
});

test('a professional sees the own agenda, and no cash', async ({ page }) => {
  await abrirRelatorio(page, DIEGO);
  await expect(page.getByRole('tab', { name: /Financeiro|Entradas/ })).toHaveCount(0);
  // Only filled cells of the column 'agendas' count. Waiting for the first one keeps the set from
  // being read while no rows are there.
  const linhas = page.getByRole('gridcell').and(page.locator('[col-id=agendas]:not(:empty)'));
  await expect(linhas.first()).toHaveText('Diego');
  expect(new Set(await linhas.allInnerTexts())).toEqual(new Set(['Diego']));
});

test('the report follows a professional who gets another agenda meanwhile', async ({ page }) => {
  const telefone = '51988190001';
  const usuario = await criarPessoa(page, telefone, 'Noel');
  // Writes the same record each time with a single agenda; the second call comes while the report
  // is open, and no reload follows.
  const trabalhar = (agenda: string) =>
    semear(page, {
      [`/estabelecimentos/${id('barbearia')}/profissionais/${usuario}`]: {
        usuario,
        nome: 'Noel',
        agendas: [id(agenda)],
      },
    });
  await trabalhar('agendaDiego');
  await abrirRelatorio(page, telefone);
  const escolhida = (nome: RegExp) => page.getByRole('button', { name: nome, pressed: true });
  await expect(escolhida(/^Diego/)).toBeVisible();
  await trabalhar('agendaBruno');
  await expect(escolhida(/^Bruno/)).toBeVisible();
  await expect(page.getByRole('gridcell', { name: 'Bruno', exact: true }).first()).toBeVisible();
});
