/*
 * Shows a booking for a last look and reports the decision through the fechar function that it is
 * given. The rows come from linhasConfirmacao, while the template itself prints time and date.
 * Nothing is sent from here: whoever opened the dialog acts on the role in the answer.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  ViewEncapsulation,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, map } from 'rxjs';
import { NavModalComponent } from '../../../core/dialogs/nav-modal/nav-modal.component';
import type { FecharModal } from '../../../core/dialogs/modais.service';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import type { SolicitacaoAgendamento } from '../solicitacao-agendamento.model';
import { linhasConfirmacao } from './linhas-confirmacao.rules';

/** The booking in a few lines, before it is sent. Answers "confirmar" or "cancelar"; the staff cannot confirm. */
@Component({
  selector: 'app-modal-confirmacao',
  imports: [IonButton, NavModalComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  // The dialog itself lies outside of this component.
  encapsulation: ViewEncapsulation.None,
  styleUrl: './modal-confirmacao.component.css',
  template: `
    <nav-modal titulo="CONFIRMAR AGENDAMENTO" semSair>
      @let data = agendamento().data;
      <p>
        <strong>{{ agendamento().horario?.label }}</strong>
        <strong>{{ data | utilsFormatarData: 'EEEE' }}</strong>
        <strong>{{ data | utilsFormatarData: 'dd/MM/yyyy' }}</strong>
      </p>
      <dl>
        @for (linha of linhas(); track linha.rotulo) {
          <div>
            <dt>{{ linha.rotulo }}</dt>
            <dd>{{ linha.valor }}</dd>
          </div>
        }
      </dl>
      @if (bloquearBtnAgendar()) {
        <small>A equipe do estabelecimento marca horários na tela Agenda.</small>
      }
      <ion-button acao fill="outline" (click)="cancelar()">Cancelar</ion-button>
      <ion-button acao [disabled]="bloquearBtnAgendar()" (click)="confirmar()"
        >Confirmar</ion-button
      >
    </nav-modal>
  `,
})
export class ModalConfirmacaoComponent {
  static readonly classeModal = 'agende-agora-modal-confirmacao pequeno';

  /**
   * Required inputs can't be read before they are set, which is why the rows are computed and not
   * built in the constructor.
   */
  readonly agendamento = input.required<SolicitacaoAgendamento>();
  /**
   * The input holds a function, so this.fechar() reads it and the second pair of brackets calls
   * it.
   */
  readonly fechar = input.required<FecharModal>();

  /**
   * Worked out again when another booking object is set; a change inside the same object would go
   * unnoticed. The template tracks the rows by rotulo, so the labels must stay unique.
   */
  protected readonly linhas = computed(() => linhasConfirmacao(this.agendamento()));

  private readonly permissoes = inject(PermissoesService);
  /**
   * Either role is enough to disable the button and show the note. combineLatest waits for both
   * answers, and until then the initial false applies.
   */
  protected readonly bloquearBtnAgendar = toSignal(
    combineLatest([
      this.permissoes.possuiPermissaoProfissionalEstabelecimento(),
      this.permissoes.possuiPermissaoAdministradorEstabelecimento(),
    ]).pipe(map(([profissional, administrador]) => profissional || administrador)),
    { initialValue: false },
  );

  /**
   * Hands back the promise of fechar, so a caller can wait for the closing.
   */
  protected cancelar(): Promise<void> {
    return this.fechar()({ role: 'cancelar' });
  }

  protected confirmar(): Promise<void> {
    // The role is all that is passed on; the booking stays with the opener.
    return this.fechar()({ role: 'confirmar' });
  }
}
