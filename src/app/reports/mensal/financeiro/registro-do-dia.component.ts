/*
 * Prepares one record of a day for its template: what is still owed, its colour and the items to
 * open. All three are derived from the `registro` input and are worked out again when it changes.
 * A booking is treated apart from the other kinds, since it has several services below it and
 * takes no colour.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RegistroAgendamentoComponent } from '../../../agenda/widgets/registro-agendamento/registro-agendamento.component';
import { RegistroEntradaSaidaComponent } from '../../../agenda/widgets/registro-entrada-saida/registro-entrada-saida.component';
import { UniquePipe } from '../../../core/display/unique.pipe';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { restoReais } from '../../../core/format/money';
import { ConteudoAccordionComponent } from '../../../media/collapsible-list/conteudo-accordion.component';
import { RegistroPedidoComponent } from '../../../orders/widgets/registro-pedido/registro-pedido.component';
import type { RegistroDoDia } from '../../relatorios.model';

/** A booking with its services, an entry or an order; open, the live record with all that can be done with it. */
@Component({
  selector: 'app-registro-do-dia',
  imports: [
    ConteudoAccordionComponent,
    RegistroPedidoComponent,
    RegistroAgendamentoComponent,
    RegistroEntradaSaidaComponent,
    UniquePipe,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './registro-do-dia.component.html',
  styleUrl: './registro-do-dia.component.css',
})
export class RegistroDoDiaComponent {
  readonly registro = input.required<RegistroDoDia>();
  readonly caixa = input.required<boolean>();

  /**
   * Only null and undefined mean that there is no package; a package total of 0 still counts as
   * one and leaves nothing pending. A paid total of null gives 0 as well. Otherwise a record of
   * 100 with 60 paid goes to `restoReais` as 100 and 60.
   */
  protected readonly pendente = computed(() => {
    const { vlTotalPacote, vlTotalPago, vlTotalRegistro } = this.registro();
    const semPacote = vlTotalPacote === null || vlTotalPacote === undefined;
    return semPacote && vlTotalPago !== null ? restoReais(vlTotalRegistro, vlTotalPago) : 0;
  });
  /**
   * A total of 0 or none gives way to the paid value: 0 with -30 paid is "danger". With neither, 0
   * is not negative and gives "success".
   */
  protected readonly cor = computed(() => {
    const { tipo, vlTotal, vlPago } = this.registro();
    if (tipo === 'agendamento') return '';
    return (vlTotal || vlPago || 0) < 0 ? 'danger' : 'success';
  });
  /**
   * Anything but a booking becomes a list of one that holds just its id, so the same list can
   * serve all kinds. A booking without `registros` gives an empty list.
   */
  protected readonly itens = computed(() => {
    const { tipo, id, registros } = this.registro();
    return tipo === 'agendamento' ? (registros ?? []) : [{ id }];
  });
}
