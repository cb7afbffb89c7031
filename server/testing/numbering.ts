/*
 * Plays a random but repeatable history on one server and two devices, and returns the numbering
 * faults found at the end. Each step moves the clock, then lets one device sync, back up, be
 * replaced from its backup, or work on a repair. After each step the papers that this device could
 * hand out are recorded, and the final check holds those records against the server's database.
 * The clock, the customer and the random source are shared by both devices, so the order of random
 * draws is part of what a seed means.
 */
import type { CaseStatus } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { inShop } from '../in-shop.ts';
import { Random } from '../sample/random.ts';
import { openStore } from '../store/open-store.ts';
import type { ShopRules } from '../sync/push.ts';
import { HandedOut } from './checks/handed-out.ts';
import { owner } from './history.ts';
import { offlineActions } from './money-orders/actions.ts';
import { SimulatedDevice, type SimulatedServer } from './simulated-device.ts';
import { simulatedMoney } from './simulated-money.ts';

/**
 * Two devices number papers around New Year. They have no connection for days, run out of numbers, and are lost and restored from
 * old backups. Returns the numbers that were given twice, and the papers that say something else now.
 */
export async function runNumbering(seed: number, shopRules: ShopRules, length = 50): Promise<string[]> {
  const random = new Random(seed);
  // Months count from zero, so this is 30 December 2025 at 9:00 UTC, shortly before the year
  // changes. Each call of now adds a millisecond, which keeps two readings from being equal.
  let time = Date.UTC(2025, 11, 30, 9);
  const server: SimulatedServer = { database: await openStore(), shopRules, now: () => ++time };
  const customerId = await inShop(server, 'shop', (shop) => shop.create(customers, { name: 'Amine Toumi' }));
  const devices = [owner, { ...owner, userId: 'nadia', deviceId: 'till' }].map(
    (member) => new SimulatedDevice(server, member, random),
  );
  const backups = new Map<SimulatedDevice, Blob>();
  const handedOut = new HandedOut(owner);
  for (const device of devices) {
    await device.signIn();
    await device.sync('good');
  }
  for (let step = 0; step < length; step++) {
    // One step in ten may skip up to two days, the others less than an hour.
    time += random.below(random.chance(0.1) ? 2 * DAY : HOUR);
    await handedOut.close(server.database, time);
    const device = random.pick(devices);
    const event = random.next();
    const backup = backups.get(device);
    // About 12 % of steps sync, 4 % back up and 4 % restore. A restore without a backup falls
    // through to work, like the remaining 80 %.
    if (event < 0.12) await device.sync(random.pick(['good', 'bad']));
    else if (event < 0.16) backups.set(device, await device.backUp());
    else if (event < 0.2 && backup) await device.replace(backup, random.chance(0.5));
    else await workOn(device, random, customerId);
    await handedOut.print(device.database);
  }
  // Two rounds: what the second device pushes in the first round reaches the first device only in
  // the second.
  for (const device of [...devices, ...devices]) await device.sync('good');
  const faults = await handedOut.faults(server.database);
  for (const device of devices) await device.close();
  await server.database.close();
  return faults;
}

/** Takes a repair in, or does what comes next with one that the device knows. */
async function workOn(device: SimulatedDevice, random: Random, customerId: string): Promise<void> {
  const { database, writer } = device;
  const known = await database.all(sql`SELECT * FROM ${cases} WHERE deleted_at IS NULL ORDER BY id`, cases);
  // With fewer than two known repairs an intake is likely, later it is rare. If none is known and
  // none is taken in, the step does nothing.
  if (random.chance(known.length < 2 ? 0.6 : 0.1)) {
    const devices = [{ problem: 'Écran cassé' }];
    const customer = { id: customerId };
    const intake = { id: newId(device.now()), customer, devices, priority: 'normal' } as const;
    await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  } else if (known.length > 0) {
    const { id, status } = random.pick(known);
    const next = random.chance(0.3) ? money : (usual[status] ?? ['reopen']);
    // Both ids name the picked repair, so an action works on it whichever of the two it reads.
    const done: unknown = offlineActions[random.pick(next)]!(
      { device, money: simulatedMoney({ api: device.api('good'), database }) },
      { id: customerId, ready: id, pending: id },
    );
    await Promise.resolve(done).catch(wasExplained);
    // Tries to push the repair on to pickup, in this order. Moves that its status doesn't allow
    // are refused, and the refusals ignored.
    for (const to of ['in_progress', 'completed', 'ready_for_pickup'] as const) {
      await writer.transaction(moveCaseStatus, { caseId: id, to }).catch(wasExplained);
    }
  }
}

/** What usually happens to a repair next. Closed ones come back. */
const usual: Readonly<Partial<Record<CaseStatus, readonly string[]>>> = {
  pending: ['accept the price', 'accept the price', 'accept the price', 'cancel for money'],
  ready_for_pickup: ['charge a fee', 'hand over', 'hand over'],
};

/**
 * Repeated names raise the odds: a part payment is picked two times in five.
 */
const money = ['pay a part', 'pay a part', 'delete the last payment', 'buy on credit', 'bring it back'];

/**
 * Random actions often don't fit the repair, and an explained refusal is then the right answer.
 * Anything else is a real failure and must end the run.
 */
function wasExplained(error: unknown): void {
  if (!(error instanceof ExplainedError)) throw error;
}
