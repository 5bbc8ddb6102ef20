/*
 * Fills the fields that I18n declares from the device and the server. Country and date language
 * both derive from one language code, read through the native plugin or from the browser. The
 * clock offset is measured with a timed request, stored, and read back at later starts, so the app
 * has a corrected clock before the server answers or when it doesn't.
 */
import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { LocalStorage } from '../device/local-storage';
import { OpcoesPaisesTelefone, PaisesTelefone } from '../enums/geral';
import { diferencaHorario } from './clock.rules';
import { I18n, type OpcaoPais } from './i18n';
import { PORTUGUES } from './portugues';

const CHAVE_DIFERENCA = 'DIFERENCA_HORARIO';

/** The app's regional settings: country and language follow the device, the clock follows the server. */
@Injectable({ providedIn: 'root' })
export class I18nAppService extends I18n {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly localStorage = inject(LocalStorage);

  override OP_PAISES: OpcaoPais[] = OpcoesPaisesTelefone;

  override async setarOpPais(): Promise<void> {
    // Only Italian selects Italy; "es-ES" gets the Spanish locale but still the Brazilian country.
    const pais = /^it/i.test(await codigoIdioma()) ? PaisesTelefone.Italia : PaisesTelefone.Brasil;
    this.OP_PAIS = this.OP_PAISES.find(({ valor }) => valor === pais);
  }

  /** The first screen waits for this, so the clock's last known offset is loaded here too. */
  override async setarIdiomaLocalizacao(): Promise<void> {
    const [locale] = await Promise.all([
      carregarLocale(await codigoIdioma()),
      this.carregarDiferenca(),
    ]);
    this.LOCALE = locale;
  }

  override async setarDiferencaHorarioServidor(): Promise<void> {
    // Loaded before asking, so a failed request leaves the last known offset in force.
    await this.carregarDiferenca();
    const enviado = Date.now();
    const resposta = await firstValueFrom(
      this.bancoDados.consultarApi<{ time: number; diff: number }>('/horario', { time: enviado }),
    ).catch(() => null);
    // Read straight after the answer, because recebido minus enviado counts as the round trip.
    const recebido = Date.now();
    if (typeof resposta?.time !== 'number') {
      return;
    }
    // For enviado 0, recebido 200, time and diff 60,100: volta is 59,900 of 120,000, parte rounds
    // to 100, and the offset is 60,000. An answer without diff gives NaN, which is neither applied
    // nor stored.
    const diferenca = diferencaHorario({ enviado, recebido, ...resposta });
    if (Number.isFinite(diferenca)) {
      this.DIFERENCA_HORARIO = diferenca;
      await this.localStorage.set(CHAVE_DIFERENCA, diferenca);
    }
  }

  private async carregarDiferenca(): Promise<void> {
    // A browser that keeps nothing must not stop the app.
    const guardada = await this.localStorage.get<number>(CHAVE_DIFERENCA).catch(() => null);
    // With nothing stored the offset is 0, which means the device clock as it is.
    this.DIFERENCA_HORARIO = guardada ?? 0;
  }
}

async function codigoIdioma(): Promise<string> {
  if (!Capacitor.isNativePlatform()) {
    return navigator.language || 'pt';
  }
  const { Device } = await import('@capacitor/device');
  return (await Device.getLanguageCode()).value || 'pt';
}

async function carregarLocale(idioma: string) {
  if (/^it/i.test(idioma)) {
    return (await import('date-fns/locale/it')).it;
  }
  if (/^es/i.test(idioma)) {
    return (await import('date-fns/locale/es')).es;
  }
  return PORTUGUES;
}
