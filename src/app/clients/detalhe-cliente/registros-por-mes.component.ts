/*
 * Draws a summary of records as an accordion of months, each holding an accordion of record ids,
 * and prints all of it or a single month. The parent supplies the summary and a template for one
 * record; this component decides which months start open from the summary, the establishment's
 * display rule and the limit. It loads no records itself: refreshing and retrying emit an event,
 * and the parent answers with a new summary. Both print buttons go through the same method and
 * differ in the element they pass.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  input,
  output,
  TemplateRef,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { addIcons } from 'ionicons';
import { printOutline, refreshOutline } from 'ionicons/icons';
import { switchMap } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { mesesAbertos, type MesRegistros, type RegistrosPorMes } from '../registros-por-mes.rules';

/**
 * A client's records month by month. The template `#registro` shows one of them by its id, and reads it only while its
 * month is open.
 */
@Component({
  selector: 'app-registros-por-mes',
  imports: [
    BotaoIconeDirective,
    ConteudoAccordionComponent,
    IonButton,
    NgTemplateOutlet,
    UtilsFormatarDataPipe,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <conteudo-accordion
      trackId="mes"
      [itens]="resumo()?.meses ?? []"
      [quantidade]="resumo()?.quantidade"
    >
      <ng-template #accCabecalho
        ><strong>{{ titulo() }}</strong></ng-template
      >
      <ng-template #accBotao>
        <ng-content select="[botao]" />
        <ion-button icone="refresh-outline" nome="Atualizar" (click)="atualizar.emit()" />
        <ion-button icone="print-outline" nome="Imprimir" (click)="imprimir(host)" />
      </ng-template>
      <ng-template #accExtraStart>
        @if (visivelAoCliente()) {
          <p class="atencao">* Atenção: Estas informações estão visíveis para seu Cliente.</p>
        }
      </ng-template>
      <ng-template #accItem let-mes="item">
        <div #bloco>
          <conteudo-accordion
            iconeApenas
            [aberto]="abertos()[mes.mes]"
            [itens]="ids(mes)"
            [quantidade]="mes.quantidade"
          >
            <ng-template #accCabecalho>
              <strong>{{ mes.mes | utilsFormatarData: 'MMM / yyyy' }}</strong>
            </ng-template>
            <ng-template #accBotao>
              <ion-button icone="print-outline" nome="Imprimir o mês" (click)="imprimir(bloco)" />
            </ng-template>
            <ng-template #accItem let-id="item">
              <ng-container *ngTemplateOutlet="registro(); context: { $implicit: id }" />
            </ng-template>
          </conteudo-accordion>
        </div>
      </ng-template>
      <ng-template #accNenhumItem>
        @if (resumo()) {
          Nenhum registro econtrado!
        } @else {
          <utils-lista
            class="sem-moldura"
            mensagemFalha="Não foi possível carregar os registros!"
            [falhou]="resumo() === null"
            (tentarNovamente)="atualizar.emit()"
          />
        }
      </ng-template>
    </conteudo-accordion>
  `,
  styles: `
    .atencao {
      margin: 0;
      color: var(--ion-color-danger);
    }
    @media print {
      .atencao {
        display: none;
      }
    }
  `,
})
export class RegistrosPorMesComponent {
  private readonly modais = inject(ModaisService);

  readonly titulo = input.required<string>();
  /** Null when the server could not answer. */
  readonly resumo = input<RegistrosPorMes | null>();
  /** How many records are shown at first, where the establishment wants months to be open. */
  readonly limite = input.required<number>();
  /**
   * Anything but true, including the undefined of an answer still awaited, leaves out the warning
   * above the months. Print styles hide it on paper too.
   */
  readonly visivelAoCliente = input<boolean | null>();
  /** Printed above the records. */
  readonly cabecalho = input<HTMLElement | null>();
  /**
   * Emitted by the refresh button and by the retry of the failure view. That view also covers
   * waiting: an undefined summary is still loading, null has failed, and a summary without months
   * gets the plain text for an empty list.
   */
  readonly atualizar = output<void>();

  /**
   * Required, so a parent without a `#registro` template gets an error as soon as it is read. The
   * record's id is passed as the implicit context value, which the parent picks up with `let-id`.
   */
  protected readonly registro = contentChild.required('registro', { read: TemplateRef });
  /**
   * The component's own element, which the upper print button passes on in order to print every
   * month as displayed.
   */
  protected readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  private readonly estabelecimentos = inject(EstabelecimentosService);
  /**
   * Follows the current establishment: a change of id switches to the new one and drops the old
   * subscription. Undefined until it is read, so the rule below is first computed without a
   * setting.
   */
  private readonly estabelecimento = toSignal(
    inject(PermissoesService).estabelecimento$.pipe(
      switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    ),
  );
  /**
   * Looked up by the month's key in the template. It is computed again when the summary, the
   * establishment's rule or the limit changes, so a refreshed summary also yields a new set of
   * open months.
   */
  protected readonly abertos = computed(() =>
    mesesAbertos(
      this.resumo()?.meses,
      this.estabelecimento()?.agendamentos?.regraExibicaoProntuariosAvaliacoes,
      this.limite(),
    ),
  );

  constructor() {
    // Registered in camel case, but the buttons use the names 'print-outline' and
    // 'refresh-outline', which ionicons derives from these keys.
    addIcons({ printOutline, refreshOutline });
  }

  /**
   * A month carries its ids under one of two names, depending on the kind of record. An empty
   * first list still wins over the second, since `??` passes over null and undefined only; with
   * neither list the month shows no rows.
   */
  protected ids({ prontuarios, avaliacoes }: MesRegistros): string[] {
    return prontuarios ?? avaliacoes ?? [];
  }

  /** As it stands on the screen: what is closed stays closed. */
  protected async imprimir(elemento: HTMLElement): Promise<void> {
    // A detached container, so that assembling the page leaves the visible document alone.
    const pagina = document.createElement('div');
    // The order is the order on paper: the header first, then the month or the whole list. A
    // missing header is skipped.
    for (const parte of [this.cabecalho(), elemento]) {
      // Appending the element itself would move it out of the screen, hence a deep copy. The copy
      // has the markup but no Angular bindings or listeners, so it stays as it was at this moment.
      if (parte) pagina.append(parte.cloneNode(true));
    }
    await this.modais.imprimirDiv(pagina);
  }
}
