/*
 * Shows one amount field for each service line, then the loyalty points or cashback, then what
 * remains to be paid. Lines, total, scoring and remainder are signals of the injected amounts
 * object, while what is typed goes into the 'valores' and 'fidelizacao' groups of the shared form.
 * A missing total is displayed as zero, and a remainder of zero hides its paragraph.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { FormularioAgendamento } from './formulario-agendamento';
import { ValoresAgendamento } from './campos-valores';

/** What the booking costs, and the points that it earns or spends. */
@Component({
  selector: 'app-secao-valores',
  imports: [FormCampoNumericoComponent, IMPORTS_FORMULARIO, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario">
      @if (valores.linhas().length) {
        <section formGroupName="valores" aria-labelledby="valores-agendamento">
          <h2 id="valores-agendamento">
            Valores (Total {{ valores.total() ?? 0 | utilsFormatarValor: 'valor' : 'R$ ' }})
          </h2>
          @for (linha of valores.linhas(); track linha.id) {
            @if (formulario.controls.valores.controls[linha.id]) {
              <form-linha [rotulo]="linha.agenda + ' - ' + linha.servico">
                <form-campo-numerico
                  formCampoFormulario
                  tipo="valor"
                  [formControlName]="linha.id"
                />
              </form-linha>
            }
          }
        </section>
      }
      @if (valores.pontuacao(); as pontuacao) {
        <form-linha
          formGroupName="fidelizacao"
          [rotulo]="pontuacao.cashback ? 'Cashback' : 'Pontos / Fidelização'"
          dica="(Ganhará após ser realizado / pago)"
        >
          <form-campo-numerico
            formControlName="pontos"
            formCampoFormulario
            btnNegativoPositivo
            [tipo]="pontuacao.cashback ? 'valor' : 'inteiro'"
          />
        </form-linha>
      }
      @if (valores.restante(); as restante) {
        <p class="restante">
          Valor Restante <strong>{{ restante | utilsFormatarValor: 'valor' : 'R$ ' }}</strong>
        </p>
      }
    </ng-container>
  `,
  styleUrl: './secoes.css',
})
export class SecaoValoresComponent {
  /**
   * The id of a line is also the name of its control. Lines and controls may be out of step for a
   * moment, so the template draws a field only when its control exists; Angular throws for a
   * control name that it cannot find.
   */
  protected readonly valores = inject(ValoresAgendamento);
  /**
   * Cashback and points share the control 'pontos'; only the kind of number field changes, an
   * amount for cashback and an integer for points.
   */
  protected readonly formulario = inject(FormularioAgendamento).formulario;
}
