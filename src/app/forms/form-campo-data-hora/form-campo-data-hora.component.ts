/*
 * Keeps one moment as two texts, a "yyyy-MM-dd" date and an "HH:mm" time, each edited by its own
 * child field. A value written by the form is split into two signals; a change in a child sets its
 * signal first and then joins both into a new value. A validator reads the same signals, because
 * the joined value is null both for an empty field and for a half-filled one.
 */
import {
  type AfterViewInit,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import type { ValidatorFn } from '@angular/forms';
import { FormatarDados } from '../../core/format/formatar-dados';
import { FormCampoDataComponent } from '../form-campo-data/form-campo-data.component';
import { FormCampoHorarioComponent } from '../form-campo-horario/form-campo-horario.component';
import { ValueControl } from '../value-control';

/** A date and a time side by side. The value is the moment that they name at the establishment, once both are there. */
@Component({
  selector: 'form-campo-data-hora',
  imports: [FormCampoDataComponent, FormCampoHorarioComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-data
      [valor]="data()"
      [desabilitado]="desabilitado()"
      (valorChange)="data.set($event); juntar()"
    />
    <form-campo-horario
      [valor]="hora()"
      [desabilitado]="desabilitado()"
      (valorChange)="hora.set($any($event)); juntar()"
    />
  `,
  styles: `
    :host {
      display: flex;
      align-items: flex-start;
      gap: 8px;
    }
    form-campo-data {
      flex: 3;
      min-width: 0;
    }
    form-campo-horario {
      flex: 2;
      min-width: 0;
    }
  `,
})
export class FormCampoDataHoraComponent extends ValueControl<Date> implements AfterViewInit {
  private readonly destroyRef = inject(DestroyRef);
  private readonly formatarDados = inject(FormatarDados);

  protected readonly data = signal<string | null>(null);
  protected readonly hora = signal<string | null>(null);
  /**
   * Can be read only once the view exists; before that a required query throws.
   */
  private readonly campoHora = viewChild.required(FormCampoHorarioComponent);

  /** Saved as nothing, half of a moment would be lost unseen. */
  private readonly completa: ValidatorFn = () =>
    !this.data() === !this.hora() ? null : { dataHora: true };

  ngAfterViewInit(): void {
    const controle = this.ngControl?.control;
    controle?.addValidators(this.completa);
    // The control can outlive this field. Left on it, the validator would go on judging the form
    // by signals that nobody can edit any more.
    this.destroyRef.onDestroy(() => {
      controle?.removeValidators(this.completa);
      controle?.updateValueAndValidity({ emitEvent: false });
    });
  }

  override avisoDigitado(): string | null {
    return this.campoHora().avisoDigitado();
  }

  /** The form may write whatever names a moment: a date, a stored timestamp, a text. */
  protected override converter(escrito: unknown): Date | null {
    // An empty text splits into one empty part and no second one, so both signals become null and
    // the children are cleared.
    const [data, hora] = this.formatarDados.formatarData(escrito, 'yyyy-MM-dd HH:mm').split(' ');
    this.data.set(data || null);
    this.hora.set(hora || null);
    return this.formatarDados.anyToDate(escrito);
  }

  /**
   * Reads both signals, so the one that changed must be set before the call. "2027-01-14" alone
   * gives null; with "22:30" the text "2027-01-14 22:30" is parsed.
   */
  protected juntar(): void {
    const [data, hora] = [this.data(), this.hora()];
    this.mudar(data && hora ? this.formatarDados.parseDate(`${data} ${hora}`) : null);
  }
}
