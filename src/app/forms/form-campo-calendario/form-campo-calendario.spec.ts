/*
 * Drives the calendar field through a small host form, on a frozen clock, as a person would: by
 * clicks, page buttons, swipes and keys. The helper montar sets the clock first, lets a test
 * prepare the host before the first rendering, and then hands out functions that read the page or
 * act on it. What the field reports is gathered from the control's valueChanges, and what it shows
 * is read from the title and the enabled days. Time moves only through passar, so a change can be
 * checked only after it.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { ptBR } from 'date-fns/locale/pt-BR';
import { I18n } from '../../core/time/i18n';
import { I18N } from '../../core/tokens';
import { FormCampoCalendarioComponent } from './form-campo-calendario.component';

/**
 * The inputs that tests change are signals, so a set after the first rendering reaches the field
 * although the host is OnPush. The dot on the 15th is fixed.
 */
@Component({
  selector: 'app-teste',
  imports: [FormCampoCalendarioComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-calendario
      [formControl]="controle"
      [diasDisponiveis]="disponiveis()"
      [diasEmDestaque]="['2027-01-15']"
      [mesTodo]="mesTodo()"
    />
  `,
})
class TesteComponent {
  readonly controle = new FormControl<string | null>(null);
  readonly disponiveis = signal<string[] | null>(null);
  readonly mesTodo = signal(false);
}

describe('Calendar field', () => {
  // The clock has to be faked before the component is created, because the field takes its first
  // page from today. What preparar sets counts as known from the start: the field skips the first
  // list of days and stays at today.
  const montar = async (preparar: (tela: TesteComponent) => void = () => undefined) => {
    // Already Friday in UTC, still Thursday at the establishment.
    vi.useFakeTimers({ now: new Date('2027-01-15T02:00:00Z') });
    TestBed.configureTestingModule({ providers: [{ provide: I18N, useExisting: I18n }] });
    TestBed.inject(I18n).LOCALE = ptBR;
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    preparar(tela);
    fixture.autoDetectChanges();
    // The extra 50 ms let pending rendering and promises finish even when no time is asked for.
    const passar = (ms = 0) => vi.advanceTimersByTimeAsync(ms + 50);
    await passar();
    const valores: unknown[] = [];
    // Subscribed after the first rendering, so a value set in preparar is not among the reports.
    tela.controle.valueChanges.subscribe((valor) => valores.push(valor));

    const host = fixture.nativeElement.querySelector('form-campo-calendario') as HTMLElement;
    // Looked up anew at each call, since turning the page may replace the buttons.
    const botoes = () => [...host.querySelectorAll<HTMLButtonElement>('.dia:not(.vazio)')];
    const dia = (texto: string) => botoes().find((b) => b.textContent!.trim() === texto)!;
    const titulo = () => host.querySelector('.titulo span')!.textContent!.trim();
    const livres = () =>
      botoes()
        .filter((b) => !b.disabled)
        .map((b) => b.textContent!.trim())
        .join(' ');
    const clicar = async (alvo: HTMLElement) => {
      alvo.click();
      await passar();
    };
    const folhear = (nome: string) =>
      clicar(host.querySelector<HTMLElement>(`[aria-label="${nome}"]`)!);
    // Looks at the title 450 ms and then 600 ms after the touch ends, on either side of the 500 ms
    // wait. True therefore means that the page turned in between; a turn that came too early would
    // give false.
    const arrastar = async (dx: number, dy: number) => {
      const toque = (tipo: string, x: number, y: number) => {
        const ponto = new Touch({ identifier: 1, target: host, pageX: x, pageY: y });
        host.dispatchEvent(new TouchEvent(tipo, { changedTouches: [ponto] }));
      };
      toque('touchstart', 100, 100);
      toque('touchend', 100 + dx, 100 + dy);
      await passar(400);
      const antes = titulo();
      await passar(100);
      return antes !== titulo();
    };
    return { tela, valores, host, dia, titulo, livres, clicar, folhear, arrastar, passar };
  };

  // Without this the faked clock would carry over into the next test.
  afterEach(() => vi.useRealTimers());

  it('starts at the today of the establishment, and a second click takes the choice back', async () => {
    const { tela, valores, dia, titulo, livres, clicar } = await montar();
    expect(titulo()).toBe('Janeiro / 27');
    // The three weeks run from the 10th to the 30th; the 10th to the 13th are shown but lie before
    // today, the default minimum.
    expect(livres()).toBe('14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30');
    expect(dia('14').ariaCurrent).toBe('date');
    expect(dia('15').querySelector('.destaque')).not.toBeNull();

    await clicar(dia('20'));
    expect(titulo()).toBe('20 / Jan / 27');
    expect(dia('20').ariaPressed).toBe('true');
    expect(tela.controle.touched).toBe(true);
    await clicar(dia('20'));
    expect(valores).toEqual(['2027-01-20', null]);
  });

  it('has a new today after midnight', async () => {
    const { dia, passar } = await montar();
    // The clock starts one hour before local midnight, so this hour and the extra milliseconds
    // just cross it.
    await passar(60 * 60 * 1000);
    expect(dia('14').disabled).toBe(true);
    expect(dia('15').ariaCurrent).toBe('date');
  });

  it('turning the page clears the choice; a disabled field keeps it', async () => {
    const { tela, valores, host, titulo, folhear, livres, passar } = await montar((t) =>
      t.controle.setValue('2027-02-10'),
    );
    expect(titulo()).toBe('10 / Fev / 27');
    // Without emitEvent false, disabling would itself emit on valueChanges and blur what the field
    // reports.
    tela.controle.disable({ emitEvent: false });
    await passar();
    expect(livres()).toBe('');
    await folhear('Próximos dias');
    expect(valores).toEqual([]);
    // The title's month is that of the second week.
    expect([...host.querySelectorAll('small')].map((mes) => mes.parentElement!.innerText)).toEqual([
      '28\nfev',
      '01\nmar',
    ]);
    tela.controle.enable({ emitEvent: false });
    await folhear('Dias anteriores');
    await folhear('Dias anteriores');
    // Two pages back but one report: the first turn drops the choice, and the second finds none to
    // drop.
    expect(valores).toEqual([null]);
    expect(titulo()).toBe('Janeiro / 27');
  });

  it('follows the days on offer', async () => {
    const { tela, valores, titulo, livres, passar } = await montar((t) =>
      t.disponiveis.set(['2027-03-02']),
    );
    expect(titulo()).toBe('Janeiro / 27');
    expect(livres()).toBe('');

    const oferecer = async (...dias: string[]) => {
      tela.disponiveis.set(dias);
      await passar();
    };
    // Given out of order on purpose. The 5th of January is over, so the page opens at the 3rd of
    // February, the earliest day from today on.
    await oferecer('2027-02-09', '2027-01-05', '2027-02-03');
    expect(livres()).toBe('03 09');
    tela.controle.setValue('2027-02-03', { emitEvent: false });
    // The new page starts in late March, so the chosen day is not on it and stays, though it is no
    // longer on offer.
    await oferecer('2027-04-01');
    expect(tela.controle.value).toBe('2027-02-03');
    // Now the page holds the 3rd of February again, but as a disabled day, so the choice is
    // dropped and null reported.
    await oferecer('2027-02-04');
    expect(valores).toEqual([null]);
    await oferecer();
    expect(titulo()).toBe('Janeiro / 27');
    tela.mesTodo.set(true);
    tela.disponiveis.set(null);
    await passar();
    expect(livres()).toMatch(/^14 .* 31$/);
  });

  it('turns the page on a swipe to the side, half a second after it', async () => {
    const { titulo, arrastar } = await montar((t) => t.mesTodo.set(true));
    // A swipe has to exceed both 20 pixels and its own vertical way: 20 is not more than 20, and
    // 60 is not more than 70, but 60 against 10 turns the page.
    expect(await arrastar(-20, 0)).toBe(false);
    expect(await arrastar(-60, 70)).toBe(false);
    expect(await arrastar(-60, 10)).toBe(true);
    expect(titulo()).toBe('Fevereiro / 27');
    expect(await arrastar(60, 10)).toBe(true);
    expect(titulo()).toBe('Janeiro / 27');
  });

  it('is one stop for Tab, and arrow keys lead from day to day', async () => {
    const { host, dia } = await montar((t) => t.disponiveis.set(['2027-01-18', '2027-01-25']));
    const paradas = [...host.querySelectorAll<HTMLButtonElement>('.dia:enabled')];
    // Nothing is chosen and today is not on offer, so the Tab stop falls to the first free day,
    // the 18th.
    expect(paradas.map((b) => b.tabIndex)).toEqual([0, -1]);
    dia('18').focus();
    dia('18').dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }));
    expect(document.activeElement).toBe(dia('25'));
  });

  it('goes on in the next month by keyboard, on the same weekday', async () => {
    const { tela, dia, titulo, passar } = await montar((t) => t.mesTodo.set(true));
    dia('31').focus();
    const teclar = async (key: string) => {
      document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
      // The focus moves only after the new page has rendered, so it is read after the wait.
      await passar();
      return `${document.activeElement!.textContent!.trim()} ${titulo()}`;
    };
    // The 31st is the last day of the page, so the step turns it. February 1st is a Monday, and
    // the next three keys keep to Mondays: March 1st, February 22nd, January 25th.
    expect(await teclar('ArrowRight')).toBe('01 Fevereiro / 27');
    expect(await teclar('PageDown')).toBe('01 Março / 27');
    expect(await teclar('ArrowUp')).toBe('22 Fevereiro / 27');
    expect(await teclar('PageUp')).toBe('25 Janeiro / 27');
    // What is over by now stays out of reach.
    expect(await teclar('PageUp')).toBe('25 Janeiro / 27');
    expect(tela.controle.value).toBeNull();
  });
});
