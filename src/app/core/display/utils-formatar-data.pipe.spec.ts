/*
 * Checks the date pipe called directly with its patterns, and inside an OnPush component whose
 * text must change by time alone. Both tests load the locale first and then replace the service's
 * current time, so the results do not depend on the day they run.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { I18n } from '../time/i18n';
import { I18N } from '../tokens';
import { UtilsFormatarDataPipe } from './utils-formatar-data.pipe';

@Component({
  imports: [UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `{{ '2024-07-10T12:00:00Z' | utilsFormatarData: 'distancia' }}`,
})
class MensagemEnviadaComponent {}

it('converts dates, ages and days without a date', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] });
  const i18n = TestBed.inject(I18n);
  await i18n.setarIdiomaLocalizacao();
  i18n.obterHorarioAtual = () => new Date('2024-07-10T12:00:00Z');
  const pipe = TestBed.runInInjectionContext(() => new UtilsFormatarDataPipe());

  expect(pipe.transform({ dia: 5, mes: 3, ano: 2024 }, 'dd/MM/yyyy')).toBe('05/03/2024');
  // "-Feira" is cut only at the end of the text, so it stays when a date follows, as in the next
  // line.
  expect(pipe.transform('2024-07-08', 'EEEE')).toBe('Segunda');
  expect(pipe.transform('2024-07-08', 'EEEE, dd/MM')).toBe('Segunda-Feira, 08/07');
  expect(pipe.transform('2021-05-10', 'idade')).toBe('3 anos');
  // Exactly 3 years, 2 months and 0 days; parts that are zero are left out.
  expect(pipe.transform('2021-05-10', 'idadeCompleta')).toBe('3 anos 2 meses');
  expect(pipe.transform('2024-06-09', 'idadeCompleta')).toBe('1 mes 1 dia');
  expect(['idade', 'distancia', undefined].map((modo) => pipe.transform(null, modo))).toEqual([
    '',
    '',
    '',
  ]);
});

it('keeps saying how long ago something was while the page stays open', async () => {
  // Faked before the component is created, because the shared interval starts when the pipe first
  // asks for it.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  try {
    TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] });
    const i18n = TestBed.inject(I18n);
    await i18n.setarIdiomaLocalizacao();
    i18n.obterHorarioAtual = () => new Date('2024-07-10T12:00:00Z');
    const tela = TestBed.createComponent(MensagemEnviadaComponent);
    await tela.whenStable();
    expect(tela.nativeElement.textContent).toBe('há menos de 5 segundos');

    // Moving the clock changes nothing by itself; the one tick after 15 seconds makes the pipe
    // format again.
    i18n.obterHorarioAtual = () => new Date('2024-07-10T12:03:00Z');
    vi.advanceTimersByTime(15_000);
    await tela.whenStable();
    expect(tela.nativeElement.textContent).toBe('há 3 minutos');
  } finally {
    vi.useRealTimers();
  }
});
