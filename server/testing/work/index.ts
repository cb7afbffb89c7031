import type { Random } from '../../sample/random.ts';
import type { Diary } from '../diary.ts';
import type { SimulatedDevice } from '../simulated-device.ts';
import { customerWork } from './customers.ts';
import { moneyWork } from './money.ts';
import { quoteWork } from './quotes.ts';
import { repairWork } from './repairs.ts';
import { salesWork } from './sales.ts';
import { stockWork } from './stock.ts';
import type { WorkKind } from './work.ts';

const kinds: readonly WorkKind[] = [customerWork, repairWork, moneyWork, salesWork, quoteWork, stockWork];

const actions = kinds.flatMap((kind) => kind.actions ?? []);
const edits = kinds.flatMap((kind) => kind.edits ?? []);

/** Does something at random on the device, a few times in a row, and notes it. */
export async function workSomething(device: SimulatedDevice, random: Random, diary: Diary): Promise<void> {
  const { database, writer, member } = device;
  const known = () => ({ random, now: device.now(), news: diary.notes.length + 1 });
  const isEdit = random.chance(0.3);
  const work = random.pick(isEdit ? edits : actions);
  for (let times = 1 + random.below(3); times > 0; times--) {
    if (isEdit) {
      const { tx, keep } = diary.follow(member.userId, { ...database, ...writer });
      await work({ ...known(), tx });
      keep();
      continue;
    }
    const keep = await writer.transaction(async (open) => {
      const { tx, keep } = diary.follow(member.userId, open);
      await work({ ...known(), tx });
      return keep;
    });
    keep();
  }
}
