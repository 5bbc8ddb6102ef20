/*
 * Follows the running version from the start of the app to its replacement. At the start it takes
 * the version from the environment, then watches the record of the installed version and, once
 * that has expired, raises a flag and disconnects the database. On request it looks for an update:
 * in the browser the service does the whole job, while on a phone atualizarArquivos cleans up,
 * checks, downloads, extracts and asks. What these steps find goes into the state, where the
 * selectors pick it up, and a failure on the way ends in a report.
 */
import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Action, Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { lastValueFrom, tap } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ReportarOcorrencia } from '../../core/errors/reportar-erros.actions';
import { timestampToDate } from '../../core/format/timestamps';
import { AMBIENTE, I18N } from '../../core/tokens';
import type { VersaoAplicativo } from '../../core/version/versao-aplicativo.model';
import { VersaoAppService } from '../../core/version/versao-app.service';
import { VerificarSugerirAtualizacao } from './versao-aplicativo.actions';

export interface VersaoAplicativoStateModel {
  /** The running version: of the app, or of the page's files that have replaced the app's own. */
  versaoInstalada?: string;
  /** What the last check was offered. */
  versaoDisponivel?: string | null;
  /** Null while nothing is being downloaded. */
  percentualAtualizacao?: number | null;
  deviceId?: string;
  /** The installed version has expired. Only another start lifts it. */
  bloquearAlteracoes: boolean;
}

type Contexto = StateContext<VersaoAplicativoStateModel>;

/** Which version runs, whether it may still write, and how far its successor has come. */
@State<VersaoAplicativoStateModel>({
  name: 'VersaoAplicativoState',
  defaults: { bloquearAlteracoes: false },
})
@Injectable()
export class VersaoAplicativoState implements NgxsOnInit {
  private readonly ambiente = inject(AMBIENTE);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly i18n = inject(I18N);
  private readonly modais = inject(ModaisService);
  private readonly versaoApp = inject(VersaoAppService);

  @Selector()
  static versaoInstalada(estado: VersaoAplicativoStateModel): string | undefined {
    return estado.versaoInstalada;
  }

  /** Empty while the running version is the newest one known. */
  @Selector()
  static versaoDisponivel(estado: VersaoAplicativoStateModel): string {
    const { versaoDisponivel, versaoInstalada } = estado;
    // With v1 running and v2 offered this gives 'v2'. With v2 both running and offered, or before
    // any check, it gives the empty string.
    return versaoDisponivel && versaoDisponivel !== versaoInstalada ? versaoDisponivel : '';
  }

  @Selector()
  static percentualAtualizacao(estado: VersaoAplicativoStateModel): number | null {
    return estado.percentualAtualizacao ?? null;
  }

  @Selector()
  static deviceId({ deviceId }: VersaoAplicativoStateModel): string | undefined {
    return deviceId;
  }

  @Selector()
  static bloquearAlteracoes({ bloquearAlteracoes }: VersaoAplicativoStateModel): boolean {
    return bloquearAlteracoes;
  }

  async ngxsOnInit(ctx: Contexto): Promise<void> {
    // Set before the await, so that the selector has a version at once. On a phone
    // atualizarArquivos may later replace it with the id of the downloaded files.
    ctx.patchState({ versaoInstalada: this.ambiente.app.versao });
    // The core's states, which reading needs, are registered right after this one.
    await null;
    // The check is repeated with each record that arrives, and not by a timer.
    this.versaoApp.obterVersaoInstalada().subscribe((versao) => this.conferirValidade(ctx, versao));
  }

  @Action(VerificarSugerirAtualizacao)
  async verificarSugerirAtualizacao(ctx: Contexto): Promise<void> {
    try {
      // The await belongs inside the try: if the promise were returned as it is, a rejection would
      // get past the catch.
      await (Capacitor.isNativePlatform()
        ? this.atualizarArquivos(ctx)
        : this.versaoApp.verificarSugerirAtualizacao());
    } catch (erro) {
      // A download that broke off would otherwise leave its last percentage in the state, as if it
      // were still going on.
      ctx.patchState({ percentualAtualizacao: null });
      const local = 'VersaoAplicativoState.verificarSugerirAtualizacao';
      ctx.dispatch(new ReportarOcorrencia({ local, erro }));
    }
  }

  private conferirValidade(ctx: Contexto, versao: VersaoAplicativo | null): void {
    // Without a record or without a date in it there is no limit, and the flag stays as it is.
    const validade = timestampToDate(versao?.validade);
    if (!validade) return;
    // The exact moment of expiry still counts as valid. A date here also proves that there is a
    // record, which the non-null mark below relies on.
    if (validade >= this.i18n.obterHorarioAtual()) {
      console.log(`Versão instalada ${versao!.versao} válida!`, validade);
    } else if (!ctx.getState().bloquearAlteracoes) {
      // Reached once at most: with the flag set, later records of an expired version do not
      // disconnect again.
      ctx.patchState({ bloquearAlteracoes: true });
      void this.bancoDados.desconectar(true);
    }
  }

  /** The phone app gets new files for its page without a new version from the app store. */
  private async atualizarArquivos(ctx: Contexto): Promise<void> {
    const { versaoApp } = this;
    // Imported on demand, as only the phone's branch needs it.
    const { Network } = await import('@capacitor/network');
    const { connected } = await Network.getStatus();
    // The clean-up also runs without a connection; only the check for an update depends on one.
    const atual = await versaoApp.deployDeleteOldOrBrokeVersions();
    if (atual) ctx.patchState({ versaoInstalada: atual.versionId });

    const oferta = connected ? await versaoApp.deployCheckForUpdate() : null;
    // Without an offer versaoDisponivel becomes undefined, which empties its selector, while a
    // deviceId from an earlier check is kept.
    ctx.patchState({
      versaoDisponivel: oferta?.snapshot,
      ...(oferta && { deviceId: oferta.deviceId }),
    });
    console.log('Atualização', atual, oferta);
    // Other builds stop here: the offer is in the state, but nothing is downloaded.
    if (!this.ambiente.production || !oferta?.available) return;

    // Waits until the download stream completes and passes each percentage on to the state. An
    // error in the stream rejects here and ends in the action's catch.
    await lastValueFrom(
      versaoApp
        .deployDownloadUpdate()
        .pipe(tap((percentualAtualizacao) => ctx.patchState({ percentualAtualizacao }))),
    );
    ctx.patchState({ percentualAtualizacao: null });
    // The throw goes to the action's catch, which reports it. Nobody is asked to apply files that
    // could not be extracted.
    if (!(await versaoApp.deployExtractUpdate())) {
      const { versao } = this.ambiente.app;
      throw new Error(`Não conseguiu atualizar da versão ${versao} p/ ${oferta.snapshot}`);
    }
    const agora = await this.modais.confirmacao(
      'Seu app foi atualizado, você deseja aplicar esta atualização agora?',
      'Atualização',
      ['Mais tarde', 'Agora'],
    );
    // Whoever declines goes on with the running version, and the question returns only through
    // another dispatch of the action.
    if (agora) await versaoApp.deployReload();
  }
}
