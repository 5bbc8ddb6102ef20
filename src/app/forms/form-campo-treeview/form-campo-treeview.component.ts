import {
  CdkFixedSizeVirtualScroll,
  CdkVirtualForOf,
  CdkVirtualScrollViewport,
} from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  type TemplateRef,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { addIcons } from 'ionicons';
import { caretDown, caretUp } from 'ionicons/icons';
import { combineLatest, debounceTime, of, startWith, Subject, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { buscarEnquantoDigita } from '../../core/format/search';
import { iguais } from '../../core/utils/diff-objetos';
import type { Opcao } from '../../core/utils/opcao.model';
import { isOp } from '../../core/utils/opcoes';
import { traduzirNomes } from '../../core/display/traduzir-nomes';
import { ValueControl } from '../value-control';
import {
  abrirGrupos,
  ehGrupo,
  falta,
  foraDoAlcance,
  itensVisiveis,
  type ItemTreeview,
  marcarItem,
  type Marcas,
  marcarValor,
  montarItens,
  type NoTreeview,
  ocultar,
  type Sinais,
  status,
  StatusTreeview,
  valoresMarcados,
} from './arvore.rules';

/** After the pause of the search box itself. */
const PAUSA_FILTRO = 500;
const MAXIMO_ACHADOS = 10;

const FILTROS = [
  { label: 'Todos', status: null },
  { label: 'Marcados', status: StatusTreeview.Marcado },
  { label: 'Desmarcados', status: StatusTreeview.Desmarcado },
];

let ultimoId = 0;

/**
 * Options in groups, each with a check box, for lists of any length. The value is the list of the marked leaves; a
 * written value may name them by their ids, and comes back as the records on offer.
 *
 *     <form-campo-treeview formControlName="clientes" [opcoes]="dados.clientes" [camposBusca]="['label']">
 *       <ng-template #tplItem let-item="item">{{ item.label }}</ng-template>
 *     </form-campo-treeview>
 */
@Component({
  selector: 'form-campo-treeview',
  imports: [
    BotaoIconeDirective,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    IonSearchbar,
    NgTemplateOutlet,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-treeview.component.html',
  styleUrls: ['../native-checkbox.css', './form-campo-treeview.component.css'],
})
export class FormCampoTreeviewComponent extends ValueControl<unknown[]> {
  /** Options, or records under `valor`, with their children in `filhos`. */
  readonly opcoes = input<readonly (NoTreeview | Opcao)[] | null>();
  /** Fields of the records that the search looks at. */
  readonly camposBusca = input.required<readonly string[]>();
  /** The field that tells the records apart; options are told apart by their `valor`. */
  readonly trackId = input('id');
  /** Height of a row in pixels. */
  readonly itemSize = input(40);
  /** With a text, a first row of that name marks everything. */
  readonly labelMarcarTodos = input<string | null>();
  /** Show only marked or only unmarked rows to begin with. */
  readonly statusExibicao = input<StatusTreeview | null>();

  protected readonly tplItem = contentChild<TemplateRef<{ item: unknown }>>('tplItem');
  protected readonly tplItemEnd = contentChild<TemplateRef<{ item: unknown }>>('tplItemEnd');
  protected readonly tplNenhumItem =
    contentChild<TemplateRef<{ regrasFiltro: boolean }>>('tplNenhumItem');

  /** Every row; null until there are options. */
  protected readonly itens = linkedSignal<NovasOpcoes, ItemTreeview[] | null>({
    source: () => ({ opcoes: this.opcoes(), comRaiz: !!this.labelMarcarTodos() }),
    computation: ({ opcoes, comRaiz }, anterior) =>
      opcoes ? montarItens(opcoes, comRaiz) : (anterior?.value ?? null),
  });
  private readonly campoId = computed(() =>
    isOp(this.itens()?.at(-1)?.valor) ? 'valor' : this.trackId(),
  );
  /** Counts what the form wrote. */
  private readonly escritas = signal(0);
  private readonly marcas = linkedSignal<Marcas>(() => {
    this.escritas();
    return marcarValor(this.itens() ?? [], untracked(this.valor), this.campoId());
  });

  protected readonly filtros = FILTROS;
  protected readonly filtro = linkedSignal(() => this.statusExibicao() ?? null);
  private readonly buscas$ = new Subject<string>();
  /** What the search found, best first; null without a search. */
  protected readonly achados = linkedSignal<unknown, ItemTreeview[] | null>({
    source: this.itens,
    computation: () => null,
  });
  /** A row just marked stays where it is: only a new filter, other options or another record sort the rows out. */
  private readonly ocultos = computed(() => {
    this.escritas();
    return ocultar(this.itens() ?? [], untracked(this.marcas), this.achados(), this.filtro());
  });

  protected readonly hierarquia = computed(() => !!this.itens()?.some(ehGrupo));
  /** Whatever sorts the rows anew opens all groups. */
  private readonly filtragem = computed(() => ({
    itens: this.itens(),
    achados: this.achados(),
    filtro: this.filtro(),
  }));
  protected readonly expandido = linkedSignal(() => !!this.filtragem());
  protected readonly abertos = linkedSignal<Sinais>(() =>
    new Uint8Array(this.filtragem().itens?.length ?? 0).fill(1),
  );
  protected readonly visiveis = computed(() =>
    itensVisiveis(this.itens() ?? [], this.abertos(), this.ocultos(), this.achados()),
  );

  protected readonly id = `form-treeview-${++ultimoId}`;
  /** The row that the keyboard is on; the list itself holds the focus, for rows come and go while it scrolls. */
  protected readonly atual = signal<ItemTreeview | null>(null);
  private readonly viewport = viewChild(CdkVirtualScrollViewport);

  protected readonly ehGrupo = ehGrupo;
  protected readonly rastrear = (_: number, { indice }: ItemTreeview): number => indice;

  constructor() {
    super();
    addIcons({ caretDown, caretUp });
    traduzirNomes(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);

    combineLatest([
      this.buscas$.pipe(debounceTime(PAUSA_FILTRO), startWith('')),
      toObservable(this.itens),
    ])
      .pipe(
        switchMap(([texto, itens]) => (texto && itens ? this.buscar(texto, itens) : of(null))),
        takeUntilDestroyed(),
      )
      .subscribe((achados) => this.achados.set(achados));

    // Not while the form writes: options that were set with the value are here only now.
    let primeiras = true;
    effect(() => {
      this.escritas();
      if (!this.itens()) return;
      untracked(() => this.devolverValor(primeiras));
      primeiras = false;
    });

    // In a dialog the list gets its size only after it was made.
    effect((aoMudar) => {
      const viewport = this.viewport();
      if (!viewport) return;
      const tamanho = new ResizeObserver(() => viewport.checkViewportSize());
      tamanho.observe(viewport.elementRef.nativeElement);
      aoMudar(() => tamanho.disconnect());
    });
  }

  override writeValue(valor: unknown): void {
    super.writeValue(valor);
    this.escritas.update((n) => n + 1);
  }

  /** Who may change nothing sees only what is marked. */
  override setDisabledState(desabilitado: boolean): void {
    super.setDisabledState(desabilitado);
    if (desabilitado) this.filtro.set(StatusTreeview.Marcado);
  }

  marcarDesmarcarItem(item: ItemTreeview, marcar?: boolean): void {
    const itens = this.itens();
    if (this.desabilitado() || !itens) return;
    this.atual.set(item);
    const ocultos = this.achados() && foraDoAlcance(itens, item, this.ocultos());
    marcar ??= falta(itens, this.marcas(), item, ocultos);
    this.marcas.set(marcarItem(itens, this.marcas(), item, marcar, ocultos));
    if (marcar && ehGrupo(item)) this.abrir(item, true, item.fim);
    const valor = valoresMarcados(itens, this.marcas());
    if (!mesmosItens(valor, this.valor())) this.mudar(valor);
  }

  abrirFecharItem(item: ItemTreeview): void {
    this.abrir(item, !this.abertos()[item.indice]);
  }

  atualizarBusca(texto: string): void {
    this.buscas$.next(texto);
  }

  /** All groups but the row that marks everything. */
  protected expandirColapsarItens(): void {
    this.expandido.update((expandido) => !expandido);
    const inicio = this.labelMarcarTodos() ? 1 : 0;
    this.abertos.update((abertos) => abrirGrupos(abertos, this.expandido(), inicio));
  }

  protected status(item: ItemTreeview): StatusTreeview {
    return status(item, this.marcas());
  }

  protected teclar(evento: KeyboardEvent): void {
    const visiveis = this.visiveis();
    const posicao = visiveis.indexOf(this.atual()!);
    const item = visiveis[posicao];
    const aberto = item && ehGrupo(item) && !!this.abertos()[item.indice];
    const acoes: Record<string, () => void> = {
      ArrowDown: () => this.irPara(posicao + 1),
      ArrowUp: () => this.irPara(posicao - 1),
      Home: () => this.irPara(0),
      End: () => this.irPara(visiveis.length - 1),
      ArrowRight: () => (aberto ? this.irPara(posicao + 1) : item && this.abrir(item, true)),
      ArrowLeft: () =>
        aberto ? this.abrir(item, false) : this.irPara(visiveis.indexOf(this.itens()![item?.pai])),
      ' ': () => item && this.marcarDesmarcarItem(item),
      Enter: () => item && this.marcarDesmarcarItem(item),
    };
    if (!acoes[evento.key]) return;
    evento.preventDefault();
    acoes[evento.key]();
  }

  /** Nothing scrolls: a press focuses the list before it reaches its row. */
  protected irParaPrimeiraVisivel(): void {
    const rolagem = this.viewport()?.measureScrollOffset('top') ?? 0;
    this.irPara(Math.ceil(rolagem / this.itemSize()));
  }

  private irPara(posicao: number): void {
    const item = this.visiveis()[posicao];
    const viewport = this.viewport();
    if (!item || !viewport) return;
    this.atual.set(item);
    const topo = posicao * this.itemSize();
    const folga = viewport.getViewportSize() - this.itemSize();
    const rolagem = viewport.measureScrollOffset('top');
    if (topo < rolagem) viewport.scrollToOffset(topo);
    else if (topo > rolagem + folga) viewport.scrollToOffset(topo - folga);
  }

  private abrir({ indice }: ItemTreeview, aberto: boolean, fim = indice + 1): void {
    this.abertos.update((abertos) => abrirGrupos(abertos, aberto, indice, fim));
  }

  private buscar(texto: string, itens: ItemTreeview[]) {
    const campos = this.camposBusca().map((campo) => `valor.${campo}`);
    return buscarEnquantoDigita(texto, itens, campos, MAXIMO_ACHADOS);
  }

  /** The form gets the records on offer for what it wrote, without those that are not. */
  private devolverValor(primeiras: boolean): void {
    const valor = valoresMarcados(this.itens()!, this.marcas());
    if (mesmosItens(valor, this.valor())) return;
    this.valor.set(valor);
    this.devolver(valor, primeiras);
  }
}

interface NovasOpcoes {
  opcoes: readonly (NoTreeview | Opcao)[] | null | undefined;
  comRaiz: boolean;
}

const mesmosItens = (a: unknown, b: unknown): boolean => iguais(a ?? [], b ?? []);
