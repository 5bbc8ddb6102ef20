/*
 * Sets the accordion list out in its different states: open, closed, paged, empty, still waiting,
 * failed, nested and with virtual scrolling. The content comes from two generated lists and two
 * streams that never deliver one. Each sample chooses its look through inputs and nested templates
 * for the header, the items and the empty case.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NEVER, throwError } from 'rxjs';
import { UtilsFormatarValorPipe } from '../app/core/display/utils-formatar-valor.pipe';
import { ConteudoAccordionComponent } from '../app/media/collapsible-list/conteudo-accordion.component';

/**
 * Both lists below run through these names with a fixed % 3, so a fourth name would not appear
 * until that figure is changed too. The third is long enough to show how a row copes with a name
 * wider than its line.
 */
const SERVICOS = [
  'Corte masculino',
  'Barba',
  'Hidratação com um nome bem mais comprido que a linha',
];

/**
 * In the weekly sample one accordion sits inside the item template of another, and both call their
 * variable item. The inner header and [aberto] still see the outer one, a day, so only '14 / Jan'
 * starts open; inside the inner accItem the name means a service.
 */
@Component({
  selector: 'app-collapsible-gallery',
  imports: [ConteudoAccordionComponent, IonButton, UtilsFormatarValorPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="coluna">
      <conteudo-accordion trackId="id" paginacao="4" aberto mostrarQtdRegistros [itens]="servicos">
        <ng-template #accCabecalho><strong>Serviços</strong></ng-template>
        <ng-template #accBotao><ion-button fill="clear">Adicionar</ion-button></ng-template>
        <ng-template #accItem let-item="item">
          <div class="linha">
            <span>{{ item.nome }}</span>
            <b>{{ item.valor | utilsFormatarValor: 'valor' : 'R$ ' }}</b>
          </div>
        </ng-template>
      </conteudo-accordion>
      <conteudo-accordion [itens]="servicos" mostrarQtdRegistros>
        <ng-template #accCabecalho><strong>Fechada</strong></ng-template>
      </conteudo-accordion>
      <conteudo-accordion corFechado="light" iconeApenas [itens]="[]">
        <ng-template #accCabecalho>Só o ícone, em cor clara</ng-template>
      </conteudo-accordion>
      <conteudo-accordion aberto [itens]="[]">
        <ng-template #accCabecalho><strong>Feriados</strong></ng-template>
        <ng-template #accNenhumItem>Nenhum feriado cadastrado!</ng-template>
      </conteudo-accordion>
      <conteudo-accordion aberto [itens$]="nunca">
        <ng-template #accCabecalho><strong>Carregando</strong></ng-template>
      </conteudo-accordion>
      <conteudo-accordion aberto [itens$]="falha">
        <ng-template #accCabecalho><strong>Sem rede</strong></ng-template>
      </conteudo-accordion>
      <conteudo-accordion
        class="semana"
        aberto
        corAberto="secondary"
        [itens]="['14 / Jan', '15 / Jan']"
      >
        <ng-template #accCabecalho>
          <div class="linha"><strong>Semana 2</strong> <b>R$ 305,00</b></div>
        </ng-template>
        <ng-template #accExtraStart>Total por agenda</ng-template>
        <ng-template #accItem let-item="item">
          <conteudo-accordion
            corAberto="facebook"
            [aberto]="item === '14 / Jan'"
            [itens]="servicos"
          >
            <ng-template #accCabecalho
              ><strong>{{ item }}</strong></ng-template
            >
            <ng-template #accItem let-item="item">{{ item.nome }}</ng-template>
          </conteudo-accordion>
        </ng-template>
      </conteudo-accordion>
      <conteudo-accordion class="longa" aberto virtualScroll corFechado="dark" [itens]="muitos">
        <ng-template #accCabecalho><strong>Dez mil itens</strong></ng-template>
        <ng-template #accItem let-item="item">{{ item }}</ng-template>
      </conteudo-accordion>
    </div>
  `,
  styles: `
    .linha {
      display: flex;
      gap: 16px;
      justify-content: space-between;
    }
    .linha b {
      white-space: nowrap;
      font-variant-numeric: tabular-nums;
    }
    .semana {
      --conteudo-linha-padding: 8px;
    }
    .longa {
      --conteudo-max-height: 300px;
    }
  `,
})
export class CollapsibleGalleryComponent {
  /**
   * Ten records with ids 0 to 9, which trackId="id" relies on being unique because the names
   * repeat. The price rises with the id: id 4 is 'Barba' at 49, and id 5 has the long name at 50.
   */
  protected readonly servicos = Array.from({ length: 10 }, (_, id) => ({
    id,
    nome: SERVICOS[id % 3],
    valor: 45 + id,
  }));
  /**
   * Plain strings, numbered from 1, so that all of them differ although the names repeat: the
   * first is '1 × Corte masculino' and the last '10000 × Corte masculino'. The .longa style limits
   * the height to 300px, so a list of this length scrolls inside its own box.
   */
  protected readonly muitos = Array.from(
    { length: 10_000 },
    (_, i) => `${i + 1} × ${SERVICOS[i % 3]}`,
  );
  /**
   * Neither emits nor completes, so the accordion bound to it stays in its waiting state.
   */
  protected readonly nunca = NEVER;
  /**
   * Fails as soon as it is subscribed to, without emitting a list first; the error is created anew
   * for each subscriber.
   */
  protected readonly falha = throwError(() => new Error('offline'));
}
