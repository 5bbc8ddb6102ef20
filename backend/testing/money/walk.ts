import { randomSteps as anySteps, shorten, type Named } from '../random-walk';
import { startTestServer, type TestServer } from '../server';
import { faultsOf, readBooks } from './agreement';
import { House } from './house';
import { STEPS } from './steps';

/** Where more can go wrong, more happens. */
const OFTEN = [
  'pay',
  'undo',
  'deleteEntry',
  'changePrice',
  'cancel',
  'intoPackage',
  'outOfPackage',
];
const NAMES = [...Object.keys(STEPS), ...OFTEN, ...OFTEN];
/** There is something to begin with. */
const FIRST = ['book', 'book', 'sellPackage', 'pay'];

export const randomSteps = (seed: number, length: number): Named[] =>
  anySteps(NAMES, 4, seed, length).map(([name, ...dice], i) => [FIRST[i] ?? name, ...dice]);

/** So many walks of a kind of fault. */
const SHOWN = 3;

let houses = 0;

/**
 * Does the steps in a house of their own. After each, what is owed, received and knowingly waived must be what was
 * charged, and all reports agree.
 *
 * @returns what went wrong first; null when nothing did
 */
export async function walk(
  back: TestServer,
  steps: Named[],
  log: (line: string) => void = () => undefined,
): Promise<string | null> {
  const house = await House.open(back, `casa${++houses}`);
  let before = await readBooks(house);
  for (const [name, ...dice] of steps) {
    const done = await STEPS[name](house, ...dice);
    if (!done) continue;
    log(`  ${done.told}`);
    const after = await readBooks(house);
    const faults = faultsOf(done, before, after, house);
    if (faults.length) {
      if (process.env['DUMP']) log(JSON.stringify([house.entries(), house.visits()], null, 1));
      return faults.join('; ');
    }
    before = after;
  }
  return null;
}

const tryOut = (back: TestServer, steps: Named[], log?: (line: string) => void) =>
  walk(back, steps, log).catch((error: Error) => `crash: ${error.stack}`);
const kindOf = (fault: string | null) => fault?.split(':')[0].replace(/\d+/g, '') ?? '';

/**
 * For long walks: `node --import tsx backend/testing/money/walk.ts [first seed] [walks] [steps]`. The first faults of
 * each kind are shown with the fewest steps that lead to them.
 */
async function main(): Promise<void> {
  const [first = 1, count = 100, length = 20] = process.argv.slice(2).map(Number);
  const seen = new Map<string, number>();
  let back = await startTestServer();
  for (let seed = first; seed < first + count; seed++) {
    // Its houses stay in memory.
    if (seed % 200 === 0) {
      await back.stop();
      back = await startTestServer();
    }
    const steps = randomSteps(seed, length);
    const fault = await tryOut(back, steps);
    if (!fault) continue;
    const kind = kindOf(fault);
    seen.set(kind, (seen.get(kind) ?? 0) + 1);
    if (seen.get(kind)! > SHOWN) continue;
    console.log(`seed ${seed}: ${fault}`);
    await tryOut(
      back,
      await shorten(steps, async (fewer) => kindOf(await tryOut(back, fewer)) === kind),
      console.log,
    );
  }
  await back.stop();
  console.log(
    `${count} walks of ${length} steps:`,
    seen.size ? Object.fromEntries(seen) : 'all agree',
  );
  process.exitCode = seen.size ? 1 : 0;
}

if (process.argv[1]?.endsWith('walk.ts')) await main();
