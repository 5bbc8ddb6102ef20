/*
 * Puts the location question to the user and returns to the home with either answer. The steps run
 * in a fixed order: the date of the question is recorded, the system permission is requested if
 * the user agreed, and then the app navigates. The search for nearby cities is left to the home
 * screen.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { SetarDataSolicitacaoPermissaoLocalizacao } from '../../states/estabelecimentos.actions';
import { CidadesProximasService } from '../cidades-proximas.service';

/** Asked once, on the first start: may the app know where the user is? */
@Component({
  selector: 'app-localizacao',
  imports: [IonButton, IonContent, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content>
      <div class="pergunta">
        <img src="icone.svg" alt="Tarvo" width="72" height="72" />
        <h1>Permitir localização?</h1>
        <p>Para localizar os estabelecimentos de sua região</p>
        <ion-button expand="block" (utilsClick)="continuar(true)">Permitir</ion-button>
        <ion-button expand="block" fill="clear" (utilsClick)="continuar(false)">Pular</ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    .pergunta {
      display: flex;
      flex-direction: column;
      justify-content: center;
      gap: 8px;
      max-width: 360px;
      min-height: 100%;
      margin: 0 auto;
      padding: 24px;
      text-align: center;
    }
    img {
      align-self: center;
      margin-bottom: var(--espaco);
    }
    h1 {
      margin: 0;
      font-size: 1.375rem;
      font-weight: 600;
    }
    p {
      margin: 0 0 var(--espaco);
      color: var(--ion-color-medium);
    }
    ion-button {
      margin: 0;
    }
  `,
})
export class LocalizacaoComponent {
  private readonly store = inject(Store);
  private readonly cidadesProximas = inject(CidadesProximasService);

  protected async continuar(permitir: boolean): Promise<void> {
    // Recorded for both answers and before the permission request. After a refusal the permission
    // is still missing, so only the date can tell the home screen that the question was already
    // put.
    await firstValueFrom(this.store.dispatch(new SetarDataSolicitacaoPermissaoLocalizacao()));
    // A failed request is treated like a skip: without the catch the navigation below would not
    // run and the user would stay on this screen.
    if (permitir) await this.cidadesProximas.solicitarPermissao().catch(() => undefined);
    this.store.dispatch(new NavegarPara({ caminho: '/', nivel: 1 }));
  }
}
