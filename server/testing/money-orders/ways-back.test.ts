/*
 * Makes mistakes on the device of an owner, a cashier or a technician, takes them back, and checks
 * that the sums are as if nothing had happened. The measure is a second copy of the same customer,
 * to whom the same things happen except for the mistake and its correction. Between the two steps
 * lies a circumstance, such as a closed register or a new day, and syncs carry the writes between
 * the author's device, the server and the counter's device. A last test compares the lists of
 * known ways back with the writing rights and the server's routes, in both directions.
 */
import { expect, it } from 'vitest';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { newId } from '#core/data/new-id.ts';
import { money } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { writingRights } from '#core/sync/rights/writing-rights.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { readCashSessionTotals } from '#features/cash-register/data/sessions/cash-session-totals.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { BookedAfterAll } from '#features/payments/data/corrections/lost-answer.ts';
import { defaultRoles } from '../../accounts/new-shop/default-roles.ts';
import { settle } from '../../rules/settle.ts';
import { createShopServer } from '../../shop-server.ts';
import { losingOneAnswer } from '../losing-one-answer.ts';
import { type Counter, openCounter } from '../open-counter.ts';
import type { SimulatedDevice } from '../simulated-device.ts';
import { simulatedMoney } from '../simulated-money.ts';
import { testShop } from '../test-shop.ts';
import { type Action, actions, type Customer } from './actions.ts';
import { copyCustomer } from './copy-customers.ts';
import { deliver, doing, phoneOf, type Slip, slips } from './slips.ts';
import { waysBackOfCalls, waysBackOfWrites } from './ways-back.ts';
import { welcomeCustomer } from './welcome-customer.ts';

const roles = ['owner', 'cashier', 'technician'] as const;
type Role = (typeof roles)[number];

interface Circumstance {
  /** What happens between the mistake and its correction, for each customer. */
  readonly meanwhile?: Action;
  /**
   * Closing the register also takes the cash comparison out of the test.
   */
  readonly closesRegister?: boolean;
  /**
   * How far the clock moves on before the correction; nothing when left out.
   */
  readonly passes?: number;
  /**
   * Holds for the mistake as well as for its correction.
   */
  readonly losesAnswers?: boolean;
  /** What cannot be put right any more by then. */
  readonly fixed?: readonly Slip[];
}

/**
 * The keys complete the test names, as in "when the cashier puts a mistake right the next day".
 */
const circumstances: Readonly<Record<string, Circumstance>> = {
  'at once': {},
  'after the register was closed': { closesRegister: true },
  'after a colleague went on': { meanwhile: actions['leave a deposit']! },
  'after the device was collected': { meanwhile: actions['hand over']!, fixed: ['charge a fee'] },
  'after the next delivery': { meanwhile: deliver(5, 900) },
  // Write-offs are taken back on their day. So are sales; later, what is owed for them is written off.
  'the next day': { passes: DAY, fixed: ['write off', 'write off all debts'] },
  'with lost answers': { losesAnswers: true },
};

/** Does it if the app offers it to this member. After a lost answer they try again, as people do. */
async function tryTo(
  action: Action,
  device: SimulatedDevice,
  customer: Customer,
  losesAnswers: boolean,
): Promise<boolean> {
  const { database } = device;
  const api = device.api('good');
  // What became of a lost answer is looked up by a sync.
  const asked = losesAnswers ? { api: losingOneAnswer(api), sync: () => device.sync('good') } : { api };
  const money = simulatedMoney({ database, ...asked });
  const attempt = async (): Promise<boolean> => {
    try {
      return (await action({ device, money }, customer)) !== false;
    } catch (error) {
      // The action starts again from its beginning, with the same `money` and api. There is no
      // limit to the attempts, so this relies on the api losing one answer and not all of them.
      if (error instanceof ServerNeeded) return attempt();
      // The earlier attempt was booked, so this counts as done. Another attempt might book it
      // twice.
      if (error instanceof BookedAfterAll) return true;
      // A refusal with an explanation means that the action is not offered. Any other error fails
      // the test.
      if (error instanceof ExplainedError) return false;
      throw error;
    }
  };
  return attempt();
}

/** All sums that tell of a customer: what they owe and have, their repairs with what these cost the shop, and the stock. */
async function sumsOf({ device: { database } }: Counter, { id, ready, pending }: Customer): Promise<string> {
  // The comparison gives 0 for the pending repair and 1 for the ready one, so pending comes first.
  // A fixed order is needed because the ids differ between the two copies.
  const repairs = await database.all(
    sql`SELECT * FROM ${cases} WHERE id IN ${[ready, pending]} ORDER BY id = ${ready}`,
    cases,
  );
  const customer = (await database.first(sql`SELECT * FROM ${customers} WHERE id = ${id}`, customers))!;
  const part = (await database.first(sql`SELECT * FROM ${parts} WHERE name = ${id}`, parts))!;
  // Counts expenses noted with the customer's id, and those that carry the reference of a phone
  // bought from them. A customer without expenses gets 0 and not null.
  const spent = (await database.first(
    sql`SELECT coalesce(sum(amount), 0) AS sum FROM ${expenses} WHERE voided_at IS NULL AND deleted_at IS NULL
        AND (note = ${id} OR reference IN (SELECT reference FROM ${usedDevices} WHERE model = ${id}))`,
    { sum: money() },
  ))!;
  // Ids are left out, since they differ between copies that are otherwise alike. The last payment
  // counts by its day, so that the time of day makes no difference.
  return JSON.stringify({
    repairs: repairs.map((row) => [row.status, row.billedTotal, row.paidTotal, row.balance, row.costTotal]),
    customer: [customer.balanceCache, customer.debtTotal, customer.creditCache, customer.totalPaidCache],
    lastPaid: customer.lastPaymentAt && dayOf(customer.lastPaymentAt),
    stock: [part.qtyCache, part.reservedQtyCache, part.avgCost, (await phoneOf(database, { id }))?.status],
    spent: spent.sum,
  });
}

/**
 * The place of a name decides who makes the mistake: with 23 slips, 'pay too much' at place 1
 * belongs to copy 1, and copy 24 is the one it is compared with.
 */
const names = Object.keys(slips) as Slip[];

// Three roles in seven circumstances make 21 tests.
it.each(Object.keys(circumstances).flatMap((when) => roles.map((role) => [role, when] as const)))(
  'brings all sums back when the %s puts a mistake right %s',
  async (role: Role, when) => {
    const {
      meanwhile,
      closesRegister = false,
      passes = 0,
      losesAnswers = false,
      fixed = [],
    } = circumstances[when]!;
    const counter = await openCounter();
    const author = counter.beside(role);
    // The other roles get the permissions that a new shop gives them, and sign in anew after the
    // change.
    if (role !== 'owner') {
      const permissions = new Set(defaultRoles[role].permissions);
      author.device.member = { ...author.device.member, isOwner: false, permissions };
      await author.device.signIn();
    }
    const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 0, currency: 'DZD' }));
    const first = await welcomeCustomer(counter);
    // So there is something to refund.
    await tryTo(actions['pay a part']!, counter.device, first, false);
    // The copies are made from the shop's own store, so the part payment has to arrive there
    // first.
    await counter.sync();
    const twins = await counter.stock(async (shop) => {
      const made = await copyCustomer(shop, first, 2 * names.length);
      for (const { id: name } of made) {
        // The customer's id serves as the color, by which `phoneOf` looks for the phone, and below
        // as the name of the part.
        const phone = { reference: name, color: name, purchasePrice: 9000, currency: 'DZD' };
        await shop.create(usedDevices, { ...phone, purchasedAt: shop.now });
        const partId = await shop.create(parts, {
          id: newId(),
          name,
          buyPrice: 400,
          avgCost: 400,
          sellPrice: 900,
        });
        // Together 9 pieces at two different costs, so a correction that returns the pieces at
        // another cost can show in the average.
        for (const [type, qty, unitCost] of [
          ['initial', 5, 400],
          ['purchase', 4, 700],
        ] as const) {
          await shop.create(stockMovements, { partId, type, qty, unitCost, occurredAt: shop.now });
        }
      }
      // The rows above were created without stock figures such as qtyCache, so the shop's rules
      // have to run before a device fetches them.
      await settle(shop, counter.server.shopRules.rules);
      return made;
    });
    await author.sync();

    const cashInDrawer = async () => {
      const session = await counter.read(cashSessions, sessionId);
      return (await readCashSessionTotals(counter.device.database, session)).expectedCash;
    };
    const before = await cashInDrawer();

    // Each mistake is made with one customer, and not with their twin.
    const made: Slip[] = [];
    for (const [index, name] of names.entries()) {
      if (await tryTo(doing(name), author.device, twins[index]!, losesAnswers)) made.push(name);
    }
    // A role that could make no mistake at all would otherwise pass with nothing checked.
    expect(made.length).toBeGreaterThan(0);
    if (role === 'owner') expect(made).toEqual(names);
    // A sync over a bad connection may fail, and that is let go. The good sync that follows has to
    // cope with whatever state it left.
    if (losesAnswers) await author.device.sync('bad').catch(() => {});
    // The author goes first, so that the counter's device then receives the mistakes.
    await author.sync();
    await counter.sync();
    // This happens to both copies, the one with the mistake and the one without, so it cancels out
    // when they are compared.
    if (meanwhile) for (const twin of twins) await tryTo(meanwhile, counter.device, twin, false);
    counter.pass(passes);
    if (closesRegister)
      await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 0, note: 'Vidée' }));
    // Now the counter goes first, because the author has to learn what happened meanwhile before
    // correcting anything.
    await counter.sync();
    await author.sync();

    const stuck: string[] = [];
    for (const name of made) {
      const twin = twins[names.indexOf(name)]!;
      let isBack = false;
      // Whoever may not put it right asks the owner.
      for (const device of [author.device, counter.device]) {
        // Once one way has worked, `||=` calls no further one, neither on this device nor on the
        // owner's. Two corrections of one mistake would spoil the sums.
        for (const back of slips[name]) isBack ||= await tryTo(back, device, twin, losesAnswers);
        await author.sync();
        await counter.sync();
      }
      if (!isBack) stuck.push(name);
    }
    // This fails in both directions: when a mistake gets stuck unexpectedly, and when one that is
    // listed as fixed can be put right after all.
    expect(stuck).toEqual(made.filter((name) => fixed.includes(name)));
    expect(await author.refusal()).toBeUndefined();
    // A colleague's deposit or the closing of the register changes the expected cash by itself, so
    // the figure from before says nothing then.
    if (!meanwhile && !closesRegister) expect.soft(await cashInDrawer(), 'cash').toBe(before);
    // What stayed fixed still shows in the sums, so it is not compared. The soft checks let one
    // run report all the mistakes that differ.
    for (const name of made.filter((name) => !fixed.includes(name))) {
      const [twin, other] = [twins[names.indexOf(name)]!, twins[names.indexOf(name) + names.length]!];
      expect.soft(await sumsOf(counter, twin), name).toBe(await sumsOf(counter, other));
    }
  },
  60_000,
);

it('knows a way back, or why there is none, for all that devices and the server write', async () => {
  // A write goes by two names, its table and its table with the operation, so an entry in the list
  // can answer for a whole table or for a single operation. Operations open to nobody need no
  // answer.
  const writes = [...writingRights].flatMap(([table, rights]) =>
    Object.entries(rights).flatMap(([op, who]) => (who === 'nobody' ? [] : [[table, `${table} ${op}`]])),
  );
  expect(writes.filter((names) => names.every((name) => !(name! in waysBackOfWrites)))).toEqual([]);
  const known = new Set(writes.flat());
  // An entry is out of date when its table is gone or nobody may do the operation any more.
  expect(Object.keys(waysBackOfWrites).filter((name) => !known.has(name))).toEqual([]);

  const { context } = await testShop();
  // Routes for GET and ALL are left out, and the rest lose their common prefix.
  const calls = createShopServer({ ...context, appUpdate: undefined }).routes.flatMap(({ method, path }) =>
    ['GET', 'ALL'].includes(method) || !path.startsWith('/api/v1') ? [] : path.slice('/api/v1'.length),
  );
  const begins = Object.keys(waysBackOfCalls);
  // An entry covers all paths that begin with it. The line after this one finds entries that no
  // path begins with.
  expect(calls.filter((path) => !begins.some((begin) => path.startsWith(begin)))).toEqual([]);
  expect(begins.filter((begin) => !calls.some((path) => path.startsWith(begin)))).toEqual([]);
});
