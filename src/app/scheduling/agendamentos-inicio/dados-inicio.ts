/*
 * Gathers what the home page needs into one stream of view data. The establishment on the screen
 * gives the id from which the record, wallpaper, branches and about page are derived; permissions
 * and enabled features decide which buttons make sense. dados$ combines these parts, while oferta$
 * stands apart so that the page doesn't depend on it.
 */
import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { catchError, combineLatest, EMPTY, map, of, switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { AgendasService } from '../../core/establishment/agendas.service';
import { motivoFechado } from '../../core/establishment/estabelecimento.rules';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ImagensService } from '../../core/files/imagens.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { CadastroState } from '../../shell/states/cadastro.state';

/** The screen must not wait for the slowest of its sources. */
const PAUSA = 50;

/** What an establishment's home shows, and to whom. */
@Injectable()
export class DadosInicio {
  /**
   * Field initialisers run from top to bottom: the services must stay above the streams that call
   * them, and each stream above those built on it.
   */
  private readonly store = inject(Store);
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly imagens = inject(ImagensService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  /** Id of the establishment. */
  readonly id$ = this.permissoes.obterEstabelecimentoTela();

  private readonly estabelecimento$ = this.id$.pipe(
    switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    compartilhar(),
  );
  /** The agendas and services that can be booked. */
  readonly oferta$ = combineLatest([
    inject(AgendasService).obterOpcoesAgenda(false, false),
    this.id$.pipe(switchMap((id) => this.estabelecimentos.obterOpcoesServicos(id))),
  ]).pipe(catchError(() => EMPTY));
  private readonly usuario$ = this.permissoes.idUsuario$;
  /** Administrators of the platform see the home as customers do. */
  private readonly daEquipe$ = this.permissoes.possuiPermissaoEstabelecimento(false, true);

  /**
   * An establishment without a wallpaper still emits null, since a stream without a value would
   * hold back whatever is combined with it.
   */
  private readonly papelParede$ = this.estabelecimento$.pipe(
    map((e) => e?.papelParede),
    switchMap((imagem) => (imagem ? this.imagens.obterUrlImagem(imagem) : of(null))),
  );
  /**
   * Finds the establishment's own entry among all options and takes its branches; null when it
   * isn't listed or has none.
   */
  private readonly filiais$ = combineLatest([
    this.id$,
    this.estabelecimentos.obterOpcoesEstabelecimentos(),
  ]).pipe(map(([id, opcoes]) => opcoes.find(({ valor }) => valor === id)?.extras?.filiais ?? null));

  /** Not while the app stores review the app. */
  private readonly restaurante$ = combineLatest([
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.restaurantes),
    this.store.select(CadastroState.revisaoApple),
  ]).pipe(
    switchMap(([habilitada, emRevisao]) =>
      habilitada && !emRevisao
        ? this.restaurantes.obterConfiguracoes().pipe(map((config) => ({ config })))
        : of(null),
    ),
  );
  /**
   * For logged-in customers only: it takes a user id, nobody from the staff and the feature
   * switched on.
   */
  private readonly mostrarBotaoFinanceiroClientes$ = combineLatest([
    this.usuario$,
    this.daEquipe$,
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroClientes),
  ]).pipe(map(([usuario, daEquipe, habilitada]) => !!usuario && !daEquipe && habilitada));

  /**
   * Each key becomes a field of the view data. An establishment that is missing or closed for
   * bookings gives false for the booking button at once; only an open one leads to the question
   * whether this client may book.
   */
  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.estabelecimento$,
      naoEncontrado: this.estabelecimento$.pipe(map((e) => !e)),
      papelParede: this.papelParede$,
      btnAdministrativo: this.daEquipe$,
      mostrarBotaoAgendeAgora: this.estabelecimento$.pipe(
        switchMap((e) =>
          e && !motivoFechado(e, Funcionalidades.agendamentos)
            ? this.clientes.clientePodeAgendar(e)
            : of(false),
        ),
      ),
      filiais: this.filiais$,
      restaurante: this.restaurante$,
      meusPets: this.permissoes.funcionalidadeHabilitada(Funcionalidades.petshop),
      sobre: this.id$.pipe(switchMap((id) => this.estabelecimentos.obterSobre(id))),
      mostrarBotaoFinanceiroClientes: this.mostrarBotaoFinanceiroClientes$,
    },
    true,
    PAUSA,
  );
}
