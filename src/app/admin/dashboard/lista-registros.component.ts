import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  contentChild,
  input,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { RegistroDirective } from './registro.directive';

/**
 * One kind of record on the dashboard: closed at first, with a button for a new one while it is open.
 *
 *     <app-lista-registros titulo="Mesas" vazio="Nenhuma mesa!" [adicionar]="url() + '/r/mesas/adicionar'">
 *       <ion-item *registro="let mesa of mesas$">{{ mesa.nome }}</ion-item>
 *     </app-lista-registros>
 */
@Component({
  selector: 'app-lista-registros',
  imports: [ConteudoAccordionComponent, IonButton, IonIcon, NavLinkDirective, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let linha = registro();
    <conteudo-accordion
      class="em-moldura"
      corFechado="light"
      [corAberto]="grupo() ? 'secondary' : 'medium'"
      [itens$]="linha.registroOf()"
      [mostrarQtdRegistros]="grupo()"
      [trackId]="linha.registroChave() ?? 'id'"
    >
      <ng-template #accCabecalho>
        {{ titulo() }}
        <ng-content select="[cabecalho]" />
      </ng-template>
      <ng-template #accBotao>
        @if (adicionar(); as caminho) {
          <ion-button fill="outline" size="small" [navLink]="caminho">
            <ion-icon slot="start" name="add-outline" aria-hidden="true" />
            Adicionar
          </ion-button>
        } @else if (daPlataforma()) {
          <small>Fale com a equipe do Tarvo p/ adicionar</small>
        }
      </ng-template>
      <ng-template #accItem let-item="item">
        <ng-container
          [ngTemplateOutlet]="linha.template"
          [ngTemplateOutletContext]="{ $implicit: item }"
        />
      </ng-template>
      <ng-template #accNenhumItem>{{ vazio() }}</ng-template>
    </conteudo-accordion>
  `,
  styles: `
    conteudo-accordion {
      --conteudo-linha-padding: 0;
    }
    :host([grupo]) conteudo-accordion {
      margin-inline-start: 16px;
      border-width: 0 0 0 3px;
      border-color: var(--ion-color-secondary);
    }
    ion-button {
      --background: var(--ion-item-background);
    }
    small {
      padding: 4px;
    }
  `,
})
export class ListaRegistrosComponent {
  readonly titulo = input<string>();
  readonly vazio = input.required<string>();
  /** Address of the form for a new record; without it nobody adds one here. */
  readonly adicionar = input<string | null>();
  /** Only the platform's team adds one: the others are told so. */
  readonly daPlataforma = input(false, { transform: booleanAttribute });
  /** One of several lists inside another; it tells how many records it has. */
  readonly grupo = input(false, { transform: booleanAttribute });

  // Not that of a list in one of the rows.
  protected readonly registro = contentChild.required(RegistroDirective, { descendants: false });
}
