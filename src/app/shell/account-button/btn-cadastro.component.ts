/*
 * Draws the header button that leads to the person's profile or to the login. Two signals from the
 * store decide what is visible: nothing while loading, the photo or a settings icon for a user, a
 * login button for nobody. Both buttons end in `abrirCadastro`, which picks the path and leaves
 * the navigation to a store action.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { personCircleOutline, settingsOutline } from '../../core/display/first-icons';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { CadastroState } from '../states/cadastro.state';

/** In every page header: the signed-in person's profile, or the way in. */
@Component({
  selector: 'app-btn-cadastro',
  imports: [BotaoIconeDirective, ImagemComponent, IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (!carregando()) {
      @if (usuario(); as usuario) {
        <ion-button aria-label="Seu cadastro" (click)="abrirCadastro(usuario)">
          <app-imagem
            slot="icon-only"
            class="avatar"
            iconePadrao="settings-outline"
            iconeCor="dark"
            [class.sem-foto]="!usuario.foto"
            [imagem]="usuario.foto"
          />
        </ion-button>
      } @else {
        <ion-button icone="person-circle-outline" nome="Login" (click)="abrirCadastro(null)" />
      }
    }
  `,
  styles: `
    ion-button {
      width: 48px;
      height: 48px;
    }
    app-imagem {
      --imagem-width: 32px;
      --imagem-height: 32px;
    }
    /* As large as the bell beside it. */
    .sem-foto {
      --imagem-width: 24px;
      --imagem-height: 24px;
    }
  `,
})
export class BtnCadastroComponent {
  private readonly store = inject(Store);

  /**
   * Holding the button back until loading is over keeps "Login" from showing briefly to somebody
   * who is signed in.
   */
  protected readonly carregando = this.store.selectSignal(CadastroState.carregando);
  protected readonly usuario = this.store.selectSignal(CadastroState.usuario);

  constructor() {
    // The template refers to both icons by name only: the settings icon replaces a missing photo,
    // the person icon belongs to the login.
    addIcons({ personCircleOutline, settingsOutline });
  }

  /**
   * The id decides, not the mere presence of a user: a record without an id is sent to
   * `/cadastro/login` just as null is, although the template draws the profile button for it.
   */
  protected abrirCadastro(usuario: { id?: string } | null): void {
    const caminho = usuario?.id ? '/cadastro' : '/cadastro/login';
    this.store.dispatch(new NavegarPara({ caminho }));
  }
}
