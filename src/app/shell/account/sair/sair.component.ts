/*
 * Lets the signed-in person sign out, delete the account or go back. `sair` and `excluir` both
 * dispatch their action, wait for it and open the login screen through `abrirLogin`, but each only
 * once it knows that the action took effect.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../../core/dialogs/com-loading';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { AuthState } from '../../../core/identity/auth.state';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import {
  NavegarParaTelaLogin,
  VoltarParaTelaAnterior,
} from '../../../core/navigation/navegacao.actions';
import { Deslogar, ExcluirCadastro } from '../../states/cadastro.actions';

/** Signing out, and deleting the account. The app starts again after both. */
@Component({
  selector: 'app-sair',
  imports: [IonButton, IonCard, IonContent, NavCabecalhoComponent, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './sair.component.html',
  styleUrl: '../account.css',
})
export class SairComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  protected cancelar(): void {
    this.store.dispatch(new VoltarParaTelaAnterior());
  }

  /**
   * A finished `Deslogar` does not prove a sign-out, so the identity is read again afterwards, and
   * the login screen opens only if it is gone. The wait matters: before it the state would still
   * hold the old identity.
   */
  protected async sair(): Promise<void> {
    await firstValueFrom(this.store.dispatch(new Deslogar()));
    // Still there when the person preferred to wait for files that are on their way.
    if (!this.store.selectSnapshot(AuthState.usuario)) this.abrirLogin();
  }

  protected async excluir(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja realmente Excluir o seu Cadastro?';
    // Both a no and a dialog closed without an answer end here, before anything is deleted.
    if (!(await this.modais.confirmacao(pergunta))) return;
    const excluido = await this.comLoading('Excluindo seu cadastro...', async () => {
      await firstValueFrom(this.store.dispatch(new ExcluirCadastro()));
      // Tells success apart for the check below: the callback would otherwise give undefined, and
      // `excluido` would be falsy even after a deletion that worked.
      return true;
    });
    if (excluido) this.abrirLogin();
  }

  /**
   * Shared by both ways out; nobody waits for the navigation.
   */
  private abrirLogin(): void {
    this.store.dispatch(new NavegarParaTelaLogin({ nivel: 2 }));
  }
}
