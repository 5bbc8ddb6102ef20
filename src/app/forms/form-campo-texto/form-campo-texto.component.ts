import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { debounceTime, filter, Subject } from 'rxjs';
import { ValueControl } from '../value-control';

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
      [disabled]="desabilitado()"
      [placeholder]="placeholder()"
      [value]="texto()"
      (ionInput)="atualizarValor($event.detail.value ?? '')"
    />
  `,
})
export class FormCampoTextoComponent extends ValueControl<string> {
  readonly placeholder = input('');

  protected readonly texto = signal<string | null>(null);
  private readonly digitados$ = new Subject<string>();

  constructor() {
    super();
    this.digitados$
      .pipe(
        debounceTime(PAUSA_DIGITACAO),
        // The form may have written something else meanwhile.
        filter((texto) => texto === this.texto()),
        takeUntilDestroyed(),
      )
      .subscribe((texto) => this.mudar(texto.trim() || null));
  }

  protected override converter(escrito: unknown): string | null {
    const valor = super.converter(escrito);
    this.texto.set(valor);
    return valor;
  }

  protected atualizarValor(texto: string): void {
    this.texto.set(texto);
    this.digitados$.next(texto);
  }
}
