import { expect, it } from 'vitest';
import { type BeginningName, beginnings } from './beginnings.ts';
import { newRepair, someRepair } from './repairs.ts';
import { openWalk } from './walk.ts';

/** `npm run soak` lives through many, each time from another seed. If one fails, it says which `STORY` tells of that alone. */
const { SEED = '1', STORIES = '16', STORY } = process.env;

it.runIf(STORY)('tells one story again', async () => {
  const walk = await openWalk(1);
  expect(await walk.repeat(JSON.parse(STORY!))).toBeUndefined();
});

it.skipIf(STORY)('offers a price for one of two devices that were both given up', async () => {
  const begins = {
    devices: ['lost', 'lost'],
    deposit: 50_000,
    part: 'used',
    answered: 'in_progress',
  } as const;
  const walk = await openWalk(1);
  const steps = [['owner', 0, 'case-requote', 'stays', 'dearer', 'stays', 'dearer']] as const;
  expect(await walk.repeat({ begins, steps })).toBeUndefined();
});

it.skipIf(STORY)(
  'leads each repair to its end by the main button, whatever was found and answered',
  async () => {
    const walk = await openWalk(1);
    for (let repairs = 0; repairs < 12; repairs++) await walk.live({ devices: ['unseen', 'unseen'] }, 0);
  },
);

it.skipIf(STORY)(
  'offers nothing that fails or leads nowhere, whoever presses it',
  async () => {
    const walk = await openWalk(Number(SEED));
    const { random } = walk;
    const others = Object.keys(beginnings) as BeginningName[];
    for (let story = 0; story < Number(STORIES); story += 4) {
      await walk.live(newRepair(random), random.below(15));
      for (let some = 0; some < 2; some++) await walk.live(someRepair(random), random.below(5));
      await walk.live(others[(story / 4) % others.length]!, random.below(10));
    }
  },
  3_600_000,
);
