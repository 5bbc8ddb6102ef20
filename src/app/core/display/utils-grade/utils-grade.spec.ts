/*
 * Runs the grid component in a real browser and checks it by what reaches the page: text found
 * through locators, counted cells, measured heights and emitted rows. Most tests get their table
 * from one helper and then change its inputs, while the last builds its own for records of another
 * shape. Rendering follows an input change on its own, so a test waits for visible text or polls
 * before it relies on the new state. The `grade` handle exists only once the grid is ready.
 */
import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { GridOptions } from 'ag-grid-community';
import { page, userEvent } from 'vitest/browser';
import { I18N } from '../../tokens';
import { iguais } from '../../utils/diff-objetos';
import { type ColunaGrade, UtilsGradeComponent } from './utils-grade.component';

interface Linha {
  cliente: string;
  valor: number | null;
}

const COLUNAS: ColunaGrade<Linha>[] = [
  { headerName: 'Cliente', field: 'cliente', width: 200 },
  { headerName: 'Valor', field: 'valor', type: 'valor', width: 120 },
];

/**
 * The grid takes its height from its parent, so the host gets a fixed one and has to be in the
 * document to be laid out and found by `page`. Both required inputs are set before the caller's
 * first wait lets Angular render. Null rows show the loading text.
 */
function montar(linhas: Linha[] | null) {
  TestBed.configureTestingModule({
    providers: [provideZonelessChangeDetection(), { provide: I18N, useValue: {} }],
  });
  const fixture = TestBed.createComponent(UtilsGradeComponent<Linha>);
  fixture.nativeElement.style.height = '400px';
  document.body.append(fixture.nativeElement);
  fixture.componentRef.setInput('colunas', COLUNAS);
  fixture.componentRef.setInput('linhas', linhas);
  return fixture;
}

it('shows, sorts and scrolls 50,000 rows, of which it draws only the visible ones', async () => {
  // 7919 and 50,000 share no factor, so each value from 0 to 49,999 occurs exactly once, in
  // scattered order: row 1 has 7919, row 7 has 5433.
  const linhas = Array.from({ length: 50_000 }, (_, i) => ({
    cliente: `Cliente ${i}`,
    valor: (i * 7919) % 50_000,
  }));
  const fixture = montar(null);
  await expect.element(page.getByText('Carregando...')).toBeVisible();
  fixture.componentRef.setInput('linhas', linhas);
  fixture.componentRef.setInput('totais', [{ cliente: 'Totalizador', valor: 1234.5 }]);
  await expect.element(page.getByText('1.234,50')).toBeVisible();
  await expect.element(page.getByText('Cliente 0')).toBeVisible();
  await page.getByRole('columnheader', { name: 'Valor' }).click();
  // The first press sorts upwards, the second downwards, which brings 49,999 from far down the
  // list into view.
  await page.getByRole('columnheader', { name: 'Valor' }).click();
  await expect.element(page.getByText('49.999,00')).toBeVisible();
  expect(fixture.nativeElement.querySelectorAll('[role=row]').length).toBeLessThan(60);
});

it('has all rows on paper, and again only the visible ones afterwards', async () => {
  const fixture = montar(Array.from({ length: 300 }, (_, i) => ({ cliente: `C${i}`, valor: i })));
  const celulas = () => fixture.nativeElement.querySelectorAll('[role=gridcell]').length;
  await expect.element(page.getByText('C0', { exact: true })).toBeVisible();
  // The browser takes the page as it is when the event is over.
  dispatchEvent(new Event('beforeprint'));
  // 300 rows of two columns make 600 cells. There is no wait before this count, so drawing that
  // finished only later would fail it.
  expect(celulas()).toBe(600);
  dispatchEvent(new Event('afterprint'));
  await expect.poll(celulas).toBeLessThan(120);
});

it('sorts names as people do, whatever their accents and capitals', async () => {
  const fixture = montar(
    ['Zeca', 'Érica', 'bruno', 'Ana'].map((cliente) => ({ cliente, valor: 1 })),
  );
  await page.getByRole('columnheader', { name: 'Cliente' }).click();
  const nomes: string[] = [];
  fixture.componentInstance.grade!.forEachNodeAfterFilterAndSort(({ data }) => {
    nomes.push(data!.cliente);
  });
  // Plain character codes would give Ana, Zeca, bruno, Érica.
  expect(nomes).toEqual(['Ana', 'bruno', 'Érica', 'Zeca']);
});

it('opens a row by a press or by the keyboard, but not the totals', async () => {
  const fixture = montar([{ cliente: 'Ana', valor: 1 }]);
  fixture.componentRef.setInput('totais', [{ cliente: 'Totalizador', valor: 1 }]);
  const abertas: string[] = [];
  fixture.componentInstance.linhaClicada.subscribe(({ cliente }) => abertas.push(cliente));
  // The click also focuses the cell, so Enter goes to the same row. Ana is therefore emitted
  // twice, and the pinned row not at all.
  for (const nome of ['Totalizador', 'Ana']) {
    await page.getByRole('gridcell', { name: nome }).click();
    await userEvent.keyboard('{Enter}');
  }
  expect(abertas).toEqual(['Ana', 'Ana']);
});

it('gives a spreadsheet all rows in their order, numbers as numbers and texts as data', async () => {
  // With the formula row and two pinned ones there are 2,503 positions, exported in pieces of
  // 1,000, 1,000 and 503. This covers the joins and the headings, which may appear only once.
  const linhas = Array.from({ length: 2_500 }, (_, i) => ({ cliente: `Cliente ${i}`, valor: i }));
  const fixture = montar([{ cliente: '=1+1', valor: 1234.5 }, ...linhas]);
  fixture.componentRef.setInput('totais', [{ cliente: 'Totalizador', valor: 7 }]);
  fixture.componentRef.setInput('rodape', [{ cliente: 'Fim', valor: 8 }]);
  const grade = () => fixture.componentInstance.grade;
  // `baixarCsv` uses the grid without checking for it, and the pinned rows must have arrived to be
  // exported.
  await expect.poll(() => grade()?.getPinnedBottomRowCount()).toBe(1);
  const gravar = vi.spyOn(grade()!, 'exportDataAsCsv').mockReturnValue(undefined);
  await fixture.componentInstance.baixarCsv('Clientes.csv');
  // The spy kept the download from happening; its recorded options, which carry the finished
  // pieces, yield the file's text here.
  const texto = grade()!.getDataAsCsv(gravar.mock.lastCall![0]);
  expect(texto?.split('\r\n')).toEqual([
    '"Cliente";"Valor"',
    '"Totalizador";"7,00"',
    `"'=1+1";"1234,50"`,
    ...linhas.map(({ cliente, valor }) => `"${cliente}";"${valor},00"`),
    '"Fim";"8,00"',
  ]);
});

it('draws anew only the cells that changed, in rows as high as they have to be', async () => {
  interface Dia {
    horario: string;
    nomes: string[];
  }
  const desenhadas: string[] = [];
  TestBed.configureTestingModule({
    providers: [provideZonelessChangeDetection(), { provide: I18N, useValue: {} }],
  });
  const fixture = TestBed.createComponent(UtilsGradeComponent<Dia>);
  fixture.nativeElement.style.height = '400px';
  document.body.append(fixture.nativeElement);
  fixture.componentRef.setInput('opcoes', {
    getRowId: ({ data }) => data.horario,
    getRowHeight: ({ data }) => 40 * data!.nomes.length,
  } satisfies GridOptions<Dia>);
  fixture.componentRef.setInput('colunas', [
    {
      field: 'nomes',
      equals: iguais,
      cellRenderer: ({ value }: { value: string[] }) => {
        desenhadas.push(value.join());
        return value.join();
      },
    },
  ] satisfies ColunaGrade<Dia>[]);
  // Every call makes new records and arrays, but a row keeps its `horario`, hence its id. Only
  // `iguais`, comparing contents, spares the unchanged Ana a new drawing.
  const mostrar = (...nomes: string[][]) =>
    fixture.componentRef.setInput(
      'linhas',
      nomes.map((um, i) => ({ horario: `0${i}:00`, nomes: um })),
    );
  mostrar(['Ana'], ['Bia']);
  await expect.element(page.getByText('Bia')).toBeVisible();
  // Forgets the first drawing, so that only the update is counted.
  desenhadas.length = 0;
  mostrar(['Ana'], ['Bia', 'Caio']);
  await expect.element(page.getByText('Bia,Caio')).toBeVisible();
  expect(desenhadas).toEqual(['Bia,Caio']);
  const linha = page.getByRole('row', { name: 'Bia,Caio' }).element() as HTMLElement;
  // Two names at 40 pixels each; the row began at 40 and grows only because heights are reset
  // after new data.
  await expect.poll(() => linha.offsetHeight).toBe(80);
});
