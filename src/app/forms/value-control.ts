import { DestroyRef, Directive, ElementRef, inject, signal } from '@angular/core';
import { type AbstractControl, type ControlValueAccessor, NgControl } from '@angular/forms';
import { LINHA_FORMULARIO } from './form-linha/linha-formulario';

/** Bubbles from a control whose options have arrived, with the name of its field. */
export const OPCOES_CHEGARAM = 'opcoesChegaram';

/** Bubbles from a control that is about to report what the user asked for some time ago. */
export const RESULTADO_CHEGOU = 'resultadoChegou';

/** Ionic's inputs put functions of their own over these, and leave them there for ever. */
const ENCOBERTAS = [
  'markAsTouched',
  'markAllAsTouched',
  'markAsUntouched',
  'markAsDirty',
  'markAsPristine',
] as const;

/**
 * The base of every form control: it keeps the value and speaks with the form. A control converts what the form
 * writes (`converter`), and reports with `mudar` what the user does. A written value is never reported back.
 */
@Directive()
export abstract class ValueControl<T> implements ControlValueAccessor {
  protected readonly ngControl = inject(NgControl, { self: true, optional: true });
  /** The row around the control names it for people who do not see it. */
  protected readonly linha = inject(LINHA_FORMULARIO, { optional: true });

  private readonly elementoControle = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly valor = signal<T | null>(null);
  readonly desabilitado = signal(false);

  propagarMudanca: (valor: T | null) => void = () => undefined;
  componenteTocado: () => void = () => undefined;

  constructor() {
    if (this.ngControl) this.ngControl.valueAccessor = this;
    inject(DestroyRef).onDestroy(() => {
      const campo: Partial<AbstractControl> = this.ngControl?.control ?? {};
      for (const encoberta of ENCOBERTAS) delete campo[encoberta];
    });
  }

  writeValue(valor: unknown): void {
    this.valor.set(this.converter(valor));
  }

  registerOnChange(propagar: (valor: T | null) => void): void {
    this.propagarMudanca = propagar;
  }

  registerOnTouched(tocado: () => void): void {
    this.componenteTocado = tocado;
  }

  setDisabledState(desabilitado: boolean): void {
    this.desabilitado.set(desabilitado);
  }

  /**
   * What is typed is no value yet, and the control says why below itself: then the field is not called empty, and the
   * form is not sent, which would drop it without a word.
   */
  avisoDigitado(): string | null {
    return null;
  }

  /** The row that an error is about, in a control with several; else its text stands below the control. */
  linhaErro(): HTMLElement | null {
    return null;
  }

  /** From what the form holds to what the control shows. */
  protected converter(valor: unknown): T | null {
    return (valor ?? null) as T | null;
  }

  /**
   * Gives the form what the options make of a written value: nobody chose that.
   *
   * @param primeiras these are the first options; later ones follow from what the user does elsewhere
   */
  protected devolver(valor: T | null, primeiras: boolean): void {
    // A form must not change while the page is being drawn, and writes its first value before it listens.
    queueMicrotask(() => {
      if (this.valor() !== valor) return;
      this.propagarMudanca(valor);
      const [campo, ...abaixo] = this.ngControl?.path ?? [];
      if (!primeiras || !campo || abaixo.length) return;
      this.elementoControle.dispatchEvent(
        new CustomEvent(OPCOES_CHEGARAM, { bubbles: true, detail: campo }),
      );
    });
  }

  /** To be called ahead of `mudar` for what takes a while after the press, such as finding a position. */
  protected anunciarResultado(): void {
    this.elementoControle.dispatchEvent(new CustomEvent(RESULTADO_CHEGOU, { bubbles: true }));
  }

  /** The user changed the value. */
  protected mudar(valor: T | null): void {
    this.valor.set(valor);
    this.propagarMudanca(valor);
    this.componenteTocado();
  }
}
