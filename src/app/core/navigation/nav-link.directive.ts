import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import { AbrirEnderecoUrl, NavegarPara } from './navegacao.actions';

const JANELA = 3_000;

/**
 * A link to another screen, on any element. A press counts when it ends where it began, so that scrolling and
 * selecting text open nothing.
 */
@Directive({
  selector: '[navLink]',
  host: {
    '[style.cursor]': '"pointer"',
    '(mousedown)': 'inicio = $event',
    '(mouseup)': 'soltar($event)',
    '(click)': 'clicar($event)',
    '(keydown.enter)': 'teclar($event)',
  },
})
export class NavLinkDirective {
  private readonly store = inject(Store);
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly navLink = input.required<string>();
  readonly navNivel = input<unknown>();
  readonly navNovaAba = input(false, { transform: booleanAttribute });

  protected inicio?: MouseEvent;
  private ultimoPedido = -JANELA;

  constructor() {
    const { elemento } = this;
    if ('href' in elemento) {
      // Anchors, and the framework's buttons, rows and cards: with an address they are real links by themselves.
      effect(() => (elemento.href = this.navLink()));
    } else {
      elemento.setAttribute('role', 'link');
      if (elemento.tabIndex < 0) elemento.tabIndex = 0;
    }
  }

  protected soltar(fim: MouseEvent): void {
    const { inicio } = this;
    const noLugar = inicio?.screenX === fim.screenX && inicio.screenY === fim.screenY;
    if (noLugar && fim.button === 0) this.abrir();
  }

  protected clicar(clique: MouseEvent): void {
    // The address itself would load the whole app anew.
    if ('href' in this.elemento) clique.preventDefault();
    // Keyboards and screen readers click without pressing.
    if (clique.detail === 0) this.abrir();
  }

  /** What is no link or button by itself gets no click from the keyboard. */
  protected teclar({ target }: Event): void {
    const { elemento } = this;
    if (target === elemento && !('href' in elemento) && elemento.tagName !== 'BUTTON') this.abrir();
  }

  private abrir(): void {
    const agora = performance.now();
    if (agora - this.ultimoPedido < JANELA) return;
    this.ultimoPedido = agora;

    const caminho = this.navLink();
    if (this.navNovaAba() && !Capacitor.isNativePlatform()) {
      this.store.dispatch(new AbrirEnderecoUrl({ url: location.origin + caminho }));
      return;
    }
    const nivel = parseInt(String(this.navNivel()), 10);
    this.store.dispatch(new NavegarPara(Number.isNaN(nivel) ? { caminho } : { caminho, nivel }));
  }
}
