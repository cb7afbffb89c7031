import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { ChangedMeanwhile } from '#core/seen/changed-meanwhile.ts';
import { periodOf } from '#core/time/period.ts';
import { readStatement } from '../../customers/statement.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { misprintedPapers } from '../checks/misprinted-papers.ts';
import { misreportedMoney } from '../checks/misreported-money.ts';
import { unbalancedMoney } from '../checks/unbalanced-money.ts';
import { type Counter, openCounter } from '../open-counter.ts';
import { simulatedMoney } from '../simulated-money.ts';
import { actions, type Customer, offlineActions } from './actions.ts';
import { copyCustomer } from './copy-customers.ts';
import { welcomeCustomer } from './welcome-customer.ts';

/** A customer, and the actions so far. */
interface Story {
  readonly customer: Customer;
  readonly order: readonly string[];
}

/**
 * Continues each story with each order of actions, on a copy of its customer. Returns the stories in which the app
 * offered all actions.
 */
async function goOn(
  counter: Counter,
  stories: readonly Story[],
  orders: readonly (readonly string[])[],
): Promise<Story[]> {
  const { device } = counter;
  const copies = await counter.stock(async (shop) => {
    const made: Customer[][] = [];
    for (const { customer } of stories) made.push(await copyCustomer(shop, customer, orders.length));
    return made;
  });
  const money = simulatedMoney({ api: device.api('good'), database: device.database });
  const going: Story[] = [];
  for (const [place, { order }] of stories.entries()) {
    for (const [index, next] of orders.entries()) {
      const customer = copies[place]![index]!;
      let isOffered = true;
      for (const [step, name] of next.entries()) {
        // The app sends what waits before it asks the server for something.
        if (step > 0 && !(name in offlineActions)) await device.sync('good');
        const done: unknown = isOffered && actions[name]!({ device, money }, customer);
        isOffered = await Promise.resolve(done).then((result) => result !== false, wasExplained);
      }
      if (isOffered) going.push({ customer, order: [...order, ...next] });
    }
  }
  return going;
}

/** The app refused with an explanation, and wrote nothing. Nobody else was there to change what it had said. */
function wasExplained(error: unknown): false {
  const isNews =
    error instanceof ChangedMeanwhile || (error instanceof ApiError && error.code === 'version_conflict');
  if (error instanceof ExplainedError && !isNews) return false;
  throw error;
}

/** The amounts that the app shows for each customer and their two repairs, by the story's actions. */
async function figuresOf(read: Reader, stories: readonly Story[]): Promise<Record<string, string>> {
  const repairs = new Map((await read.all(sql`SELECT * FROM ${cases}`, cases)).map((row) => [row.id, row]));
  const people = new Map(
    (await read.all(sql`SELECT * FROM ${customers}`, customers)).map((row) => [row.id, row]),
  );
  const shown = stories.map(({ order, customer }) => {
    const { balanceCache, creditCache } = people.get(customer.id)!;
    const ofRepairs = [customer.ready, customer.pending].map((id) => {
      const { status, billedTotal, paidTotal, balance } = repairs.get(id)!;
      return `${status}: ${billedTotal} - ${paidTotal} = ${balance}`;
    });
    return [order.join(', '), `${ofRepairs.join('; ')}; owes ${balanceCache}, has ${creditCache}`];
  });
  return Object.fromEntries(shown);
}

/** Checks that the device has guessed the server's figures correctly, and that all sums are right. */
async function expectSoundBooks(counter: Counter, stories: readonly Story[]): Promise<void> {
  const { device, server } = counter;
  const guessed = await figuresOf(device.database, stories);
  await device.sync('good');
  expect(await figuresOf(device.database, stories)).toEqual(guessed);
  const orders = stories.flatMap(({ customer, order }) => Object.values(customer).map((id) => [id, order]));
  const orderOf = new Map(orders as [string, string[]][]);
  const faults = [
    ...(await unbalancedMoney(server.database)),
    ...(await unbalancedMoney(device.database)),
    ...(await misprintedPapers(server.database)),
    ...(await misreportedMoney(server.database)),
  ];
  expect(faults.map((fault) => fault.replace(/[0-9a-f-]{36}/, (id) => `(${orderOf.get(id)})`))).toEqual([]);
  await counter.stock((shop) => expectSameStatements(shop, stories));
}

/** Checks that the customer's statement ends with the balance on their page. */
async function expectSameStatements(shop: ShopWriter, stories: readonly Story[]): Promise<void> {
  for (const { customer, order } of stories) {
    const row = (await shop.read(customers, customer.id))!;
    const { closing_balance } = await readStatement(shop, row, periodOf('today', shop.now));
    expect(closing_balance, order.join(', ')).toBe(row.balanceCache);
  }
}

/** Drops stories that have led to the same state, because they would continue in the same way. */
async function distinct(read: Reader, stories: readonly Story[]): Promise<Story[]> {
  const figures = await figuresOf(read, stories);
  const books = new Map<string, Story>();
  for (const story of stories) {
    const paid = await read.all(
      sql`SELECT p.amount, p.method, p.type, p.is_reversed, group_concat(a.case_id || a.amount) AS shares
          FROM ${payments} p LEFT JOIN ${paymentAllocations} a ON a.payment_id = p.id AND a.deleted_at IS NULL
          WHERE p.customer_id = ${story.customer.id} AND p.deleted_at IS NULL GROUP BY p.id ORDER BY p.received_at`,
      { ...pick(payments, 'amount', 'method', 'type', 'isReversed'), shares: nullable(string()) },
    );
    const { ready, pending } = story.customer;
    const written = JSON.stringify(paid).replaceAll(ready, 'ready').replaceAll(pending, 'pending');
    books.set(figures[story.order.join(', ')] + written, story);
  }
  return [...books.values()];
}

/** The number of actions in a row. Three take a minute: `STEPS=3 npx vitest run every-order`. */
const STEPS = Number(process.env.STEPS ?? 2);
/** A cheque bounces after its money was refunded. The first reversal is for the credit from the start. */
const bounced = ['pay with a cheque', 'refund', 'reverse the first payment', 'reverse the first payment'];
/** Longer orders that have revealed faults before. The app offers each of them to the end. */
const longOrders = [
  ['write off', 'pay a part', 'hand over'],
  ...['cancel for money', 'pay debts', 'hand over'].map((next) => [...bounced, next]),
  // The cheque was more than the repair cost, and the rest was handed out.
  ['pay a part', 'pay with a cheque', 'hand over', 'refund the credit', 'bounce the cheque', 'pay debts'],
  ['hand over', 'reopen', 'charge a fee', 'pay too much', 'cancel for money'],
];

it('adds up whatever is done about money, in whatever order', async () => {
  const counter = await openCounter();
  const each = Object.keys(actions).map((name) => [name]);
  const begun = { customer: await welcomeCustomer(counter), order: [] };
  const gone = await goOn(counter, [begun], longOrders);
  expect(gone.map(({ order }) => order)).toEqual(longOrders);
  await expectSoundBooks(counter, gone);
  let stories: Story[] = [begun];
  for (let step = 1; step <= STEPS; step++) {
    const going = await goOn(counter, stories, each);
    await expectSoundBooks(counter, going);
    stories = await distinct(counter.device.database, going);
  }
}, 300_000);

it('knows without the server what two things come to', async () => {
  const counter = await openCounter();
  const names = Object.keys(offlineActions);
  const pairs = names.flatMap((first) => names.map((second) => [first, second]));
  const begun = { customer: await welcomeCustomer(counter), order: [] };
  await expectSoundBooks(counter, await goOn(counter, [begun], pairs));
}, 300_000);
