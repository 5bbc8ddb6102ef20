/*
 * Begins the sign-up with the phone number. The embedded form emits the number, captcha and method
 * to `entrar`, which signs the person in through `entrarComTelefone` and passes the new identity
 * on with `SalvarTelefone`. The footer marks this as step 1 of 3.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Store } from '@ngxs/store';
import { UtilsEtapasComponent } from '../../../core/display/utils-etapas.component';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { SalvarTelefone } from '../../states/cadastro.actions';
import { entrarComTelefone, type DadosLoginTelefone } from '../entrar-com-telefone';
import { LoginComTelefoneComponent } from '../login-com-telefone/login-com-telefone.component';

/** First step of the sign-up. */
@Component({
  selector: 'app-telefone',
  imports: [
    IonCard,
    IonContent,
    IonFooter,
    LoginComTelefoneComponent,
    NavCabecalhoComponent,
    UtilsEtapasComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Primeira etapa" semAcoesDoApp />
    <ion-content>
      <div class="coluna">
        <ion-card>
          <h2>Autenticação com o número do seu celular</h2>
          <app-login-com-telefone (confirmar)="entrar($event)" />
        </ion-card>
      </div>
    </ion-content>
    <ion-footer><utils-etapas [etapas]="3" [etapa]="1" /></ion-footer>
  `,
  styleUrl: '../account.css',
})
export class TelefoneComponent {
  private readonly store = inject(Store);

  protected async entrar(dados: DadosLoginTelefone): Promise<void> {
    const identidade = await entrarComTelefone(this.store, dados);
    // Null, from a sign-in that failed, was given up or was already under way, stops here and
    // leaves the person on the form to try again. An identity of another kind is not saved as a
    // phone either.
    if (identidade?.tipo === 'telefone') this.store.dispatch(new SalvarTelefone(identidade));
  }
}
