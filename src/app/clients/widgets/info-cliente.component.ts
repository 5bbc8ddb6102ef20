import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { ClientesService } from '../clientes.service';

/** A client without a file, as the staff typed it in on a tab or an order. */
export interface ClienteNaoCadastrado {
  nome?: string | null;
  dependente?: string | null;
}

@Component({
  selector: 'app-info-cliente',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as cliente) {
      @if (tplInfo(); as tplInfo) {
        @let dependente = clienteNaoCadastrado()?.dependente;
        <ng-container *ngTemplateOutlet="tplInfo; context: { cliente, dependente }" />
      } @else {
        <strong>Cliente:</strong> {{ cliente.nome }}
      }
    }
  `,
})
export class InfoClienteComponent extends InfoCard {
  readonly cliente = input<string | null>();
  readonly clienteNaoCadastrado = input<ClienteNaoCadastrado | null>();

  private readonly clientes = inject(ClientesService);
  private readonly cadastrado = this.registro(this.cliente, (id) => this.clientes.obterCliente(id));
  protected readonly dados = computed(() => this.cadastrado() ?? this.clienteNaoCadastrado());
}
