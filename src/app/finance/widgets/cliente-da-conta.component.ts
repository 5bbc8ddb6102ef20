/*
 * Shows the picture and name of one client, and the phone to those whose permission allows it. The
 * id in the input passes through an observable into `obterCliente` and comes back as the `dados`
 * signal, on which the whole template hangs, so nothing is drawn until a client arrives. The
 * permission is a separate signal that affects only the phone.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { person } from 'ionicons/icons';
import { switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';

// Runs once when the module loads, so the icon is known by name before an instance renders it.
addIcons({ person });

/** Whose account it is: picture, name, and the phone for those of the staff who may see it. */
@Component({
  selector: 'app-cliente-da-conta',
  imports: [ImagemComponent, UtilsMascaraPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as cliente) {
      <app-imagem
        [imagem]="cliente.foto"
        iconePadrao="person"
        [iconeCor]="cliente.dataUltimoAcesso ? 'medium' : 'warning'"
      />
      <div>
        <strong>{{ cliente.nome }}</strong>
        @if (podeVerTelefone()) {
          <div>{{ cliente.telefone | utilsMascara: 'celular' }}</div>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    app-imagem {
      width: 48px;
      height: 48px;
    }
  `,
})
export class ClienteDaContaComponent {
  readonly cliente = input<string | null>();

  private readonly clientes = inject(ClientesService);
  /**
   * `switchMap` drops the lookup of the previous id, so a late answer can't replace the newer
   * client.
   */
  protected readonly dados = toSignal(
    toObservable(this.cliente).pipe(switchMap((id) => this.clientes.obterCliente(id))),
  );
  /**
   * Undefined until the permission is known, which hides the phone just as a refusal does.
   */
  protected readonly podeVerTelefone = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.clientesPodeVisualizarTelefone,
    ),
  );
}
