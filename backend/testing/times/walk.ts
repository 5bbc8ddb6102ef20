import { setTime } from './clock';
import { House } from './house';
import { brokenPromises } from './promises';
import { STEPS } from './steps';

type Named = [name: string, ...dice: number[]];

/** Without visits there is little to be wrong. */
const NAMES = [...Object.keys(STEPS), ...Array<string>(10).fill('book'), 'move', 'move', 'wait'];

export function randomSteps(seed: number, length: number): Named[] {
  let state = seed * 7919;
  const dice = () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state >>> 8;
  };
  return Array.from({ length }, () => [
    NAMES[dice() % NAMES.length],
    ...Array.from({ length: 5 }, dice),
  ]);
}

/**
 * Does the steps in a house of their own, which begins on a Monday morning. After each its free times must be right.
 *
 * @returns what went wrong first; null when nothing did
 */
export async function walk(steps: Named[]): Promise<string | null> {
  setTime('2027-01-04T12:00:00Z');
  try {
    const house = await House.open();
    await house.follow();
    for (const [i, [name, ...dice]] of steps.entries()) {
      const broken = await STEPS[name](house, `s${i}`, ...dice);
      await house.settle();
      if (!broken.length) broken.push(...(await brokenPromises(house, dice[0])));
      if (broken.length) return `${broken[0]}\nafter ${i + 1} steps, ${JSON.stringify(steps[i])}`;
    }
    return null;
  } finally {
    setTime(null);
  }
}

/** The fewest steps that go wrong in the same way. */
async function shorten(steps: Named[], kind: string): Promise<Named[]> {
  let left = steps;
  for (let size = Math.ceil(left.length / 2); size; size = size === 1 ? 0 : Math.ceil(size / 2)) {
    for (let from = 0; from < left.length;) {
      const fewer = [...left.slice(0, from), ...left.slice(from + size)];
      if (kindOf(await tryOut(fewer)) === kind) left = fewer;
      else from += size;
    }
  }
  return left;
}

const tryOut = (steps: Named[]) => walk(steps).catch((error: Error) => `crash: ${error.stack}`);
const kindOf = (fault: string | null) => fault?.split(':')[0];

/**
 * For long walks: `node --import tsx backend/testing/times/walk.ts [first seed] [walks] [steps]`. Each fault is shown
 * with the fewest steps that lead to it.
 */
async function main(): Promise<void> {
  const [first = 1, count = 100, length = 40] = process.argv.slice(2).map(Number);
  let faults = 0;
  for (let seed = first; seed < first + count; seed++) {
    const steps = randomSteps(seed, length);
    const fault = await tryOut(steps);
    if (!fault) continue;
    faults++;
    const fewest = await shorten(steps, kindOf(fault)!);
    console.log(`seed ${seed}: ${await tryOut(fewest)}`);
    for (const step of fewest) console.log(`  ${JSON.stringify(step)}`);
  }
  console.log(`${count} walks of ${length} steps: ${faults || 'no'} faults`);
  process.exitCode = faults ? 1 : 0;
}

if (process.argv[1]?.endsWith('walk.ts')) await main();
