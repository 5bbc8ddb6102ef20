import { TZDate } from '@date-fns/tz';

/** The zones on offer, in this order, with their standard time in minutes behind UTC. */
export const TIMEZONES: Readonly<Record<string, number>> = {
  'Pacific/Nauru': -720,
  'Asia/Magadan': -660,
  'Australia/Sydney': -600,
  'Asia/Tokyo': -540,
  'Asia/Singapore': -480,
  'Asia/Tomsk': -420,
  'Asia/Thimphu': -360,
  'Asia/Samarkand': -300,
  'Europe/Saratov': -240,
  'Europe/Istanbul': -180,
  'Europe/Kiev': -120,
  'Europe/Rome': -60,
  'Europe/London': 0,
  'Atlantic/Madeira': 60,
  'America/Noronha': 120,
  'America/Sao_Paulo': 180,
  'America/Manaus': 240,
  'America/Rio_Branco': 300,
  'America/Chicago': 360,
  'America/Denver': 420,
  'America/Los_Angeles': 480,
  'America/Yakutat': 540,
  'America/Adak': 600,
  'Pacific/Samoa': 660,
};

export const TIMEZONE_PADRAO = 'America/Sao_Paulo';

/** Establishments chose this entry for its hour in the list, one behind UTC; the island itself keeps Lisbon's time. */
const REGRAS_PROPRIAS: Readonly<Record<string, string>> = { 'Atlantic/Madeira': 'Etc/GMT+1' };

/** The zone by whose rules, summer time included, the times of `zona` are read and shown. */
export const regrasDaZona = (zona: string): string => REGRAS_PROPRIAS[zona] ?? zona;

/** The same moment as a date whose getters give the reading of the zone's clock. */
export const naZona = (data: Date, zona: string): TZDate =>
  new TZDate(data.getTime(), regrasDaZona(zona));

/** Minutes behind UTC in the zone at that moment. */
export const minutosAtrasUtc = (data: Date, zona: string): number =>
  naZona(data, zona).getTimezoneOffset();

/** The device's own zone, or else the first on offer that has its present hour. */
export function zonaDoAparelho(agora = new Date()): string {
  const propria = Intl.DateTimeFormat().resolvedOptions().timeZone;
  if (Object.hasOwn(TIMEZONES, propria)) {
    return propria;
  }
  const minutos = agora.getTimezoneOffset();
  return Object.keys(TIMEZONES).find((zona) => TIMEZONES[zona] === minutos) ?? TIMEZONE_PADRAO;
}
