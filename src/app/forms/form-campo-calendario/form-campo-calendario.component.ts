import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  signal,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowBackCircleOutline, arrowForwardCircleOutline } from 'ionicons/icons';
import { debounceTime, fromEvent, map, skip, switchMap } from 'rxjs';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { FormatarDados } from '../../core/format/formatar-dados';
import { HojeService } from '../../core/time/hoje.service';
import { ValueControl } from '../value-control';
import {
  folhear,
  montarPagina,
  podeEscolher,
  primeiraCelula,
  proximaCelula,
} from './calendario.rules';

const ESPERA_GESTO = 500;
const GESTO_MINIMO = 20;
const EH_DIA = /^\d{4}-\d{2}-\d{2}$/;
/** Arrow keys and how many cells they go. */
const PASSOS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -7,
  ArrowDown: 7,
};
/** Keys that turn the page, and how they go on there. */
const PAGINAS: Record<string, number> = { PageUp: -7, PageDown: 7 };

/**
 * One day, picked on the page itself: from three weeks, or from a whole month. The value is a "yyyy-MM-dd" text.
 *
 *     <form-campo-calendario formControlName="data" formCampoFormulario [diasDisponiveis]="dados.dias" />
 */
@Component({
  selector: 'form-campo-calendario',
  imports: [IonIcon, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-calendario.component.html',
  styleUrl: './form-campo-calendario.component.css',
  host: {
    // On the page the accent is for what is chosen, not for every day that can be.
    '[style.--cor-padrao]': 'corPadrao() === "primary" ? null : `var(--ion-color-${corPadrao()})`',
    '[style.--cor-marcados]': '`var(--ion-color-${corMarcados()})`',
    '[style.--contraste-marcados]': '`var(--ion-color-${corMarcados()}-contrast)`',
    '(focusout)': 'aoSair($event)',
  },
})
export class FormCampoCalendarioComponent extends ValueControl<string> {
  protected readonly hoje = toSignal(inject(HojeService).hoje$, { requireSync: true });

  /** Colour of the days that can be chosen. */
  readonly corPadrao = input('primary');
  /** Colour of today and of the chosen day. */
  readonly corMarcados = input('primary');
  /** Today unless given; null allows every day before `dataMaxima`. */
  readonly dataMinima = input<string | null>();
  readonly dataMaxima = input<string | null>();
  readonly mesTodo = input(false, { transform: booleanAttribute });
  /** Only these days can be chosen; null allows all, an empty list none. */
  readonly diasDisponiveis = input<readonly string[] | null>();
  /** Days with a dot. */
  readonly diasEmDestaque = input<readonly string[] | null>();

  protected readonly diasSemana = inject(FormatarDados).diasSemana();
  private readonly minima = computed(() => {
    const minima = this.dataMinima();
    return minima === undefined ? this.hoje() : minima;
  });
  private readonly dataInicial = signal(this.hoje());
  private readonly pagina = computed(() => montarPagina(this.dataInicial(), this.mesTodo()));
  private readonly disponiveis = computed(() => {
    const dias = this.diasDisponiveis();
    return dias ? new Set(dias) : null;
  });
  private readonly destaques = computed(() => new Set(this.diasEmDestaque()));

  protected readonly dias = computed(() =>
    this.pagina().dias.map((data, celula) => ({
      data,
      // Three weeks may lie in two months, and the title names only one.
      abreMes: !this.mesTodo() && (celula === 0 || data.endsWith('-01')),
      desabilitado: this.desabilitado() || !this.disponivel(data),
      destaque: this.destaques().has(data),
    })),
  );
  /** The one day that Tab stops at; from there on the arrow keys lead. */
  protected readonly diaTab = computed(() => {
    const livres = this.dias().filter(({ desabilitado }) => !desabilitado);
    const procurar = (dia: string | null) => livres.find(({ data }) => data === dia);
    return (procurar(this.valor()) ?? procurar(this.hoje()) ?? livres[0])?.data;
  });
  protected readonly primeiraPagina = computed(() => {
    const minima = this.minima();
    return !!minima && this.pagina().diaInicial <= minima;
  });
  protected readonly ultimaPagina = computed(() => {
    const maxima = this.dataMaxima();
    return !!maxima && this.pagina().diaFinal >= maxima;
  });

  /** The page was turned, or the days on offer have changed, since a day was chosen. */
  private soltou = false;
  private readonly injector = inject(Injector);
  private readonly botoes = viewChildren<ElementRef<HTMLButtonElement>>('botao');

  constructor() {
    super();
    addIcons({ arrowBackCircleOutline, arrowForwardCircleOutline });
    // The days known from the start leave the page at today; those that come later show the first of them.
    toObservable(this.diasDisponiveis)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe((dias) => this.mostrarPrimeiroDisponivel(dias ?? []));
    this.ouvirGestos();
  }

  protected override converter(escrito: unknown): string | null {
    const dia = (escrito || null) as string | null;
    if (dia !== this.valor() && EH_DIA.test(dia ?? '')) this.setarDiasCalendario(dia!);
    return dia;
  }

  /** Shows the page that holds the day. */
  setarDiasCalendario(dia: string): void {
    this.dataInicial.set(dia);
  }

  voltarDias(): void {
    this.folhear(-1);
  }

  proximosDias(): void {
    this.folhear(1);
  }

  marcarData(dia: string): void {
    this.soltou = false;
    this.mudar(dia === this.valor() ? null : dia);
  }

  disponivel(dia: string): boolean {
    return podeEscolher(dia, {
      dataMinima: this.minima(),
      dataMaxima: this.dataMaxima(),
      disponiveis: this.disponiveis(),
    });
  }

  /** Gives the focus to the day that Tab stops at. */
  focar(): void {
    this.focarCelula(this.dias().findIndex(({ data }) => data === this.diaTab()));
  }

  protected andar(evento: KeyboardEvent, celula: number): void {
    const pagina = PAGINAS[evento.key];
    const passo = pagina ?? PASSOS[evento.key];
    if (!passo) return;
    evento.preventDefault();
    const proxima = pagina ? null : proximaCelula(this.dias(), celula, passo);
    if (proxima !== null) return this.focarCelula(proxima);
    // Of certain days on offer the next page may have none.
    if (this.disponiveis() || (passo > 0 ? this.ultimaPagina() : this.primeiraPagina())) return;
    this.folhear(passo > 0 ? 1 : -1);
    const primeira = primeiraCelula(this.dias(), celula, passo);
    afterNextRender(() => this.focarCelula(primeira ?? 0), { injector: this.injector });
  }

  private focarCelula(celula: number): void {
    this.botoes()[celula]?.nativeElement.focus();
  }

  /** Also when the day with the focus leaves the page. */
  protected aoSair(evento: FocusEvent): void {
    if (this.soltou && !this.valor()) evento.stopImmediatePropagation();
  }

  private folhear(sentido: 1 | -1): void {
    this.soltou = true;
    // Looking around in a disabled calendar takes nothing away.
    if (this.valor() && !this.desabilitado()) this.soltar();
    this.setarDiasCalendario(folhear(this.pagina(), sentido, this.mesTodo()));
  }

  /** The day is to be chosen anew: nobody has left it out yet, so it is no error until the form is sent. */
  private soltar(): void {
    this.soltou = true;
    this.valor.set(null);
    this.ngControl?.control?.markAsUntouched();
    this.propagarMudanca(null);
  }

  private mostrarPrimeiroDisponivel(dias: readonly string[]): void {
    const primeiro = [...dias].sort().find((dia) => dia >= this.hoje());
    this.setarDiasCalendario(primeiro ?? this.hoje());
    const escolhido = this.dias().find(({ data }) => data && data === this.valor());
    if (escolhido?.desabilitado && !this.desabilitado()) this.soltar();
  }

  private ouvirGestos(): void {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const passivo = { passive: true };
    fromEvent<TouchEvent>(host, 'touchstart', passivo)
      .pipe(
        switchMap((inicio) =>
          fromEvent<TouchEvent>(host, 'touchend', passivo).pipe(map((fim) => ({ inicio, fim }))),
        ),
        debounceTime(ESPERA_GESTO),
        takeUntilDestroyed(),
      )
      .subscribe(({ inicio, fim }) => {
        const [de] = inicio.changedTouches;
        const [ate] = fim.changedTouches;
        const dx = ate.pageX - de.pageX;
        if (Math.abs(dx) <= Math.max(GESTO_MINIMO, Math.abs(ate.pageY - de.pageY))) return;
        if (dx < 0) this.proximosDias();
        else this.voltarDias();
      });
  }
}
