/*
 * Feeds the home screen of one establishment from a single view object. The establishment, its
 * wallpaper, its about text and its branches all follow from the id, so a new id drops the answers
 * still pending for the former one. dados$ joins them with the settings, the reason for being
 * closed, the menu categories and the permission for the administrative button. The class only
 * reads; it saves nothing.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { map, of, switchMap } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ImagensService } from '../../core/files/imagens.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormUtils } from '../../core/utils/form-utils';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { VencimentoBoletoComponent } from '../../platform/widgets/vencimento-boleto.component';
import { BotoesFlutuantesComponent } from '../../scheduling/widgets/inicio/botoes-flutuantes.component';
import { TrocaFilialComponent } from '../../scheduling/widgets/inicio/troca-filial.component';
import { JaSouClienteComponent } from '../../clients/widgets/ja-sou-cliente/ja-sou-cliente.component';
import { compartilhar } from '../../core/utils/fluxos';
import { CardapioService } from '../cardapio.service';
import { RestaurantesService } from '../restaurantes.service';

/** The screen must not wait for the slowest of its sources. */
const PAUSA_VISAO = 50;

/** The home of a restaurant: into the menu for customers, to the orders for its staff. */
@Component({
  selector: 'app-inicio',
  imports: [
    AsyncPipe,
    BotoesFlutuantesComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonFooter,
    JaSouClienteComponent,
    NavCabecalhoComponent,
    NavLinkDirective,
    TrocaFilialComponent,
    VencimentoBoletoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './inicio-restaurante.component.html',
  styleUrls: [
    '../../scheduling/widgets/inicio/pagina-inicio.css',
    './inicio-restaurante.component.css',
  ],
})
export class InicioRestauranteComponent {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  /**
   * Not shared in this class: the establishment, the about text and the branches each subscribe to
   * it.
   */
  private readonly id$ = this.permissoes.obterEstabelecimentoTela();
  /**
   * Used twice in dados$, as the establishment and as the source of its wallpaper, hence
   * compartilhar at its end.
   */
  private readonly estabelecimento$ = this.id$.pipe(
    switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    compartilhar(),
  );

  /**
   * Without a wallpaper, of(null) replaces the former image; an empty stream would leave the old
   * one in the view. An id that is not among the options gives undefined for the branches. The
   * inject calls work here because field initializers run in an injection context; inside a method
   * called later they would throw.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.estabelecimento$,
      papelParede: this.estabelecimento$.pipe(
        switchMap((e) => (e?.papelParede ? this.imagens.obterUrlImagem(e.papelParede) : of(null))),
      ),
      config: this.restaurantes.obterConfiguracoes(),
      fechado: this.restaurantes.obterMotivoFechado(),
      categorias: inject(CardapioService).obterCategoriasTelaInicial(),
      sobre: this.id$.pipe(switchMap((id) => this.estabelecimentos.obterSobre(id))),
      // Administrators of the platform see the home as customers do.
      btnAdministrativo: this.permissoes.possuiPermissaoEstabelecimento(false, true),
      filiais: this.id$.pipe(
        switchMap((id) =>
          this.estabelecimentos
            .obterOpcoesEstabelecimentos()
            .pipe(map((opcoes) => opcoes.find(({ valor }) => valor === id)?.extras?.filiais)),
        ),
      ),
    },
    true,
    PAUSA_VISAO,
  );

  /**
   * Builds a CSS background value. JSON.stringify adds the double quotes and escapes those inside
   * the address, so a space or a bracket does not break url(): "a b.png" becomes url("a b.png")
   * center / cover. Without an address the result is null.
   */
  protected fundo(endereco: string | null | undefined): string | null {
    return endereco ? `url(${JSON.stringify(endereco)}) center / cover` : null;
  }
}
