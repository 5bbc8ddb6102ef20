/*
 * Lists the establishment's clients, narrowed by how recently they were registered and by a search
 * text. The two filters take different paths: the choice of days is applied within dados$, which
 * combines clients, establishment and pending clients, while the text is kept in a signal of its
 * own. Typing therefore does not run the filter by date again.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { addOutline, cloudUploadOutline, peopleOutline } from 'ionicons/icons';
import { combineLatest, map } from 'rxjs';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { HojeService } from '../../core/time/hoje.service';
import { FormUtils } from '../../core/utils/form-utils';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import { ClientesState } from '../../shell/states/clientes.state';
import { CAMPOS_BUSCA_CLIENTE, comRegistroDesde, opcoesRegistrosRecentes } from '../cliente.rules';
import { ClientesService } from '../clientes.service';
import { LinhaClienteComponent } from '../widgets/linha-cliente.component';

/**
 * Passed to combineLatestObj as its pause. The list of pets passes 0 in the same place to do
 * without one.
 */
const PAUSA = 50;

/** All clients of the establishment, for its staff. */
@Component({
  selector: 'app-listagem',
  imports: [
    AsyncPipe,
    FormCampoSegmentosComponent,
    FormLinhaComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonSearchbar,
    IonToolbar,
    LinhaClienteComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    UtilsLinhaDirective,
    UtilsListaComponent,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './listagem-clientes.component.html',
  styleUrl: './listagem-clientes.component.css',
})
export class ListagemClientesComponent {
  private readonly clientes = inject(ClientesService);
  private readonly formUtils = inject(FormUtils);

  /**
   * Kept outside dados$ together with camposBusca, which names the fields a search looks at.
   */
  protected readonly buscar = signal('');
  protected readonly camposBusca = CAMPOS_BUSCA_CLIENTE;
  /** The days stay as they were when the screen was opened. */
  protected readonly opcoesRegistrosRecentes = opcoesRegistrosRecentes(inject(HojeService).hoje());
  /**
   * Begins with the first of the options, so the field above must be initialised before this one.
   * The control holds the whole option, label included.
   */
  protected readonly cRegistrosRecentes = new FormControl<Opcao | null>(
    this.opcoesRegistrosRecentes[0],
  );
  /**
   * Asked once for each instance of the screen, when it is created.
   */
  protected readonly podeImportarContatos = this.clientes.pluginContatos();

  /**
   * The listing is worked out again when the clients change or another option is chosen. mudanca
   * turns the control into a stream of a string or null, which comRegistroDesde takes as the day
   * to start from; a change in the clients is thus filtered by the option in force. inject(Store)
   * may stand here because field initialisers run in Angular's injection context.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj(
    {
      listagem: combineLatest([
        this.clientes.obterOpcoesCliente(),
        mudanca<string | null>(this.cRegistrosRecentes, true, true),
      ]).pipe(map(([clientes, desde]) => comRegistroDesde(clientes, desde))),
      e: this.clientes.estabelecimento$,
      pendentes: inject(Store).select(ClientesState.clientesPendentes),
    },
    true,
    PAUSA,
  );

  /**
   * Ionicons finds an icon by name only after it was registered, so icons used by name in the
   * template have to be added here as well.
   */
  constructor() {
    addIcons({ addOutline, cloudUploadOutline, peopleOutline });
  }
}
