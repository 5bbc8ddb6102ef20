/*
 * Lets a time be typed into a text control of its own and tries each change as a value. A
 * well-formed time, or an empty text, goes on to the form through `mudar`; anything else leaves
 * the value alone until `sair` says what is wrong with it. A suggestion taken from the list goes
 * through `mudar` as well. The warning lasts until the next value or the next typing, and
 * `avisoDigitado` lets the form treat it as an error.
 */
import {
  ChangeDetectionStrategy,
  ChangeDetectorRef,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { addIcons } from 'ionicons';
import { closeCircle, timeOutline } from 'ionicons/icons';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { FormatarDados } from '../../core/format/formatar-dados';
import type { Opcao } from '../../core/utils/opcao.model';
import { isOp } from '../../core/utils/opcoes';
import { buscarOpcoes } from '../form-busca-opcoes/buscar-opcoes';
import { carregarOpcoes } from '../form-campo-marcar-modal/carregar-opcoes';
import { FormMascaraDirective } from '../form-mascara.directive';
import { formatObjToMsg } from '../error-messages';
import { Validadores } from '../validadores';
import { ValueControl } from '../value-control';

/**
 * A time of day, typed or taken from a list of suggestions. The value is the suggestion with that time, or else the
 * "HH:mm" text. A text that is no time changes nothing, and says so once the field is left.
 */
@Component({
  selector: 'form-campo-horario',
  imports: [BotaoIconeDirective, FormMascaraDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-horario.component.html',
  styleUrls: ['../native-input.css', '../field-button.css', './form-campo-horario.component.css'],
})
export class FormCampoHorarioComponent extends ValueControl<Opcao | string> {
  private readonly modais = inject(ModaisService);
  private readonly formatarDados = inject(FormatarDados);
  private readonly changeDetector = inject(ChangeDetectorRef);

  /** Without a form the value is bound directly. */
  override readonly valor = model<Opcao | string | null>(null);
  override readonly desabilitado = model(false);
  readonly placeholder = input('Horário');
  /** Suggested times; their `valor` is an "HH:mm" text. */
  readonly opcoes = input<Opcao[] | null>();

  protected readonly digitar = signal(false);
  /**
   * The bare time of either kind of value: an option with `valor` "10:00" and the text "10:00"
   * both give "10:00", and no value gives an empty text.
   */
  protected readonly horario = computed(() => {
    const valor = this.valor();
    return (isOp(valor) ? (valor.valor as string) : valor) || '';
  });
  /** What was wrong with the last text, until there is another value. */
  protected readonly aviso = linkedSignal({ source: this.valor, computation: () => '' });
  /**
   * Holds the keys as typed, apart from `valor`, so half a time does not become the value.
   */
  protected readonly texto = new FormControl('', { nonNullable: true });

  private readonly campo = viewChild<ElementRef<HTMLInputElement>>('campo');
  private readonly botao = viewChild<ElementRef<HTMLButtonElement>>('botao');

  constructor() {
    super();
    addIcons({ closeCircle, timeOutline });
    this.texto.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((texto) => this.atualizarValor(texto));
  }

  override avisoDigitado(): string | null {
    return this.aviso() || null;
  }

  /**
   * `aviso` resets by itself when `valor` changes, but not when the same value is written again.
   * Clearing it here covers that case, and `mudar` does the same for a choice that repeats the
   * value.
   */
  protected override converter(escrito: unknown): Opcao | string | null {
    this.aviso.set('');
    return super.converter(escrito);
  }

  protected override mudar(valor: Opcao | string | null): void {
    this.aviso.set('');
    super.mudar(valor);
  }

  /**
   * The text is filled without an event, so opening the field is no change. The rendering is
   * forced because the input may not exist before it, and `select` would then be skipped.
   */
  protected permitirEdicao(): void {
    this.aviso.set('');
    this.texto.setValue(this.horario(), { emitEvent: false });
    this.digitar.set(true);
    // Phones open their keyboard only for a focus that the tap itself gives.
    this.changeDetector.detectChanges();
    this.campo()?.nativeElement.select();
  }

  /**
   * The value is kept: after 2500 is typed over 08:30, the field is still at 08:30 and the warning
   * explains why.
   */
  protected sair(): void {
    this.digitar.set(false);
    this.aviso.set(formatObjToMsg(Validadores.horasMinutos(this.texto) ?? {}));
  }

  /**
   * Preventing the default also tells the form's Enter handling to stay out. The button has to be
   * rendered again before it can take the focus back.
   */
  protected concluir(evento: Event): void {
    evento.preventDefault();
    this.sair();
    this.changeDetector.detectChanges();
    this.botao()?.nativeElement.focus();
  }

  /**
   * Closing the list in another way changes nothing, while a selection without data clears the
   * value. The suggestions are read at each search, so ones that load late are found too.
   */
  protected async mostrarOpcoes(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<Opcao>(
      carregarOpcoes,
      { fnBusca: (texto: string) => buscarOpcoes(texto, this.opcoes() ?? []) },
      { htmlAttributes: { 'aria-label': 'Horários sugeridos' } },
    );
    if (role === 'selecionar') this.mudar(data ?? null);
  }

  /**
   * "1000" becomes "10:00" and takes the suggestion with that time, "0930" has none and stays the
   * text "09:30", and an empty text becomes null. Typing the time that is already held returns
   * early, which keeps an option from being set again.
   */
  private atualizarValor(digitado: string): void {
    const horario = this.formatarDados.formatarInformacao('horasMinutos', digitado);
    if (horario === this.horario() || Validadores.horasMinutos({ value: horario })) return;
    this.mudar(this.opcoes()?.find(({ valor }) => valor === horario) ?? (horario || null));
  }
}
