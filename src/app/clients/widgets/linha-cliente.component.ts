import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import type { OpcaoCliente } from '../cliente.model';

/** A client in a list: picture, name, nickname, and the phone for those who may see it. */
@Component({
  selector: 'app-linha-cliente',
  imports: [ImagemComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let extras = cliente().extras;
    <app-imagem
      class="avatar"
      iconePadrao="assets/contato.svg"
      [imagem]="$any(cliente().avatar)"
      [iconeCor]="extras?.cadastrado ? 'medium' : 'warning'"
    />
    <div>
      <strong>{{ pendente() ? '*' : '' }}{{ cliente().label }}</strong>
      @if (extras?.apelido; as apelido) {
        <div>{{ apelido }}</div>
      }
      @if (extras?.strTelefone; as telefone) {
        <div class="telefone">{{ telefone }}</div>
      }
    </div>
  `,
  styleUrl: './linhas.css',
})
export class LinhaClienteComponent {
  readonly cliente = input.required<OpcaoCliente>();
  /** Something is still to be paid. */
  readonly pendente = input<unknown>(false);
}
