/*
 * Draws the choice of date and, below it, of time, each only while the view data holds something
 * for it. A list of dates that is there but empty shows a warning instead of hiding the section;
 * null hides it. With neither part the host holds no elements, and the :empty style takes it off
 * the page. The picks go straight into the form's data and horario controls.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import type { VisaoCarrinho } from './dados-carrinho';
import type { FormularioCarrinho } from './formulario-carrinho';

/** For when the order is. */
@Component({
  selector: 'app-secao-datas',
  imports: [FormCampoMarcarComponent, IMPORTS_FORMULARIO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ng-container [formGroup]="formulario()">
      @if (dados().datas; as datas) {
        <form-linha rotulo="Data p/ Entrega">
          @if (datas.mensagem) {
            <p>
              <strong>
                Grupos de ítens a seguir possuem regras e datas para entrega diferentes:
              </strong>
              {{ datas.mensagem }}
              <strong>
                Caso queira receber ou retirar alguns ítens antes ou não estejam aparecendo opções
                de data para entrega a seguir, faça {{ datas.qtd }} pedidos separados.
              </strong>
            </p>
          }
          @if (!datas.opcoes.length) {
            <p class="sem-datas" role="status">
              No momento não temos nenhuma opção de data disponível para esta Forma de Retirada ou
              local p/ Tele-Entrega!
            </p>
          }
          <form-campo-marcar
            formControlName="data"
            formCampoFormulario
            marcarPrimeiro
            sempreMarcada
            [opcoes]="datas.opcoes"
          />
        </form-linha>
      }
      @if (dados().horarios; as horarios) {
        <form-linha rotulo="Horário p/ Entrega (apartir das)">
          <form-campo-marcar
            formControlName="horario"
            formCampoFormulario
            sempreMarcada
            [opcoes]="horarios"
          />
        </form-linha>
      }
    </ng-container>
  `,
  styles: `
    :host(:empty) {
      display: none;
    }
    form-linha:last-child {
      margin: 0;
    }
    form-campo-marcar {
      margin-top: 8px;
    }
    p {
      margin: 0;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
      white-space: pre-line;
    }
    strong {
      display: block;
      color: var(--ion-text-color);
    }
    .sem-datas {
      color: var(--ion-color-warning);
    }
  `,
})
export class SecaoDatasComponent {
  /**
   * Must contain controls named data and horario, as the template binds them by name.
   */
  readonly formulario = input.required<FormularioCarrinho>();
  /**
   * Needs a new object for each change: an input signal compares by identity, so altering the old
   * one in place would not redraw the section. An empty mensagem leaves out the explanation; with
   * a message and qtd 2 the customer is told to place 2 separate orders.
   */
  readonly dados = input.required<VisaoCarrinho>();
}
