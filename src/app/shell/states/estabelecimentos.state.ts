/*
 * Decides which establishment the app is bound to and which one it shows, and keeps the user's
 * position and city. On start it reads the city, the position and, unless the page fixes an
 * establishment, the pin from the device, then publishes them in one patch with carregou. Later
 * actions bind by package or domain, switch the shown establishment, or store a new pin and
 * restart, since a pin takes effect through the next start. Position and city go to the state
 * first and then to the device, so they survive a restart.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { Action, Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { LocalStorage } from '../../core/device/local-storage';
import { DesignCores } from '../../core/display/design-cores';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { SetarAuthConfig } from '../../core/identity/auth.actions';
import type { Localizacao } from '../../core/location/endereco.model';
import { I18N } from '../../core/tokens';
import type { Opcao } from '../../core/utils/opcao.model';
import { Geolocalizacao } from '../../media/maps/geolocalizacao.service';
import type { Grupo } from '../home/diretorio.rules';
import { recarregarApp } from '../recarregar-app';
import {
  obterEstabelecimentoApp,
  obterEstabelecimentoFixo,
  obterProjetoLogin,
} from '../tenant/host-page';
import {
  BuscarEstabelecimentoDominio,
  ConsultarLocalizacaoUsuario,
  SetarCidadeAtual,
  SetarCidadeLocalizacao,
  SetarDataSolicitacaoPermissaoLocalizacao,
  SetarEstabelecimentoAtual,
  SetarEstabelecimentoFilial,
  SetarEstabelecimentoPacote,
  SetarEstabelecimentoTarvo,
  SetarGrupoItens,
} from './estabelecimentos.actions';

export interface LocalizacaoUsuario {
  /** When the position was taken, or when the user was asked for it. */
  data: Date;
  /**
   * Null when the user was asked but no position has been read; such an entry counts as expired
   * whatever its date.
   */
  coords: Localizacao | null;
  /** The nearest city. */
  cidade?: Opcao<string>;
}

export interface EstabelecimentosStateModel {
  /** True once what the device keeps has been read. */
  carregou: boolean;
  /** The establishment that the running app belongs to. */
  estabelecimentoAplicativo: string | null;
  /** The establishment whose pages are shown. */
  estabelecimento: string | null;
  /** The user, a member of its staff, pinned the open app to the establishment. */
  tarvo: boolean;
  /**
   * The user's own choice. The selector of the same name falls back to the nearest city when this
   * is empty.
   */
  cidadeSelecionada: Opcao<string> | null;
  /**
   * Empty until the user has been asked or a position has been read.
   */
  localizacao?: LocalizacaoUsuario | null;
  visualizarGrupoItens?: Grupo | null;
}

type Contexto = StateContext<EstabelecimentosStateModel>;

/**
 * Devices already hold values under these keys; after a renaming, pins, cities and positions kept
 * so far would no longer be found.
 */
const CHAVE_FIXADO = 'ESTABELECIMENTO_TARVO';
const CHAVE_CIDADE = 'CIDADE_TARVO';
const CHAVE_LOCALIZACAO = 'LOCALIZACAO_TARVO';

const MINUTO = 60_000;
/**
 * Past this age the device is asked again. The network's position is fetched only past the longer
 * limit below, and only if the device gave none.
 */
const VALIDADE_POSICAO_APARELHO = 30 * MINUTO;
const VALIDADE_POSICAO_REDE = 3 * 24 * 60 * MINUTO;

/** Which establishment the app belongs to, which one is shown, and where the user is. */
@State<EstabelecimentosStateModel>({
  name: 'EstabelecimentosState',
  defaults: {
    carregou: false,
    estabelecimentoAplicativo: null,
    estabelecimento: null,
    tarvo: false,
    cidadeSelecionada: null,
  },
})
@Injectable()
export class EstabelecimentosState implements NgxsOnInit {
  /**
   * Kept so that Geolocalizacao is resolved when a position is really needed, not when the state
   * is created.
   */
  private readonly injector = inject(Injector);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly designCores = inject(DesignCores);
  private readonly i18n = inject(I18N);
  private readonly localStorage = inject(LocalStorage);

  /** What this start has found pinned. */
  private fixado: string | null = null;

  @Selector()
  static carregou({ carregou }: EstabelecimentosStateModel): boolean {
    return carregou;
  }

  @Selector()
  static estabelecimentoAplicativo(estado: EstabelecimentosStateModel): string | null {
    return estado.estabelecimentoAplicativo;
  }

  @Selector()
  static estabelecimento({ estabelecimento }: EstabelecimentosStateModel): string | null {
    return estabelecimento;
  }

  @Selector()
  static estabelecimentoTarvo({ tarvo }: EstabelecimentosStateModel): boolean {
    return tarvo;
  }

  @Selector()
  static dataLocalizacao({ localizacao }: EstabelecimentosStateModel): Date | null {
    return localizacao?.data ?? null;
  }

  @Selector()
  static localicacao({ localizacao }: EstabelecimentosStateModel): Localizacao | null {
    return localizacao?.coords ?? null;
  }

  @Selector()
  static visualizarGrupoItens(estado: EstabelecimentosStateModel): Grupo | null {
    return estado.visualizarGrupoItens ?? null;
  }

  @Selector()
  static cidadeLocalizacao({ localizacao }: EstabelecimentosStateModel): Opcao<string> | null {
    return localizacao?.cidade ?? null;
  }

  @Selector()
  static cidadeSelecionada(estado: EstabelecimentosStateModel): Opcao<string> | null {
    // A chosen option without a valor counts as no choice, so the nearest city is returned
    // instead.
    const { cidadeSelecionada, localizacao } = estado;
    return cidadeSelecionada?.valor ? cidadeSelecionada : (localizacao?.cidade ?? null);
  }

  async ngxsOnInit(ctx: Contexto): Promise<void> {
    const fixo = obterEstabelecimentoFixo();
    // A fixed establishment skips reading the pin. The pinned flag then stays false even if the
    // device still holds one.
    const [cidadeSelecionada, localizacao, fixado] = await Promise.all([
      this.ler<Opcao<string>>(CHAVE_CIDADE),
      this.ler<LocalizacaoUsuario>(CHAVE_LOCALIZACAO),
      fixo ? null : this.ler<string>(CHAVE_FIXADO),
    ]);
    // Remembered apart from the state, because a package can bind the app to another id later.
    // setarEstabelecimentoTarvo uses it to recognise a pin that was already tried.
    this.fixado = fixado;
    const id = fixo ?? fixado;
    // One patch, so whoever waits for carregou also finds the establishment, city and position in
    // place. Without an id the last spread adds nothing and both establishments keep their null.
    ctx.patchState({
      carregou: true,
      tarvo: !!fixado,
      cidadeSelecionada,
      // The phone's store keeps texts only.
      localizacao: localizacao && { ...localizacao, data: new Date(localizacao.data) },
      ...(id && { estabelecimento: id, estabelecimentoAplicativo: id }),
    });
  }

  @Action(SetarEstabelecimentoAtual)
  setarEstabelecimentoAtual(ctx: Contexto, { payload }: SetarEstabelecimentoAtual): void {
    // In a bound app this does nothing; moving to a branch has its own action, which leaves out
    // this check.
    if (!ctx.getState().estabelecimentoAplicativo) this.mudarAtual(ctx, payload);
  }

  @Action(SetarEstabelecimentoFilial)
  setarEstabelecimentoFilial(ctx: Contexto, { payload }: SetarEstabelecimentoFilial): void {
    this.mudarAtual(ctx, payload);
  }

  @Action(BuscarEstabelecimentoDominio)
  async buscarEstabelecimentoDominio(
    ctx: Contexto,
    { payload }: BuscarEstabelecimentoDominio,
  ): Promise<void> {
    // A pin or the page's own establishment is in place before this runs and wins over the web
    // address. An unknown domain leaves the app unbound.
    if (ctx.getState().estabelecimentoAplicativo) return;
    const encontrado = await this.estabelecimentos.obterEstabelecimentoDominio(payload);
    if (encontrado?.id) this.vincular(ctx, encontrado.id);
  }

  @Action(SetarEstabelecimentoPacote)
  async setarEstabelecimentoPacote(
    ctx: Contexto,
    { payload }: SetarEstabelecimentoPacote,
  ): Promise<void> {
    // Unlike the domain, a package does not check for an existing binding: a pin clinica gives way
    // to the package salao. A package without an id still brings its colours and sign-in project,
    // and leaves the binding alone.
    const app = obterEstabelecimentoApp(payload);
    if (!app) return;
    this.designCores.carregarDesignCores(app.coresDesign);
    if (app.id) this.vincular(ctx, app.id);

    const projeto = obterProjetoLogin(app.projeto);
    // Awaited, so whoever waits for this action can count on the sign-in project being set.
    if (projeto) await firstValueFrom(ctx.dispatch(new SetarAuthConfig(projeto)));
  }

  @Action(SetarEstabelecimentoTarvo)
  async setarEstabelecimentoTarvo(
    ctx: Contexto,
    { payload, endereco }: SetarEstabelecimentoTarvo,
  ): Promise<void> {
    // Both sides are reduced to null when empty, so releasing an app that is bound to nothing does
    // not restart it. The check after this one concerns only setting a pin; null passes it, so a
    // pin can still be removed.
    if ((payload || null) === (ctx.getState().estabelecimentoAplicativo || null)) return;
    // The page or the installed app is stronger than a pin: each new start would only try it again, without an end.
    if (payload && (obterEstabelecimentoFixo() || payload === this.fixado)) return;
    // Must be written before the restart, because the new start learns of the pin from the device.
    // The running state is left as it is.
    await this.localStorage.set(CHAVE_FIXADO, payload || null);
    await this.recarregar(endereco);
  }

  @Action(SetarDataSolicitacaoPermissaoLocalizacao)
  async setarDataSolicitacaoPermissaoLocalizacao(ctx: Contexto): Promise<void> {
    // An existing entry already has a date and perhaps a position, which this must not overwrite.
    if (!ctx.getState().localizacao) {
      await this.salvarLocalizacao(ctx, { data: this.i18n.obterHorarioAtual(), coords: null });
    }
  }

  /** The device's position when the app may read it; the network's stands in for one that is missing or days old. */
  @Action(ConsultarLocalizacaoUsuario)
  async consultarLocalizacaoUsuario(ctx: Contexto): Promise<void> {
    const guardada = ctx.getState().localizacao;
    // Reads the entry as it was before the lookup. At 31 minutes the shorter limit has passed and
    // the longer has not; at four days both have. Without coordinates both count as passed.
    const vencida = (validade: number) =>
      !guardada?.coords ||
      guardada.data.getTime() < this.i18n.obterHorarioAtual().getTime() - validade;
    if (!vencida(VALIDADE_POSICAO_APARELHO)) return;

    const geo = this.injector.get(Geolocalizacao);
    const coords =
      (await geo.obterLocalizacaoDispositivo()) ??
      (vencida(VALIDADE_POSICAO_REDE) ? await geo.obterLocalizacaoPorGeoIp() : null);
    // If nothing was found, the old position stays with its old date, so the next call tries
    // again. A new entry has no city until SetarCidadeLocalizacao brings one.
    if (coords) await this.salvarLocalizacao(ctx, { data: this.i18n.obterHorarioAtual(), coords });
  }

  @Action(SetarGrupoItens)
  setarGrupoItens(ctx: Contexto, { payload }: SetarGrupoItens): void {
    ctx.patchState({ visualizarGrupoItens: payload ?? null });
  }

  @Action(SetarCidadeLocalizacao)
  async setarCidadeLocalizacao(ctx: Contexto, { payload }: SetarCidadeLocalizacao): Promise<void> {
    const { localizacao } = ctx.getState();
    // Needs an entry to attach the city to. The spread keeps date and coordinates, so a new city
    // does not make an old position look fresh.
    if (localizacao && localizacao.cidade?.valor !== payload?.valor) {
      await this.salvarLocalizacao(ctx, { ...localizacao, cidade: payload });
    }
  }

  @Action(SetarCidadeAtual)
  async setarCidadeAtual(ctx: Contexto, { payload }: SetarCidadeAtual): Promise<void> {
    // Compares by valor, so choosing the same city again, or clearing when none is chosen, writes
    // nothing.
    if (ctx.getState().cidadeSelecionada?.valor === payload?.valor) return;
    ctx.patchState({ cidadeSelecionada: payload });
    await this.localStorage.set(CHAVE_CIDADE, payload);
  }

  private mudarAtual(ctx: Contexto, id: string | null): void {
    // An empty id becomes null, so that "none" has one form in the state.
    const estabelecimento = id || null;
    if (ctx.getState().estabelecimento !== estabelecimento) ctx.patchState({ estabelecimento });
  }

  private vincular(ctx: Contexto, id: string): void {
    // Leaves the pinned flag and the device store untouched: a binding by package or domain lasts
    // for this run.
    ctx.patchState({ estabelecimento: id, estabelecimentoAplicativo: id });
  }

  private async salvarLocalizacao(ctx: Contexto, localizacao: LocalizacaoUsuario): Promise<void> {
    // Replaces the whole entry; callers must pass along whatever should be kept.
    ctx.patchState({ localizacao });
    await this.localStorage.set(CHAVE_LOCALIZACAO, localizacao);
  }

  /** The app starts without what the device cannot give: the first screen waits for this. */
  private async ler<T>(chave: string): Promise<T | null> {
    // A failed read becomes null. If it were passed on, Promise.all in ngxsOnInit would reject and
    // carregou would stay false.
    return this.localStorage.get<T>(chave).catch((erro) => {
      console.error('EstabelecimentosState', chave, erro);
      return null;
    });
  }

  /**
   * Restarting goes through this method so that the spec can replace it on the prototype.
   */
  protected recarregar(endereco?: string): Promise<void> {
    return recarregarApp(endereco);
  }
}
