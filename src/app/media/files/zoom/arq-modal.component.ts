/*
 * Enlarges one picture in a dialog with the Swiper zoom module. After the first render a timer
 * waits before the viewer is made; until then the buttons are not drawn and the wheel zooms
 * nothing. Buttons and wheel both end in one method, which multiplies the current scale and keeps
 * it under the limit that the viewer has too. Destroying the component stops a waiting timer and
 * the viewer, if there is one.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { addCircleOutline, removeCircleOutline } from 'ionicons/icons';
import Swiper from 'swiper';
import { Zoom } from 'swiper/modules';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';

/** The viewer measures the picture, which has to stand still. */
const ESPERA_ABERTURA = 300;
const ESCALA_MAXIMA = 3;
const PASSO_BOTAO = 1.5;

/** One picture on the whole screen: pinch, double tap, wheel and buttons zoom it. */
@Component({
  selector: 'arq-modal',
  imports: [BotaoIconeDirective, IonButton, NavModalComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Foto" fixo (sair)="fechar()()">
      <div #moldura class="swiper" (wheel)="girarRoda($event)">
        <div class="swiper-wrapper">
          <div class="swiper-slide">
            <div class="swiper-zoom-container">
              <img [alt]="img().alt || 'Foto'" [src]="img().src" />
            </div>
          </div>
        </div>
      </div>
      @if (visualizador()) {
        <div slot="fixed" class="botoes">
          <ion-button
            icone="add-circle-outline"
            nome="Ampliar"
            fill="solid"
            shape="round"
            (click)="multiplicar(passo)"
          />
          <ion-button
            icone="remove-circle-outline"
            nome="Reduzir"
            fill="solid"
            shape="round"
            (click)="multiplicar(1 / passo)"
          />
        </div>
      }
    </nav-modal>
  `,
  encapsulation: ViewEncapsulation.None,
  styleUrl: './arq-modal.component.css',
})
export class ArqModalComponent {
  static readonly classeModal = 'modal-zoom tela-cheia';

  /** The picture that was tapped. */
  readonly img = input.required<HTMLImageElement>();
  readonly fechar = input.required<FecharModal>();

  private readonly moldura = viewChild.required<ElementRef<HTMLElement>>('moldura');
  protected readonly visualizador = signal<Swiper | null>(null);
  protected readonly passo = PASSO_BOTAO;

  constructor() {
    addIcons({ addCircleOutline, removeCircleOutline });
    let espera: ReturnType<typeof setTimeout> | undefined;
    afterNextRender(() => (espera = setTimeout(() => this.iniciar(), ESPERA_ABERTURA)));
    inject(DestroyRef).onDestroy(() => {
      // A dialog closed before the wait is over would otherwise still build a viewer on an element
      // that is gone.
      clearTimeout(espera);
      this.visualizador()?.destroy();
    });
  }

  protected multiplicar(fator: number): void {
    // The viewer is there by now: the buttons are drawn only with it, and girarRoda checks first.
    const { zoom } = this.visualizador()!;
    // From 1, the enlarging button gives 1.5, then 2.25, then 3, as 3.375 is cut to the limit.
    const escala = Math.min(zoom.scale * fator, ESCALA_MAXIMA);
    // At 1 or less the picture goes back to its unzoomed place: reducing from 1.5 lands here.
    if (escala > 1) zoom.in(escala);
    else zoom.out();
  }

  protected girarRoda(evento: WheelEvent): void {
    evento.preventDefault();
    // The exponent makes equal turns up and down cancel out: a deltaY of -100 multiplies by about
    // 1.28, one of 100 by about 0.78.
    if (this.visualizador()) this.multiplicar(Math.exp(-evento.deltaY / 400));
  }

  private iniciar(): void {
    this.visualizador.set(
      new Swiper(this.moldura().nativeElement, {
        modules: [Zoom],
        zoom: { maxRatio: ESCALA_MAXIMA },
      }),
    );
  }
}
