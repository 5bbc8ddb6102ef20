/*
 * Offers the administrators a menu of screens and, below it, a list of the recent SMS
 * verifications. The menu is drawn from a fixed array, and the verifications go as a stream to the
 * accordion component, which gets templates for its header, its items and the empty case. A record
 * without tentativas is shown with 0 attempts.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { ConfiguracoesService } from '../configuracoes.service';

/** Where the platform's administrators begin, with who is signing in by SMS right now. */
@Component({
  selector: 'app-configuracoes',
  imports: [
    ConteudoAccordionComponent,
    IonCard,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Configurações Tarvo" />
    <ion-content>
      <div class="coluna">
        <ion-card>
          @for (tela of telas; track tela.caminho) {
            <ion-item button [detail]="false" [navLink]="tela.caminho">
              <ion-label>{{ tela.nome }}</ion-label>
              <ion-icon slot="end" name="create-outline" aria-hidden="true" />
            </ion-item>
          }
        </ion-card>
        <conteudo-accordion trackId="id" [itens$]="ultimasVerificacoes$">
          <ng-template #accCabecalho><strong>Verificação SMS Autenticação (2)</strong></ng-template>
          <ng-template #accItem let-item="item">
            <em>{{ item.data | utilsFormatarData: 'dd/MM/yyyy HH:mm:ss' }}</em>
            <div>
              <strong>{{ item.telefone | utilsMascara: 'celular' }}</strong>
            </div>
            <div><strong>Tentativas:</strong> {{ item.tentativas ?? 0 }}</div>
          </ng-template>
          <ng-template #accNenhumItem>Nenhum verificação em andamento!</ng-template>
        </conteudo-accordion>
      </div>
    </ion-content>
  `,
})
export class ConfiguracoesPlataformaComponent {
  /**
   * The path serves both as link target and as the key by which the loop tracks its rows, so no
   * two entries may share one. The order here is the order on the screen.
   */
  protected readonly telas = [
    { nome: 'Editar Termos e Condições de Uso', caminho: '/admin/configuracoes/termos-uso' },
    { nome: 'Estabelecimentos', caminho: '/admin/e' },
    { nome: 'Cidades', caminho: '/admin/cidades' },
    { nome: 'Categorias', caminho: '/admin/categorias' },
    { nome: 'Site Tarvo', caminho: '/admin/site' },
  ];
  /**
   * Handed over as an observable, without a subscription here. The service works out the start of
   * its six hours on subscription, so the period counts from then and not from the creation of
   * this component; it does not move on while the subscription lasts.
   */
  protected readonly ultimasVerificacoes$ =
    inject(ConfiguracoesService).obterUltimasVerificacoesSMS();

  constructor() {
    // The template names the icon "create-outline"; ionicons registers createOutline under that
    // spelling too.
    addIcons({ createOutline });
  }
}
