/*
 * Draws a checkbox for each option and leaves the choice itself to the base class. The `opcoes`
 * input is handed over by an effect, and the rows are then computed from the base class's current
 * options and marks. A click goes back to it through `marcarItem`, whose result returns as the
 * checked state of the rows.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  input,
  type TemplateRef,
  untracked,
} from '@angular/core';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import type { Opcao } from '../../core/utils/opcao.model';
import { ChoiceControl } from '../form-campo-marcar/choice-control';
import { todasVisiveis } from '../form-campo-marcar/escolha.rules';
import { FormOpcaoAvatarComponent } from '../form-opcao/form-opcao-avatar.component';

/** A choice among options that need a row of their own: one of them, or several. */
@Component({
  selector: 'form-campo-marcar-alternativas',
  imports: [FormOpcaoAvatarComponent, IonCheckbox, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (opcao of opcoesPrincipais(); track opcao.valor) {
      <ion-checkbox
        labelPlacement="end"
        justify="start"
        alignment="center"
        [class.um]="marcarSomenteUm()"
        [checked]="marcados().has(opcao.valor)"
        [disabled]="desabilitado()"
        (ionChange)="marcarItem($event.detail.checked, opcao)"
      >
        @if (tplAlternativa(); as tplAlternativa) {
          <ng-container [ngTemplateOutlet]="tplAlternativa" [ngTemplateOutletContext]="{ opcao }" />
        } @else {
          <span class="alternativa">
            @if (opcao.avatar) {
              <form-opcao-avatar [opcao]="opcao" />
            }
            <span [class.destaque]="destacadas().has(opcao.valor)">
              @if (mostrarValor()) {
                <b>{{ opcao.valor }}</b>
              }
              {{ opcao.label }}
            </span>
          </span>
        }
      </ion-checkbox>
    }
  `,
  styleUrl: './form-campo-marcar-alternativas.component.css',
})
export class FormCampoMarcarAlternativasComponent extends ChoiceControl {
  readonly opcoes = input<Opcao[] | null>();
  /** Shows each option's `valor` before its label. */
  readonly mostrarValor = input(false, { transform: booleanAttribute });
  /** Values of the options that stand out. */
  readonly destacarAlternativas = input<readonly unknown[] | null>();

  /**
   * Replaces the whole content of a row, so avatar, `mostrarValor` and the highlighting have no
   * effect when it is given.
   */
  protected readonly tplAlternativa = contentChild<TemplateRef<{ opcao: Opcao }>>('tplAlternativa');

  /**
   * Null or undefined gives an empty set, so no option stands out.
   */
  protected readonly destacadas = computed(() => new Set(this.destacarAlternativas()));
  /**
   * Depends on the marks as well as the options, so it is computed again when either changes.
   */
  protected readonly opcoesPrincipais = computed(() =>
    todasVisiveis(this.opcoesAtuais() ?? [], this.marcadas()),
  );

  constructor() {
    super();
    effect(() => {
      const opcoes = this.opcoes();
      // Null, as while options are still loading, keeps the ones held so far; an empty array does
      // replace them. `untracked` keeps signals read inside `tomarOpcoes` from starting this
      // effect again.
      if (Array.isArray(opcoes)) untracked(() => this.tomarOpcoes(opcoes));
    });
  }

  /**
   * `marcarOpcao` is not told which state is wanted, so an event that merely repeats the current
   * one has to stop here. Checked for an option already marked does nothing; unchecked for the
   * same option goes through.
   */
  protected marcarItem(marcada: boolean, opcao: Opcao): void {
    if (marcada !== this.marcados().has(opcao.valor)) this.marcarOpcao(opcao);
  }
}
