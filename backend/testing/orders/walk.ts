import { diceOf, randomSteps as anySteps, shorten, type Named } from '../random-walk';
import { startTestServer, type TestServer } from '../server';
import { faultsOf } from './agreement';
import { House, JUICES, type Dice } from './house';
import { STEPS } from './steps';

/** Most goes wrong where several people correct one order. */
const OFTEN = ['openEditor', 'openEditor', 'saveEditor', 'saveEditor', 'orderOnline', 'pay'];
const NAMES = [...Object.keys(STEPS), ...OFTEN, ...OFTEN];

export const randomSteps = (seed: number, length: number) => anySteps(NAMES, 1, seed, length);

let houses = 0;

/**
 * Does the steps in a restaurant of its own. After each its orders, the stock, what clients have and owe, and the reports
 * must agree.
 *
 * @returns what went wrong first; null when nothing did
 */
export async function walk(
  back: TestServer,
  steps: Named[],
  log: (line: string) => void = () => undefined,
): Promise<string | null> {
  const house = await House.open(back, `cantina${++houses}`);
  for (const [i, [name, seed]] of steps.entries()) {
    const next = diceOf(seed);
    const dice: Dice = (below) => next() % (below || 1);
    const told = await STEPS[name](house, dice, `${name}${i}`);
    if (!told) continue;
    log(`  ${told}`);
    const [fault] = await faultsOf(house, JUICES);
    if (fault) return fault;
  }
  return null;
}

const tryOut = (back: TestServer, steps: Named[], log?: (line: string) => void) =>
  walk(back, steps, log).catch((error: Error) => `crash: ${error.stack}`);
const kindOf = (fault: string | null) => fault?.split(':')[0];

/**
 * For long walks: `node --import tsx backend/testing/orders/walk.ts [first seed] [walks] [steps]`. Each fault is shown with
 * the fewest steps that lead to it.
 */
async function main(): Promise<void> {
  const [first = 1, count = 100, length = 40] = process.argv.slice(2).map(Number);
  let faults = 0;
  for (let seed = first; seed < first + count; seed++) {
    // The houses of a server stay in memory.
    const back = await startTestServer();
    const steps = randomSteps(seed, length);
    const fault = await tryOut(back, steps);
    if (fault) {
      faults++;
      const alike = async (fewer: Named[]) => kindOf(await tryOut(back, fewer)) === kindOf(fault);
      const fewest = await shorten(steps, alike);
      console.log(`seed ${seed}: ${await tryOut(back, fewest, console.log)}`);
    }
    await back.stop();
  }
  console.log(`${count} walks of ${length} steps: ${faults || 'no'} faults`);
  process.exitCode = faults ? 1 : 0;
}

if (process.argv[1]?.endsWith('walk.ts')) await main();
