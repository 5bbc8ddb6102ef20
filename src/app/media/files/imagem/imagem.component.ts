import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { of, startWith, switchMap } from 'rxjs';
import type { Imagem } from '../../../core/files/imagem.model';
import { ImagensService } from '../../../core/files/imagens.service';
import { ArqZoomDirective } from '../zoom/arq-zoom.directive';

/**
 * A stored picture, or an icon while there is none or it cannot be loaded. The classes "avatar" (round), "thumb" (square), "cover", "contain"
 * and "border-secondary" choose its form; the variables "--imagem-width" and "--imagem-height" its size.
 */
@Component({
  selector: 'app-imagem',
  imports: [ArqZoomDirective, IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (endereco(); as endereco) {
      @if (imagemComZoom()) {
        <img arqZoom alt="" [src]="endereco" (error)="adiar(endereco)" />
      } @else {
        <img alt="" [src]="endereco" (error)="adiar(endereco)" />
      }
    } @else if (iconePadrao(); as icone) {
      @if (ehNome(icone)) {
        <ion-icon aria-hidden="true" [name]="icone" [color]="iconeCor() || 'medium'" />
      } @else {
        <span
          aria-hidden="true"
          [class]="'arquivo ion-color-' + (iconeCor() || 'medium')"
          [style.--icone]="'url(' + icone + ')'"
        ></span>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      /* Else a picture that is higher than its place shows its upper end only. */
      grid-template-rows: 100%;
      place-items: center;
      width: var(--imagem-width, 100%);
      height: var(--imagem-height, auto);
      min-height: var(--imagem-min-height);
      max-height: var(--imagem-max-height);
      overflow: hidden;
    }
    :host(.avatar),
    :host(.thumb) {
      flex: none;
      width: var(--imagem-width, 40px);
      height: var(--imagem-height, 40px);
    }
    :host(.avatar) {
      border-radius: 50%;
    }
    :host(.border-secondary) {
      border: 2px solid var(--ion-color-secondary);
    }
    img {
      width: 100%;
      height: 100%;
      max-height: inherit;
      object-fit: contain;
    }
    :host(.avatar) img,
    :host(.cover) img {
      object-fit: cover;
    }
    ion-icon,
    .arquivo {
      width: 100%;
      height: 100%;
      max-height: inherit;
    }
    /* Long lists have one in each row: as an element of the framework it would take ten times as long. */
    .arquivo {
      background: var(--ion-color-base);
      mask: var(--icone) center / contain no-repeat;
    }
  `,
})
export class ImagemComponent {
  private readonly imagens = inject(ImagensService);

  readonly imagem = input<Partial<Imagem> | null>();
  /** An icon's name, or the path of its file. */
  readonly iconePadrao = input<string | null>();
  readonly iconeCor = input<string | null>('medium');
  /** A tap shows the picture on the whole screen. */
  readonly imagemComZoom = input(false, { transform: booleanAttribute });

  /** Of a picture that is still on its way: as soon as it has arrived. */
  private readonly enderecoQueChega = toSignal(
    toObservable(this.imagem).pipe(
      switchMap((imagem) =>
        imagem && !imagem.url
          ? this.imagens.obterUrlImagem(imagem).pipe(startWith(null))
          : of(null),
      ),
    ),
  );
  /** Could not be loaded, as without a connection. */
  private readonly adiado = signal<string | null>(null);
  protected readonly endereco = computed(() => {
    const endereco = this.imagem()?.url || this.enderecoQueChega();
    return endereco === this.adiado() ? null : endereco;
  });

  protected adiar(endereco: string): void {
    this.adiado.set(endereco);
    window.addEventListener('online', () => this.adiado.set(null), { once: true });
  }

  protected readonly ehNome = (icone: string) => /^[\w-]+$/.test(icone);
}
