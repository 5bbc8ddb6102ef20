import { inject, Injectable, Injector, signal, type Type } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import type {
  ActionSheetButton,
  AlertOptions,
  LoadingOptions,
  ModalOptions,
  OverlayEventDetail,
  PopoverOptions,
  ToastOptions,
} from '@ionic/core';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import {
  BehaviorSubject,
  filter,
  firstValueFrom,
  Subscription,
  take,
  timer,
  type Observable,
} from 'rxjs';
import { close } from '../display/first-icons';
import { liberarToques } from '../display/janela-toques';
import { absorverSegundoToque } from '../display/segundo-toque';
import { ModalAdicionado, ModalRemovido } from '../navigation/navegacao.actions';
import { NAVEGACAO } from '../navigation/navegacao.model';
import { outraVersaoPublicada } from '../version/outra-versao';
import { avisoSimples } from './aviso-simples';
import type { Controladores } from './controladores';
import { copiarTexto } from './copiar-texto';
import { devolverTela, elementoFocado, levarFoco } from './foco';
import { imprimirConteudo } from './imprimir-conteudo';

/** How a modal or popover ended: its component decides both, or "navegacao", "repetido" and "error" from here. */
export interface ResultadoModal<D = unknown> {
  role?: string;
  data?: D;
}

/** Every component shown as a modal or popover receives this as its input `fechar`. */
export type FecharModal<D = unknown> = (resultado?: ResultadoModal<D>) => Promise<void>;

/** A component may name the CSS classes of its dialog: its own, and a size of dialogs.css. */
type ComponenteModal = Type<unknown> & { classeModal?: string };

/** `() => import('./x.component').then((m) => m.XComponent)` */
export type CarregarModal = () => Promise<Type<unknown>>;

export interface OpcoesModal extends Partial<ModalOptions> {
  /** It stays open when the screen below changes. */
  ficarAoNavegar?: boolean;
}

/** For a dialog with typed data in it: a tap beside it must not close it. */
export const FICAR_ABERTO = { backdropDismiss: false, keyboardClose: false };

/** An answer of an action sheet; `role` is what the caller gets. */
export type OpcaoActionSheet = string | (ActionSheetButton & { text: string; role: string });

interface Dialogo {
  readonly localName: string;
  present(): Promise<void>;
  onWillDismiss(): Promise<OverlayEventDetail>;
  onDidDismiss(): Promise<OverlayEventDetail>;
  remove(): void;
}

/** A form that was changed by hand: what the app fills in by itself touches no field. */
const ESCRITO = 'form.ng-dirty:is(.ng-touched, :focus-within)';
export const SAIR_SEM_SALVAR =
  'Você tem certeza que deseja sair desta tela sem salvar as alterações?';

const ESPERA_PRIMEIRA_TELA = 5_000;
const PAUSA_PREPARO = 3_000;
const REPETIDO = new Error('The same modal is being opened already.');
const NOVA_VERSAO = 'Há uma nova versão do aplicativo. Deseja atualizar agora?';
const NAO_CARREGOU =
  'Não foi possível carregar esta parte do aplicativo, verifique sua conexão com a Internet e tente novamente!';

/**
 * The one way to show dialogs and short feedback. Each dialog is counted in `NavegacaoState`, which ignores the phone's
 * back button meanwhile; the count is lowered before a caller learns the answer, so that it may navigate at once.
 */
@Injectable({ providedIn: 'root' })
export class ModaisService {
  private readonly injector = inject(Injector);
  private readonly store = inject(Store);

  /** The message of the error alert on screen, else "". */
  readonly ultimoErro$ = new BehaviorSubject('');

  /** How many dialogs are on their way to the screen: with a slow connection their code takes a while. */
  readonly aCaminho = signal(0);

  private controladores?: Promise<Controladores>;
  /** What is shown in the modals that are on their way to the screen. */
  private readonly abrindo = new Set<Type<unknown>>();
  /** The modals that close with the screen below, and how. */
  private readonly daTela = new Map<HTMLElement, () => Promise<void>>();
  private focoDaTela?: HTMLElement;

  constructor() {
    addIcons({ close });
    // Ahead of use, so that an error can be shown when the network is gone; the first screen goes before.
    const carregar = () =>
      this.carregarControladores().catch(() =>
        window.addEventListener('online', carregar, { once: true }),
      );
    timer(ESPERA_PRIMEIRA_TELA).subscribe(carregar);
  }

  /**
   * True for the second button, false for the first, null when the question was closed without an answer.
   *
   * @param opcoes.vencida$ tells that there is nothing to answer any more: the question closes by itself
   */
  async confirmacao(
    mensagem: string,
    titulo = 'Atenção',
    [nao, sim]: [string, string] = ['Não', 'Sim'],
    { vencida$, ...opcoes }: AlertOptions & { vencida$?: Observable<unknown> } = {},
  ): Promise<boolean | null> {
    const { dialogo, fechado } = await this.abrirAlerta({
      ...opcoes,
      header: titulo,
      message: mensagem,
      buttons: [
        { text: nao, role: 'nao' },
        { text: sim, role: 'sim' },
      ],
      cssClass: opcoes.cssClass ?? 'nav-modal-confirmacao',
    });
    const vencer = vencida$?.subscribe(() => void dialogo.dismiss());
    const { role } = await fechado;
    vencer?.unsubscribe();
    return role === 'sim' ? true : role === 'nao' ? false : null;
  }

  /** Resolves once the alert is closed. */
  async alerta(mensagem: string, titulo?: string): Promise<void> {
    const { fechado } = await this.abrirAlerta({
      header: titulo,
      message: mensagem,
      buttons: ['Fechar'],
      cssClass: 'nav-modal-alerta',
    });
    await fechado;
  }

  /** The alert, once shown; the caller waits for it or closes it. One with a field can be typed into at once. */
  async alertCustom(opcoes: AlertOptions): Promise<HTMLIonAlertElement> {
    const { dialogo } = await this.abrirAlerta(opcoes);
    dialogo.querySelector<HTMLElement>('input, textarea')?.focus();
    dialogo.querySelector('input')?.addEventListener('keydown', ({ key }) => {
      if (key === 'Enter') dialogo.querySelector<HTMLElement>('.alert-button:last-child')?.click();
    });
    return dialogo;
  }

  /** The answer of the chosen option, or null. */
  async mostrarActionSheet(
    opcoes: readonly OpcaoActionSheet[],
    subHeader?: string,
    header?: string,
  ): Promise<string | null> {
    const botoes = opcoes.map((opcao) =>
      typeof opcao === 'string' ? { text: opcao, role: opcao } : opcao,
    );
    const { fechado } = await this.abrir(async () =>
      (await this.carregarControladores()).opcoes.create({
        mode: 'ios',
        // Without a header, Ionic leaves the other one out as well.
        header: header ?? (subHeader && ''),
        subHeader,
        buttons: [...botoes, { text: 'Cancelar', role: 'cancel', icon: 'close' }],
      }),
    );
    const { role } = await fechado;
    return botoes.some((botao) => botao.role === role) ? role! : null;
  }

  /** An overlay that closes itself after the limit in seconds; 0 leaves it to the caller. */
  async loading(
    mensagem: string,
    limite = 15,
    opcoes: LoadingOptions = {},
  ): Promise<HTMLIonLoadingElement> {
    const { dialogo } = await this.abrir(async () =>
      (await this.carregarControladores()).loading.create({
        ...opcoes,
        message: mensagem,
        duration: limite * 1000,
      }),
    );
    return dialogo;
  }

  async mostrarToast(opcoes: ToastOptions): Promise<HTMLIonToastElement> {
    const toast = await this.criarToast(opcoes);
    await toast.present();
    return toast;
  }

  /** A toast that must be seen, also while the dialogs could not be loaded. */
  async avisar(opcoes: ToastOptions & { message: string }): Promise<void> {
    await this.mostrarToast(opcoes).catch(() => void avisoSimples(opcoes.message));
  }

  async criarToast(opcoes: ToastOptions): Promise<HTMLIonToastElement> {
    const { toast } = await this.carregarControladores();
    const embaixo = (opcoes.position ?? 'bottom') === 'bottom';
    return toast.create(embaixo ? { positionAnchor: rodapeNaTela(), ...opcoes } : opcoes);
  }

  /** Whether something was entered in a modal that closes with the screen below. */
  temEscrito(): boolean {
    return [...this.daTela.keys()].some((modal) => modal.querySelector(ESCRITO));
  }

  /**
   * Asked before the screen below changes, or the establishment that it belongs to. Only with the person's consent is what
   * was entered in a modal given up, which then closes at once.
   */
  async podeDeixarTela(): Promise<boolean> {
    if (!this.temEscrito()) return true;
    if (!(await this.confirmacao(SAIR_SEM_SALVAR))) return false;
    await Promise.all([...this.daTela.values()].map((fechar) => fechar()));
    return true;
  }

  /**
   * Never throws: a modal that could not open ends with the role "error". It closes when the screen below changes.
   * Asked for twice before it is there, as by a double tap, it opens once; the second ends with the role "repetido".
   *
   * @param componente most often the function that loads it; when it cannot, the user is told
   */
  async abrirModal<D = any>( // eslint-disable-line @typescript-eslint/no-explicit-any -- the component decides
    componente: Type<unknown> | CarregarModal,
    entradas: Record<string, unknown> = {},
    { ficarAoNavegar, ...opcoes }: OpcoesModal = {},
  ): Promise<ResultadoModal<D>> {
    let modal: HTMLIonModalElement | undefined;
    let fechadoPorDentro!: (resultado: ResultadoModal<D>) => void;
    const porDentro = new Promise<ResultadoModal<D>>((resolve) => (fechadoPorDentro = resolve));

    const fechar: FecharModal<D> = async ({ data, role } = {}) => {
      try {
        await modal?.dismiss(data, role);
      } finally {
        modal?.remove();
        fechadoPorDentro({ data, role });
      }
    };

    let aberto: Type<unknown> | undefined;
    const telaAtual = this.store.selectSnapshot(NAVEGACAO).historico.at(-1);
    const outraTela$ = this.store.select(NAVEGACAO).pipe(
      filter(({ historico }) => historico.at(-1) !== telaAtual),
      take(1),
    );

    try {
      const { dialogo, fechado } = await this.abrir(async () => {
        const [controladores, component] = await this.carregarParaAbrir(componente);
        if (this.abrindo.has(component)) throw REPETIDO;
        this.abrindo.add((aberto = component));
        modal = await controladores.modal.create({
          ...opcoes,
          component,
          componentProps: { ...entradas, fechar },
          cssClass: (component as ComponenteModal).classeModal ?? opcoes.cssClass,
        });
        return modal;
      }, porDentro).finally(() => aberto && this.abrindo.delete(aberto));
      levarFoco(dialogo);
      const sair = () => fechar({ role: 'navegacao' });
      const navegacao = ficarAoNavegar
        ? Subscription.EMPTY
        : outraTela$.subscribe(() => void sair());
      if (!ficarAoNavegar) this.daTela.set(dialogo, sair);
      const { role, data } = await fechado;
      this.daTela.delete(dialogo);
      navegacao.unsubscribe();
      return { role, data };
    } catch (erro) {
      if (erro === REPETIDO) return { role: 'repetido' };
      console.error('ModaisService.abrirModal', erro);
      return { role: 'error', data: mensagemDoErro(erro) as D };
    }
  }

  /** Placed at the event that opens it; nothing when it could not open. */
  async abrirPopover<D = any>( // eslint-disable-line @typescript-eslint/no-explicit-any -- the component decides
    evento: Event,
    componente: Type<unknown> | CarregarModal,
    entradas: Record<string, unknown> = {},
    opcoes: Partial<PopoverOptions> = {},
  ): Promise<ResultadoModal<D> | undefined> {
    let popover: HTMLIonPopoverElement | undefined;
    const fechar: FecharModal<D> = async ({ data, role } = {}) => {
      await popover?.dismiss(data, role);
    };
    try {
      const { fechado } = await this.abrir(async () => {
        const [controladores, component] = await this.carregarParaAbrir(componente);
        popover = await controladores.popover.create({
          ...opcoes,
          event: evento,
          component,
          componentProps: { ...entradas, fechar },
          cssClass: (component as ComponenteModal).classeModal,
        });
        return popover;
      });
      const { role, data } = await fechado;
      return { role, data };
    } catch (erro) {
      console.error('ModaisService.abrirPopover', erro);
      return undefined;
    }
  }

  /**
   * Most often a part of the app is needed for the first time, and now the network is gone, or its file: then the app
   * has been replaced by a newer one.
   */
  async explicarNaoCarregou(mensagem: string, endereco = location.href): Promise<void> {
    if (!(await outraVersaoPublicada())) {
      await this.avisar({ message: mensagem, duration: 4_000 });
    } else if (await this.confirmacao(NOVA_VERSAO)) {
      location.assign(endereco);
    }
  }

  /** Shows the message of an error, once while it is on screen; does not wait for the reader. */
  mostrarErro(erro: unknown): void {
    console.error('ModaisService.mostrarErro', erro);
    const mensagem = mensagemDoErro(erro);
    if (!mensagem || mensagem === this.ultimoErro$.value) return;
    this.ultimoErro$.next(mensagem);
    this.alerta(mensagem)
      .catch(() => avisoSimples(mensagem))
      .finally(() => this.ultimoErro$.next(''));
  }

  /** The first value of a stream; null when it failed, which is shown. */
  async tratarErro<T>(fonte$: Observable<T>): Promise<T | null> {
    try {
      return await firstValueFrom(fonte$, { defaultValue: null });
    } catch (erro) {
      this.mostrarErro(erro);
      return null;
    }
  }

  async copiarTexto(texto: string, aviso?: string): Promise<void> {
    try {
      await copiarTexto(texto);
    } catch (erro) {
      console.warn('ModaisService.copiarTexto', erro);
      this.mostrarErro(new Error('Não foi possível copiar o texto!'));
      return;
    }
    if (aviso) await this.mostrarToast({ message: aviso, duration: 1000, position: 'middle' });
  }

  /** Prints a part of the page; nothing in the native shell. */
  async imprimirDiv(elemento: Element): Promise<void> {
    if (Capacitor.isNativePlatform()) return;
    if (!(await imprimirConteudo(elemento))) {
      this.mostrarErro(new Error('O navegador não permitiu abrir a janela de impressão!'));
    }
  }

  /** For what must be known before a dialog can be shown: meanwhile it counts as on its way. */
  async aguardar<T>(trabalho: Promise<T>): Promise<T> {
    this.aCaminho.update((quantos) => quantos + 1);
    try {
      return await trabalho;
    } finally {
      this.aCaminho.update((quantos) => quantos - 1);
    }
  }

  private abrirAlerta(opcoes: AlertOptions) {
    return this.abrir(async () =>
      (await this.carregarControladores()).alerta.create({ mode: 'ios', ...opcoes }),
    );
  }

  /**
   * Shows a dialog and counts it as open until it has closed, or has failed to open.
   *
   * @param outroFim a second way in which the dialog may end
   */
  private async abrir<T extends Dialogo>(
    criar: () => Promise<T>,
    outroFim?: Promise<OverlayEventDetail>,
  ): Promise<{ dialogo: T; fechado: Promise<OverlayEventDetail> }> {
    if (!this.temDialogo()) this.focoDaTela = elementoFocado();
    await firstValueFrom(this.store.dispatch(new ModalAdicionado()));
    const descontar = async () => {
      await firstValueFrom(this.store.dispatch(new ModalRemovido()));
      // An alert over an overlay that has gone meanwhile has nothing to give the focus back to.
      const ultimo = !this.temDialogo();
      if (ultimo) devolverTela();
      if (ultimo && document.activeElement === document.body) this.focoDaTela?.focus();
    };
    let dialogo: T | undefined;
    try {
      dialogo = await this.aguardar(criar());
      // An overlay that only says "Salvando..." closes without a tap.
      const comToque = dialogo.localName !== 'ion-loading';
      if (comToque) void dialogo.onWillDismiss().then(absorverSegundoToque);
      const fim = dialogo.onDidDismiss();
      if (comToque) absorverSegundoToque();
      await dialogo.present();
      const fechado = Promise.race(outroFim ? [fim, outroFim] : [fim]).then(async (resultado) => {
        await descontar();
        if (comToque) liberarToques();
        return resultado;
      });
      return { dialogo, fechado };
    } catch (erro) {
      dialogo?.remove();
      await descontar();
      throw erro;
    }
  }

  private temDialogo(): boolean {
    return this.store.selectSnapshot(NAVEGACAO).modais > 0;
  }

  /**
   * Fetches dialogs, and what is loaded by them, before anybody asks for them: the first press opens them at once, also
   * without a connection. The screen itself comes first.
   */
  async preparar(...partes: (() => Promise<unknown>)[]): Promise<void> {
    await firstValueFrom(timer(PAUSA_PREPARO));
    await Promise.allSettled([this.carregarControladores(), ...partes.map((uma) => uma())]);
  }

  private async carregarParaAbrir(
    componente: Type<unknown> | CarregarModal,
  ): Promise<[Controladores, Type<unknown>]> {
    try {
      return await Promise.all([
        this.carregarControladores(),
        ehComponente(componente) ? componente : componente(),
      ]);
    } catch (erro) {
      void this.explicarNaoCarregou(NAO_CARREGOU).catch(() => undefined);
      throw erro;
    }
  }

  private carregarControladores(): Promise<Controladores> {
    this.controladores ??= import('./controladores').then(
      ({ Controladores }) => this.injector.get(Controladores),
      (erro) => {
        this.controladores = undefined;
        throw erro;
      },
    );
    return this.controladores;
  }
}

/** A function that loads one is an arrow function, which has no prototype. */
const ehComponente = (componente: Type<unknown> | CarregarModal): componente is Type<unknown> =>
  !!componente.prototype;

/** The bar with the screen's main action, above which a toast stands. */
function rodapeNaTela(): HTMLElement | undefined {
  const rodapes = [...document.querySelectorAll('ion-footer')];
  return rodapes.findLast((rodape) => rodape.checkVisibility());
}

function mensagemDoErro(erro: unknown): string {
  const mensagem = (erro as { message?: unknown } | null)?.message;
  return typeof mensagem === 'string' ? mensagem : '';
}
