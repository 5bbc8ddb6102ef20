/*
 * Shows one picture large, with arrows and a row of thumbnails to change it. Arrows, thumbnails
 * and the timer all move the same index, from which the template picks the picture. The index in
 * turn depends on how many pictures there are, so a shorter list pulls it back into range.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { arrowBackCircleOutline, arrowForwardCircleOutline } from 'ionicons/icons';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { ArqZoomDirective } from '../zoom/arq-zoom.directive';

/**
 * One picture of several at a time. "--slider-background", "--slider-color" (of its buttons) and "--slider-height" fit it
 * to its surroundings.
 */
@Component({
  selector: 'arq-slider',
  imports: [ArqZoomDirective, BotaoIconeDirective, IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="principal">
      @if (imagens()?.[index()]?.url; as url) {
        <img arqZoom alt="" [src]="url" />
      }
      <ion-button
        icone="arrow-back-circle-outline"
        nome="Anterior"
        class="anterior"
        (click)="proximaImagem(-1)"
      />
      <ion-button
        icone="arrow-forward-circle-outline"
        nome="Próxima"
        class="proxima"
        (click)="proximaImagem(1)"
      />
    </div>
    <div class="miniaturas">
      @for (imagem of imagens(); track imagem.url ?? $index) {
        <button
          type="button"
          [attr.aria-label]="'Foto ' + ($index + 1)"
          [disabled]="$index === index()"
          (click)="setarIndex($index)"
        >
          <img alt="" loading="lazy" [src]="imagem.url ?? ''" />
        </button>
      }
    </div>
  `,
  styleUrl: './arq-slider.component.css',
})
export class ArqSliderComponent {
  readonly imagens = input<readonly { url?: string | null }[] | null>();
  /** Seconds until the next picture comes by itself; never, when empty. */
  readonly segundosTroca = input<number | null>();

  /**
   * Counts an empty or absent list as 1, because proximaImagem divides by it: the remainder by 0
   * would be NaN, while by 1 the index stays 0.
   */
  private readonly total = computed(() => this.imagens()?.length || 1);
  /** Other pictures may be fewer. */
  protected readonly index = linkedSignal<number, number>({
    source: this.total,
    // Keeps the place where it can. At index 2 of three pictures, a list cut to one gives min(2,
    // 0) = 0. A new list of the same length leaves the index alone.
    computation: (total, anterior) => Math.min(anterior?.value ?? 0, total - 1),
  });
  private readonly pausado = signal(false);

  constructor() {
    addIcons({ arrowBackCircleOutline, arrowForwardCircleOutline });
    // Runs again when the period or the pause changes, and the old timer is cleared first, so two
    // never run together. After a pause a full period starts anew. The index is not read here, so
    // a tap does not restart the timer.
    effect((aoParar) => {
      const segundos = this.segundosTroca();
      if (!segundos || this.pausado()) return;
      const relogio = setInterval(() => this.proximaImagem(1), segundos * 1000);
      aoParar(() => clearInterval(relogio));
    });
  }

  /** Wraps around at both ends. */
  proximaImagem(passo: number): void {
    // The total is added because % keeps the sign in JavaScript: from the first of three, a step
    // of -1 gives (3 + 0 - 1) % 3 = 2, not -1. This holds for steps down to -total.
    this.index.update((atual) => (this.total() + atual + passo) % this.total());
  }

  /**
   * Taken as it is, so it has to lie between 0 and total - 1, as the thumbnails give it.
   */
  setarIndex(index: number): void {
    this.index.set(index);
  }

  /** Stops the pictures from coming by themselves, or lets them go on. */
  pausar(pausado: boolean): void {
    this.pausado.set(pausado);
  }
}
