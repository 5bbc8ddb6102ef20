import { randomSteps as anySteps, shorten, type Named } from '../random-walk';
import { setTime } from './clock';
import { House } from './house';
import { brokenPromises } from './promises';
import { STEPS } from './steps';

/** Without visits there is little to be wrong. */
const NAMES = [...Object.keys(STEPS), ...Array<string>(10).fill('book'), 'move', 'move', 'wait'];

export const randomSteps = (seed: number, length: number) => anySteps(NAMES, 5, seed, length);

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
    const fewest = await shorten(
      steps,
      async (fewer) => kindOf(await tryOut(fewer)) === kindOf(fault),
    );
    console.log(`seed ${seed}: ${await tryOut(fewest)}`);
    for (const step of fewest) console.log(`  ${JSON.stringify(step)}`);
  }
  console.log(`${count} walks of ${length} steps: ${faults || 'no'} faults`);
  process.exitCode = faults ? 1 : 0;
}

if (process.argv[1]?.endsWith('walk.ts')) await main();
