import {
  booleanAttribute,
  Directive,
  ElementRef,
  inject,
  input,
  type OnInit,
  Renderer2,
} from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import { AbrirEnderecoUrl, NavegarPara } from './navegacao.actions';

const JANELA = 3_000;

/** Elements that the keyboard reaches by themselves: buttons, and rows and cards that are made one. */
const focavelPorSi = (elemento: HTMLElement & { button?: boolean }) =>
  /^(A|BUTTON|ION-[A-Z-]*BUTTON)$/.test(elemento.tagName) || !!elemento.button;

/**
 * A link to another screen, on any element. A press counts when it ends where it began, so that scrolling and
 * selecting text open nothing.
 */
@Directive({
  selector: '[navLink]',
  host: {
    role: 'link',
    '[style.cursor]': '"pointer"',
    '(mousedown)': 'inicio = $event',
    '(mouseup)': 'soltar($event)',
    '(click)': 'clicar($event)',
    '(keydown.enter)': 'teclar($event)',
  },
})
export class NavLinkDirective implements OnInit {
  private readonly store = inject(Store);
  private readonly renderer = inject(Renderer2);
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly navLink = input.required<string>();
  readonly navNivel = input<unknown>();
  readonly navNovaAba = input(false, { transform: booleanAttribute });

  protected inicio?: MouseEvent;
  private ultimoPedido = -JANELA;

  ngOnInit(): void {
    if (!focavelPorSi(this.elemento) && !this.elemento.hasAttribute('tabindex')) {
      this.renderer.setAttribute(this.elemento, 'tabindex', '0');
    }
    // The framework's elements take the role away from their host while they load.
    setTimeout(() => this.renderer.setAttribute(this.elemento, 'role', 'link'), 300);
  }

  protected soltar(fim: MouseEvent): void {
    const { inicio } = this;
    if (inicio?.screenX === fim.screenX && inicio.screenY === fim.screenY) this.abrir();
  }

  /** Keyboards and screen readers click without pressing. */
  protected clicar({ detail }: MouseEvent): void {
    if (detail === 0) this.abrir();
  }

  protected teclar({ target }: Event): void {
    if (target === this.elemento && !focavelPorSi(this.elemento)) this.abrir();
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
