/*
 * Holds back typed text and reports it to the form after a pause in typing or when the field is
 * left, whichever comes first. The screen text and the reported value are kept apart, so trimming
 * does not move the text under the user's cursor.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { debounceTime, Subject } from 'rxjs';
import { ValueControl } from '../value-control';

/**
 * In milliseconds; each further key starts the wait again.
 */
const PAUSA_DIGITACAO = 300;

/** A longer text. The form gets it trimmed; on the screen it stays as typed. */
@Component({
  selector: 'form-campo-texto',
  imports: [IonTextarea],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-textarea
      autoGrow
      [rows]="2"
      [attr.aria-labelledby]="linha?.idRotulo"
      [attr.aria-label]="linha ? null : placeholder()"
      [disabled]="desabilitado()"
      [placeholder]="placeholder()"
      [value]="texto()"
      (ionInput)="atualizarValor($event.detail.value ?? '')"
      (ionBlur)="relatar()"
    />
  `,
})
export class FormCampoTextoComponent extends ValueControl<string> {
  readonly placeholder = input('');

  protected readonly texto = signal<string | null>(null);
  private readonly digitados$ = new Subject<void>();
  /** Typed, and not yet known to the form. */
  private pendente = false;

  constructor() {
    super();
    this.digitados$
      .pipe(debounceTime(PAUSA_DIGITACAO), takeUntilDestroyed())
      .subscribe(() => this.relatar());
  }

  protected override converter(escrito: unknown): string | null {
    const valor = super.converter(escrito);
    this.texto.set(valor);
    // A written value replaces what was typed. A pause still running then ends in relatar with
    // nothing to report.
    this.pendente = false;
    return valor;
  }

  protected atualizarValor(texto: string): void {
    this.texto.set(texto);
    this.pendente = true;
    this.digitados$.next();
  }

  protected relatar(): void {
    // Leaving the field 100 ms after the last key reports at once; when the pause ends, the
    // cleared flag prevents a second report.
    if (!this.pendente) return;
    this.pendente = false;
    // ' a ' is reported as 'a', and text of spaces alone as null.
    this.mudar(this.texto()?.trim() || null);
  }
}
