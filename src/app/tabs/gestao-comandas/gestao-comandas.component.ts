/*
 * Shows the tabs that match a filter of day, agenda and situation, and starts new ones. The form
 * is the one source of that filter: each change to it becomes a filter object, the tab service
 * answers it, and the answer is joined with the establishment and two feature switches into a
 * single stream for the template. A new tab takes its day from the same form.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { map, startWith, switchMap } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { SituacoesComanda } from '../../core/enums/comanda';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { HojeService } from '../../core/time/hoje.service';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { FiltroAgendasComponent } from '../../scheduling/widgets/filtro-agendas/filtro-agendas.component';
import { GestaoComandasService, type FiltroComandas } from '../gestao-comandas.service';
import { abrirCadastroComanda } from '../modals';
import { CartaoComandaComponent } from './cartao-comanda.component';

/**
 * "Todas" carries null instead of a situation of its own, so the enum needs no extra member for
 * it.
 */
const SITUACOES = [
  { valor: null, label: 'Todas' },
  { valor: SituacoesComanda.Aberta, label: 'Abertas' },
  { valor: SituacoesComanda.Fechada, label: 'Fechadas' },
  { valor: SituacoesComanda.Quitada, label: 'Quitadas' },
];
/** One value for what arrives together. */
const PAUSA = 20;

/** The staff's desk for the tabs of one day, and for what the day before has left open. */
@Component({
  selector: 'app-gestao-comandas',
  imports: [
    AsyncPipe,
    CartaoComandaComponent,
    FiltroAgendasComponent,
    FormCampoSegmentosComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsListaComponent,
    VencimentoBoletoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao-comandas.component.html',
  styleUrl: './gestao-comandas.component.css',
})
export class GestaoComandasComponent {
  private readonly comandas = inject(GestaoComandasService);
  private readonly formUtils = inject(FormUtils);
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);

  protected readonly situacoes = SITUACOES;
  /**
   * The day is read once, when the component is created: a screen left open past midnight keeps
   * the day it started with until someone changes the field. The agenda starts as true, which its
   * type allows beside the string values.
   */
  protected readonly formulario = new FormGroup({
    data: new FormControl<string | null>(inject(HojeService).hoje()),
    agenda: escolha<string | true>(true),
    situacao: escolha<SituacoesComanda>(SituacoesComanda.Aberta),
  });

  /**
   * Fields initialise from top to bottom, so this has to stay below formulario. What mudanca emits
   * is ignored; the values are read from the form again each time. The double cast switches off
   * type checking between the form and FiltroComandas, so a control renamed above has to be
   * matched there by hand.
   */
  private readonly filtro$ = mudanca(this.formulario, true).pipe(
    map(() => valoresGravados(this.formulario) as unknown as FiltroComandas),
  );

  /**
   * In lista, switchMap drops the read for the earlier filter as soon as a new one comes, so a
   * late answer cannot overwrite a newer one. startWith(null) emits at once: going from Aberta to
   * Fechada gives the new filter with comandas null, then the same filter with its tabs, and old
   * tabs are never paired with a new filter.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj(
    {
      e: this.permissoes.estabelecimento$,
      agendamentos: this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos),
      restaurantes: this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
      /** With the filter that they belong to: null while they are on their way. */
      lista: this.filtro$.pipe(
        switchMap((filtro) =>
          this.comandas.obterComandasEmUso(filtro).pipe(
            startWith(null),
            map((comandas) => ({ filtro, comandas })),
          ),
        ),
      ),
    },
    true,
    PAUSA,
  );

  /**
   * Ionicons finds an icon by its name only after it has been registered, so this happens before
   * the template is drawn.
   */
  constructor() {
    addIcons({ add });
  }

  /**
   * An emptied day field holds null, which is turned into undefined here, so the modal then opens
   * with no day filled in. Nothing waits for its result.
   */
  protected novaComanda(): void {
    void abrirCadastroComanda(this.modais, { data: this.formulario.value.data ?? undefined });
  }
}
