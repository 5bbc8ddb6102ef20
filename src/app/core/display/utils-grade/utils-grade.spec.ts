import { provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { I18N } from '../../tokens';
import { type ColunaGrade, UtilsGradeComponent } from './utils-grade.component';

interface Linha {
  cliente: string;
  valor: number | null;
}

const COLUNAS: ColunaGrade<Linha>[] = [
  { headerName: 'Cliente', field: 'cliente', width: 200 },
  { headerName: 'Valor', field: 'valor', type: 'valor', width: 120 },
];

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
  await page.getByRole('columnheader', { name: 'Valor' }).click();
  await expect.element(page.getByText('49.999,00')).toBeVisible();
  expect(fixture.nativeElement.querySelectorAll('[role=row]').length).toBeLessThan(60);
});

it('gives a spreadsheet numbers as numbers and texts as data', async () => {
  const fixture = montar([{ cliente: '=1+1', valor: 1234.5 }]);
  const grade = () => fixture.componentInstance.grade;
  await expect.poll(() => !!grade()).toBe(true);
  const gravar = vi.spyOn(grade()!, 'exportDataAsCsv').mockReturnValue(undefined);
  fixture.componentInstance.baixarCsv('Clientes.csv');
  const texto = grade()!.getDataAsCsv(gravar.mock.lastCall![0]);
  expect(texto).toContain('"Cliente";"Valor"');
  expect(texto).toContain(`"'=1+1";"1234,50"`);
});
