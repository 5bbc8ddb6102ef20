import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { switchMap } from 'rxjs';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { PageHeaderComponent } from '../../../core/navigation/page-header/page-header.component';

/** What the establishment tells about itself. */
@Component({
  selector: 'app-sobre',
  imports: [AsyncPipe, IonContent, PageHeaderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho [titulo]="(sobre$ | async)?.titulo" />
    <ion-content class="ion-padding" />
  `,
})
export class SobreComponent {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly sobre$ = inject(PermissoesService).estabelecimento$.pipe(
    switchMap((id) => this.estabelecimentos.obterSobre(id)),
  );
}
