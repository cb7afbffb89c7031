import { expect, it } from 'vitest';
import { shopRules } from '../rules/index.ts';
import { runHistory } from './history.ts';
import { runNumbering } from './numbering.ts';

/** Only a few histories, and always the same, so that a failure tells of the last change. `npm run soak` runs thousands of others. */
const HISTORIES = 30;
/** Fewer while browser tests keep the machine busy. */
const MOST_MS = 30_000;

it('brings two devices and the server to agree, whatever happened on the way', async () => {
  const start = Number(process.env.SEED ?? 1);
  const startedAt = Date.now();
  for (let seed = start; seed < start + HISTORIES && Date.now() - startedAt < MOST_MS; seed++) {
    expect(await runHistory(seed, shopRules), `SEED=${seed}`).toEqual([]);
  }
}, 300_000);

it('gives no number twice, and changes no paper that was handed out', async () => {
  const start = Number(process.env.SEED ?? 1);
  for (let seed = start; seed < start + 3; seed++) {
    expect(await runNumbering(seed, shopRules), `SEED=${seed}`).toEqual([]);
  }
}, 300_000);
