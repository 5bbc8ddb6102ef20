/*
 * Keeps the paper width, the paired printers and the connected one, and carries out the printer
 * actions through the Impressora service. Actions started by hand run inside a loading wrapper,
 * change the state only after the device has answered, and store their choice for the next start.
 * HabilitarModulo brings that choice back and hands over to VerificarDispositivos, which refreshes
 * list and connection without a dialog. Imprimir reports its outcome on the action object instead
 * of in the state.
 */
import { inject, Injectable } from '@angular/core';
import { Action, Selector, State, type StateContext } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import {
  ConectarDispositivo,
  ConsultarDispositivos,
  DesconectarDispositivo,
  HabilitarModulo,
  Imprimir,
  SalvarLarguraPapel,
  VerificarDispositivos,
} from './impressora.actions';
import { ImpressaoSemResposta, Impressora } from './impressora.service';
import type { DispositivoImpressora } from './plugin-impressora';

/**
 * The state starts with paper 58, an empty list and no connection; papel has to allow null because
 * SalvarLarguraPapel may carry it.
 */
export interface ConfigImpressora {
  /** Width in millimetres. */
  papel: number | null;
  tiposPapel: Opcao<number>[];
  conectado: DispositivoImpressora | null;
  dispositivos: DispositivoImpressora[];
}

type Ctx = StateContext<ConfigImpressora>;

/** The receipt printer of this phone. Registered by those who need it, not at start. */
@State<ConfigImpressora>({
  name: 'ImpressoraState',
  defaults: {
    papel: 58,
    tiposPapel: [
      { valor: 58, label: 'Papel 58mm' },
      { valor: 80, label: 'Papel 80mm' },
    ],
    conectado: null,
    dispositivos: [],
  },
})
@Injectable()
export class ImpressoraState {
  private readonly impressora = inject(Impressora);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();
  /** A ticket does not wait for somebody who looks at the settings. */
  private readonly imprimindo = comLoading();

  @Selector()
  static conectado({ conectado }: ConfigImpressora): DispositivoImpressora | null {
    return conectado;
  }

  @Selector()
  static dispositivos({ dispositivos }: ConfigImpressora): DispositivoImpressora[] {
    return dispositivos;
  }

  @Selector()
  static papel({ papel }: ConfigImpressora): number | null {
    return papel;
  }

  @Selector()
  static tiposPapel({ tiposPapel }: ConfigImpressora): Opcao<number>[] {
    return tiposPapel;
  }

  @Action(HabilitarModulo)
  async habilitarModulo(ctx: Ctx): Promise<void> {
    const papel = await this.impressora.obterLarguraPapel();
    // Without a stored width the default of 58 stays.
    if (papel) ctx.patchState({ papel });

    const guardado = await this.impressora.obterDispositivo();
    if (guardado) {
      // A rejected attempt is only logged. Whether to alert is decided by asking what is connected
      // afterwards, so an error alone does not bother the user when a printer is connected after
      // all.
      await this.impressora
        .conectarDispositivo(guardado)
        .catch((erro) => console.warn('ImpressoraState', erro));
      if (!(await this.impressora.consultarDispositivoConectado())) {
        await this.modais.alerta(
          `Não foi possível se conectar automáticamente a Impressora Bluetooth '${guardado.nome}'!`,
        );
      }
    }
    // Also runs when no printer is remembered, so the list gets filled either way; the action ends
    // only when this nested one has.
    await firstValueFrom(ctx.dispatch(new VerificarDispositivos(true)));
  }

  @Action(VerificarDispositivos)
  async verificarDispositivos(ctx: Ctx, { reconectar }: VerificarDispositivos): Promise<void> {
    try {
      const dispositivos = await this.impressora.consultarDispositivos();
      if (reconectar) await this.impressora.reconectarAutomaticamente();
      const conectado = await this.impressora.consultarDispositivoConectado();
      // List and connection are written together at the end. If one of the calls above rejects,
      // both keep their former values and only a warning is logged.
      ctx.patchState({ dispositivos, conectado });
    } catch (erro) {
      console.warn('ImpressoraState', erro);
    }
  }

  @Action(ConsultarDispositivos)
  async consultarDispositivos(ctx: Ctx): Promise<void> {
    await this.comLoading('Consultando dispositivos...', async () => {
      // The query is awaited before patchState runs, so a failed one leaves the old list on
      // display.
      ctx.patchState({ dispositivos: await this.impressora.consultarDispositivos() });
    });
  }

  @Action(ConectarDispositivo)
  async conectarDispositivo(ctx: Ctx, { dispositivo }: ConectarDispositivo): Promise<void> {
    await this.comLoading('Conectando dispositivo...', async () => {
      // Has to come first: when it rejects, neither state nor storage is touched, and the printer
      // remembered before stays.
      await this.impressora.conectarDispositivo(dispositivo);
      // The state takes what the device reports as connected, while the storage takes the printer
      // that was chosen.
      ctx.patchState({ conectado: await this.impressora.consultarDispositivoConectado() });
      await this.impressora.salvarDispositivo(dispositivo);
    });
  }

  @Action(DesconectarDispositivo)
  async desconectarDispositivo(ctx: Ctx): Promise<void> {
    await this.comLoading('Desconectando dispositivo...', async () => {
      // A refusal ends the callback here, so the printer stays connected in the state and
      // remembered in the storage.
      await this.impressora.desconectarDispositivo();
      ctx.patchState({ conectado: null });
      await this.impressora.salvarDispositivo(null);
    });
  }

  @Action(SalvarLarguraPapel)
  async salvarLarguraPapel(ctx: Ctx, { largura }: SalvarLarguraPapel): Promise<void> {
    await this.impressora.salvarLarguraPapel(largura);
    ctx.patchState({ papel: largura });
  }

  @Action(Imprimir)
  async imprimir(ctx: Ctx, acao: Imprimir): Promise<void> {
    // Read once, so that the width set on the printer and the width given with the document are
    // the same even if the setting changes in between.
    const { papel } = ctx.getState();
    await this.imprimindo(
      'Imprimindo...',
      async () => {
        await this.impressora.setarLarguraPapel(papel);
        await this.impressora.imprimir(acao.documento, papel);
        // Reached only when both calls succeeded; the dispatcher reads it from the action it
        // created.
        acao.imprimiu = true;
      },
      {
        aoFalhar: (erro) => {
          // No answer after the document counts as printed, although the error is still shown. Any
          // other failure, such as a refusal or silence while the width is being set, gives false.
          acao.imprimiu = erro instanceof ImpressaoSemResposta;
          this.modais.mostrarErro(erro);
        },
      },
    );
  }
}
