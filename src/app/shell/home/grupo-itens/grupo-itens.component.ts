/*
 * Draws a group as one button with a preview of its first establishments, and decides on a click
 * where it leads. A single establishment opens directly, while a larger group is put into the
 * store first and then shown on the list screen. For a single one the constructor also reads its
 * data ahead of the click, after a pause.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { Store } from '@ngxs/store';
import { EMPTY, firstValueFrom, switchMap, timer } from 'rxjs';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { NavegarPara } from '../../../core/navigation/navegacao.actions';
import { SetarGrupoItens } from '../../states/estabelecimentos.actions';
import { corDoGrupo, type Grupo } from '../diretorio.rules';
import { EstabelecimentoItemComponent } from '../estabelecimento-item/estabelecimento-item.component';

/**
 * Both the size of the preview and the threshold for the compact layout: with 3 establishments the
 * names may wrap, with 4 or more `cheio` is true.
 */
const VISIVEIS = 4;
/** What the directory itself shows comes first. */
const ESPERA_LEITURA = 2_500;

/** The card of a group: its first establishments on the category's colours. */
@Component({
  selector: 'app-grupo-itens',
  imports: [EstabelecimentoItemComponent, UtilsClickDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" delay="500" (utilsClick)="abrirGrupo()">
      <span
        class="quadro"
        [class.unico]="visiveis().length === 1"
        [style.--clara]="cor().clara"
        [style.--escura]="cor().escura"
      >
        @for (estabelecimento of visiveis(); track estabelecimento.valor) {
          <app-estabelecimento-item
            [class.compacto]="cheio()"
            [estabelecimento]="estabelecimento"
            [mostrarCidade]="mostrarCidade()"
          />
        }
      </span>
      <span class="rotulo">{{ categoria()?.label }}</span>
    </button>
  `,
  styleUrl: './grupo-itens.component.css',
})
export class GrupoItensComponent {
  private readonly store = inject(Store);

  readonly categoria = input<Grupo['categoria']>();
  readonly estabelecimentos = input.required<Grupo['estabelecimentos']>();
  readonly mostrarCidade = input(false);

  protected readonly visiveis = computed(() => this.estabelecimentos().slice(0, VISIVEIS));
  /** Then there is one line for each name. */
  protected readonly cheio = computed(() => this.visiveis().length === VISIVEIS);
  protected readonly cor = computed(() => corDoGrupo(this.categoria()));

  constructor() {
    // A card of one establishment leads straight there: it opens at once, also in a slow network.
    const ler = inject(EstabelecimentosService);
    // `toObservable` reads the input in an effect, after it has been bound; reading a required
    // input directly in the constructor would throw. A new list within the 2.5 seconds cancels the
    // pending read through `switchMap`, and a second establishment means no read at all. Errors
    // are swallowed because this is only preparation: the click does not depend on it.
    toObservable(this.estabelecimentos)
      .pipe(
        switchMap(([unico, outro]) =>
          outro
            ? EMPTY
            : timer(ESPERA_LEITURA).pipe(switchMap(() => ler.obterEstabelecimento(unico.valor))),
        ),
        takeUntilDestroyed(),
      )
      .subscribe({ error: () => undefined });
  }

  protected async abrirGrupo(): Promise<void> {
    const estabelecimentos = this.estabelecimentos();
    if (estabelecimentos.length === 1) {
      this.store.dispatch(new NavegarPara({ caminho: `/e/${estabelecimentos[0].valor}` }));
      return;
    }
    // The input is optional, but a card with several establishments must be given its category:
    // the assertion checks nothing at run time.
    const categoria = this.categoria()!;
    // Wait for the store before navigating: the list screen looks for the group when it is
    // constructed and returns to the home if there is none.
    await firstValueFrom(this.store.dispatch(new SetarGrupoItens({ categoria, estabelecimentos })));
    this.store.dispatch(new NavegarPara({ caminho: '/itens' }));
  }
}
