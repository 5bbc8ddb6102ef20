/*
 * Clicks a button nested in a clickable row and counts which of the two actions run, with the
 * clock moved by hand.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { UtilsClickDirective } from './utils-click.directive';

describe('utilsClick', () => {
  @Component({
    imports: [UtilsClickDirective],
    changeDetection: ChangeDetectionStrategy.OnPush,
    template: `<div (utilsClick)="abrir()" [delay]="0">
      <button (utilsClick)="salvar($event)" [delay]="500">Salvar</button>
    </div>`,
  })
  class Tela {
    salvos = 0;
    abertos = 0;
    salvar(evento: Event) {
      // The directive notices this stop after emitting and also keeps the suppressed clicks of the
      // same window from the row.
      evento.stopPropagation();
      this.salvos++;
    }
    abrir() {
      this.abertos++;
    }
  }

  it('passes on the first click of a window only, and never to the row around it', async () => {
    // Only `performance` is faked: the window reads its time there, while `whenStable` keeps real
    // timers.
    vi.useFakeTimers({ toFake: ['performance'] });
    const tela = TestBed.createComponent(Tela);
    await tela.whenStable();
    const botao: HTMLElement = tela.nativeElement.querySelector('button');
    vi.advanceTimersByTime(1000);

    // Clicks at 0, 100 and 400 ms; the last two fall inside the 500 ms window.
    [0, 100, 300].forEach((espera) => {
      vi.advanceTimersByTime(espera);
      botao.click();
    });
    expect(tela.componentInstance).toMatchObject({ salvos: 1, abertos: 0 });
    // Now 500 ms after the first click: the window has ended, since suppressed clicks do not
    // extend it.
    vi.advanceTimersByTime(100);
    botao.click();
    expect(tela.componentInstance).toMatchObject({ salvos: 2, abertos: 0 });
    vi.useRealTimers();
  });
});
