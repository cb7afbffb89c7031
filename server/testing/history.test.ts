import { expect, it } from 'vitest';
import { shopRules } from '../rules/index.ts';
import { runHistory } from './history.ts';

const HISTORIES = 100;

it('brings two devices and the server to agree, whatever happened on the way', async () => {
  const start = Number(process.env.SEED ?? Date.now() % 1_000_000);
  for (let seed = start; seed < start + HISTORIES; seed++) {
    expect(await runHistory(seed, shopRules), `SEED=${seed}`).toEqual([]);
  }
}, 300_000);
