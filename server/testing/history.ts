import { permissions } from '#core/auth/permissions.ts';
import { caseStatuses } from '#core/codes/cases.ts';
import { branches } from '#core/db/tables/branches.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { issueActionsFor } from '#core/sync/issues/issue-actions.ts';
import { untakenOfAction } from '#core/sync/outbox.ts';
import type { Member } from '../accounts/member.ts';
import { inShop } from '../in-shop.ts';
import { quoteFigures } from '../rules/quotes/quote-figures.ts';
import { Random } from '../sample/random.ts';
import { changeSettings } from '../store/change-settings.ts';
import { openStore } from '../store/open-store.ts';
import type { ShopRules } from '../sync/push.ts';
import { ClosedVisits } from './checks/closed-visits.ts';
import { disagreements } from './checks/disagreements.ts';
import { forgottenCounts } from './checks/forgotten-counts.ts';
import { halfActions } from './checks/half-actions.ts';
import { hiddenWrites } from './checks/hidden-writes.ts';
import { lostWrites } from './checks/lost-writes.ts';
import { miscountedStock } from './checks/miscounted-stock.ts';
import { misdatedRows } from './checks/misdated-rows.ts';
import { misheldDevices } from './checks/misheld-devices.ts';
import { misplacedCash, type WhereWas } from './checks/misplaced-cash.ts';
import { misprintedPapers } from './checks/misprinted-papers.ts';
import { misreportedMoney } from './checks/misreported-money.ts';
import { missedWork } from './checks/missed-work.ts';
import { unbalancedMoney } from './checks/unbalanced-money.ts';
import { wrongFigures } from './checks/wrong-figures.ts';
import { Diary } from './diary.ts';
import { repeatableIds } from './repeatable-ids.ts';
import { SimulatedDevice, type SimulatedServer } from './simulated-device.ts';
import { eveningWork, morningWork } from './work/cash-register.ts';
import { counterWorks, workSomething } from './work/index.ts';
import type { Work } from './work/work.ts';

const minute = 60_000;
const hour = 60 * minute;

export const owner: Member = {
  tenantId: 'shop',
  userId: 'amel',
  deviceId: 'counter',
  isOwner: true,
  permissions: new Set(permissions),
  permissionsVersion: 1,
  branchIds: [],
};

/** A technician whose role and branches change now and then, and with them what they may do and see. */
function technician(random: Random, permissionsVersion: number): Member {
  const isPicky = random.chance(0.3);
  return {
    tenantId: 'shop',
    userId: 'karim',
    deviceId: 'bench',
    isOwner: false,
    permissionsVersion,
    permissions: new Set(random.chance(0.3) ? permissions : permissions.filter(() => random.chance(0.8))),
    statusTargets: isPicky ? caseStatuses.all.filter(() => random.chance(0.8)) : undefined,
    branchIds: random.pick([['centre'], ['centre', 'east'], ['east'], []]),
  };
}

/**
 * Lets two or three devices of a shop work at random. They lose their connection and answers, get answers twice, have
 * wrong clocks, restart, and are lost and replaced from a backup. In the end all must agree with the server, and
 * nobody's work may be missing. Returns everything that was wrong. The same seed always gives the same history.
 */
export async function runHistory(seed: number, shopRules: ShopRules, length = 40): Promise<string[]> {
  const endRepeating = repeatableIds(new Random(~seed));
  try {
    return await liveThrough(seed, shopRules, length);
  } finally {
    endRepeating();
  }
}

async function liveThrough(seed: number, shopRules: ShopRules, length: number): Promise<string[]> {
  const random = new Random(seed);
  const start = Date.UTC(2026, 0, 1);
  let time = start;
  const server: SimulatedServer = { database: await openStore(), shopRules, now: () => ++time };
  const diary = new Diary(server.now);
  const partner: Member = { ...owner, userId: 'nadia', deviceId: 'till' };
  const staff = [owner, technician(random, 1), ...(random.chance(0.3) ? [partner] : [])];
  const devices = staff.map((member) => {
    const device = new SimulatedDevice(server, member, random);
    device.ahead = random.pick([0, 0, -hour, 24 * hour]);
    return device;
  });
  for (const device of devices) await device.signIn();
  await openShop(server, random);
  // How often people work between syncs. More offline work leads to more conflicts.
  const chanceOfWork = random.pick([0.6, 0.9]);
  /** Somebody opens one of their refused changes, if there are any, and chooses what to do with it. */
  async function decideSomething(device: SimulatedDevice): Promise<void> {
    const refused = await device.refused();
    if (refused.length === 0) return;
    const operation = random.pick(refused);
    const action = await untakenOfAction(device.database, operation);
    const decision = random.pick(issueActionsFor(action));
    await diary.settle(device.member.userId, decision, action, device.database);
    await device.settle(operation, decision, random.pick(['good', 'bad']));
  }
  const backups = new Map<SimulatedDevice, { readonly file: Blob; readonly at: number }>();
  /**
   * Backs the device up the first time. After that, the device is lost and replaced by one restored from the backup.
   * Some lost devices turn up again.
   */
  async function backUpOrLose(device: SimulatedDevice): Promise<void> {
    const backup = backups.get(device);
    if (!backup) {
      backups.set(device, { at: server.now(), file: await device.backUp() });
      return;
    }
    if (devices.length < 4 && random.chance(0.5)) {
      const next = new SimulatedDevice(server, device.member, random);
      next.ahead = device.ahead;
      next.isSteady = device.isSteady;
      await next.replace(backup.file);
      devices.push(next);
    } else {
      diary.lose(device.member.userId, backup.at);
      await device.replace(backup.file);
    }
  }
  const closedVisits = new ClosedVisits(server.database, owner);
  const changesTerms = random.chance(0.5);
  const stays: { readonly deviceId: string; readonly from: number; readonly branchId: string | null }[] = [];
  /** What a lost device had not sent comes from the one that takes its place. */
  const whereWas: WhereWas = (deviceId, at) => {
    const before = stays.filter(({ from }) => from <= at);
    const lost = deviceId?.split('+')[0];
    const stay =
      before.findLast((stay) => stay.deviceId === deviceId) ??
      before.findLast((stay) => stay.deviceId.split('+')[0] === lost);
    return stay?.branchId ?? null;
  };
  // Now and then, all branches of a member are closed.
  const places = ['centre', 'east', ...(random.chance(0.3) ? [undefined] : [])];
  // Whoever gets another branch works in the former one until their device hears of it.
  const usualPlace = ({ rights }: SimulatedDevice) => rights.branchIds[0] ?? 'centre';
  const isBusy = random.chance(0.4);
  /** Somebody opens or counts the registers where they work, and has heard what others did with them. */
  async function goRound(device: SimulatedDevice, work: readonly Work[]): Promise<void> {
    await device.sync('good');
    for (const branchId of device.member.isOwner ? ['centre', 'east'] : [usualPlace(device)]) {
      device.branchId = branchId;
      await workSomething(device, random, diary, work);
    }
    await device.sync('good');
  }
  if (isBusy) for (const device of devices) await goRound(device, morningWork);
  const faults: string[] = [];
  for (let step = 0; step < length; step++) {
    const pause = random.below(10 * minute);
    time += pause;
    const device = random.pick(devices);
    if (random.chance(0.05)) {
      const changed = technician(random, step + 2);
      for (const one of devices.filter(({ member }) => member.userId === changed.userId))
        one.member = { ...changed, deviceId: one.member.deviceId };
    }
    device.branchId = random.pick(device.member.isOwner ? places : [usualPlace(device)]);
    const work = () => workSomething(device, random, diary, isBusy ? counterWorks : undefined);
    if (changesTerms && random.chance(0.1)) await changeTerms(server, random);
    if (random.chance(0.03)) await backUpOrLose(device);
    const { deviceId } = device.member;
    stays.push({ deviceId, from: time - pause / 2, branchId: device.branchId ?? null });
    if (random.chance(0.1)) await decideSomething(device);
    else if (random.chance(chanceOfWork)) await work();
    else if (random.chance(0.8)) await device.sync(random.pick(['good', 'bad']), work);
    else if (random.chance(0.5)) await device.restart();
    else {
      if (random.chance(0.9)) await device.sync('good');
      await device.setClock(random.pick([0, -hour, hour, -100_000 * hour]));
    }
    faults.push(...(await hiddenWrites(server.database, device)));
    await closedVisits.note();
  }
  if (isBusy) for (const device of devices) await goRound(device, eveningWork);
  const everyone = [...devices, ...devices, ...devices];
  for (const device of everyone) await device.sync('good');
  // Most refusals only appear when the devices sync at the end.
  for (let decisions = random.below(12); decisions > 0; decisions--)
    await decideSomething(random.pick(devices));
  for (const device of everyone) await device.sync('good');
  faults.push(
    ...(await disagreements(server.database, devices)),
    ...(await miscountedStock(server.database, devices)),
    ...(await forgottenCounts(server.database, devices, diary)),
    // If a clock was changed while operations waited, nobody can tell when they were made.
    ...(devices.every(({ isSteady }) => isSteady)
      ? [
          ...(await misdatedRows(server.database, { start, end: server.now() })),
          ...(places.includes(undefined) ? [] : await misplacedCash(server.database, whereWas)),
        ]
      : []),
    ...(await misheldDevices(server.database)),
    ...(await unbalancedMoney(server.database)),
    ...(await misreportedMoney(server.database)),
    ...(await misprintedPapers(server.database)),
    ...(await closedVisits.changed()),
    ...(await missedWork(server.database, devices, diary)),
    ...(await lostWrites(server, devices)),
    ...(await halfActions(server.database)),
    // A quote that nobody answered yet gets the new terms once somebody changes it.
    ...(await wrongFigures(
      server.database,
      'shop',
      server.shopRules.rules.filter((rule) => rule !== quoteFigures || !changesTerms),
    )),
  );
  await Promise.all([server.database, ...devices].map((each) => each.close()));
  return faults;
}

/** The shop begins or ends to charge tax, or rounds its totals in another way. */
async function changeTerms(server: SimulatedServer, random: Random): Promise<void> {
  const terms = random.pick([
    { 'tax.enabled': random.chance(0.7) },
    { 'tax.prices_include_tax': random.chance(0.5) },
    { 'pricing.round_total_to': random.pick([1, 100, 5000]) },
  ]);
  await inShop(server, 'shop', (shop) => changeSettings(shop, 'prices', terms));
}

/** The shop before the devices begin: its branches, their registers (one each, or one for each device) and the stock. */
async function openShop(server: SimulatedServer, random: Random): Promise<void> {
  await inShop(server, 'shop', async (shop) => {
    await changeSettings(shop, 'cash', {
      'cash.session_scope': random.pick(['branch', 'device']),
      'cash.require_open_session': random.chance(0.7),
    });
    await shop.create(branches, { id: 'centre', name: 'Centre', isDefault: true });
    await shop.create(branches, { id: 'east', name: 'Est' });
    // The cost of the batteries is not known yet.
    for (const [name, buyPrice] of [
      ['Écran', 500],
      ['Batterie', null],
    ] as const) {
      const partId = await shop.create(parts, {
        name,
        sku: name,
        buyPrice,
        avgCost: buyPrice,
        sellPrice: 900,
      });
      const found = { partId, type: 'initial', unitCost: buyPrice, occurredAt: shop.now } as const;
      await shop.create(stockMovements, { ...found, branchId: 'centre', qty: 5 });
      await shop.create(stockMovements, { ...found, branchId: 'east', qty: 3 });
    }
    await shop.create(suppliers, { name: 'Sonatel' });
    for (const reference of ['OCC-000001', 'OCC-000002']) {
      const bought = { purchasePrice: 900, currency: 'DZD', purchasedAt: shop.now } as const;
      await shop.create(usedDevices, { ...bought, reference });
    }
  });
}
