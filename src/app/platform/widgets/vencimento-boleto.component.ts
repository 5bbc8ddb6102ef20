import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type OnInit,
  type Signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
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

const VISUALIZAR = 'Visualizar o boleto';
const COPIAR = 'Copiar o código de barras';

/** As long as somebody needs to look at a screen that has just opened. */
const CHEGADA = 600;
/** Who has not touched the screen for so long is not about to press something. */
const CALMA = 5_000;

/** Reminds an establishment's administrators of what it owes the platform. */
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

  readonly podeOcultar = input(true, { transform: booleanAttribute });

  protected readonly estabelecimento = toSignal(this.permissoes.estabelecimento$);
  private readonly hoje = toSignal(inject(HojeService).hoje$);

  /** For everybody else nothing is asked. */
  private readonly administrador$ = combineLatest([
    this.permissoes.possuiPermissaoEstabelecimento(true),
    this.permissoes.estabelecimento$,
  ]);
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

  private readonly tela = this.store.selectSnapshot(NavegacaoState.telaAtual);
  private readonly podeEmpurrar = toSignal(
    this.store.select(NavegacaoState.telaAtual).pipe(
      map((atual) => atual === this.tela),
      distinctUntilChanged(),
      switchMap((aqui) =>
        aqui ? concat(of(true), timer(CHEGADA).pipe(switchMap(() => semToques()))) : of(false),
      ),
    ),
    { requireSync: true },
  );

  protected readonly avisoFaturas = this.semEmpurrar(() => {
    const momento = this.momento('faturas');
    return momento && avisoFaturas(this.faturas() ?? null, momento, this.dia);
  });
  protected readonly boleto = computed(() => this.config()?.boleto);
  protected readonly avisoBoleto = this.semEmpurrar(() => {
    const momento = this.momento('boleto');
    const valor = (reais: number | null | undefined) => formatarValor(reais, 'valor');
    return momento && avisoBoleto(this.boleto(), momento, this.podeOcultar(), this.dia, valor);
  });

  constructor() {
    addIcons({ closeCircleOutline, copyOutline, eyeOutline });
  }

  ngOnInit(): void {
    // Seen where it cannot be hidden, it comes back everywhere else too.
    void (this.podeOcultar() ? this.ocultados.ler() : this.ocultados.mostrar('boleto'));
  }

  protected ocultar(aviso: Aviso): Promise<void> {
    return this.ocultados.ocultar(aviso, this.hoje()!);
  }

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

  protected async copiarPix(): Promise<void> {
    const cnpj = this.formatar.formatarInformacao('cnpj', this.chavePix!);
    await this.modais.copiarTexto(this.chavePix!, `Chave Pix (CNPJ) copiada!\n${cnpj}`);
  }

  /**
   * A notice stands above everything else. One that comes late would push away what somebody is about to press: it waits
   * until he leaves the screen alone, or comes to it again.
   */
  private semEmpurrar<A>(aviso: () => A | null): Signal<A | null> {
    return linkedSignal<A | null, A | null>({
      source: aviso,
      computation: (atual, anterior) => (this.podeEmpurrar() || anterior?.value ? atual : null),
    });
  }

  private readonly dia = (dia: string, padrao: string) => this.formatar.formatarData(dia, padrao);

  private momento(aviso: Aviso) {
    const [hoje, dias] = [this.hoje(), this.ocultados.dias()];
    return hoje && dias ? { hoje, ocultadoEm: dias[aviso] } : null;
  }
}

const semToques = () =>
  merge(fromEvent(document, 'pointerdown'), fromEvent(document, 'keydown')).pipe(
    startWith(null),
    switchMap(() => concat(of(false), timer(CALMA).pipe(map(() => true)))),
  );
