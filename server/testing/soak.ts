import { shopRules } from '../rules/index.ts';
import { runHistory } from './history.ts';
import { runNumbering } from './numbering.ts';

/** Runs many random histories. Stops at the first failure, and prints its seed. */
export async function soak(count: number, firstSeed: number): Promise<boolean> {
  for (let seed = firstSeed; seed < firstSeed + count; seed++) {
    const faults = await runHistory(seed, shopRules)
      .then(async (found) => [...found, ...(await runNumbering(seed, shopRules))])
      .catch((error: Error) => [error.stack ?? error.message]);
    if (faults.length > 0) {
      console.error(`Seed ${seed}: run it again with \`npm run soak 1 ${seed}\`\n\n${faults.join('\n\n')}`);
      return false;
    }
  }
  return true;
}
