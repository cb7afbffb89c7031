import { expect, it } from 'vitest';
import { shopRules } from '../rules/index.ts';
import { runHistory } from './history.ts';

/** A few each time: `npm run soak` lives through thousands. */
const HISTORIES = 30;
/** A machine that is busy with the browsers lives through fewer. */
const MOST_MS = 30_000;

it('brings two devices and the server to agree, whatever happened on the way', async () => {
  const start = Number(process.env.SEED ?? Date.now() % 1_000_000);
  const startedAt = Date.now();
  for (let seed = start; seed < start + HISTORIES && Date.now() - startedAt < MOST_MS; seed++) {
    expect(await runHistory(seed, shopRules), `SEED=${seed}`).toEqual([]);
  }
}, 300_000);
