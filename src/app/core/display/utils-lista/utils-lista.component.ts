import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  ElementRef,
  ErrorHandler,
  inject,
  Injector,
  input,
  output,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import {
  catchError,
  defer,
  distinctUntilChanged,
  map,
  merge,
  type Observable,
  of,
  pairwise,
  startWith,
  Subject,
  switchMap,
  takeLast,
  timer,
} from 'rxjs';
import { Conexao } from '../../data/conexao';
import { ALTURA } from './linhas-visiveis.rules';
import { UtilsLinhaDirective } from './utils-linha.directive';
import { UtilsLinhasComponent } from './utils-linhas.component';

/** Until a list that has not come counts as not loaded; without a connection only the device's store is waited for. */
const ESPERA_LISTA = 12_000;
const ESPERA_APARELHO = 1_500;

const PAUSA_TECLA = 50;
/** Nobody reads on: who searches writes more. */
const MAIS_ACHADOS = 20;

/**
 * A list with its four faces: loading, empty, failed, full. What helps out of an empty list (a button that adds the
 * first) carries the attribute `vazio`. The rows are written once and may be of any number and height; a search looks
 * through `camposBusca`.
 *
 * <utils-lista vazio="Nenhum cliente cadastrado!" [busca]="texto()" [camposBusca]="['label', 'extras.apelido']">
 *   <ion-item *utilsLinha="let cliente of clientes(); chave: 'valor'" button>{{ cliente.label }}</ion-item>
 *   <ion-button vazio navLink="...">Adicionar</ion-button>
 * </utils-lista>
 *
 * Rows that are no such list go in as they are, with `itens` for the faces.
 */
@Component({
  selector: 'utils-lista',
  imports: [IonButton, UtilsLinhasComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './utils-lista.component.html',
  styleUrl: './utils-lista.component.css',
  host: {
    '[attr.aria-busy]': 'face() === "carregando" || null',
    '[class.com-linhas]': '!!linha()',
  },
})
export class UtilsListaComponent {
  private readonly errorHandler = inject(ErrorHandler);
  private readonly conexao = inject(Conexao);
  private readonly injector = inject(Injector);

  /** Null or absent while the list has not arrived. */
  readonly itens = input<readonly unknown[] | null>();
  /** What was chosen to be listed, where that can change: each choice gets the whole time to arrive. */
  readonly escolha = input<unknown>();
  /** Told to a screen reader, which sees no grey lines. */
  readonly mensagemEspera = input('Carregando...');
  /** What the list would hold. */
  readonly vazio = input('Nenhum registro encontrado!');
  /** What a search without a match says, where the list has words of its own for it. */
  readonly semResultado = input<string>();
  readonly falhou = input(false, { transform: booleanAttribute });
  readonly mensagemFalha = input('Não foi possível carregar a lista!');
  /** For what has to be asked for once more: streams of the database go on by themselves. */
  readonly tentarNovamente = output<void>();

  /** What was typed; lists without a search leave it out. */
  readonly busca = input<string | null>();
  readonly camposBusca = input<readonly string[]>(['label']);
  /** The page goes back to its top with every other set of rows; else the visible rows stay where they are. */
  readonly voltarAoTopo = input(false, { transform: booleanAttribute });
  /** Of a row, more or less: where rows are high, fewer are made at first. */
  readonly alturaLinha = input(ALTURA);

  protected readonly linha = contentChild(UtilsLinhaDirective);
  private readonly todos = computed(() => this.linha()?.utilsLinhaOf() ?? this.itens());
  private readonly texto = computed(() => this.busca()?.trim() ?? '');
  private readonly achados = toSignal(
    toObservable(
      computed(() => ({
        texto: this.texto(),
        todos: this.busca() === undefined ? null : this.todos(),
      })),
    ).pipe(
      startWith(null),
      pairwise(),
      switchMap(([antes, agora]) => {
        if (!agora?.todos) return of(null);
        const { texto, todos } = agora;
        // What was typed is on screen before its rows are made.
        const achados$ = timer(texto ? PAUSA_TECLA : 0).pipe(
          switchMap(() => this.procurar(texto, todos)),
          map((itens) => (texto ? { texto, itens } : null)),
        );
        // A change of the list takes no row away only to bring it back a moment later.
        return antes?.texto === texto ? achados$.pipe(takeLast(1)) : achados$;
      }),
    ),
  );
  /** Until the search has its answer, the rows stay as they are. */
  protected readonly mostrados = computed(() => {
    const achados = this.texto() ? this.achados() : null;
    return achados ?? { texto: '', itens: this.todos() };
  });

  protected readonly haMais = computed(() => {
    const { texto, itens } = this.mostrados();
    return !!texto && itens?.length === MAIS_ACHADOS;
  });

  private readonly outraVez$ = new Subject<void>();
  private readonly naoChegou = toSignal(
    toObservable(computed(() => ({ falta: !this.todos(), de: this.escolha() }))).pipe(
      distinctUntilChanged((a, b) => a.falta === b.falta && a.de === b.de),
      switchMap(({ falta }) => (falta ? this.esperar() : of(false))),
    ),
  );

  protected readonly face = computed(() => {
    const { texto, itens } = this.mostrados();
    if (this.falhou() || (!itens && this.naoChegou())) return 'falhou';
    if (!itens) return 'carregando';
    if (itens.length) return 'cheia';
    return texto ? 'nadaEncontrado' : 'vazia';
  });

  constructor() {
    // While other rows are on their way the page keeps its length, or it would jump up under the finger.
    const lista = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const soltar = () => (lista.style.minHeight = '');
    effect(() => {
      if (this.face() !== 'carregando') afterNextRender(soltar, { injector: this.injector });
      else lista.style.minHeight = `${Math.min(lista.offsetHeight, innerHeight)}px`;
    });
  }

  protected tentar(): void {
    this.tentarNovamente.emit();
    if (this.falhou()) return;
    this.outraVez$.next();
    void this.conexao.reconectar();
  }

  private esperar(): Observable<boolean> {
    return merge(this.outraVez$, this.conexao.online$).pipe(
      switchMap(() =>
        timer(this.conexao.online ? ESPERA_LISTA : ESPERA_APARELHO).pipe(
          map(() => true),
          startWith(false),
        ),
      ),
    );
  }

  /** Loaded by the lists that have one; without it the list stays whole. */
  private procurar(texto: string, todos: readonly unknown[]): Observable<readonly unknown[]> {
    return defer(() => import('../../format/search')).pipe(
      switchMap((m) => m.buscarEnquantoDigita(texto, todos, this.camposBusca(), MAIS_ACHADOS)),
      catchError((erro) => {
        this.errorHandler.handleError(erro);
        return of(todos);
      }),
    );
  }
}
