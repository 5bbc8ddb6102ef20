import { Injectable } from '@angular/core';
import type { Locale } from 'date-fns';
import type { Opcao } from '../utils/opcao.model';
import { PORTUGUES } from './portugues';
import { TIMEZONE_PADRAO, TIMEZONES, zonaDoAparelho } from './zones';

export type OpcaoPais = Opcao<string, { mascara?: string; placeholder?: string }>;

/** Clock, time zone, date language and phone country. Consumers receive it through the token `I18N`. */
@Injectable({ providedIn: 'root' })
export class I18n {
  OP_PAISES: OpcaoPais[] = [
    {
      valor: '+55',
      label: '+55',
      avatar: 'assets/bandeiras/brasil.svg',
      extras: { mascara: '(99) 99999-9999', placeholder: '(00) 00000-0000' },
    },
  ];
  OP_PAIS?: OpcaoPais;
  LOCALE: Locale | null = null;
  /** Server clock minus device clock, in milliseconds. */
  DIFERENCA_HORARIO = 0;
  /** The establishment's zone, in which dates are shown and read. */
  TIMEZONE = TIMEZONE_PADRAO;
  /** The device's zone. */
  TIMEZONE_BROWSER = TIMEZONE_PADRAO;
  readonly TIMEZONES = TIMEZONES;

  setarTimeZone(zona?: string | null): void {
    this.TIMEZONE_BROWSER = zonaDoAparelho();
    this.TIMEZONE = zona && Object.hasOwn(TIMEZONES, zona) ? zona : TIMEZONE_PADRAO;
  }

  obterOpcoesTimeZones(): Opcao<string>[] {
    return Object.entries(TIMEZONES).map(([valor, minutos]) => ({
      valor,
      label: rotuloGmt(-minutos / 60),
    }));
  }

  /** Every "now" of the app: the server's time. */
  obterHorarioAtual(): Date {
    const diferenca = Number.isFinite(this.DIFERENCA_HORARIO) ? this.DIFERENCA_HORARIO : 0;
    return new Date(Date.now() + diferenca);
  }

  async setarOpPais(): Promise<void> {
    this.OP_PAIS = this.OP_PAISES[0];
  }

  async setarIdiomaLocalizacao(): Promise<void> {
    this.LOCALE = PORTUGUES;
  }

  async setarDiferencaHorarioServidor(): Promise<void> {
    this.DIFERENCA_HORARIO = 0;
  }
}

function rotuloGmt(horas: number): string {
  if (horas === 0) {
    return 'GMT';
  }
  return `GMT${horas < 0 ? '-' : '+'}${String(Math.abs(horas)).padStart(2, '0')}:00`;
}
