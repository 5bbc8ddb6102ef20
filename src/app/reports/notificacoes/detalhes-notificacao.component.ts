/*
 * Shows the common part of a sent notification for both notification dialogs, which add their own
 * delivery details through the content slot. The kind of notification decides whether the id in
 * `info` is read as a booking or as an order, and the matching row is shown above the texts. Other
 * kinds show the texts alone.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RegistroAgendamentoComponent } from '../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { TipoNotificacaoCliente as Tipo } from '../../core/enums/notificacao';
import { RegistroPedidoComponent } from '../../orders/widgets/registro-pedido/registro-pedido.component';
import type { RegistroRelatorioNotificacao } from '../../core/notifications/registro-notificacao.model';

/**
 * Kinds whose `info.id` is the id of a booking. A kind missing here shows no booking row, even if
 * it carries an id.
 */
const DE_AGENDAMENTOS: Tipo[] = [
  Tipo.HorarioAgendamento,
  Tipo.SituacaoAgendamento,
  Tipo.LembreteAgendamento,
  Tipo.ConfirmacaoPresencaAgendamento,
  Tipo.LembretePagamentoAgendamento,
];

/** What a notification said, to whom, and the booking or order that it was about. */
@Component({
  selector: 'app-detalhes-notificacao',
  imports: [
    RegistroPedidoComponent,
    RegistroAgendamentoComponent,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let reg = registro();
    @if (agendamento(); as agendamento) {
      <app-registro-agendamento mostrarData [agendamento]="agendamento" />
    }
    @if (pedido(); as pedido) {
      <app-registro-pedido mostrarData [id]="pedido" />
    }
    <p>
      <strong>Cliente:</strong> {{ reg.cliente?.nome }} /
      {{ reg.cliente?.telefone | utilsMascara: 'celular' }}
    </p>
    <p><strong>Tipo:</strong> {{ reg.tipo }}</p>
    <p><strong>Data Envio:</strong> {{ reg.data | utilsFormatarData: 'dd/MMM/yy HH:mm:ss' }}</p>
    <p><strong>Título:</strong> {{ reg.titulo }}</p>
    <p class="conteudo"><strong>Conteúdo:</strong><br />{{ reg.conteudo }}</p>
    <ng-content />
  `,
  styles: `
    :host {
      display: block;
      padding: var(--espaco);
    }
    .conteudo {
      white-space: pre-line;
    }
  `,
})
export class DetalhesNotificacaoComponent {
  readonly registro = input.required<RegistroRelatorioNotificacao>();

  /**
   * Hands on the id, not a loaded booking. Null for other kinds and undefined without `info` both
   * keep the row out of the template.
   */
  protected readonly agendamento = computed(() => {
    const { tipo, info } = this.registro();
    return DE_AGENDAMENTOS.includes(tipo) ? info?.id : null;
  });
  /**
   * Orders have a single kind, which is not in DE_AGENDAMENTOS. The same `info.id` would otherwise
   * be taken for a booking as well.
   */
  protected readonly pedido = computed(() => {
    const { tipo, info } = this.registro();
    return tipo === Tipo.SituacaoPedido ? info?.id : null;
  });
}
