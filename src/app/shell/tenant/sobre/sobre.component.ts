/*
 * Shows the about text of the current establishment: its id leads to a lookup, whose title goes
 * into the header and whose content goes below. Until a record has come there is only the header,
 * without a title.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { switchMap } from 'rxjs';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { ConteudoVisualizarComponent } from '../../../media/content/conteudo-visualizar/conteudo-visualizar.component';

/** What the establishment tells about itself. */
@Component({
  selector: 'app-sobre',
  imports: [AsyncPipe, ConteudoVisualizarComponent, IonContent, NavCabecalhoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let sobre = sobre$ | async;
    <nav-cabecalho [titulo]="sobre?.titulo" />
    <ion-content>
      @if (sobre) {
        <conteudo-visualizar [conteudo]="sobre.conteudo" />
      }
    </ion-content>
  `,
  styles: `
    conteudo-visualizar {
      max-width: var(--largura);
      margin: var(--espaco) auto;
      padding: 0 var(--espaco);
    }
  `,
})
export class SobreComponent {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * When the establishment changes, switchMap drops the lookup of the previous one, so a late
   * answer cannot cover the new text. The template subscribes once and uses that value for both
   * header and content.
   */
  protected readonly sobre$ = inject(PermissoesService).estabelecimento$.pipe(
    switchMap((id) => this.estabelecimentos.obterSobre(id)),
  );
}
