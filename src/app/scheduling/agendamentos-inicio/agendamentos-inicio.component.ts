/*
 * Draws the home page of an establishment from the single stream of DadosInicio and turns its data
 * into buttons with botoesInicio. After a short wait it also subscribes to the offer of agendas
 * and services, only to have it read ahead of the booking form. Both the page data and this early
 * read end with the component.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { cashOutline } from 'ionicons/icons';
import { switchMap, timer } from 'rxjs';
import { JaSouClienteComponent } from '../../clients/widgets/ja-sou-cliente/ja-sou-cliente.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { BarraRestauranteComponent } from '../../restaurant/widgets/barra-restaurante.component';
import { BotoesFlutuantesComponent } from '../widgets/inicio/botoes-flutuantes.component';
import { TrocaFilialComponent } from '../widgets/inicio/troca-filial.component';
import { botoesInicio } from './botoes-inicio.rules';
import { DadosInicio } from './dados-inicio';

/** In which the home itself appears. */
const ESPERA_OFERTA = 800;

/** The home of an establishment that takes bookings. */
@Component({
  selector: 'app-agendamentos-inicio',
  imports: [
    AsyncPipe,
    BarraRestauranteComponent,
    BotaoIconeDirective,
    BotoesFlutuantesComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
    JaSouClienteComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    TrocaFilialComponent,
    VencimentoBoletoComponent,
  ],
  providers: [DadosInicio],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './agendamentos-inicio.component.html',
  styleUrls: ['../../core/display/floating-button.css', '../widgets/inicio/pagina-inicio.css'],
})
export class AgendamentosInicioComponent {
  /**
   * Listed in the component's own providers, so each opened home has its own instance with its own
   * streams.
   */
  private readonly dados = inject(DadosInicio);

  protected readonly dados$ = this.dados.dados$;
  protected readonly botoes = botoesInicio;

  /**
   * takeUntilDestroyed without an argument needs the injection context, which the constructor
   * provides. Leaving the page within the 800 ms cancels the timer, and the offer isn't requested
   * from here. The values themselves are ignored: subscribing is what starts the reads.
   */
  constructor() {
    addIcons({ cashOutline });

    // Most go on to book: what the form offers first is there when it opens.
    timer(ESPERA_OFERTA)
      .pipe(
        switchMap(() => this.dados.oferta$),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /**
   * Builds the CSS background for an image address; null stays null, so no background is set.
   * JSON.stringify adds the quotes and escapes those inside, so an address with parentheses stays
   * whole: a(1).png gives url("a(1).png") center / cover.
   */
  protected fundo(endereco: string | null): string | null {
    return endereco && `url(${JSON.stringify(endereco)}) center / cover`;
  }
}
