import { DestroyRef, Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { NgControl } from '@angular/forms';
import type { MaskitoElement } from '@maskito/core';
import { merge, startWith } from 'rxjs';
import { FormatarDados } from '../core/format/formatar-dados';
import { mascaraCampo } from '../core/format/mask-input';
import type { ChaveMascara } from '../core/format/masks';
import { mascararDigitacao, selecionarAoEntrar } from './mascarar-digitacao';

const semAcentos = (valor: unknown): string =>
  String(valor ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '');

/** Patterns that would take out a letter for its accent, or for being a capital. */
const SIMPLIFICAR: Partial<Record<ChaveMascara, (valor: unknown) => string>> = {
  bucket: (valor) => semAcentos(valor).toLowerCase(),
  cardHolder: semAcentos,
};

/** Keeps a text field in a fixed pattern, while somebody types and whenever its value changes otherwise. */
@Directive({
  selector: '[formMascara]',
  host: { '(compositionstart)': 'compondo = true', '(compositionend)': 'compondo = false' },
})
export class FormMascaraDirective implements OnInit {
  readonly formMascara = input.required<ChaveMascara>();

  private readonly host =
    inject<ElementRef<HTMLIonInputElement | HTMLInputElement>>(ElementRef).nativeElement;
  private readonly ngControl = inject(NgControl);
  private readonly formatarDados = inject(FormatarDados);
  private readonly destroyRef = inject(DestroyRef);
  private readonly outraMascara$ = toObservable(this.formMascara);

  /** A word that a phone's keyboard is still putting together is masked when it is done. */
  protected compondo = false;

  ngOnInit(): void {
    const mascara = mascaraCampo((texto) => this.formatar(texto));
    // A time is always full: what is typed into the middle of it would push its last digits out.
    const plugins =
      this.formMascara() === 'horasMinutos'
        ? [(campo: MaskitoElement) => selecionarAoEntrar(campo)]
        : [];
    void mascararDigitacao(this.host, { ...mascara, plugins }, this.destroyRef);
    const controle = this.ngControl.control!;
    merge(controle.valueChanges, this.outraMascara$)
      .pipe(startWith(controle.value), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        if (this.compondo) return;
        const formatado = this.formatar(controle.value);
        if (formatado !== controle.value) controle.setValue(formatado);
      });
  }

  private formatar(valor: unknown): string {
    const chave = this.formMascara();
    return this.formatarDados.formatarInformacao(chave, SIMPLIFICAR[chave]?.(valor) ?? valor);
  }
}
