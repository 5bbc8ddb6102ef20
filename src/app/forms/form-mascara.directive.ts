import { DestroyRef, Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NgControl } from '@angular/forms';
import { Maskito } from '@maskito/core';
import { startWith } from 'rxjs';
import { FormatarDados } from '../core/format/formatar-dados';
import { mascaraCampo } from '../core/format/mask-input';
import type { ChaveMascara } from '../core/format/masks';

type ComponenteInput = HTMLElement & { getInputElement?: () => Promise<HTMLInputElement> };

/** Keeps a text field in a fixed pattern, while somebody types and whenever its value changes otherwise. */
@Directive({ selector: '[formMascara]' })
export class FormMascaraDirective implements OnInit {
  readonly formMascara = input.required<ChaveMascara>();

  private readonly host = inject<ElementRef<ComponenteInput>>(ElementRef).nativeElement;
  private readonly ngControl = inject(NgControl);
  private readonly formatarDados = inject(FormatarDados);
  private readonly destroyRef = inject(DestroyRef);

  ngOnInit(): void {
    void this.mascararDigitacao();
    const controle = this.ngControl.control!;
    controle.valueChanges
      .pipe(startWith(controle.value), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        const formatado = this.formatar(controle.value);
        if (formatado !== controle.value) controle.setValue(formatado);
      });
  }

  private formatar(valor: unknown): string {
    return this.formatarDados.formatarInformacao(this.formMascara(), valor);
  }

  /** In the input itself, so that the caret stays where somebody corrects a digit. */
  private async mascararDigitacao(): Promise<void> {
    const campo = this.host.getInputElement
      ? await this.host.getInputElement()
      : (this.host as HTMLElement as HTMLInputElement);
    if (!campo || this.destroyRef.destroyed) return;
    const mascara = new Maskito(
      campo,
      mascaraCampo((texto) => this.formatar(texto)),
    );
    this.destroyRef.onDestroy(() => mascara.destroy());
  }
}
