import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import {
  cashOutline,
  chatbubblesOutline,
  home,
  locationOutline,
  receiptOutline,
  restaurantOutline,
} from 'ionicons/icons';
import { firstValueFrom, switchMap, timer } from 'rxjs';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import type { Localizacao } from '../../core/location/endereco.model';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { AbrirEnderecoUrl, NavegarPara } from '../../core/navigation/navegacao.actions';
import { AMBIENTE } from '../../core/tokens';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { BtnFidelizacaoPontosComponent } from '../../finance/widgets/fidelizacao-pontos/btn-fidelizacao-pontos.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { SetarEstabelecimentoFilial } from '../../shell/states/estabelecimentos.actions';
import { JaSouClienteComponent } from '../../clients/widgets/ja-sou-cliente/ja-sou-cliente.component';
import { botoesInicio } from './botoes-inicio.rules';
import { DadosInicio } from './dados-inicio';

/** In which the home itself appears. */
const ESPERA_OFERTA = 800;

/** The home of an establishment that takes bookings. */
@Component({
  selector: 'app-agendamentos-inicio',
  imports: [
    AsyncPipe,
    BtnFidelizacaoPontosComponent,
    FormCampoSegmentosComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    JaSouClienteComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    ReactiveFormsModule,
    UtilsClickDirective,
    VencimentoBoletoComponent,
  ],
  providers: [DadosInicio],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agendamentos-inicio.component.html',
  styleUrls: ['../../core/display/floating-button.css', './agendamentos-inicio.component.css'],
})
export class AgendamentosInicioComponent {
  private readonly store = inject(Store);
  private readonly site = inject(AMBIENTE).enderecoMapas ?? 'https://www.google.com';
  private readonly dados = inject(DadosInicio);

  protected readonly dados$ = this.dados.dados$;
  protected readonly botoes = botoesInicio;
  /** The branch that is shown. */
  protected readonly filial = new FormControl<Opcao | string | null>(null);

  constructor() {
    addIcons({
      cashOutline,
      chatbubblesOutline,
      home,
      locationOutline,
      receiptOutline,
      restaurantOutline,
    });

    // Most go on to book: what the form offers first is there when it opens.
    timer(ESPERA_OFERTA)
      .pipe(
        switchMap(() => this.dados.oferta$),
        takeUntilDestroyed(),
      )
      .subscribe();
    this.dados.id$
      .pipe(takeUntilDestroyed())
      .subscribe((id) => this.filial.setValue(id, { emitEvent: false }));
    this.filial.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((filial) => void this.trocarEstabelecimento(converterOptionValor(filial)));
  }

  protected async trocarEstabelecimento(id: unknown): Promise<void> {
    if (typeof id !== 'string') return;
    await firstValueFrom(this.store.dispatch(new SetarEstabelecimentoFilial(id)));
    this.store.dispatch(new NavegarPara({ caminho: `/e/${id}/a`, nivel: -1 }));
  }

  protected abrirMapa({ latitude, longitude }: Localizacao): void {
    const url = `${this.site}/maps/search/?api=1&query=${latitude},${longitude}`;
    this.store.dispatch(new AbrirEnderecoUrl({ url }));
  }

  protected fundo(endereco: string | null): string | null {
    return endereco && `url(${JSON.stringify(endereco)}) center / cover`;
  }
}
