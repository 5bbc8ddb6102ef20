/*
 * Combines the directory's lists, the user's roles and the chosen city into the groups on the home
 * screen. The chosen city lives in a local signal that starts from the store; later changes are
 * written to both. It changes when the user picks one in the modal, or when a search finds a
 * different nearest city than before. On construction the component may also lead to the screen
 * that asks for the location permission.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { combineLatest, filter, switchMap, take } from 'rxjs';
import { ModaisService } from '../../../core/dialogs/modais.service';
import {
  chevronDown,
  locationOutline,
  person,
  personCircle,
} from '../../../core/display/first-icons';
import { UtilsListaComponent } from '../../../core/display/utils-lista/utils-lista.component';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../../core/navigation/navegacao.state';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';
import type { OpcaoCidade } from '../../../platform/cidades.service';
import { CadastroState } from '../../states/cadastro.state';
import { SetarCidadeAtual, SetarCidadeLocalizacao } from '../../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../../states/estabelecimentos.state';
import { BuscaEstabelecimentosComponent } from '../busca/busca-estabelecimentos.component';
import { CidadesProximasService } from '../cidades-proximas.service';
import { agruparPorCategoria, agruparPorPapel } from '../diretorio.rules';
import { GrupoItensComponent } from '../grupo-itens/grupo-itens.component';
import { DadosDiretorio } from './dados-diretorio';

/** The home of the open app: finds an establishment by city, by category, by one's role in it, or by name. */
@Component({
  selector: 'app-inicio',
  imports: [
    BuscaEstabelecimentosComponent,
    GrupoItensComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonIcon,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsListaComponent,
  ],
  providers: [DadosDiretorio],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './inicio.component.html',
  styleUrl: './inicio.component.css',
})
export class InicioComponent {
  private readonly store = inject(Store);
  private readonly modais = inject(ModaisService);
  private readonly cidadesProximas = inject(CidadesProximasService);
  protected readonly dados = inject(DadosDiretorio);

  protected readonly usuario = this.store.selectSignal(CadastroState.usuario);
  private readonly carregando = this.store.selectSignal(CadastroState.carregando);
  /** The profile that the device kept is enough to begin with: the server may take long. */
  protected readonly pronto = computed(() => !this.carregando() || !!this.usuario());

  /**
   * The position serves only as a trigger here, since the search reads it from the store itself. A
   * new list or position starts another search, and `switchMap` keeps just the latest result.
   */
  private readonly proximas = toSignal(
    combineLatest([this.dados.cidades$, this.store.select(EstabelecimentosState.localicacao)]).pipe(
      switchMap(([cidades]) => this.buscarCidadeProximas(cidades)),
    ),
  );

  /** Null shows every city. */
  protected readonly cidade = signal<OpcaoCidade | null>(
    this.store.selectSnapshot(EstabelecimentosState.cidadeSelecionada),
  );
  /** Those that are open to the public. */
  protected readonly estabelecimentos = computed(() =>
    this.dados.todosEstabelecimentos()?.filter(({ extras }) => extras?.ativo),
  );
  /**
   * Takes the full list, not the open ones: `agruparPorPapel` filters for clients itself, and the
   * staff must still find closed establishments. Undefined or null roles give no groups.
   */
  protected readonly meusGrupos = computed(() => {
    const papeis = this.dados.papeis();
    return papeis ? agruparPorPapel(this.dados.todosEstabelecimentos() ?? [], papeis) : [];
  });
  /**
   * Null means still waiting, an empty array that the city has nothing. Only undefined roles hold
   * the groups back; null, after the time limit, lets them appear without the person's own.
   */
  protected readonly grupos = computed(() => {
    const [estabelecimentos, categorias] = [this.estabelecimentos(), this.dados.categorias()];
    return estabelecimentos && categorias && this.dados.papeis() !== undefined
      ? agruparPorCategoria(estabelecimentos, categorias, this.cidade()?.valor)
      : null;
  });

  constructor() {
    addIcons({ chevronDown, locationOutline, person, personCircle });

    // Reviewers of the app are not asked.
    combineLatest([
      this.store.select(EstabelecimentosState.dataLocalizacao),
      this.store.select(CadastroState.revisaoApple),
    ])
      .pipe(
        filter(([data, revisao]) => !data && !revisao),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.abrirTelaLocalizacao());
  }

  /**
   * The nearest cities are offered if there are any. While the search is running, has failed or
   * found nothing, the full list takes their place.
   */
  protected async selecionarCidade(): Promise<void> {
    const proximas = this.proximas();
    const { role, data } = await this.modais.abrirModal<OpcaoCidade | null>(
      () => import('../modal-cidades/modal-cidades.component').then((m) => m.ModalCidadesComponent),
      {
        cidades: proximas?.length ? proximas : this.dados.cidades(),
        cidade: this.cidade(),
      },
    );
    // Leaving the modal gives another role and must change nothing. Under `selecionar`, null data
    // is a real choice: it removes the city and shows them all.
    if (role !== 'selecionar') return;
    this.store.dispatch(new SetarCidadeAtual(data ?? null));
    this.cidade.set(data ?? null);
  }

  /** Shows the nearest city when the user has come to another one. */
  private async buscarCidadeProximas(cidades: OpcaoCidade[]): Promise<OpcaoCidade[] | null> {
    // A rejection would put the stream into error and make `proximas` throw when read, so a
    // failure counts as having no position.
    const proximas = await this.cidadesProximas.buscar(cidades).catch(() => null);
    const maisProxima = proximas?.at(0);
    // Compared with the city of the last search, not with the chosen one, so that a manual choice
    // survives. If the last nearest was poa and the user picked gramado, another search that finds
    // poa leaves gramado; one that finds a third city switches to it.
    const anterior = this.store.selectSnapshot(EstabelecimentosState.cidadeLocalizacao);
    if (maisProxima && maisProxima.valor !== anterior?.valor) {
      this.store.dispatch(new SetarCidadeLocalizacao(maisProxima));
      this.cidade.set(maisProxima);
    }
    return proximas;
  }

  /** On the first start, unless the permission is there already or the user has gone on meanwhile. */
  private async abrirTelaLocalizacao(): Promise<void> {
    // If the permission cannot be checked, the question is not asked.
    const pergunta = await this.cidadesProximas.podePerguntar().catch(() => false);
    // Read after the await, because the user can navigate while the permission is being checked.
    if (pergunta && this.store.selectSnapshot(NavegacaoState.telaInicial)) {
      this.store.dispatch(new NavegarPara({ caminho: '/localizacao', nivel: 1 }));
    }
  }
}
