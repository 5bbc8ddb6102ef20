import type { Localizacao } from '../../core/location/endereco.model';

const GRAUS = String.raw`(-?\d{1,3}(?:[.,]\d+)?)`;
/** A comma between digits is a decimal one: two numbers need more than that between them. */
const COORDENADAS = new RegExp(String.raw`^${GRAUS}(?:\s*;\s*|,?\s+|,(?=-))${GRAUS}$`);

/** Latitude and longitude in degrees, as maps show them to be copied; null for anything else. */
export function lerCoordenadas(texto: string): Localizacao | null {
  const graus = COORDENADAS.exec(texto.trim())?.slice(1);
  if (!graus) return null;
  const [latitude, longitude] = graus.map((numero) => Number(numero.replace(',', '.')));
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? { latitude, longitude } : null;
}

export const escreverCoordenadas = (ponto: Localizacao | null): string =>
  ponto ? `${ponto.latitude}, ${ponto.longitude}` : '';
