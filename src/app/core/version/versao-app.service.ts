/*
 * Reads the records of the installed and the current version, judges from them whether a web page
 * is outdated, and passes the phone app's updates on to the native plugin. The two record streams
 * are built on first use and then shared by whoever asks. The deploy methods don't call one
 * another, so their caller sets the order; without the plugin they answer with null, 0, false or a
 * finished download, or do nothing.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  firstValueFrom,
  map,
  Observable,
  of,
  shareReplay,
  startWith,
  switchMap,
  throttleTime,
} from 'rxjs';
import { InternetState } from '../device/internet.state';
import { LocalStorage } from '../device/local-storage';
import { ModaisService } from '../dialogs/modais.service';
import { timestampToDate } from '../format/timestamps';
import { AMBIENTE, I18N, OBTER_DOC_FN } from '../tokens';
import {
  ATUALIZACAO_NATIVA,
  type AtualizacaoDisponivel,
  type PacoteWeb,
} from './atualizacao-nativa';
import type { Plataforma, VersaoAplicativo } from './versao-aplicativo.model';
import { deveAtualizar, sistemaDoNavegador, type Sistema } from './versao.rules';

const CHAVE_VERSAO_ANTERIOR = 'versaoAnterior';

/** Which version runs, whether a newer one is on offer, and how the app gets it. */
@Injectable({ providedIn: 'root' })
export class VersaoAppService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly i18n = inject(I18N);
  private readonly injector = inject(Injector);
  private readonly localStorage = inject(LocalStorage);
  private readonly modais = inject(ModaisService);
  private readonly store = inject(Store);
  /** The phone app's update of the page's files. */
  private readonly nativa = inject(ATUALIZACAO_NATIVA);

  readonly sistema = this.obterVersaoSistema();

  private versaoInstalada$?: Observable<VersaoAplicativo | null>;
  private versaoAtual$?: Observable<VersaoAplicativo | null>;

  /**
   * In a browser on an Android phone, plataforma is 'android' but executando is 'web': the first
   * picks the key in atual, the second decides whether a reload makes sense.
   */
  obterVersaoSistema(): Sistema & { executando: Plataforma } {
    const sistema = sistemaDoNavegador(navigator.userAgent);
    return { ...sistema, executando: Capacitor.isNativePlatform() ? sistema.plataforma : 'web' };
  }

  get obterDocFn() {
    return this.injector.get(OBTER_DOC_FN);
  }

  obterVersaoInstalada(): Observable<VersaoAplicativo | null> {
    // One stream for the life of the service: later callers get its last value at once instead of
    // opening another read.
    return (this.versaoInstalada$ ??= this.obterVersao(this.ambiente.app.versao));
  }

  obterVersaoAtual(): Observable<VersaoAplicativo | null> {
    return (this.versaoAtual$ ??= this.obterVersao('atual'));
  }

  obterVersoes(): Observable<{
    instalada: VersaoAplicativo | null;
    atual: VersaoAplicativo | null;
  }> {
    // Emits nothing until both records have answered, then again whenever either changes; null
    // counts as an answer.
    return combineLatest([this.obterVersaoInstalada(), this.obterVersaoAtual()]).pipe(
      map(([instalada, atual]) => ({ instalada, atual })),
    );
  }

  sugerirAtualizacao(versao: VersaoAplicativo): boolean {
    const validade = timestampToDate(versao.validade);
    return deveAtualizar(versao, this.sistema.plataforma, validade, this.i18n.obterHorarioAtual());
  }

  /** Loads an outdated web build anew, once a version; when the old one is still there, the user has to do it. */
  async verificarSugerirAtualizacao(): Promise<void> {
    // Takes the first answer only, so a record that changes later is not judged until the next
    // call.
    const instalada = await firstValueFrom(this.obterVersaoInstalada());
    if (!instalada) {
      return;
    }
    console.log('Versão instalada: ', instalada.versao);
    if (this.sistema.executando !== 'web' || !this.sugerirAtualizacao(instalada)) {
      return;
    }
    // The stored version equals the running one: a reload was already tried for it and brought the
    // same build back.
    if ((await this.localStorage.get(CHAVE_VERSAO_ANTERIOR)) === instalada.versao) {
      await this.modais.alerta(
        "Precione as teclas 'Ctrl + Shift + F5' para atualizar e utilizar a nova versão disponível do aplicativo!",
      );
      return;
    }
    // Has to be stored before the reload; otherwise each load would find no trace of the last one
    // and reload again without end.
    await this.localStorage.set(CHAVE_VERSAO_ANTERIOR, instalada.versao);
    // A worker left registered could serve the old files from its cache again. Browsers without
    // service workers give an empty list.
    const registros = (await navigator.serviceWorker?.getRegistrations()) ?? [];
    await Promise.all(registros.map((registro) => registro.unregister()));
    this.abrirPagina();
  }

  async deployCheckForUpdate(): Promise<AtualizacaoDisponivel | null> {
    return this.nativa?.verificar() ?? null;
  }

  async deployVersoesArmazenadas(): Promise<number> {
    return (await this.nativa?.obterVersoes())?.versoes.length ?? 0;
  }

  async deployDeleteOldOrBrokeVersions(): Promise<PacoteWeb | null> {
    if (!this.nativa) {
      return null;
    }
    // Asked first, because the comparison below needs to know which package to spare.
    const atual = await this.nativa.obterVersaoAtual();
    const { versoes } = await this.nativa.obterVersoes();
    console.log('Versão atual!', atual);
    console.log('Quantidade de versões armazenadas: ', versoes.length);
    // With no known current package nothing is deleted, since every id would differ from undefined
    // and all packages would go.
    for (const versao of atual ? versoes : []) {
      if (versao.versionId !== atual?.versionId) {
        console.log('Excluindo versão antiga ou quebrada! ', versao.versionId);
        // One that can't be deleted is skipped, and the loop goes on with the next.
        await this.nativa.excluirVersao(versao).catch(() => null);
      }
    }
    return atual;
  }

  /** The percentage that has arrived; ends with the download. */
  deployDownloadUpdate(): Observable<number> {
    const { nativa } = this;
    if (!nativa) {
      return of(100);
    }
    // Each subscription starts a download of its own. The throttle lets a value through and drops
    // those of the next 300 ms, so 100 may not arrive: the end shows by completion. The 0 is put
    // in front after the throttle and doesn't hold back the first real value.
    return new Observable<number>((saida) => {
      const ouvinte = nativa.addListener('progresso', ({ percentual }) => saida.next(percentual));
      // The download waits for the listener, so that no early progress is missed; if either fails,
      // the stream ends with that error.
      ouvinte
        .then(() => nativa.baixar())
        .then(
          () => saida.complete(),
          (erro) => saida.error(erro),
        );
      // Runs on completion, error and unsubscribing alike. It takes the listener away but doesn't
      // stop a download under way.
      return () => ouvinte.then((aberto) => aberto.remove()).catch(() => null);
    }).pipe(throttleTime(300), startWith(0));
  }

  async deployExtractUpdate(): Promise<boolean> {
    return (await this.nativa?.extrair())?.sucesso ?? false;
  }

  async deployReload(): Promise<void> {
    if (!this.nativa) {
      return;
    }
    // The clock starts before the import, so loading and showing the splash screen count towards
    // the 700 ms instead of adding to them.
    const espera = new Promise((resolve) => setTimeout(resolve, 700));
    const { SplashScreen } = await import('@capacitor/splash-screen');
    await SplashScreen.show({ autoHide: false });
    await espera;
    this.abrirPagina('/');
  }

  /** Loads the page anew, or another one. */
  protected abrirPagina(endereco?: string): void {
    if (endereco) {
      location.assign(endereco);
    } else {
      location.reload();
    }
  }

  /** Online only the server's word counts; offline the last known one does. */
  private obterVersao(nome: string): Observable<VersaoAplicativo | null> {
    // When the connection changes, switchMap drops the old read and opens another with the
    // opposite last argument. The stream stays subscribed after its last reader has left.
    return this.store.select(InternetState.online).pipe(
      switchMap((online) =>
        this.obterDocFn<VersaoAplicativo>(`/versoesAplicativo/${nome}`, !online),
      ),
      shareReplay(1),
    );
  }
}
