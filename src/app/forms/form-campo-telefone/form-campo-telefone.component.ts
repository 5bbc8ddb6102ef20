/*
 * Keeps a phone number in two forms: the text on the screen, formatted by the current country's
 * pattern, and the value for the form, which is null until the number is complete. Written values
 * pass through converter, typed or pasted text through lerDigitado and obterNumero. Both paths may
 * switch the country, and they must do so before formatting, because the pattern is read from the
 * current country.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { caretDown } from 'ionicons/icons';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { FormatarDados } from '../../core/format/formatar-dados';
import { mascaraCampo } from '../../core/format/mask-input';
import { celularToSys, paisTelefone } from '../../core/format/phones';
import type { OpcaoPais } from '../../core/time/i18n';
import { I18N } from '../../core/tokens';
import { compondo, mascararDigitacao } from '../mascarar-digitacao';
import { ValueControl } from '../value-control';
import { FormCampoTelefonePopoverComponent } from './form-campo-telefone-popover.component';

/** A mobile number: shown in the way of its country, stored as "+", country code and digits; null while incomplete. */
@Component({
  selector: 'form-campo-telefone',
  imports: [IonButton, IonIcon, IonInput, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-telefone.component.html',
  styleUrl: './form-campo-telefone.component.css',
})
export class FormCampoTelefoneComponent extends ValueControl<string> {
  private readonly formatarDados = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);

  /** Whether the user may choose another country. */
  readonly mudarPais = input(true, { transform: booleanAttribute });

  protected readonly paises = this.i18n.OP_PAISES;
  /**
   * Without a country there is no pattern, and typed text is ignored until one is set.
   */
  protected readonly pais = signal<OpcaoPais | null>(this.i18n.OP_PAIS ?? null);
  protected readonly texto = signal('');
  protected readonly foco = signal(false);
  protected readonly compondo = compondo;
  /**
   * Some text but no valid number. An unreadable written value empties the text too, so it raises
   * no warning.
   */
  protected readonly incompleto = computed(() => !!this.pais() && !!this.texto() && !this.valor());
  protected readonly aviso = computed(
    () => `Informe o número completo! ${this.pais()?.extras?.placeholder ?? ''}`,
  );

  private readonly campo = viewChild.required<unknown, ElementRef<HTMLIonInputElement>>(IonInput, {
    read: ElementRef,
  });

  constructor() {
    super();
    addIcons({ caretDown });
    const destroyRef = inject(DestroyRef);
    // The input element exists only once the view is rendered. The mask formats through
    // lerDigitado, so a pasted code can switch the country here as well.
    afterNextRender(() => {
      const mascara = mascaraCampo((texto) => this.lerDigitado(texto));
      void mascararDigitacao(this.campo().nativeElement, mascara, destroyRef);
    });
  }

  override avisoDigitado(): string | null {
    return this.incompleto() ? this.aviso() : null;
  }

  /** The written value goes back to the form only when the user edits the number. */
  protected override converter(escrito: unknown): string | null {
    const texto = typeof escrito === 'string' ? escrito : '';
    const valor = celularToSys(texto, this.pais()?.valor);
    const codigo = paisTelefone(valor);
    // Has to come before the formatting below, which uses the new country's pattern. A code that
    // is not in the list leaves the current country in place.
    this.pais.update((atual) => this.paises.find((pais) => pais.valor === codigo) ?? atual);
    this.texto.set(valor ? this.formatarNumero(valor.replace(codigo ?? '', '')) : '');
    return valor;
  }

  protected onIonChange(digitado: string, compondo: boolean): void {
    if (!this.pais()) return;
    const texto = this.lerDigitado(digitado);
    // During composition the raw text stays, since rewriting it would disturb the input method;
    // the number is still taken from the formatted text.
    this.texto.set(compondo ? digitado : texto);
    const numero = this.obterNumero(texto);
    // While the number stays incomplete it remains null, so the form is not told again at each
    // key.
    if (numero !== this.valor()) this.mudar(numero);
  }

  protected async selecionarPais(evento: Event): Promise<void> {
    const resultado = await this.modais.abrirPopover<OpcaoPais>(
      evento,
      FormCampoTelefonePopoverComponent,
      { opcoes: this.paises, valor: this.pais() },
      { mode: 'ios' },
    );
    const pais = resultado?.role === 'pais' ? resultado.data : null;
    // Dismissing the list or picking the same country keeps the number.
    if (!pais || pais.valor === this.pais()?.valor) return;
    this.pais.set(pais);
    // Digits of one country are not reread as another's. The form hears of it only if it held a
    // number.
    this.texto.set('');
    if (this.valor()) this.mudar(null);
  }

  private formatarNumero(texto: string): string {
    const mascara = this.pais()?.extras?.mascara;
    return mascara ? this.formatarDados.formatarInformacao('celular', texto, mascara) : texto;
  }

  /**
   * A number that is pasted, or filled in by the browser, may bring its country code. Cut to the pattern together with
   * its code it would be somebody else's number.
   */
  private lerDigitado(digitado: string): string {
    const texto = this.comMais(digitado.trim());
    if (!texto.startsWith('+')) return this.formatarNumero(texto);
    const codigo = paisTelefone(texto);
    const pais = this.paises.find(({ valor }) => valor === codigo);
    // An unlisted country, or a different one where mudarPais is off, leaves the text uncut with
    // its plus sign, by which obterNumero rejects it.
    if (!pais || (pais.valor !== this.pais()?.valor && !this.mudarPais())) return texto;
    this.pais.set(pais);
    return this.formatarNumero(texto.replace(pais.valor, ''));
  }

  /** "0055 51 …" and "55 51 …" bring their code too, "051 …" only the zero that some dial first. */
  private comMais(texto: string): string {
    const pais = this.pais();
    const mascara = pais?.extras?.mascara;
    if (!mascara || texto.startsWith('+')) return texto;
    // With Brazil, '0055 (11) 98765-4321' becomes 5511987654321, whose 13 digits match code plus
    // pattern, so it gets its plus sign. '011 98765 4321' becomes 11987654321 and stays local.
    const numero = texto.replace(/\D/g, '').replace(/^0+/, '');
    const completo = (pais.valor + mascara).replace(/\D/g, '').length;
    // The prefix alone would not do: 55987654321 also starts with 55, but its 11 digits make it a
    // local number.
    return numero.length === completo && `+${numero}`.startsWith(pais.valor)
      ? `+${numero}`
      : numero;
  }

  private obterNumero(texto: string): string | null {
    const pais = this.pais();
    const mascara = pais?.extras?.mascara;
    // A number is complete when its formatted text is as long as the pattern. The plus sign needs
    // its own check: '+1 555 123 4567' has 15 characters, just like '(11) 98765-4321'.
    if (mascara && (texto.length !== mascara.length || texto.startsWith('+'))) return null;
    return celularToSys(texto, pais?.valor);
  }
}
