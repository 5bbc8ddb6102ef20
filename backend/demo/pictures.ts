/** The demo's pictures, drawn here: small, sharp at any size, and nobody else's. */

export interface Colours {
  primary: string;
  secondary: string;
}

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}">${content}</svg>`;

/** What each kind of business shows, within a square of 100 by 100. */
const EMBLEMS = {
  barbearia: `
    <clipPath id="p"><rect x="38" y="22" width="24" height="56" /></clipPath>
    <rect x="38" y="22" width="24" height="56" fill="#fff" />
    <g clip-path="url(#p)" stroke-width="7">
      <path d="M30 44 70 20M30 72 70 48M30 100 70 76" stroke="#c22f2f" />
      <path d="M30 58 70 34M30 86 70 62" stroke="#3451b2" />
    </g>
    <path d="M34 22h32v-4a6 6 0 0 0-6-6H40a6 6 0 0 0-6 6zM34 78h32v4a6 6 0 0 1-6 6H40a6 6 0 0 1-6-6z" fill="#fff" />`,
  clinica: `
    <path d="M50 84C20 64 14 48 18 35c4-14 22-17 32-3 10-14 28-11 32 3 4 13-2 29-32 49z" fill="#fff" />
    <path d="M24 52h16l6-14 9 26 6-12h15" fill="none" stroke="currentColor" stroke-width="4.5" stroke-linejoin="round" stroke-linecap="round" />`,
  petshop: `
    <g fill="#fff">
      <ellipse cx="26" cy="46" rx="8" ry="11" transform="rotate(-22 26 46)" />
      <ellipse cx="41" cy="29" rx="8.5" ry="12" transform="rotate(-6 41 29)" />
      <ellipse cx="59" cy="29" rx="8.5" ry="12" transform="rotate(6 59 29)" />
      <ellipse cx="74" cy="46" rx="8" ry="11" transform="rotate(22 74 46)" />
      <path d="M50 48c11 0 23 15 23 25 0 8-7 11-13 9-7-3-13-3-20 0-6 2-13-1-13-9 0-10 12-25 23-25z" />
    </g>`,
  restaurante: `
    <path d="M18 52h64c0 17-13 29-32 29S18 69 18 52z" fill="#fff" />
    <path d="M36 42c-5-7 5-11 0-19M50 42c-5-7 5-11 0-19M64 42c-5-7 5-11 0-19" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" />`,
};

export type Emblem = keyof typeof EMBLEMS;

export function icon(emblem: Emblem, { primary }: Colours): string {
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="${primary}" /><g color="${primary}">${EMBLEMS[emblem]}</g>`,
  );
}

export function logo(emblem: Emblem, { primary, secondary }: Colours): string {
  return svg(
    100,
    100,
    `<circle cx="50" cy="50" r="49" fill="${primary}" /><circle cx="50" cy="50" r="45" fill="none" stroke="${secondary}" stroke-width="2" />` +
      `<g color="${primary}" transform="translate(15 15) scale(.7)">${EMBLEMS[emblem]}</g>`,
  );
}

export function wallpaper(emblem: Emblem, { primary, secondary }: Colours): string {
  const marks = [
    [60, 40, 1.6, -12],
    [560, 10, 2.6, 14],
    [330, 230, 1.9, 8],
    [20, 330, 2.4, 16],
    [610, 350, 1.7, -10],
  ].map(
    ([x, y, size, turn]) =>
      `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size})">${EMBLEMS[emblem]}</g>`,
  );
  return svg(
    800,
    520,
    `<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${primary}" /><stop offset="1" stop-color="${secondary}" /></linearGradient>` +
      `<rect width="800" height="520" fill="url(#g)" /><g opacity=".09" color="${primary}">${marks.join('')}</g>`,
  );
}

const SKINS = ['#f0c8a8', '#c98d62', '#8d5a3b', '#e6b08a', '#6f4630'];
const HAIRS = ['#2b211c', '#5b3a26', '#8a5a2b', '#1c1c22', '#b7b3ad'];
const GROUNDS = ['#dbe4ff', '#d3f0ea', '#fde6cf', '#f6dbe6', '#e6e2f8', '#e0efd5'];

/** A face for each number; `long` is the hair. */
export function portrait(number: number, long: boolean): string {
  const of = (list: string[], step: number) => list[(number * step) % list.length];
  const hair = of(HAIRS, 3);
  const back = long
    ? `<path d="M28 44c0-30 44-30 44 0v26H28z" fill="${hair}" />`
    : `<path d="M30 44c0-26 40-26 40 0z" fill="${hair}" />`;
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="${of(GROUNDS, 1)}" />${back}` +
      `<path d="M14 100c2-22 18-28 36-28s34 6 36 28z" fill="${of(['#3451b2', '#0b7a75', '#b45d00', '#5b6676'], 1)}" />` +
      `<g fill="${of(SKINS, 2)}"><rect x="43" y="58" width="14" height="19" rx="7" /><ellipse cx="50" cy="46" rx="16" ry="19" /></g>` +
      `<path d="M33 42c2-16 32-16 34 0-8-1-14-4-18-9-3 5-9 8-16 9z" fill="${hair}" />` +
      `<path d="M44 54c3 4 9 4 12 0" fill="none" stroke="#00000066" stroke-width="2" stroke-linecap="round" />`,
  );
}

/** What a clinic keeps of a back; the higher the number, the more it leans. */
export function spine(lean: number): string {
  const bones = Array.from({ length: 14 }, (_, i) => {
    const x = 50 + lean * Math.sin(i / 2.4);
    const width = 9 + i * 0.7;
    return `<rect x="${(x - width / 2).toFixed(1)}" y="${8 + i * 6}" width="${width}" height="4.4" rx="1.6" />`;
  });
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="#16202b" /><path d="M50 0v100" stroke="#4d6377" stroke-dasharray="2 3" />` +
      `<g fill="#dfe8ee" opacity=".9">${bones.join('')}</g>`,
  );
}

/** The establishment's colours as the theme's own variables. */
export function theme({ primary, secondary }: Colours): string {
  const family = (name: string, colour: string) => {
    const parts = [1, 3, 5].map((start) => parseInt(colour.slice(start, start + 2), 16));
    const towards = (target: number, share: number) =>
      `#${parts
        .map((part) => Math.round(part + (target - part) * share))
        .map((part) => part.toString(16).padStart(2, '0'))
        .join('')}`;
    const variable = `--ion-color-${name}`;
    return (
      `${variable}:${colour};${variable}-rgb:${parts.join(',')};` +
      `${variable}-contrast:#ffffff;${variable}-contrast-rgb:255,255,255;` +
      `${variable}-shade:${towards(0, 0.12)};${variable}-tint:${towards(255, 0.1)};`
    );
  };
  return `:root{${family('primary', primary)}${family('secondary', secondary)}}`;
}

/** What a bank's app shows after a payment. */
export const proof = (amount: string, day: string): string =>
  svg(
    180,
    260,
    '<rect width="180" height="260" rx="10" fill="#f4f7f6" /><circle cx="90" cy="46" r="22" fill="#1d8a6a" />' +
      '<path d="m80 46 7 8 14-15" fill="none" stroke="#fff" stroke-width="4" />' +
      '<g font-family="sans-serif" text-anchor="middle" fill="#20242b"><text x="90" y="94" font-size="12">Pix enviado</text>' +
      `<text x="90" y="122" font-size="20" font-weight="700">R$ ${amount}</text><text x="90" y="146" font-size="11">${day}</text></g>` +
      '<path d="M24 172h132M24 196h90M24 220h110" stroke="#c9d2cf" stroke-width="6" />',
  );
