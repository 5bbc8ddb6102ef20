/*
 * Decides which button, if any, an establishment's page offers: one to become its client, one to
 * sign in, or none. The choice is a stream combined from the connection state, the automatic
 * registration, the current establishment and the signed-in profile. Pressing the first button
 * asks for confirmation and then creates the client file; the same stream hides the button once
 * that file arrives.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Store } from '@ngxs/store';
import { combineLatest, firstValueFrom, map, of, switchMap, timer } from 'rxjs';
import { ClientesService } from '../../clientes.service';
import { InternetState } from '../../../core/device/internet.state';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { Cadastro } from '../../../core/identity/cadastro.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { clienteAutomatico } from './cliente-automatico';

/** Until the new client's file has come back and hides the button. */
const ESPERA_REGISTRO = 3_000;

/** On an establishment's pages: lets who is signed in become its client, and everybody else sign in. */
@Component({
  selector: 'app-ja-sou-cliente',
  imports: [AsyncPipe, IonButton, NavLinkDirective, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @switch (acao$ | async) {
      @case ('cadastrar') {
        <ion-button expand="block" fill="outline" (utilsClick)="cadastrar()">
          Já sou cliente
        </ion-button>
      }
      @case ('entrar') {
        <ion-button expand="block" fill="outline" navLink="/cadastro/login">Fazer Login</ion-button>
      }
    }
  `,
})
export class JaSouClienteComponent {
  private readonly store = inject(Store);
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly comLoading = comLoading();

  /**
   * Read twice: as a live source for the choice of button, and once more for the profile that is
   * registered.
   */
  private readonly perfil$ = this.permissoes.obterUsuarioLogin();

  /**
   * Emits only after all four sources have done so, which leaves the page without a button until
   * then. A client file counts only once it has dataUltimoAcesso; one without it still leads to
   * 'cadastrar'. Has to be built in a field initializer, since clienteAutomatico() calls inject().
   * An automatic establishment suppresses 'cadastrar' but not 'entrar', so somebody who is signed
   * out can still sign in there.
   */
  protected readonly acao$ = combineLatest([
    this.store.select(InternetState.offline),
    clienteAutomatico(),
    this.permissoes.estabelecimento$.pipe(
      switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    ),
    this.perfil$.pipe(
      switchMap((perfil) =>
        perfil?.id
          ? this.clientes
              .obterCliente(perfil.id)
              .pipe(map((cliente) => (cliente?.dataUltimoAcesso ? null : 'cadastrar')))
          : of('entrar'),
      ),
    ),
  ]).pipe(
    // What goes by itself in a moment would only make the screen jump.
    map(([offline, automatico, estabelecimento, acao]) =>
      offline || !estabelecimento || (automatico && acao === 'cadastrar') ? null : acao,
    ),
  );

  protected async cadastrar(): Promise<void> {
    const pergunta =
      'Confirmando esta operação, você será cadastrado como cliente neste estabelecimento!';
    // Declining ends here, before anything is written.
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return;
    await this.comLoading('Cadastrando...', async () => {
      // Takes the establishment that is current after the confirmation, not the one at the time
      // the button was drawn.
      const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
      const perfil = (await firstValueFrom(this.perfil$)) as Cadastro | null;
      // A falsy result counts as a failure and becomes an error, so the wait below is skipped.
      if (!(await this.clientes.cadastrarCliente(estabelecimento, perfil))) {
        throw new Error('Não foi possível concluir o seu cadastro, tente novamente!');
      }
      // Waiting inside the callback keeps its promise pending for 3 more seconds after the save,
      // while the button may still be on the page.
      await firstValueFrom(timer(ESPERA_REGISTRO));
    });
  }
}
