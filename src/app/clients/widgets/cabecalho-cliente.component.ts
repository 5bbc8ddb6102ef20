import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { ClientesService } from '../clientes.service';
import { LinhaClienteComponent } from './linha-cliente.component';

/** Names the client to whom the rest of a page belongs, as lists do. */
@Component({
  selector: 'app-cabecalho-cliente',
  imports: [LinhaClienteComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as cliente) {
      <app-linha-cliente [cliente]="cliente" />
    }
  `,
  // What stands below does not move when the name arrives.
  styles: ':host { display: block; min-height: 60px; }',
})
export class CabecalhoClienteComponent {
  private readonly clientes = inject(ClientesService);

  readonly cliente = input.required<string>();

  protected readonly dados = toSignal(
    toObservable(this.cliente).pipe(switchMap((id) => this.clientes.obterOpcaoCliente(id))),
  );
}
