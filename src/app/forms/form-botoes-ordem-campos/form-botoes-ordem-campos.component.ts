/*
 * Moves or removes one row of a FormArray, changing in place the array that the parent hands in.
 * The arrows and the typed place both end in `mover`, which takes the control out and inserts it
 * again; the cross removes it directly. As the array is no signal, its changes are turned into
 * one, from which the row count and so the down arrow follow. After an arrow press the focus is
 * brought back once the page has rendered.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { FormArray } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { arrowDown, arrowUp, close } from 'ionicons/icons';
import { debounceTime, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { focar } from '../focus';

/**
 * Milliseconds of quiet before the rows are counted again: typing within a row changes the array's
 * value, too.
 */
const PAUSA_LISTA = 200;

/** Under each row of an editable list: moves the row by one place, or to a typed one, or removes it. */
@Component({
  selector: 'form-botoes-ordem-campos',
  imports: [BotaoIconeDirective, IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (mostrarMoverCima()) {
      <ion-button
        icone="arrow-up"
        nome="Mover para cima"
        size="small"
        fill="outline"
        (click)="moverCima($event)"
      />
    }
    @if (mostrarMoverBaixo()) {
      <ion-button
        icone="arrow-down"
        nome="Mover para baixo"
        size="small"
        fill="outline"
        (click)="moverBaixo($event)"
      />
    }
    @if (mostrarMoverCima() || mostrarMoverBaixo()) {
      <input
        #campo
        type="number"
        inputmode="numeric"
        aria-label="Posição"
        [value]="posicao()"
        (focus)="campo.value = ''"
        (blur)="atualizarPosicao(campo)"
        (keydown.enter)="$event.preventDefault(); campo.blur()"
      />
    }
    <ion-button
      icone="close"
      nome="Remover"
      size="small"
      fill="outline"
      color="danger"
      (click)="formArray().removeAt(index())"
    />
  `,
  styleUrls: ['../native-input.css', './form-botoes-ordem-campos.component.css'],
})
export class FormBotoesOrdemCamposComponent {
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly formArray = input.required<FormArray>();
  /** The row's place, from 0. */
  readonly index = input.required<number>();

  protected readonly posicao = computed(() => this.index() + 1);
  protected readonly mostrarMoverCima = computed(() => this.index() > 0);
  protected readonly mostrarMoverBaixo = computed(() => this.linhas() > this.index() + 1);

  private readonly mudancas = toSignal(
    toObservable(this.formArray).pipe(
      switchMap((formArray) => formArray.valueChanges.pipe(debounceTime(PAUSA_LISTA))),
    ),
  );
  /**
   * The length is no signal, so these two reads are what makes it count again. A new index does so
   * at once, without the pause.
   */
  private readonly linhas = computed(() => {
    this.mudancas();
    this.index();
    return this.formArray().length;
  });

  constructor() {
    addIcons({ arrowDown, arrowUp, close });
  }

  protected moverCima({ currentTarget }: Event): void {
    this.mover(this.index() - 1);
    this.manterFoco(currentTarget);
  }

  protected moverBaixo({ currentTarget }: Event): void {
    this.mover(this.index() + 1);
    this.manterFoco(currentTarget);
  }

  /**
   * Places count from 1 and are held within the list: of 4 rows, 99 leads to index 3 and -4 to
   * index 0.
   */
  protected atualizarPosicao(campo: HTMLInputElement): void {
    const digitada = Math.trunc(campo.valueAsNumber);
    // The focus has emptied the field, and the binding writes only a changed place: without this,
    // a row that stays would show none.
    campo.value = String(this.posicao());
    if (isNaN(digitada)) return;
    this.mover(Math.min(Math.max(digitada, 1), this.formArray().length) - 1);
  }

  /** The rows in between shift by one. */
  private mover(destino: number): void {
    if (destino === this.index()) return;
    const formArray = this.formArray();
    const linha = formArray.at(this.index());
    // Silent, so that listeners hear of one move and not of a list that is a row short. With "d"
    // going from 3 to 1, "abcd" becomes "abc", then "adbc".
    formArray.removeAt(this.index(), { emitEvent: false });
    formArray.insert(destino, linha);
  }

  /** A row that moves on the page loses the focus; the next press is to move it on. */
  private manterFoco(botao: EventTarget | null): void {
    afterNextRender(
      () => {
        // The pressed arrow is gone once the row has reached an end; the first button left takes
        // over.
        const proximo = this.elemento.contains(botao as Node)
          ? (botao as HTMLElement)
          : this.elemento.querySelector('ion-button');
        if (proximo) void focar(proximo);
      },
      { injector: this.injector },
    );
  }
}
