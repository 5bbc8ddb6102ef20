/*
 * Links an Apple or Facebook identity to the account during the sign-up, or skips that step. Each
 * button runs the provider's login, reads the identity that the login left in `AuthState` and
 * dispatches the matching save action. `comApple` tells the template whether the device can offer
 * Apple.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { DeviceState } from '../../../core/device/device.state';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { UtilsEtapasComponent } from '../../../core/display/utils-etapas.component';
import { LoginComApple, LoginComFacebook } from '../../../core/identity/auth.actions';
import { AuthState } from '../../../core/identity/auth.state';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { SalvarApple, SalvarFacebook } from '../../states/cadastro.actions';

/** A second way into the account, for who loses the phone number. */
@Component({
  selector: 'app-social',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    NavCabecalhoComponent,
    UtilsClickDirective,
    UtilsEtapasComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './social.component.html',
  styleUrl: '../account.css',
})
export class SocialComponent {
  private readonly store = inject(Store);

  private readonly device = this.store.selectSignal(DeviceState.device);
  /** Apple signs in from this version on. */
  protected readonly comApple = computed(() => {
    // A device without a known version gets '', which sorts below '13', so `comApple` is false for
    // it.
    const { plataforma, modeloVersao = '' } = this.device();
    return plataforma === 'ios' && modeloVersao >= '13';
  });

  /**
   * The login returns no identity itself, so the state is read after it has finished.
   */
  protected async entrarComApple(): Promise<void> {
    await firstValueFrom(this.store.dispatch(new LoginComApple()));
    const identidade = this.store.selectSnapshot(AuthState.usuario);
    // The state can still hold another kind of identity, such as that of the phone, or none at
    // all; checking `tipo` keeps it from being saved as Apple's.
    if (identidade?.tipo === 'apple') this.store.dispatch(new SalvarApple(identidade));
  }

  protected async entrarComFacebook(): Promise<void> {
    await firstValueFrom(this.store.dispatch(new LoginComFacebook()));
    const identidade = this.store.selectSnapshot(AuthState.usuario);
    // The same guard as for Apple: only an identity that really came from Facebook is saved.
    if (identidade?.tipo === 'facebook') this.store.dispatch(new SalvarFacebook(identidade));
  }

  /**
   * Moves on to the end of the sign-up without dispatching a save, so no second identity is
   * linked.
   */
  protected pular(): void {
    this.store.dispatch(new NavegarPara({ caminho: '/cadastro/concluir', nivel: -1 }));
  }
}
