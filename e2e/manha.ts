import { TIMEZONES } from '../src/app/core/time/zones';

/** Where it is early morning now: the whole day lies ahead, whenever a journey runs. */
export const FUSO = Object.keys(TIMEZONES).find((timeZone) => {
  const hora = new Date().toLocaleTimeString('sv', { timeZone }).slice(0, 2);
  return ['05', '06', '07'].includes(hora);
})!;

/** "yyyy-MM-dd" */
export const HOJE = new Date().toLocaleDateString('sv', { timeZone: FUSO });
