import { Injectable, inject } from '@angular/core';
import { Selector, State, type NgxsOnInit, type StateContext } from '@ngxs/store';
import { AMBIENTE } from '../tokens';

export interface Dispositivo {
  /** The app's package; null in a browser. */
  pacote: string | null;
  modelo: string;
  modeloVersao: string;
  plataforma: 'android' | 'ios' | 'web';
  uuid: string;
  /** The installed app version. */
  versao: string;
  idioma: string;
}

export interface DeviceStateModel {
  device?: Dispositivo;
}

const DESCONHECIDO: Partial<Dispositivo> = {};

/** The device, read once at start. */
@State<DeviceStateModel>({ name: 'DeviceState', defaults: {} })
@Injectable()
export class DeviceState implements NgxsOnInit {
  private readonly ambiente = inject(AMBIENTE);

  /** Empty until the device has been read, and when it cannot be. */
  @Selector()
  static device({ device }: DeviceStateModel): Partial<Dispositivo> {
    return device ?? DESCONHECIDO;
  }

  ngxsOnInit(ctx: StateContext<DeviceStateModel>): void {
    this.ler().then(
      (device) => ctx.patchState({ device }),
      (erro) => console.error('DeviceState', erro),
    );
  }

  private async ler(): Promise<Dispositivo> {
    const [{ App }, { Device }] = await Promise.all([
      import('@capacitor/app'),
      import('@capacitor/device'),
    ]);
    // A browser has no app information.
    const app = await App.getInfo().catch(() => null);
    const { identifier } = await Device.getId();
    const { model, osVersion, platform } = await Device.getInfo();
    const { value: idioma } = await Device.getLanguageCode();
    return {
      pacote: app?.id || null,
      modelo: model,
      modeloVersao: osVersion,
      plataforma: platform,
      uuid: identifier,
      versao: app?.version || this.ambiente.app.versao,
      idioma,
    };
  }
}
