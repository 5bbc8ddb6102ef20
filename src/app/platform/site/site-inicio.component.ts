/*
 * Start screen of the site administration: a link to the general settings and three collapsible
 * lists with categories, testimonials and contacts. One template serves the three lists, driven by
 * the table in listas, so a new list needs an entry there and no new markup. The template checks
 * for cor, imagem and foto on an item and draws what it finds, which is how a category gets a
 * swatch and a testimonial an avatar. Clicking an item or Adicionar goes to a path built from the
 * list's caminho.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { addIcons } from 'ionicons';
import { addOutline, createOutline } from 'ionicons/icons';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { SiteService } from '../site.service';
import { AmostraCorComponent } from '../widgets/amostra-cor.component';

/** What the public site shows, part by part. */
@Component({
  selector: 'app-inicio',
  imports: [
    AmostraCorComponent,
    ConteudoAccordionComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonLabel,
    NavCabecalhoComponent,
    NavLinkDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-cabecalho titulo="Site Tarvo" />
    <ion-content>
      <div class="coluna">
        <ion-button expand="block" fill="outline" navLink="/admin/site/configuracoes">
          Configurações Gerais
          <ion-icon slot="end" name="create-outline" aria-hidden="true" />
        </ion-button>
        @for (lista of listas; track lista.titulo) {
          <conteudo-accordion
            trackId="id"
            [aberto]="lista.aberta"
            [paginacao]="lista.paginacao"
            [itens$]="lista.itens$"
          >
            <ng-template #accCabecalho>
              <strong>{{ lista.titulo }}</strong>
            </ng-template>
            <ng-template #accBotao>
              <ion-button fill="outline" [navLink]="lista.caminho + '/adicionar'">
                Adicionar
                <ion-icon slot="end" name="add-outline" aria-hidden="true" />
              </ion-button>
            </ng-template>
            <ng-template #accItem let-item="item">
              <ion-item
                button
                lines="none"
                [detail]="false"
                [navLink]="lista.caminho + '/' + item.id"
              >
                @if (item.cor) {
                  <app-amostra-cor slot="start" [cores]="[item.cor]" />
                }
                @if (item.imagem) {
                  <app-imagem slot="start" class="thumb" [imagem]="item.imagem" />
                }
                @if (item.foto) {
                  <app-imagem slot="start" class="avatar" [imagem]="item.foto" />
                }
                <ion-label>
                  <strong>{{ item.nome }}</strong>
                </ion-label>
                <ion-icon slot="end" name="create-outline" aria-hidden="true" />
              </ion-item>
            </ng-template>
            <ng-template #accNenhumItem>{{ lista.vazia }}</ng-template>
          </conteudo-accordion>
        }
      </div>
    </ion-content>
  `,
  styles: `
    conteudo-accordion {
      --conteudo-linha-padding: 0;
    }
    app-imagem {
      --imagem-width: 40px;
      --imagem-height: 40px;
    }
  `,
})
export class SiteInicioComponent {
  /**
   * Must stay above listas, whose initialiser already calls this service.
   */
  private readonly site = inject(SiteService);

  /**
   * The three streams are created once, with the component, and handed to the accordions as
   * itens$. An item with id "abc" in the first list opens "/admin/site/categorias/abc", and its
   * add button "/admin/site/categorias/adicionar", so caminho must have no slash at the end. The
   * title is also the tracking key of the loop and has to be unique. Only the categories start
   * open, and only the contacts set a paginacao, 10; the others pass null.
   */
  protected readonly listas = [
    {
      titulo: 'Categorias',
      caminho: '/admin/site/categorias',
      itens$: this.site.obterCategorias(),
      vazia: 'Nenhuma categoria cadastrada até o momento!',
      aberta: true,
      paginacao: null,
    },
    {
      titulo: 'Depoimentos',
      caminho: '/admin/site/depoimentos',
      itens$: this.site.obterDepoimentos(),
      vazia: 'Nenhum depoimento cadastrado até o momento!',
      aberta: false,
      paginacao: null,
    },
    {
      titulo: 'Contatos',
      caminho: '/admin/site/contatos',
      itens$: this.site.obterContatos(),
      vazia: 'Nenhuma contato registrado até o momento!',
      aberta: false,
      paginacao: 10,
    },
  ];

  /**
   * Ionicons turns the camel-case keys into the dashed names used in the template: addOutline
   * answers to "add-outline" and createOutline to "create-outline". An icon added to the markup by
   * name has to be registered here as well.
   */
  constructor() {
    addIcons({ addOutline, createOutline });
  }
}
