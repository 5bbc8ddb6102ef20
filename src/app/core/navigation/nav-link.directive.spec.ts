import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Store } from '@ngxs/store';
import { AbrirEnderecoUrl, NavegarPara } from './navegacao.actions';
import { NavLinkDirective } from './nav-link.directive';

@Component({
  imports: [NavLinkDirective],
  template: `
    <div navLink="/a" navNivel="2"></div>
    <button navLink="/a" navNivel="topo">A</button>
    <div navLink="/a" navNovaAba></div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class LinksComponent {}

describe('NavLinkDirective', () => {
  const dispatch = vi.fn();
  let links: HTMLElement[];

  const apertar = (link: HTMLElement, de: number, ate: number) => {
    link.dispatchEvent(new MouseEvent('mousedown', { screenX: de }));
    link.dispatchEvent(new MouseEvent('mouseup', { screenX: ate }));
    link.dispatchEvent(new MouseEvent('click', { detail: 1 }));
  };

  beforeEach(() => {
    dispatch.mockReset();
    TestBed.configureTestingModule({ providers: [{ provide: Store, useValue: { dispatch } }] });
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

  it('opens from the keyboard', () => {
    expect(links[0].tabIndex).toBe(0);
    links[0].dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    links[1].click();
    expect(dispatch.mock.calls).toEqual([
      [new NavegarPara({ caminho: '/a', nivel: 2 })],
      [new NavegarPara({ caminho: '/a' })],
    ]);
  });

  it('opens a new tab', () => {
    apertar(links[2], 10, 10);
    expect(dispatch.mock.calls).toEqual([[new AbrirEnderecoUrl({ url: `${location.origin}/a` })]]);
  });
});
