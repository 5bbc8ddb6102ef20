/*
 * Supplies the values and the action behind the floating buttons, whose markup is in a separate
 * template. The birthday count and the chat address are streams turned into signals, so they
 * follow the user and the permissions, and end with the component. Without a user there is no chat
 * address; with one, the permission decides between the general path and the path that ends in the
 * user's own id. `abrirMapa` builds an address from coordinates and leaves the opening to a store
 * action.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { chatbubblesOutline, locationOutline } from 'ionicons/icons';
import { combineLatest, map, of, switchMap } from 'rxjs';
import { ClientesService } from '../../../clients/clientes.service';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { PermissoesProfissional } from '../../../core/enums/profissional';
import type { Estabelecimento } from '../../../core/establishment/estabelecimento.model';
import { ProfissionaisService } from '../../../core/establishment/profissionais.service';
import { diaMes } from '../../../core/format/dates';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import type { Localizacao } from '../../../core/location/endereco.model';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { AbrirEnderecoUrl } from '../../../core/navigation/navegacao.actions';
import { HojeService } from '../../../core/time/hoje.service';
import { AMBIENTE } from '../../../core/tokens';
import { BtnFidelizacaoPontosComponent } from '../../../finance/widgets/fidelizacao-pontos/btn-fidelizacao-pontos.component';

/**
 * The round buttons in the corners of an establishment's home: birthdays and loyalty, the way there, the chat. What else
 * belongs beside the chat goes in with the class "botao-flutuante".
 */
@Component({
  selector: 'app-botoes-flutuantes',
  imports: [
    BotaoIconeDirective,
    BtnFidelizacaoPontosComponent,
    IonIcon,
    NavLinkDirective,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './botoes-flutuantes.component.html',
  styleUrls: ['../../../core/display/floating-button.css', './botoes-flutuantes.component.css'],
})
export class BotoesFlutuantesComponent {
  private readonly clientes = inject(ClientesService);
  private readonly hoje$ = inject(HojeService).hoje$;
  private readonly permissoes = inject(PermissoesService);
  /**
   * The environment can name another host for the map links; the fallback applies only when that
   * setting is null or undefined.
   */
  private readonly site = inject(AMBIENTE).enderecoMapas ?? 'https://www.google.com';
  private readonly store = inject(Store);

  readonly estabelecimento = input.required<Estabelecimento>();
  readonly comMensagens = input(true);

  /**
   * Undefined until the first id has been emitted.
   */
  protected readonly usuario = toSignal(this.permissoes.idUsuario$);
  /** How many clients have theirs today; null for who does not belong to the staff. */
  protected readonly aniversariantes = toSignal(
    this.permissoes
      .possuiPermissaoEstabelecimento()
      .pipe(switchMap((daEquipe) => (daEquipe ? this.contarAniversariantes() : of(null)))),
  );
  /** All conversations, or the customer's own. */
  protected readonly urlMensagens = toSignal(
    combineLatest([
      this.permissoes.idUsuario$,
      inject(ProfissionaisService).possuiPermissao(PermissoesProfissional.podeVisualizarChat),
    ]).pipe(map(([usuario, todas]) => usuario && (todas ? '/mensagens' : `/mensagens/${usuario}`))),
  );

  constructor() {
    // `ion-icon` finds an icon by name only after it has been registered, so an icon added to the
    // template has to be added here too.
    addIcons({ chatbubblesOutline, locationOutline });
  }

  /**
   * Latitude comes first in the query: -23.5 and -46.6 end in `query=-23.5,-46.6`.
   */
  protected abrirMapa({ latitude, longitude }: Localizacao): void {
    const url = `${this.site}/maps/search/?api=1&query=${latitude},${longitude}`;
    this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }

  /**
   * Builds the stream without starting it. The caller switches to it only for the staff, so the
   * list of clients is not subscribed to for anybody else.
   */
  private contarAniversariantes() {
    // Gives its first number once both the clients and the day are known, and counts again
    // whenever either one emits. The comparison is between texts of day and month, so the year
    // plays no part, and a client without `extras` or without a birthday is not counted.
    return combineLatest([this.clientes.obterOpcoesCliente(), this.hoje$]).pipe(
      map(
        ([opcoes, hoje]) =>
          opcoes.filter(({ extras }) => extras?.diaMesAniversario === diaMes(hoje)).length,
      ),
    );
  }
}
