import { ChangeDetectionStrategy, Component, effect, input, untracked } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, ellipseOutline } from 'ionicons/icons';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { ValueControl } from '../value-control';

/** One of a few options, in a row; the chosen one can be chosen again to clear it. */
@Component({
  selector: 'form-campo-radio',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (opcao of opcoes() ?? []; track opcao.valor) {
      @let marcada = opcao.valor === valor()?.valor;
      <button
        type="button"
        [attr.aria-pressed]="marcada"
        [disabled]="desabilitado()"
        (click)="atualizarValor(opcao)"
      >
        <ion-icon aria-hidden="true" [name]="marcada ? 'checkmark-circle' : 'ellipse-outline'" />
        {{ opcao.label }}
      </button>
    }
  `,
  styleUrl: './form-campo-radio.component.css',
})
export class FormCampoRadioComponent extends ValueControl<Opcao> {
  readonly opcoes = input<Opcao[] | null>();

  constructor() {
    super();
    addIcons({ checkmarkCircle, ellipseOutline });
    effect(() => {
      const opcoes = this.opcoes();
      // The form may not change while its screen is being drawn.
      if (opcoes) queueMicrotask(() => this.conferir(opcoes));
    });
  }

  /** Until the options come, a written value stands without its label. */
  protected override converter(escrito: unknown): Opcao | null {
    const valor = converterOptionValor(escrito);
    const opcoes = untracked(this.opcoes);
    if (valor === null) return null;
    return opcoes ? (achar(opcoes, valor) ?? null) : { valor, label: '' };
  }

  protected atualizarValor(opcao: Opcao): void {
    this.mudar(opcao.valor === this.valor()?.valor ? null : opcao);
  }

  /** A choice that is no longer offered is cleared. */
  private conferir(opcoes: Opcao[]): void {
    const escolhida = this.valor();
    if (!escolhida || opcoes !== this.opcoes()) return;
    const opcao = achar(opcoes, escolhida.valor);
    if (opcao) this.valor.set(opcao);
    else this.mudar(null);
  }
}

const achar = (opcoes: Opcao[], valor: unknown): Opcao | undefined =>
  opcoes.find((opcao) => opcao.valor === valor);
