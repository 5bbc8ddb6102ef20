/*
 * Edits a date as three texts that are kept apart from the form's value. Typing changes the texts
 * and, after a pause, tidies them; leaving an input reads them as one date and passes it to the
 * form if it differs from the value held. What the form writes goes the other way, through
 * `converter`, which refills the texts. The warning and the completeness are derived from the same
 * texts, and `formatoString` matters at the border to the form, where the record becomes text.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, Subject } from 'rxjs';
import { diffObjetos } from '../../core/utils/diff-objetos';
import type { DiaMesAno } from '../../core/utils/dia-mes-ano';
import { ValueControl } from '../value-control';
import {
  lerData,
  noFuturo,
  normalizarTextos,
  separarData,
  type Textos,
} from './data-digitada.rules';

/**
 * Milliseconds without a key before the texts are tidied; each further key starts the wait again.
 */
const PAUSA_DIGITACAO = 300;
const VAZIO: Textos = { dia: '', mes: '', ano: '' };

/** A birthday or birth date, typed as day, month and year. The value changes when one of the three is left. */
@Component({
  selector: 'form-campo-dia-mes-ano',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (parte of partes(); track parte.nome) {
      <label>
        <span [class.obrigatorio]="parte.obrigatorio">{{ parte.rotulo }}</span>
        <input
          #campo
          type="tel"
          autocomplete="off"
          [disabled]="desabilitado()"
          [placeholder]="parte.placeholder"
          [value]="textos()[parte.nome]"
          (focus)="selecionarTexto(campo)"
          (input)="digitar(parte.nome, campo.value)"
          (blur)="sair()"
        />
      </label>
    }
    @if (!foco() && aviso(); as aviso) {
      <div class="aviso" role="status">{{ aviso }}</div>
    }
  `,
  styleUrls: ['../native-input.css', './form-campo-dia-mes-ano.component.css'],
  host: { '(focusin)': 'foco.set(true)', '(focusout)': 'foco.set(false)' },
})
export class FormCampoDiaMesAnoComponent extends ValueControl<DiaMesAno> {
  readonly anoObrigatorio = input(false, { transform: booleanAttribute });
  /** The form holds "1990-05-04" instead of a record. Such a text has a year, so the year is required then. */
  readonly formatoString = input(false, { transform: booleanAttribute });

  private readonly comAno = computed(() => this.anoObrigatorio() || this.formatoString());
  protected readonly partes = computed(() => [
    { nome: 'dia' as const, rotulo: 'Dia', placeholder: '00' },
    { nome: 'mes' as const, rotulo: 'Mês', placeholder: '00' },
    {
      nome: 'ano' as const,
      rotulo: this.comAno() ? 'Ano' : 'Ano (Opcional)',
      placeholder: '0000',
      obrigatorio: this.comAno(),
    },
  ]);
  protected readonly textos = signal(VAZIO);
  protected readonly foco = signal(false);
  /**
   * Incomplete texts are caught first, so the check for the future sees either a complete date or
   * three empty texts. A day 4 without a month gives the first message.
   */
  protected readonly aviso = computed(() => {
    const { dia, mes, ano } = this.textos();
    if ((dia || mes || ano) && !this.completa()) return 'Informe a data completa!';
    return noFuturo(this.textos()) ? 'Esta data ainda não chegou!' : null;
  });
  /**
   * Looks just at whether the texts are there: 4 and 5 without a year are complete unless the year
   * is required, and a month 00 counts as filled. `lerData` decides whether they make a date.
   */
  private readonly completa = computed(() => {
    const { dia, mes, ano } = this.textos();
    return !!dia && !!mes && (!!ano || !this.comAno());
  });
  private readonly digitacao$ = new Subject<void>();
  /**
   * Counts the changes typed, so that the delayed selection can tell whether a key came in since
   * the focus.
   */
  private digitacoes = 0;

  constructor() {
    super();
    // Changes what is shown; the form's value waits for `sair`.
    this.digitacao$
      .pipe(debounceTime(PAUSA_DIGITACAO), takeUntilDestroyed())
      .subscribe(() => this.textos.update(normalizarTextos));
  }

  /**
   * Wraps the form's callback, so `valor` stays a record that `diffObjetos` can compare while the
   * form gets its text. The option is read at each change, not at registration.
   */
  override registerOnChange(propagar: (valor: DiaMesAno | null) => void): void {
    super.registerOnChange((valor) =>
      propagar(this.formatoString() ? (juntar(valor) as never) : valor),
    );
  }

  override avisoDigitado(): string | null {
    return this.aviso();
  }

  /**
   * Accepts a text or a record whatever `formatoString` says. Null and an empty text both end as
   * null and refill the inputs from an empty record.
   */
  protected override converter(escrito: unknown): DiaMesAno | null {
    const valor = (typeof escrito === 'string' ? separar(escrito) : escrito) as DiaMesAno | null;
    this.textos.set(normalizarTextos(valor ?? {}));
    return valor || null;
  }

  /** The first key replaces what stands there. The pointer sets its caret only after the focus. */
  protected selecionarTexto(campo: HTMLInputElement): void {
    const { digitacoes } = this;
    setTimeout(() => {
      // Selecting a field that was left meanwhile would bring the focus back to it; a typed digit must not be replaced.
      if (document.activeElement === campo && this.digitacoes === digitacoes) campo.select();
    });
  }

  protected digitar(parte: keyof Textos, texto: string): void {
    // A text that reads as a whole date fills all three inputs, as when " 7/11/1985 " is pasted
    // into the day; any other text goes to its own input alone.
    this.textos.update((textos) => separarData(texto) ?? { ...textos, [parte]: texto });
    this.digitacoes++;
    this.digitacao$.next();
  }

  /**
   * Incomplete texts stay as typed, so the user can go on, while the value becomes null. Complete
   * texts are replaced by the date read from them, or emptied if they are none: 31, 02, 1990
   * becomes 28, 02, 1990, and a month 00 clears all three.
   */
  protected sair(): void {
    const completa = this.completa();
    const data = completa ? lerData(this.textos()) : null;
    if (completa) this.textos.set(data ? normalizarTextos(data) : VAZIO);
    // Passing through an input without changing the date must not count as a change.
    if (diffObjetos(data, this.valor())) this.mudar(data);
  }
}

/**
 * Splits "1990-05-04" in the order year, month, day.
 */
function separar(texto: string): DiaMesAno | null {
  const [ano, mes, dia] = texto.split('-');
  return texto ? { dia, mes, ano } : null;
}

/**
 * Adds no zeros, so a one-digit day or month has to be padded before it gets here.
 */
const juntar = (data: DiaMesAno | null): string | null =>
  data && `${data.ano}-${data.mes}-${data.dia}`;
