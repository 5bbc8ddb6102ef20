/*
 * Holds the fields for one kind of notification within a rule's form. The parent passes in the
 * form group, and everything else follows from it: the group gives the kind, the kind picks its
 * entry in TIPOS_NOTIFICACAO, and that entry supplies the variables listed in the hint for the
 * message.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { OpcoesSimNao } from '../../../core/enums/geral';
import type { TipoNotificacaoCliente } from '../../../core/enums/notificacao';
import { AMBIENTE } from '../../../core/tokens';
import { FormCampoDataHoraComponent } from '../../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoHorarioComponent } from '../../../forms/form-campo-horario/form-campo-horario.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { TIPOS_NOTIFICACAO } from '../tipos-notificacao.rules';

/** What a rule sends of one kind, and when. */
@Component({
  selector: 'app-campos-tipo',
  imports: [
    FormCampoDataHoraComponent,
    FormCampoHorarioComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    IonInput,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campos-tipo.component.html',
  styles: `
    h2 {
      padding-top: var(--espaco);
      border-top: 1px solid var(--ion-border-color);
    }
  `,
})
export class CamposTipoComponent {
  readonly grupo = input.required<FormGroup>();

  protected readonly simNao = OpcoesSimNao;
  /**
   * Read before dicaAprovacao, which is built once from it. Without an address the hint simply
   * ends in a full stop.
   */
  private readonly contato = inject(AMBIENTE).empresa?.email;
  protected readonly dicaAprovacao =
    'Por enquanto, as notificações avulsas são revisadas e aprovadas pela equipe do Tarvo' +
    (this.contato ? `, entre em contato: ${this.contato}` : '.');
  /**
   * Depends on the grupo signal alone: a form's value is not a signal, so this is computed again
   * when another group is passed in, not when the control changes within the same one. getRawValue
   * includes the value even if the control is disabled.
   */
  protected readonly tipo = computed(
    () => this.grupo().getRawValue().tipo as TipoNotificacaoCliente,
  );
  /**
   * The kind must have an entry in the table, since variaveis reads from the result without a
   * check.
   */
  protected readonly modelo = computed(() => TIPOS_NOTIFICACAO[this.tipo()]);
  /**
   * Each name is put in square brackets and joined by spaces, so the names a and b would appear as
   * [a] [b].
   */
  protected readonly variaveis = computed(
    () =>
      'Na mensagem informada no campo abaixo, você terá a sua disposição a seguintes variáveis:\n' +
      `Variáveis: ${this.modelo()
        .variaveis.map((nome) => `[${nome}]`)
        .join(' ')}`,
  );
}
