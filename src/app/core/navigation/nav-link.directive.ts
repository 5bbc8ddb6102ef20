import { booleanAttribute, Directive, effect, ElementRef, inject, input } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import { AbrirEnderecoUrl, NavegarPara } from './navegacao.actions';
import { NavegacaoState } from './navegacao.state';

const TOQUE_DUPLO = 500;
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
  private destino?: string;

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
    if (noLugar && fim.button === 0 && !this.ficaComNavegador(fim)) this.abrir();
  }

  protected clicar(clique: MouseEvent): void {
    const { inicio } = this;
    this.inicio = undefined;
    if (this.ficaComNavegador(clique)) return;
    // The address itself would load the whole app anew.
    if ('href' in this.elemento) clique.preventDefault();
    // Keyboards and screen readers click without pressing.
    if (!inicio) this.abrir();
  }

  /** What is no link or button by itself gets no click from the keyboard. */
  protected teclar({ target }: Event): void {
    const { elemento } = this;
    // A press that ended elsewhere had no click.
    this.inicio = undefined;
    if (target === elemento && !('href' in elemento) && elemento.tagName !== 'BUTTON') this.abrir();
  }

  /** With these keys a real link opens in a tab or window of its own. */
  private ficaComNavegador({ ctrlKey, metaKey, shiftKey }: MouseEvent): boolean {
    return 'href' in this.elemento && (ctrlKey || metaKey || shiftKey);
  }

  /** A double or impatient press asks once; who has moved on from where it led may ask again. */
  private abrir(): void {
    const telaAtual = () => this.store.selectSnapshot(NavegacaoState.telaAtual);
    const agora = performance.now();
    const passou = agora - this.ultimoPedido;
    if (passou < TOQUE_DUPLO || (passou < JANELA && telaAtual() === this.destino)) return;
    this.ultimoPedido = agora;
    this.pedir();
    this.destino = telaAtual();
  }

  private pedir(): void {
    const caminho = this.navLink();
    if (this.navNovaAba() && !Capacitor.isNativePlatform()) {
      this.store.dispatch(new AbrirEnderecoUrl({ url: location.origin + caminho }));
      return;
    }
    const nivel = parseInt(String(this.navNivel()), 10);
    this.store.dispatch(new NavegarPara(Number.isNaN(nivel) ? { caminho } : { caminho, nivel }));
  }
}
