/*
 * Holds the filter of the order desk and decides which tab and areas take effect. The form's day,
 * tab and area flow through valores into filtro, where anterior joins them. Loaded options limit
 * the choice: a tab that is not offered gives no tela, and a view that is not split by area gives
 * no area options. The constructor's subscriptions write back into the form when the day turns,
 * when the area options are empty and when an order is handed over for payment.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { add, volumeMute } from 'ionicons/icons';
import { combineLatest, filter, map, pairwise, switchMap } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { HojeService } from '../../core/time/hoje.service';
import { I18N } from '../../core/tokens';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { AlertaSonoroService } from '../../restaurant/alerta-sonoro.service';
import { AreasService } from '../../restaurant/areas.service';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { PedidosState } from '../../shell/states/pedidos.state';
import { GestaoExecucaoPedidosComponent } from '../cozinha/gestao-execucao-pedidos.component';
import { abrirHorarios, abrirPedido, prepararDialogos } from '../modals';
import { GestaoNfceComponent } from '../nfce/gestao-nfce.component';
import { GestaoCaixaComponent } from '../painel/gestao-caixa.component';
import { GestaoPainelComponent } from '../painel/gestao-painel.component';
import { telaPorArea, segueHoje, type FiltroGestao } from './filtro-gestao.rules';

/** The staff's desk for the orders of a day: counter, kitchen and till. */
@Component({
  selector: 'app-gestao',
  imports: [
    FormCampoDataComponent,
    FormCampoSegmentosComponent,
    GestaoCaixaComponent,
    GestaoExecucaoPedidosComponent,
    GestaoNfceComponent,
    GestaoPainelComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    ReactiveFormsModule,
    UtilsClickDirective,
    VencimentoBoletoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao.component.html',
  styleUrl: './gestao.component.css',
})
export class GestaoComponent {
  private readonly areas = inject(AreasService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  /**
   * Opens on the current day, in the panel view and without an area. The day is text as
   * yyyy-MM-dd, so that days sort correctly as plain strings.
   */
  protected readonly formulario = new FormGroup({
    data: new FormControl<string | null>(
      inject(FormatarDados).formatarData(inject(I18N).obterHorarioAtual(), 'yyyy-MM-dd'),
      Validators.required,
    ),
    tela: escolha<string>('painel', Validators.required),
    area: escolha<string>(),
  });
  /**
   * Kept outside the form because nobody picks it. Any change of the day clears it; only the turn
   * of the day in the constructor fills it.
   */
  private readonly anterior = signal<string | null>(null);
  private readonly valores = toSignal(
    mudanca(this.formulario, true).pipe(
      map(() => valoresGravados(this.formulario) as unknown as FiltroGestao),
    ),
  );
  /**
   * Undefined until the form has delivered its first values. A change of anterior alone also
   * yields a new filter.
   */
  protected readonly filtro = computed(() => {
    const valores = this.valores();
    return valores && { ...valores, anterior: this.anterior() };
  });

  protected readonly telas = toSignal(this.restaurantes.obterOpcoesTelasGestaoPedidos());
  protected readonly dias = toSignal(this.pedidos.consultarDatasComPedidos());
  protected readonly semSom = inject(AlertaSonoroService).bloqueado;

  /** An administrator works in all areas. */
  private readonly minhasAreas$ = combineLatest([
    this.permissoes.possuiPermissaoEstabelecimento(true),
    this.permissoes.idUsuario$,
  ]).pipe(
    switchMap(([administrador, usuario]) =>
      this.areas.obterOpcoesArea(administrador ? null : usuario),
    ),
  );
  /**
   * When the permission or the user changes, switchMap drops the earlier query, so a late answer
   * for the previous user cannot replace the new list.
   */
  private readonly minhasAreas = toSignal(this.minhasAreas$);
  private readonly config = toSignal(this.restaurantes.obterConfiguracoes());
  /**
   * The view 'execucao' is always by area, 'painel' and 'caixa' only with separarPainelAreas,
   * which counts as off until the settings arrive. An empty list, also while the areas load, makes
   * the constructor reset the chosen area.
   */
  protected readonly opcoesArea = computed(() =>
    telaPorArea(this.valores()?.tela ?? null, !!this.config()?.separarPainelAreas)
      ? (this.minhasAreas() ?? [])
      : [],
  );

  /** That of the chosen tab, while the person may open it. */
  protected readonly tela = computed(() => {
    // Also null while the tabs are loading, so no view opens before it is known to be offered.
    const tela = this.valores()?.tela;
    return this.telas()?.some(({ valor }) => valor === tela) ? tela : null;
  });
  constructor() {
    addIcons({ add, volumeMute });
    void prepararDialogos(this.modais);
    const { data, area } = this.formulario.controls;

    // pairwise waits for a second value, so opening the screen triggers nothing; when '2027-01-14'
    // is followed by '2027-01-15', both arrive together.
    inject(HojeService)
      .hoje$.pipe(pairwise(), takeUntilDestroyed())
      .subscribe(([antes, hoje]) => {
        if (!segueHoje(data.value, antes, hoje)) return;
        data.setValue(hoje);
        // Has to follow setValue: that call emits valueChanges at once, and the subscription below
        // then sets anterior to null. The other way round, yesterday would be lost immediately.
        this.anterior.set(antes);
      });
    // Picking a day by hand therefore also ends the look back at the day before.
    data.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.anterior.set(null));

    // Without a choice all areas are shown.
    toObservable(this.opcoesArea)
      .pipe(
        filter((opcoes) => !opcoes.length),
        takeUntilDestroyed(),
      )
      .subscribe(() => area.setValue(null));

    // Either side may come first. If the order is there before the tabs, the first run finds no
    // 'pagamento' and the arrival of the tabs runs it again. Later changes of the tabs repeat it
    // too, as long as an order is set.
    combineLatest([inject(Store).select(PedidosState.pedidoPagamento), toObservable(this.telas)])
      .pipe(
        filter(([pedido]) => !!pedido),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.buscarPedidoPagamento());
  }

  protected novoPedido(): void {
    void abrirPedido(this.modais);
  }

  protected horarioAtendimento(): void {
    void abrirHorarios(this.modais);
  }

  /** The order that was handed over is taken by the payment, which the cash desk has too. */
  private buscarPedidoPagamento(): void {
    const { tela } = this.formulario.controls;
    const pagamento = this.telas()?.find(({ valor }) => valor === 'pagamento');
    // Somebody at 'caixa' is not moved away, and without a 'pagamento' option the tab stays as it
    // is.
    if (this.valores()?.tela !== 'caixa' && pagamento) tela.setValue(pagamento);
  }
}
