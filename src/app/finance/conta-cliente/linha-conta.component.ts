/*
 * Turns a reference of type and id into a live row of the account. Each new reference switches to
 * the stream of the matching service, whose record is wrapped into a common financial shape. From
 * that single signal come the amounts to show and the item for the template, which renders nothing
 * while there is no record.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { map, type Observable, of, switchMap } from 'rxjs';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { PedidosService } from '../../restaurant/pedidos.service';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { FinanceiroService } from '../financeiro.service';
import type { ReferenciaRegistro, RegistroFinanceiro } from '../registro-financeiro.model';
import { registroFinanceiro, valoresMostrados } from '../registro-financeiro.rules';
import { InfoPagamentoComponent } from '../widgets/info-pagamento.component';
import { LinhaRegistroFinanceiroComponent } from '../widgets/linha-registro-financeiro.component';

/** One record of a client's account. It is read live, so a payment shows at once. */
@Component({
  selector: 'app-linha-conta',
  imports: [InfoPagamentoComponent, LinhaRegistroFinanceiroComponent, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (item(); as item) {
      <app-linha-registro-financeiro
        [item]="item"
        [completo]="administrador()"
        rotuloDescricao="Descrição"
      >
        @if (valores()?.totalPago; as total) {
          <div>
            <strong>Total Pagamento:</strong> {{ total | utilsFormatarValor: 'valor' : 'R$ ' }}
          </div>
        }
        @if (valores()?.resto; as resto) {
          <div>
            <strong>Resto a pagar:</strong> {{ resto | utilsFormatarValor: 'valor' : 'R$ ' }}
          </div>
        }
        @if (item.tipo !== 'agendamento' || !item.registro.pacote) {
          <app-info-pagamento
            [tipo]="item.tipo"
            [info]="item.registro"
            [btnDesfazerPagamento]="item.tipo !== 'pedido'"
          />
        }
      </app-linha-registro-financeiro>
    }
  `,
})
export class LinhaContaComponent {
  readonly registro = input.required<ReferenciaRegistro>();
  /**
   * The transform lets a parent write the bare attribute to mean true.
   */
  readonly administrador = input(false, { transform: booleanAttribute });

  private readonly agendamentos = inject(AgendamentosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);

  /**
   * toObservable follows the input and switchMap drops the former record's stream when the
   * reference changes, so a late answer for the old one can't replace the new. Undefined until the
   * first record arrives.
   */
  private readonly lido = toSignal(toObservable(this.registro).pipe(switchMap((r) => this.ler(r))));
  /**
   * Passes undefined or null through while there is no record. The template tests these amounts
   * for truth, so a total or rest of 0 hides its row.
   */
  protected readonly valores = computed(() => {
    const lido = this.lido();
    return lido && valoresMostrados(lido);
  });
  /**
   * Copies the record instead of changing it, and puts the amount meant for display in place of
   * its own valor, or 0 if there is none.
   */
  protected readonly item = computed((): RegistroFinanceiro | null => {
    const lido = this.lido();
    return lido ? { ...lido, valor: this.valores()?.valor ?? 0 } : null;
  });

  /**
   * A record that isn't found stays null through each map, so registroFinanceiro is called only
   * with a real one.
   */
  private ler({ tipo, id }: ReferenciaRegistro): Observable<RegistroFinanceiro | null> {
    switch (tipo) {
      case 'agendamento':
        // Bookings are looked up by establishment as well as id, so a change of establishment
        // starts a new reading; the other two kinds need only the id.
        return this.permissoes.estabelecimento$.pipe(
          switchMap((e) => this.agendamentos.obterAgendamento(e, id)),
          map((registro) => registro && registroFinanceiro({ tipo, registro })),
        );
      case 'lancamento':
        return this.financeiro
          .obterLancamento(id)
          .pipe(map((registro) => registro && registroFinanceiro({ tipo, registro })));
      case 'pedido':
        return this.pedidos
          .obterPedido(id)
          .pipe(map((registro) => registro && registroFinanceiro({ tipo, registro })));
      default:
        // A type not handled above gives an empty row instead of an error that would end the
        // stream.
        return of(null);
    }
  }
}
