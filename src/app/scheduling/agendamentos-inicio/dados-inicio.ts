import { inject, Injectable } from '@angular/core';
import { Store } from '@ngxs/store';
import { catchError, combineLatest, defer, EMPTY, map, of, shareReplay, switchMap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { ImagensService } from '../../core/files/imagens.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { FormUtils } from '../../core/utils/form-utils';
import { PedidosService } from '../../restaurant/pedidos.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { CadastroState } from '../../shell/states/cadastro.state';

/** The screen must not wait for the slowest of its sources. */
const PAUSA = 50;

/** What an establishment's home shows, and to whom. */
@Injectable()
export class DadosInicio {
  private readonly store = inject(Store);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly imagens = inject(ImagensService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly restaurantes = inject(RestaurantesService);

  /** Id of the establishment. */
  readonly id$ = this.permissoes.obterEstabelecimentoTela();

  private readonly estabelecimento$ = this.id$.pipe(
    switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    shareReplay({ bufferSize: 1, refCount: true }),
  );
  /** The agendas and services that can be booked. */
  readonly oferta$ = combineLatest([
    inject(AgendasService).obterOpcoesAgenda(false, false),
    this.id$.pipe(switchMap((id) => this.estabelecimentos.obterOpcoesServicos(id))),
  ]).pipe(catchError(() => EMPTY));
  private readonly usuario$ = this.permissoes.idUsuario$;
  /** Administrators of the platform see the home as customers do. */
  private readonly daEquipe$ = this.permissoes.possuiPermissaoEstabelecimento(false, true);

  private readonly papelParede$ = this.estabelecimento$.pipe(
    map((e) => e?.papelParede),
    switchMap((imagem) => (imagem ? this.imagens.obterUrlImagem(imagem) : of(null))),
  );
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
        ? combineLatest({
            config: this.restaurantes.obterConfiguracoes(),
            labelCardapio: this.restaurantes.obterLabelCardapio(),
            itensPedido: this.itensPedido$,
          })
        : of(null),
    ),
  );
  /** The parts of a combo count as one. */
  private readonly itensPedido$ = this.pedidos
    .obterPedidoAndamento()
    .pipe(
      map((pedido) => Object.values(pedido?.itens ?? {}).filter((item) => !item.itemCombo).length),
    );

  /** For the staff. */
  private readonly aniversariante$ = this.permissoes
    .possuiPermissaoEstabelecimento()
    .pipe(switchMap((daEquipe) => (daEquipe ? this.aniversariantes$ : of(null))));
  private readonly aniversariantes$ = defer(() => {
    const hoje = this.formatar.formatarData(this.i18n.obterHorarioAtual(), 'dd/MM');
    return this.clientes.obterOpcoesCliente().pipe(
      map((opcoes) => ({
        aniversariantes: opcoes.filter(({ extras }) => extras?.diaMesAniversario === hoje).length,
      })),
    );
  });

  private readonly mostrarBotaoFinanceiroClientes$ = combineLatest([
    this.usuario$,
    this.daEquipe$,
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.financeiroClientes),
  ]).pipe(map(([usuario, daEquipe, habilitada]) => !!usuario && !daEquipe && habilitada));

  /** All conversations, or the customer's own. */
  private readonly urlMensagens$ = combineLatest([
    this.usuario$,
    this.profissionais.possuiPermissao(PermissoesProfissional.podeVisualizarChat),
  ]).pipe(map(([usuario, todas]) => usuario && (todas ? '/mensagens' : `/mensagens/${usuario}`)));

  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      e: this.estabelecimento$,
      naoEncontrado: this.estabelecimento$.pipe(map((e) => !e)),
      p: this.permissoes.permissoes$,
      papelParede: this.papelParede$,
      btnAdministrativo: this.daEquipe$,
      mostrarBotaoAgendeAgora: this.estabelecimento$.pipe(
        switchMap((e) => (e ? this.clientes.clientePodeAgendar(e) : of(false))),
      ),
      filiais: this.filiais$,
      restaurante: this.restaurante$,
      meusPets: this.permissoes.funcionalidadeHabilitada(Funcionalidades.petshop),
      sobre: this.id$.pipe(switchMap((id) => this.estabelecimentos.obterSobre(id))),
      aniversariante: this.aniversariante$,
      mostrarBotaoFinanceiroClientes: this.mostrarBotaoFinanceiroClientes$,
      urlMensagens: this.urlMensagens$,
    },
    true,
    PAUSA,
  );
}
