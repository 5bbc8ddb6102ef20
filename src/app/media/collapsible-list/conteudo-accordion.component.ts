import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  input,
  linkedSignal,
  numberAttribute,
  signal,
  TemplateRef,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { eye, eyeOff } from 'ionicons/icons';
import { catchError, map, merge, type Observable, of, startWith, Subject, switchMap } from 'rxjs';
import { UtilsLinhaDirective } from '../../core/display/utils-lista/utils-linha.directive';
import { UtilsListaComponent } from '../../core/display/utils-lista/utils-lista.component';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { desenharNaVez } from './desenhar-na-vez';

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- templates cannot name the kind of record
type Registro = any;

/** As many fill the visible part; the others follow a moment later. */
const PRIMEIRAS = 4;

interface Leitura {
  lista?: readonly Registro[] | null;
  falhou?: boolean;
}

/**
 * A list behind a header that opens and closes it. While it is closed, nothing is read.
 *
 *     <conteudo-accordion [itens$]="clientes$" trackId="id" paginacao="20" mostrarQtdRegistros>
 *       <ng-template #accCabecalho><strong>Clientes</strong></ng-template>
 *       <ng-template #accItem let-item="item">{{ item.nome }}</ng-template>
 *       <ng-template #accNenhumItem>Nenhum cliente cadastrado!</ng-template>
 *     </conteudo-accordion>
 *
 * `--conteudo-max-height` limits the open body, which then scrolls; `--conteudo-linha-padding` is 0 for rows that bring
 * their own.
 */
@Component({
  selector: 'conteudo-accordion',
  imports: [
    FormCampoSegmentosComponent,
    IonIcon,
    NgTemplateOutlet,
    ReactiveFormsModule,
    UtilsLinhaDirective,
    UtilsListaComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './conteudo-accordion.component.html',
  styleUrl: './conteudo-accordion.component.css',
})
export class ConteudoAccordionComponent {
  readonly itens$ = input<Observable<readonly Registro[] | null | undefined> | null>();
  readonly itens = input(null, {
    transform: (itens: readonly Registro[] | null | undefined) => of(itens ?? []),
  });
  /** Field that tells the records apart. */
  readonly trackId = input<string>();
  readonly aberto = input<unknown>(false);
  readonly mostrarQtdRegistros = input(false, { transform: booleanAttribute });
  /** How many there are, where that is known without the list. */
  readonly quantidade = input<number | null>();
  readonly exibirExtraSempre = input(false, { transform: booleanAttribute });
  readonly corFechado = input('primary');
  readonly corAberto = input('medium');
  readonly iconeApenas = input(false, { transform: booleanAttribute });
  readonly virtualScroll = input(false, { transform: booleanAttribute });
  /** Records on a page. */
  readonly paginacao = input(0, { transform: (valor: unknown) => numberAttribute(valor, 0) });

  // Not those of a list that stands in a row of this one.
  protected readonly accCabecalho = contentChild('accCabecalho', {
    read: TemplateRef,
    descendants: false,
  });
  protected readonly accBotao = contentChild('accBotao', { read: TemplateRef, descendants: false });
  protected readonly accItem = contentChild('accItem', { read: TemplateRef, descendants: false });
  protected readonly accNenhumItem = contentChild('accNenhumItem', {
    read: TemplateRef,
    descendants: false,
  });
  protected readonly accExtraStart = contentChild('accExtraStart', {
    read: TemplateRef,
    descendants: false,
  });
  protected readonly accExtraEnd = contentChild('accExtraEnd', {
    read: TemplateRef,
    descendants: false,
  });

  /** Each newly bound value of `aberto` opens or closes the list again. */
  protected readonly mostrar = linkedSignal({
    source: this.aberto,
    // The bare attribute is an empty text.
    computation: (aberto) => !!aberto || aberto === '',
  });

  protected readonly fonte = computed(() => this.itens$() ?? this.itens());
  protected readonly tentarNovamente$ = new Subject<void>();
  protected readonly leitura = toSignal(
    toObservable(
      computed(() => (this.mostrar() || this.mostrarQtdRegistros() ? this.fonte() : null)),
    ).pipe(switchMap((fonte) => (fonte ? this.ler(fonte) : of<Leitura>({})))),
    { initialValue: {} as Leitura },
  );

  /** Null while it is not known. */
  protected readonly contagem = computed(() => {
    const { lista } = this.leitura();
    const contar = this.mostrarQtdRegistros() && lista !== undefined;
    return this.quantidade() ?? (contar ? (lista?.length ?? 0) : null);
  });

  protected readonly pagina = new FormControl<unknown>(1);
  private readonly paginaEscolhida = toSignal(mudanca<number | null>(this.pagina, true, true));
  private readonly numeroPaginas = computed(() => {
    const registros = this.leitura().lista?.length ?? 0;
    return this.paginacao() ? Math.ceil(registros / this.paginacao()) : 0;
  });
  protected readonly paginas = computed((): Opcao<number>[] =>
    Array.from({ length: this.numeroPaginas() }, (_, i) => ({ valor: i + 1, label: `${i + 1}` })),
  );
  protected readonly linhas = computed((): readonly Registro[] => {
    const lista = this.leitura().lista ?? [];
    const porPagina = this.paginacao();
    if (!porPagina) return lista;
    // A list that has become shorter begins again at its first page, as the page chooser does.
    const escolhida = this.paginaEscolhida() ?? 1;
    const pagina = escolhida > this.numeroPaginas() ? 1 : escolhida;
    return lista.slice((pagina - 1) * porPagina, pagina * porPagina);
  });

  /** None, then the first ones, then all. */
  private readonly limite = signal(0);
  protected readonly desenhadas = computed(() => this.linhas().slice(0, this.limite()));
  /** Until its rows have their turn, the list looks as if it were still on its way. */
  protected readonly lista = computed(() =>
    this.linhas().length && !this.limite() ? null : this.leitura().lista,
  );

  constructor() {
    addIcons({ eye, eyeOff });
    effect(() => {
      const limite = this.limite();
      if (this.linhas().length > limite)
        desenharNaVez(() => this.limite.set(limite ? Infinity : PRIMEIRAS));
    });
  }

  mostrarOcultar(): void {
    this.mostrar.update((mostrar) => !mostrar);
  }

  readonly trackByFn = (posicao: number, item: Registro): unknown =>
    item?.[this.trackId() ?? ''] || posicao;

  private ler(fonte: Observable<readonly Registro[] | null | undefined>): Observable<Leitura> {
    return fonte.pipe(
      map((lista): Leitura => ({ lista })),
      startWith({}),
      catchError((erro, outraVez) => {
        console.error('conteudo-accordion', erro);
        return merge(of({ falhou: true }), this.tentarNovamente$.pipe(switchMap(() => outraVez)));
      }),
    );
  }
}
