/*
 * Shows the client of a booking or an order, either through a template given by the parent or as a
 * plain line with the name. The data comes from the client's file if there is one, else from the
 * details typed in for somebody without a file.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { ClientesService } from '../clientes.service';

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
  /** Who has no file, as a tab or an order names him. */
  readonly clienteNaoCadastrado = input<{
    nome?: string | null;
    dependente?: string | null;
  } | null>();

  private readonly clientes = inject(ClientesService);
  private readonly cadastrado = this.registro(this.cliente, (id) => this.clientes.obterContato(id));
  /**
   * The file wins when both are there. While it is null or undefined the typed details stand in,
   * and if those are missing too, the template renders nothing.
   */
  protected readonly dados = computed(() => this.cadastrado() ?? this.clienteNaoCadastrado());
}
