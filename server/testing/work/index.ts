import { withoutOthersSteps } from '#core/auth/session.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { NoLongerAllowed } from '#core/sync/rights/as-allowed.ts';
import type { Random } from '../../sample/random.ts';
import type { Diary } from '../diary.ts';
import type { SimulatedDevice } from '../simulated-device.ts';
import { cashWork } from './cash-register.ts';
import { customerWork } from './customers.ts';
import { importWork } from './imports.ts';
import { moneyWork } from './money.ts';
import { quoteWork } from './quotes.ts';
import { repairWork } from './repairs.ts';
import { salesWork } from './sales.ts';
import { stockWork } from './stock.ts';
import { usedDeviceWork } from './used-devices.ts';
import type { Work } from './work.ts';

/** Entries that occur twice are chosen more often. */
const works: readonly Work[] = [
  ...customerWork,
  ...repairWork,
  ...moneyWork,
  ...cashWork,
  ...salesWork,
  ...quoteWork,
  ...stockWork,
  ...importWork,
  ...usedDeviceWork,
];

/** A busy day at the counter, on which money moves all the time. */
export const counterWorks: readonly Work[] = [
  ...repairWork,
  ...moneyWork,
  ...moneyWork,
  ...cashWork,
  ...salesWork,
  ...usedDeviceWork,
];

/** Does a few random things on the device, one after another, and records them. */
export async function workSomething(
  device: SimulatedDevice,
  random: Random,
  diary: Diary,
  offered = works,
): Promise<void> {
  const { database, member, branchId } = device;
  const writer = diary.follow(member.userId, device.writer, database);
  const work = random.pick(offered);
  for (let times = 1 + random.below(3); times > 0; times--) {
    const now = device.now();
    const api = device.api(random.pick(['good', 'bad']));
    const { statusTargets, branchIds } = device.rights;
    const permissions = withoutOthersSteps(device.rights.permissions, statusTargets);
    const { userId } = member;
    const news = diary.notes.length + 1;
    const circumstances = { permissions, statusTargets, branchId, branchIds, random, now, news };
    const shop = { writer, database, api, userId, ...circumstances };
    await work(shop).catch((error: unknown) => {
      // The app refused with an explanation, and wrote nothing. That is fine, unless it had offered something that the
      // member may not do.
      if (!(error instanceof ExplainedError) || error instanceof NoLongerAllowed) throw error;
    });
  }
}
