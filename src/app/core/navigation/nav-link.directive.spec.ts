/*
 * Checks how the link directive turns mouse, keyboard and synthetic clicks into store actions, on
 * plain elements as well as on real links. A fake store records what is dispatched and plays the
 * current screen, which the directive consults to ignore repeated presses. Each test picks its
 * element by position in the template.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { Store } from '@ngxs/store';
import { AbrirEnderecoUrl, NavegarPara } from './navegacao.actions';
import { NavLinkDirective } from './nav-link.directive';

/**
 * The tests use these positions: 0 and 2 are plain elements, 1 is a native button, 3 to 5 carry an
 * href. Reordering them breaks the indexes.
 */
@Component({
  imports: [IonButton, IonItem, NavLinkDirective],
  template: `
    <div navLink="/a" navNivel="2"></div>
    <button navLink="/a" navNivel="topo">A</button>
    <div navLink="/a" navNovaAba></div>
    <a navLink="/a">A</a>
    <ion-button navLink="/a">A</ion-button>
    <ion-item button navLink="/a">A</ion-item>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class LinksComponent {}

describe('NavLinkDirective', () => {
  const dispatch = vi.fn();
  let telaAtual: string;
  let links: HTMLElement[];

  // Sends the three events in browser order. The click follows even after a drag, so the directive
  // must remember the press to ignore it.
  const apertar = (link: HTMLElement, de: number, ate: number) => {
    link.dispatchEvent(new MouseEvent('mousedown', { screenX: de }));
    link.dispatchEvent(new MouseEvent('mouseup', { screenX: ate }));
    link.dispatchEvent(new MouseEvent('click', { detail: 1, cancelable: true }));
  };

  beforeEach(() => {
    telaAtual = '/';
    // Navigation succeeds at once here, so after a press the current screen is already the link's
    // destination.
    dispatch.mockReset().mockImplementation((acao) => {
      if (acao instanceof NavegarPara) telaAtual = acao.payload.caminho;
    });
    const store = { dispatch, selectSnapshot: () => telaAtual };
    TestBed.configureTestingModule({ providers: [{ provide: Store, useValue: store }] });
    const fixture = TestBed.createComponent(LinksComponent);
    fixture.detectChanges();
    links = [...fixture.nativeElement.children];
  });

  it('opens once for a press that stays in place, not for a drag', () => {
    apertar(links[0], 10, 60);
    expect(dispatch).not.toHaveBeenCalled();
    apertar(links[0], 10, 10);
    apertar(links[0], 10, 10);
    expect(dispatch.mock.calls).toEqual([[new NavegarPara({ caminho: '/a', nivel: 2 })]]);
  });

  it('opens again as soon as the user has gone elsewhere', () => {
    // Only the clock that the directive reads is faked. The second press comes after 1000 ms: past
    // the 500 ms double-press limit but within 3000 ms, so it is dropped while the screen is still
    // /a and accepted once it is /b.
    vi.useFakeTimers({ toFake: ['performance'] });
    apertar(links[3], 10, 10);
    vi.advanceTimersByTime(1000);
    apertar(links[3], 10, 10);
    expect(dispatch).toHaveBeenCalledOnce();
    telaAtual = '/b';
    apertar(links[3], 10, 10);
    expect(dispatch).toHaveBeenCalledTimes(2);
    vi.useRealTimers();
  });

  it('leaves a link to the browser that is to open in another tab', () => {
    const teclas = { ctrlKey: true, cancelable: true, detail: 1 };
    // Added after the directive's own listener, so it sees what that one left behind; it then
    // cancels the click to keep the test page in place.
    links[3].addEventListener('click', (clique) => {
      expect(clique.defaultPrevented).toBe(false);
      clique.preventDefault();
    });
    for (const tipo of ['mousedown', 'mouseup', 'click']) {
      links[3].dispatchEvent(new MouseEvent(tipo, teclas));
    }
    expect(dispatch).not.toHaveBeenCalled();
  });

  it('opens from the keyboard', () => {
    expect(links[0].tabIndex).toBe(0);
    links[0].dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    // A click without a mousedown counts as keyboard use. The level "topo" is not a number, so the
    // action carries none.
    links[1].click();
    // Firefox counts the click of Enter like one of the mouse. A press that ended elsewhere came before it.
    links[3].dispatchEvent(new MouseEvent('mousedown'));
    // This keydown clears the remembered press; otherwise the click would be taken for the end of
    // a drag and ignored.
    links[3].dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    links[3].dispatchEvent(new MouseEvent('click', { detail: 1, cancelable: true }));
    expect(dispatch.mock.calls).toEqual([
      [new NavegarPara({ caminho: '/a', nivel: 2 })],
      [new NavegarPara({ caminho: '/a' })],
      [new NavegarPara({ caminho: '/a' })],
    ]);
  });

  it.each([3, 4, 5])('is one real link on element %i, which keeps the page', async (i) => {
    // Ionic elements render their inner anchor only once they are attached to the document.
    document.body.append(links[i]);
    const ancora = () =>
      links[i].matches('a') ? links[i] : links[i].shadowRoot?.querySelector<HTMLElement>('a');
    await vi.waitFor(() => expect(ancora()?.getAttribute('href')).toBe('/a'));
    expect(links[i].role).not.toBe('link');
    // Nothing but its default would leave the page; the keyboard's Enter makes the same click.
    const clique = new MouseEvent('click', { bubbles: true, cancelable: true, composed: true });
    // False means that the default was prevented. The event is composed so that it leaves the
    // shadow root and reaches the directive on the host.
    expect(ancora()!.dispatchEvent(clique)).toBe(false);
    expect(dispatch.mock.calls).toEqual([[new NavegarPara({ caminho: '/a' })]]);
    links[i].remove();
  });

  it('opens a new tab', () => {
    apertar(links[2], 10, 10);
    expect(dispatch.mock.calls).toEqual([[new AbrirEnderecoUrl({ url: `${location.origin}/a` })]]);
  });
});
