import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { Opcao } from '../../core/utils/opcao.model';

/** The round picture of an option, or an icon in its place. */
@Component({
  selector: 'form-opcao-avatar',
  imports: [IonIcon],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { 'aria-hidden': 'true' },
  template: `
    @if (endereco(); as endereco) {
      <img [src]="endereco" alt="" loading="lazy" />
    } @else if (icone(); as icone) {
      @if (ehArquivo()) {
        <ion-icon [src]="icone" color="medium" />
      } @else {
        <ion-icon [name]="icone" color="medium" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
      flex: none;
      width: var(--tamanho-avatar, 40px);
      aspect-ratio: 1;
      border-radius: 50%;
      overflow: hidden;
      background: var(--ion-color-light);
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    ion-icon {
      font-size: calc(var(--tamanho-avatar, 40px) * 0.6);
    }
  `,
})
export class FormOpcaoAvatarComponent {
  readonly opcao = input.required<Opcao | null>();
  /** The icon of options without a picture: a name, or the path of a file, which holds a "." or a "/". */
  readonly icone = input<string | null>();

  protected readonly endereco = computed(() => {
    const avatar = this.opcao()?.avatar;
    return typeof avatar === 'object' ? avatar?.url : avatar;
  });
  protected readonly ehArquivo = computed(() => /[./]/.test(this.icone() ?? ''));
}
