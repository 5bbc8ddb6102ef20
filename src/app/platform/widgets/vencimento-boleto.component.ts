/*
 * Shows an administrator the notices on open invoices and on the boleto, without letting a late
 * one shift a screen in use. Permission and establishment decide whether invoices and payment
 * configuration are asked for; the rules turn these, today's date and the hidden days into
 * notices. `semEmpurrar` then holds a new notice back while `podeEmpurrar` is false, a flag that
 * the constructor drives from navigation and touches. Hidden days live in a shared service that
 * `ngOnInit` reads or resets.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  HostAttributeToken,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  type Signal,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { closeCircleOutline, copyOutline, eyeOutline } from 'ionicons/icons';
import {
  combineLatest,
  concat,
  distinctUntilChanged,
  fromEvent,
  map,
  merge,
  of,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { formatarValor } from '../../core/format/numbers';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { AbrirEnderecoUrl } from '../../core/navigation/navegacao.actions';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { HojeService } from '../../core/time/hoje.service';
import { AMBIENTE } from '../../core/tokens';
import { FaturasService } from '../faturas.service';
import { avisoBoleto, avisoFaturas } from '../vencimentos.rules';
import { type Aviso, AvisosOcultados } from './avisos-ocultados';

/**
 * These texts are both the buttons of the action sheet and the keys by which `abrirBoleto`
 * recognises the choice.
 */
const VISUALIZAR = 'Visualizar o boleto';
const COPIAR = 'Copiar o código de barras';

/** From the first drawing of a screen until somebody can have seen it. */
const CHEGADA = 30;
/** Until a screen that was left is out of sight. */
const SAIDA = 500;
/** Who has not touched the screen for so long is not looking at it any more. */
const CALMA = 15_000;

/**
 * Reminds an establishment's administrators of what it owes the platform. Where it is loaded only after the screen has been
 * drawn, it carries the attribute `tarde`.
 */
@Component({
  selector: 'app-vencimento-boleto',
  imports: [BotaoIconeDirective, IonButton, IonIcon, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './vencimento-boleto.component.html',
  styleUrl: './vencimento-boleto.component.css',
})
export class VencimentoBoletoComponent implements OnInit {
  protected readonly chavePix = inject(AMBIENTE).chavePixPlataforma;
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly servicoFaturas = inject(FaturasService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly ocultados = inject(AvisosOcultados);
  private readonly permissoes = inject(PermissoesService);
  private readonly store = inject(Store);

  /**
   * The bare attribute counts as true and the text "false" as false. Where it is false, opening
   * the screen also undoes an earlier hiding of the boleto.
   */
  readonly podeOcultar = input(true, { transform: booleanAttribute });

  protected readonly estabelecimento = toSignal(this.permissoes.estabelecimento$);
  private readonly hoje = toSignal(inject(HojeService).hoje$);

  /** For everybody else nothing is asked. */
  private readonly administrador$ = combineLatest([
    this.permissoes.possuiPermissaoEstabelecimento(true),
    this.permissoes.estabelecimento$,
  ]);
  /**
   * `switchMap` drops the running query when the permission or the establishment changes, and null
   * clears what the former establishment had left.
   */
  private readonly faturas = toSignal(
    this.administrador$.pipe(
      switchMap(([sim, e]) => (sim && e ? this.servicoFaturas.consultarFaturas(true) : of(null))),
    ),
  );
  private readonly config = toSignal(
    this.administrador$.pipe(
      switchMap(([sim, e]) =>
        sim && e ? this.estabelecimentos.obterConfigPagamento(e) : of(null),
      ),
    ),
  );

  /**
   * The attribute is read as null when it is absent, so a component without `tarde` may show its
   * notice at once. With `tarde`, even without a value, it starts out held back.
   */
  private readonly podeEmpurrar = signal(
    inject(new HostAttributeToken('tarde'), { optional: true }) === null,
  );

  /**
   * Everything read inside is tracked, so a new day, other invoices or a hiding work the notice
   * out again. A missing answer is handed to the rule as null.
   */
  protected readonly avisoFaturas = this.semEmpurrar(() => {
    const momento = this.momento('faturas');
    return momento && avisoFaturas(this.faturas() ?? null, momento, this.dia);
  });
  protected readonly boleto = computed(() => this.config()?.boleto);
  /**
   * The rule gets `podeOcultar` besides the day, and the functions that write dates and amounts,
   * so it needs no service of its own.
   */
  protected readonly avisoBoleto = this.semEmpurrar(() => {
    const momento = this.momento('boleto');
    const valor = (reais: number | null | undefined) => formatarValor(reais, 'valor');
    return momento && avisoBoleto(this.boleto(), momento, this.podeOcultar(), this.dia, valor);
  });

  constructor() {
    addIcons({ closeCircleOutline, copyOutline, eyeOutline });
    // The screen on which the component is created counts as its own; any other address means it
    // has been left.
    const tela = this.store.selectSnapshot(NavegacaoState.telaAtual);
    // `vez` counts the changes between here and away, starting at 0. On the first stay the flag
    // keeps its starting value for 30 ms, then turns false until 15 s pass without a touch. After
    // a return it is true at once, so a waiting notice can appear, and 30 ms later the same wait
    // begins.
    const podeEmpurrar$ = this.store.select(NavegacaoState.telaAtual).pipe(
      map((atual) => atual === tela),
      distinctUntilChanged(),
      switchMap((aqui, vez) => {
        // Coming back within the 500 ms cancels this timer through `switchMap`.
        if (!aqui) return timer(SAIDA).pipe(map(() => true));
        const vista$ = timer(CHEGADA).pipe(switchMap(() => semToques()));
        return vez ? concat(of(true), vista$) : vista$;
      }),
      takeUntilDestroyed(),
    );
    // Subscribing only after the first drawing makes the 30 ms count from what is on the screen,
    // not from the creation of the component.
    afterNextRender(() => podeEmpurrar$.subscribe((pode) => this.podeEmpurrar.set(pode)));
  }

  /**
   * Inputs are not bound yet in the constructor, so the choice is made here. It is made once: a
   * later change of `podeOcultar` does not repeat it. Nothing waits for the result, as `momento`
   * holds the notices back until the days are known.
   */
  ngOnInit(): void {
    // Seen where it cannot be hidden, it comes back everywhere else too.
    void (this.podeOcultar() ? this.ocultados.ler() : this.ocultados.mostrar('boleto'));
  }

  /**
   * `hoje` is set by the time there is a notice to hide, because `momento` gives none without it.
   */
  protected ocultar(aviso: Aviso): Promise<void> {
    return this.ocultados.ocultar(aviso, this.hoje()!);
  }

  /**
   * Needs a boleto with a `url`, as both are read without a check. Copying is offered only when
   * there is a barcode, and a result that is neither of the two texts does nothing.
   */
  protected async abrirBoleto(): Promise<void> {
    const { url, codigoBarras } = this.boleto()!;
    const escolha = await this.modais.mostrarActionSheet([
      VISUALIZAR,
      ...(codigoBarras ? [COPIAR] : []),
    ]);
    if (escolha === VISUALIZAR) this.store.dispatch(new AbrirEnderecoUrl({ url: url! }));
    if (escolha === COPIAR) {
      await this.modais.copiarTexto(codigoBarras!, `Código de barras copiado!\n${codigoBarras}`);
    }
  }

  /**
   * The key is copied as it is configured; only the message shows it formatted.
   */
  protected async copiarPix(): Promise<void> {
    const cnpj = this.formatar.formatarInformacao('cnpj', this.chavePix!);
    await this.modais.copiarTexto(this.chavePix!, `Chave Pix (CNPJ) copiada!\n${cnpj}`);
  }

  /**
   * A notice stands above everything else. One that comes late would push away what somebody reads, or is about to press:
   * it waits until he comes to the screen again, or has left it alone for long.
   */
  private semEmpurrar<A>(aviso: () => A | null): Signal<A | null> {
    // `linkedSignal` gives access to its former value, which a `computed` has not. The computation
    // runs again when the notice changes and also when `podeEmpurrar` does, so a held notice
    // appears as soon as the flag turns true.
    return linkedSignal<A | null, A | null>({
      source: aviso,
      // A notice already in sight takes its place already, so changes to it pass straight through,
      // and so does its end. After that the former value is null, and the next notice has to wait
      // like a first one.
      computation: (atual, anterior) => (this.podeEmpurrar() || anterior?.value ? atual : null),
    });
  }

  /**
   * An arrow function keeps `this` when the rules call it on its own. It may stand below the
   * notices that use it, since they read it only when they are first worked out.
   */
  private readonly dia = (dia: string, padrao: string) => this.formatar.formatarData(dia, padrao);

  /**
   * Null until both today and the hidden days are known; otherwise a notice hidden today could
   * flash up before its hiding has been read.
   */
  private momento(aviso: Aviso) {
    const [hoje, dias] = [this.hoje(), this.ocultados.dias()];
    return hoje && dias ? { hoje, ocultadoEm: dias[aviso] } : null;
  }
}

/**
 * Says false at once and true after 15 s of quiet. `startWith` begins the wait without any touch,
 * and each press or key starts it over: a touch at 10 s moves the true from 15 s to 25 s.
 */
const semToques = () =>
  merge(fromEvent(document, 'pointerdown'), fromEvent(document, 'keydown')).pipe(
    startWith(null),
    switchMap(() => concat(of(false), timer(CALMA).pipe(map(() => true)))),
  );
