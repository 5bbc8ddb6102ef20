import {
  afterRenderEffect,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { debounceTime, Subject } from 'rxjs';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { ValueControl } from '../value-control';

const ESPERA_PRIMEIRO = 200;
const PAUSA_ESCOLHA = 50;
/** Only there the bar may be wider than the page, and looking for the chosen segment has the whole page laid out. */
const CELULAR = '(max-width: 599px)';

/** One of a few options as a segment bar. Unless told otherwise it always holds a choice: the first, if need be. */
@Component({
  selector: 'form-campo-segmentos',
  imports: [IonLabel, IonSegment, IonSegmentButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <!-- With the gesture, a finger that moves the bar would change the choice. -->
    <ion-segment
      #barra
      [swipeGesture]="false"
      [scrollable]="umaLinha"
      [attr.aria-label]="ariaLabel()"
      [attr.aria-labelledby]="linha?.idRotulo"
      [disabled]="desabilitado()"
      [value]="chave()"
      (ionChange)="marcarSegmento($event.detail.value)"
    >
      @for (segmento of segmentos(); track segmento[0]) {
        <ion-segment-button [value]="segmento[0]">
          <ion-label>{{ segmento[1].label }}</ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styleUrl: './form-campo-segmentos.component.css',
})
export class FormCampoSegmentosComponent extends ValueControl<Opcao> {
  readonly opcoes = input<Opcao[] | null>();
  /** Where no `form-linha` names it. */
  readonly ariaLabel = input<string | null>(null, { alias: 'aria-label' });
  readonly marcarPrimeiro = input(true, { transform: booleanAttribute });

  protected readonly umaLinha = matchMedia(CELULAR).matches;

  /** By the JSON text of their value, so that 1 and "1" are two segments. */
  protected readonly segmentos = computed(
    () => new Map((this.opcoes() ?? []).map((opcao) => [chaveDe(opcao.valor), opcao])),
  );
  /** Undefined while no segment is chosen. */
  protected readonly chave = signal<string | undefined>(undefined);
  /** What the form knows. */
  private chaveRelatada?: string;
  private readonly escolhas$ = new Subject<void>();
  private readonly barra = viewChild.required<string, ElementRef<HTMLElement>>('barra', {
    read: ElementRef,
  });

  constructor() {
    super();
    toObservable(this.opcoes)
      .pipe(debounceTime(ESPERA_PRIMEIRO), takeUntilDestroyed())
      .subscribe(() => this.escolherPrimeiro());
    this.escolhas$
      .pipe(debounceTime(PAUSA_ESCOLHA), takeUntilDestroyed())
      .subscribe(() => this.relatar());
    afterRenderEffect(() => this.mostrarEscolhido());
  }

  /** The bar itself moves only to what is chosen later. */
  private mostrarEscolhido(): void {
    const barra = this.barra().nativeElement;
    const posicao = [...this.segmentos().keys()].indexOf(untracked(this.chave) ?? '');
    const botao = barra.children[posicao] as HTMLElement | undefined;
    if (!this.umaLinha || !botao || !posicao) return;
    barra.scrollLeft = botao.offsetLeft - (barra.clientWidth - botao.offsetWidth) / 2;
  }

  protected override converter(escrito: unknown): Opcao | null {
    const valor = converterOptionValor(escrito);
    const chave = valor === null ? undefined : chaveDe(valor);
    // A form that repeats what it knows takes back no choice that it has yet to hear of.
    if (chave !== this.chaveRelatada) this.chave.set(chave);
    this.chaveRelatada = chave;
    return untracked(this.segmentos).get(chave ?? '') ?? null;
  }

  protected marcarSegmento(chave: unknown): void {
    this.chave.set(chave as string);
    this.escolhas$.next();
  }

  private escolherPrimeiro(): void {
    const [primeira] = this.segmentos().keys();
    if (this.marcarPrimeiro() && primeira && !this.segmentos().has(this.chave() ?? '')) {
      this.marcarSegmento(primeira);
    }
  }

  private relatar(): void {
    const chave = this.chave();
    // The form may have written a value since.
    if (chave === this.chaveRelatada) return;
    this.chaveRelatada = chave;
    this.mudar(this.segmentos().get(chave ?? '') ?? null);
  }
}

const chaveDe = (valor: unknown): string => JSON.stringify(valor) ?? 'null';
