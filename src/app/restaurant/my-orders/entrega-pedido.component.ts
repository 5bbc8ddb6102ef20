/*
 * Tells when an order is handed over and by which way: pickup, delivery or table. An expected time
 * takes precedence over the chosen day, which is shown only once the order has a situation. The
 * order holds mere ids of its table and pickup place, so their names are looked up in the
 * published options, and each lookup runs again when the order or the options change.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { InfoTeleEntregaComponent } from '../../orders/widgets/info-tele-entrega.component';
import { LocaisRetiradaService } from '../locais-retirada.service';
import { MesasService } from '../mesas.service';
import type { Pedido } from '../pedido.model';

/** When and how an order is handed over. Tables and places that are out of use are left out. */
@Component({
  selector: 'app-entrega-pedido',
  imports: [InfoTeleEntregaComponent, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let um = pedido();
    @if (um.dataPrevisaoEntrega) {
      <p>
        <strong>Previsão Entrega:</strong>
        {{ um.dataPrevisaoEntrega | utilsFormatarData: padraoPrevisao() }}
        ({{ um.dataPrevisaoEntrega | utilsFormatarData: 'distancia' }})
      </p>
    } @else if (um.data && um.situacao) {
      <p>
        <strong>Data Entrega:</strong> {{ um.data | utilsFormatarData: 'EEE - dd / MMMM' }}
        @if (um.horario) {
          <strong>A partir das:</strong> {{ um.horario }}
        }
      </p>
    }
    @if (um.formaRetirada) {
      <p>
        <strong>Forma Retirada:</strong> {{ um.formaRetirada }}
        @if (local(); as local) {
          ({{ local }})
        }
      </p>
    }
    <app-info-tele-entrega [pedido]="um" [mostrarEndereco]="mostrarEndereco()" />
    @if (mesa(); as mesa) {
      <p><strong>Mesa:</strong> {{ mesa }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0;
    }
  `,
})
export class EntregaPedidoComponent {
  /**
   * Partial, so an order still being put together can be shown too; each line of the template
   * checks for its own field first.
   */
  readonly pedido = input.required<Partial<Pedido>>();
  readonly mostrarEndereco = input(false, { transform: booleanAttribute });
  /**
   * Date pattern of the expected time only; the chosen day has a fixed one.
   */
  readonly padraoPrevisao = input('dd/MM HH:mm');

  private readonly mesas = toSignal(inject(MesasService).obterOpcoesMesas());
  private readonly locais = toSignal(inject(LocaisRetiradaService).obterOpcoesLocaisRetirada());
  /**
   * With `mesa: 'm3'` and an option `{ valor: 'm3', label: 'Mesa 3' }` this gives "Mesa 3". While
   * the options load, or when none matches, it is undefined and the whole line is left out.
   */
  protected readonly mesa = computed(
    () => this.mesas()?.find(({ valor }) => valor === this.pedido().mesa)?.label,
  );
  /**
   * Without a match only the brackets with the place disappear; the way of pickup is still shown.
   */
  protected readonly local = computed(
    () => this.locais()?.find(({ valor }) => valor === this.pedido().localRetirada)?.label,
  );
}
