/*
 * Offers the sign-in by phone and the start of a sign-up. `entrar` first gets an identity through
 * `entrarComTelefone`, then lets `voltarSeCadastrado` look for a profile and go back to the app if
 * there is one. Who has an identity but no profile is asked whether to sign up, and a yes leads
 * into `iniciarCadastro`.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { AtualizarAutenticacao } from '../../../core/identity/auth.actions';
import { AuthState } from '../../../core/identity/auth.state';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { IniciarCadastro } from '../../states/cadastro.actions';
import { entrarComTelefone, type DadosLoginTelefone } from '../entrar-com-telefone';
import { LoginComTelefoneComponent } from '../login-com-telefone/login-com-telefone.component';
import { voltarSeCadastrado } from '../voltar-ao-app';

/** Signs in who has an account, and begins the sign-up of who has none. */
@Component({
  selector: 'app-login',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    LoginComTelefoneComponent,
    NavCabecalhoComponent,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './login.component.html',
  styleUrl: '../account.css',
})
export class LoginComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly comLoading = comLoading();

  protected readonly metodo = signal<'telefone' | null>(null);

  /**
   * The identity is read only after the refresh has finished; read earlier, it would be the one
   * from before `AtualizarAutenticacao`.
   */
  protected async iniciarCadastro(): Promise<void> {
    await firstValueFrom(this.store.dispatch(new AtualizarAutenticacao()));
    const identidade = this.store.selectSnapshot(AuthState.usuario);
    await firstValueFrom(this.store.dispatch(new IniciarCadastro(identidade)));
  }

  protected async entrar(dados: DadosLoginTelefone): Promise<void> {
    // Null covers a failed sign-in, one already under way, and an identity that did not change;
    // none of them goes further.
    if (!(await entrarComTelefone(this.store, dados))) return;
    // The local `comLoading` is this component's instance and hides the imported function of the
    // same name, which creates it.
    const { store, permissoes, comLoading } = this;
    const cadastrado = await voltarSeCadastrado(store, permissoes, comLoading);
    // Compared with false on purpose: null means that the check failed, and a plain `!cadastrado`
    // would then offer a sign-up to somebody who may have a profile. On true, `voltarSeCadastrado`
    // has already left this screen.
    if (cadastrado === false && (await this.querCadastrar())) await this.iniciarCadastro();
  }

  /**
   * The answer can be null as well as false; for `entrar` both mean no sign-up.
   */
  private querCadastrar(): Promise<boolean | null> {
    return this.modais.confirmacao(
      'Esta conta ainda não foi cadastrada no aplicativo, você deseja se cadastrar?',
    );
  }
}
