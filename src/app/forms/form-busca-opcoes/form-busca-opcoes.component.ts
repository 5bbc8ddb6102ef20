import {
  type AfterViewInit,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  ErrorHandler,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { arrowBack } from 'ionicons/icons';
import {
  animationFrameScheduler,
  catchError,
  delay,
  EMPTY,
  first,
  from,
  interval,
  map,
  type Observable,
  of,
  Subject,
  switchMap,
  timer,
} from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { traduzirNomes } from '../../core/display/traduzir-nomes';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormOpcaoLinhaComponent } from '../form-opcao/form-opcao-linha.component';

/** The options for a search text; each list replaces the one before it. */
export type FnBusca = (texto: string, valor?: unknown) => Observable<Opcao[] | null>;

const ESPERA_PRIMEIRA_BUSCA = 100;
const ESPERA_LISTA = 50;

/**
 * The whole page of a dialog in which one option is looked up and picked: search bar, what the search is doing, and
 * the options found, of which only the visible ones exist. What the host puts inside stands above them.
 */
@Component({
  selector: 'form-busca-opcoes',
  imports: [
    BotaoIconeDirective,
    FormOpcaoLinhaComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonSearchbar,
    IonToolbar,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-busca-opcoes.component.html',
  styleUrl: './form-busca-opcoes.component.css',
})
export class FormBuscaOpcoesComponent implements AfterViewInit {
  private readonly destroyRef = inject(DestroyRef);
  private readonly errorHandler = inject(ErrorHandler);

  readonly fnBusca = input.required<FnBusca>();
  /** With 0 the whole list is there before anything is typed. */
  readonly nrCaracteresBusca = input(0);
  readonly icone = input<string | null>();
  readonly labelExtra = input<(opcao: Opcao) => string | null | undefined>(() => null);

  readonly voltar = output<void>();
  readonly selecionar = output<Opcao>();

  protected readonly texto = signal('');
  protected readonly carregando = signal(false);
  /** Then nobody knows whether there are any. */
  protected readonly falhou = signal(false);
  protected readonly opcoes = signal<Opcao[] | null>(null);
  protected readonly comAvatar = computed(
    () => !!this.icone() || !!this.opcoes()?.some(({ avatar }) => avatar),
  );
  protected readonly textoCurto = computed(() => this.texto().length < this.nrCaracteresBusca());

  private readonly campoBusca = viewChild.required<unknown, ElementRef<HTMLIonSearchbarElement>>(
    IonSearchbar,
    {
      read: ElementRef,
    },
  );
  private readonly buscas$ = new Subject<string>();

  constructor() {
    addIcons({ arrowBack });
    traduzirNomes(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    this.buscas$
      .pipe(
        switchMap((texto) => this.procurar(texto)),
        takeUntilDestroyed(),
      )
      .subscribe((opcoes) => {
        this.carregando.set(false);
        this.opcoes.set(opcoes);
      });
  }

  ngAfterViewInit(): void {
    if (this.nrCaracteresBusca() === 0) {
      timer(ESPERA_PRIMEIRA_BUSCA)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.buscar(this.texto()));
    }
    // The cursor is there as soon as the field is: what is typed right after the tap belongs to it.
    from(this.campoBusca().nativeElement.getInputElement())
      .pipe(
        switchMap((campo) => interval(0, animationFrameScheduler).pipe(map(() => campo))),
        first((campo) => campo.checkVisibility()),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((campo) => campo.focus({ preventScroll: true }));
  }

  protected buscar(texto: string): void {
    this.texto.set(texto);
    this.opcoes.set(null);
    this.falhou.set(false);
    this.carregando.set(!this.textoCurto());
    this.buscas$.next(texto);
  }

  private procurar(texto: string): Observable<Opcao[] | null> {
    if (this.textoCurto()) return EMPTY;
    return this.fnBusca()(texto).pipe(
      delay(ESPERA_LISTA),
      catchError((erro) => {
        this.errorHandler.handleError(erro);
        this.falhou.set(true);
        return of(null);
      }),
    );
  }
}
