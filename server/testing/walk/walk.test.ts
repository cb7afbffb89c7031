import { it } from 'vitest';
import { Random } from '../../sample/random.ts';
import { beginnings, repairOf } from './beginnings.ts';
import { openWalk } from './walk.ts';

/** `npm run soak` lives through many, each time from another seed: `SEED=1 STORIES=200 npm test walk`. */
const { SEED = '1', STORIES = '7' } = process.env;

it('leads each repair to its end by the main button, whatever was found and answered', async () => {
  const walk = await openWalk(1);
  for (let repairs = 0; repairs < 12; repairs++) await walk.live(repairOf('Écran', 'Batterie'), 0);
});

it('offers nothing that fails or leads nowhere, whoever presses it', async () => {
  const seed = Number(SEED);
  const walk = await openWalk(seed);
  const random = new Random(seed);
  const kinds = Object.values(beginnings);
  for (let story = 0; story < Number(STORIES); story++) {
    await walk.live(kinds[story % kinds.length]!, random.below(15));
  }
}, 3_600_000);
