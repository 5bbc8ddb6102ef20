/** The demo's pictures, drawn here: small, sharp at any size, and nobody else's. */

export interface Colours {
  /**
   * Both colours must be written as # and six hex digits, since theme() cuts them at fixed
   * positions. A short form such as #fff would give NaN for its last part.
   */
  primary: string;
  secondary: string;
}

/**
 * The size is also the viewBox, so one unit of drawing is one pixel at natural size. The content
 * goes in as it is, without escaping, so callers must pass valid markup.
 */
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

/**
 * Follows the keys of EMBLEMS, so a new drawing there is at once a valid value here, and an
 * establishment's key has to be one of them.
 */
export type Emblem = keyof typeof EMBLEMS;

/**
 * Fills the square to its edges. The group's `color` is what `currentColor` inside an emblem
 * resolves to, so the line across the clinic's heart takes the primary colour.
 */
export function icon(emblem: Emblem, { primary }: Colours): string {
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="${primary}" /><g color="${primary}">${EMBLEMS[emblem]}</g>`,
  );
}

/**
 * Like icon(), but round, with transparent corners and a ring in the secondary colour.
 */
export function logo(emblem: Emblem, { primary, secondary }: Colours): string {
  // Scaling by .7 and moving by 15 keeps the emblem centred: its middle, 50, lands on 50 * .7 + 15
  // = 50, and its square spans 15 to 85, within the ring.
  return svg(
    100,
    100,
    `<circle cx="50" cy="50" r="49" fill="${primary}" /><circle cx="50" cy="50" r="45" fill="none" stroke="${secondary}" stroke-width="2" />` +
      `<g color="${primary}" transform="translate(15 15) scale(.7)">${EMBLEMS[emblem]}</g>`,
  );
}

export function wallpaper(emblem: Emblem, { primary, secondary }: Colours): string {
  // Left, top, scale and degrees of each copy. SVG applies the transforms from right to left: a
  // copy is scaled, then turned about its own top left corner, then moved. The second one is 260
  // units wide and starts at 560, so it runs past the right edge and is cut there.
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
  // The opacity sits on the group, not on each mark, so the copies fade as one layer over the
  // gradient. The gradient's id is `g`; an emblem must not bring an element with the same id.
  return svg(
    800,
    520,
    `<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${primary}" /><stop offset="1" stop-color="${secondary}" /></linearGradient>` +
      `<rect width="800" height="520" fill="url(#g)" /><g opacity=".09" color="${primary}">${marks.join('')}</g>`,
  );
}

/**
 * Skins and hairs both have five entries, so a given skin always comes with the same hair.
 * Changing the length of one list changes which pairs occur.
 */
const SKINS = ['#f0c8a8', '#c98d62', '#8d5a3b', '#e6b08a', '#6f4630'];
const HAIRS = ['#2b211c', '#5b3a26', '#8a5a2b', '#1c1c22', '#b7b3ad'];
const GROUNDS = ['#dbe4ff', '#d3f0ea', '#fde6cf', '#f6dbe6', '#e6e2f8', '#e0efd5'];

/** A face for each number; `long` is the hair. */
export function portrait(number: number, long: boolean): string {
  // Steps through a list and wraps round. Steps 3 and 2 share no factor with five, so hair and
  // skin still reach all their entries: number 1 takes hair 3 and skin 2, number 2 takes hair 1
  // and skin 4. Numbers must be whole and not negative, or the index finds nothing.
  const of = (list: string[], step: number) => list[(number * step) % list.length];
  const hair = of(HAIRS, 3);
  // Painted before the shoulders and the face, which then cover its middle. Long hair reaches down
  // to 70, short hair stops at 44.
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
  // Fourteen vertebrae, 6 units apart and 4.4 high, widening downwards from 9 to 18.1.
  const bones = Array.from({ length: 14 }, (_, i) => {
    // The sine covers a little less than one full wave, so the back bends to one side and then to
    // the other. With a lean of 10 the fifth bone is centred near 60; a lean of 0 gives a straight
    // column, and a negative one mirrors the curve.
    const x = 50 + lean * Math.sin(i / 2.4);
    const width = 9 + i * 0.7;
    return `<rect x="${(x - width / 2).toFixed(1)}" y="${8 + i * 6}" width="${width}" height="4.4" rx="1.6" />`;
  });
  // The dashed line stays at the centre, as the upright against which the lean shows.
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="#16202b" /><path d="M50 0v100" stroke="#4d6377" stroke-dasharray="2 3" />` +
      `<g fill="#dfe8ee" opacity=".9">${bones.join('')}</g>`,
  );
}

/** The establishment's colours as the theme's own variables. */
export function theme({ primary, secondary }: Colours): string {
  // Writes the six variables of one Ionic colour. The contrast is white whatever the colour, so
  // the colours passed in need to be dark enough for white text.
  const family = (name: string, colour: string) => {
    // Red, green and blue as numbers: #2f3e5c gives 47, 62 and 92.
    const parts = [1, 3, 5].map((start) => parseInt(colour.slice(start, start + 2), 16));
    // Moves each part a share of the way to black or white. For #2f3e5c the shade is #293751 and
    // the tint #44516c. The padding keeps two digits for parts below 16, without which the colour
    // would be too short.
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

/**
 * Each entry draws within 100 by 100 and takes a pair of tones. Some use just one of the two, so a
 * change to a pair in SAUCES may not show in every kind.
 */
const PLATES = {
  pizza: (tones: string[]) => {
    const toppings = [
      [36, 36],
      [62, 34],
      [50, 52],
      [32, 60],
      [68, 60],
      [50, 72],
      [46, 26],
    ].map(([x, y]) => `<circle cx="${x}" cy="${y}" r="5.5" fill="${tones[1]}" />`);
    // The cuts come after the toppings so that they run across them; four lines make eight slices.
    return (
      '<circle cx="50" cy="50" r="40" fill="#d9974e" /><circle cx="50" cy="50" r="34" fill="#f6cf72" />' +
      `${toppings.join('')}<path d="M50 10v80M10 50h80M22 22l56 56M78 22 22 78" stroke="#d9974e" stroke-width="1.4" />`
    );
  },
  massa: (tones: string[]) =>
    '<circle cx="50" cy="50" r="40" fill="#fff" /><circle cx="50" cy="50" r="31" fill="#f3efe8" />' +
    '<g fill="none" stroke="#e9b44c" stroke-width="4.5" stroke-linecap="round"><path d="M28 52c4-18 40-18 44 0M30 58c6 16 34 16 40 0M36 46c6 12 22 12 28 0M40 62c6-8 14-8 20 0M34 54h32" /></g>' +
    `<path d="M40 46c4-7 16-7 20 0 2 7-4 10-10 10s-12-3-10-10z" fill="${tones[0]}" /><circle cx="56" cy="43" r="3" fill="#52702f" />`,
  // Three pieces 19 apart and 15 wide, which leaves gaps of 4. The filling is 10 wide, hence the
  // inset of 2.5 on both sides.
  entrada: (tones: string[]) =>
    '<rect x="12" y="30" width="76" height="42" rx="9" fill="#9a6a3f" />' +
    [24, 43, 62]
      .map(
        (x) =>
          `<rect x="${x}" y="37" width="15" height="28" rx="6" fill="#e7b877" /><rect x="${x + 2.5}" y="41" width="10" height="20" rx="4" fill="${tones[1]}" />`,
      )
      .join(''),
  sobremesa: (tones: string[]) =>
    '<ellipse cx="50" cy="74" rx="38" ry="9" fill="#fff" /><path d="M26 40h48l-6 32H32z" fill="#f7e3c8" />' +
    `<path d="M28 50h44l-1.6 8H29.6z" fill="${tones[1]}" /><path d="M24 40c4-15 14-8 18-14 6 8 22-4 34 14z" fill="#fffaf2" /><circle cx="50" cy="26" r="5" fill="${tones[0]}" />`,
  // The glass and its highlight use eight-digit colours, whose last two digits are the opacity, so
  // the table's colour shows through.
  bebida: (tones: string[]) =>
    `<path d="M32 18h36l-5 66H37z" fill="#ffffffb0" /><path d="M34 36h32l-3.6 46H37.600z" fill="${tones[0]}" />` +
    '<path d="M56 8 50 60" stroke="#fff" stroke-width="3.5" stroke-linecap="round" /><path d="M39 42l2 32" stroke="#ffffff70" stroke-width="3" stroke-linecap="round" />',
};

export type Dish = keyof typeof PLATES;

const SAUCES = [
  ['#b33a2b', '#c2452f'],
  ['#7a2f52', '#8fa63d'],
  ['#c9702a', '#a8402f'],
  ['#5d7d34', '#e2674a'],
  ['#8a4a2a', '#e9dcb4'],
];
const TABLES = ['#efe2d0', '#dfe6d6', '#f3d9cf', '#e4dfec', '#f5e7c5'];

/** Something to eat or drink; another number is another colour. */
export function dish(kind: Dish, number: number): string {
  // The length of the kind's name shifts the ground, so kinds with the same number tend to differ:
  // for number 0 a `pizza` takes ground 0 and a `bebida` ground 1. Sauces and grounds both repeat
  // after five, so number 5 draws the same picture as number 0.
  const ground = TABLES[(number + kind.length) % TABLES.length];
  return svg(
    100,
    100,
    `<rect width="100" height="100" fill="${ground}" />${PLATES[kind](SAUCES[number % SAUCES.length])}`,
  );
}
