/*
 * Picks one random thing for a simulated device to do. About three times in ten it is an edit of a
 * single row, made directly through the writer; otherwise it is an action that runs inside a
 * transaction. Both kinds are functions of the same shape, which find their own rows and do
 * nothing if there are none.
 */
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { Random } from '../../sample/random.ts';
import type { SimulatedDevice } from '../simulated-device.ts';
import { quote, sell, voidSale } from './counter-work.ts';
import { deletePayment, pay, runRegister, spend } from './money-work.ts';
import { moveOn, takeIn, usePart } from './repair-work.ts';
import { one, type Work } from './rows.ts';
import { count } from './stock-work.ts';

/** Does something at random; often there is nothing to do it with. */
export async function workSomething(
  { writer, database }: Pick<SimulatedDevice, 'writer' | 'database'>,
  random: Random,
  now: number,
): Promise<void> {
  const known = { random, now, news: random.below(1000) };
  if (random.chance(0.3)) {
    // An edit gets no transaction of its own: reads come from the database and writes from the
    // writer, merged into one object. A spread copies only own properties, so methods on a
    // prototype would be lost here.
    await random.pick(edits)({ ...known, tx: { ...database, ...writer } });
    return;
  }
  const action = random.pick(actions);
  // A repair takes many moves to its end.
  const times = action === moveOn ? 1 + random.below(5) : 1;
  // Each move is a transaction of its own and is awaited, so the next one starts from the result
  // of the last. An error ends the remaining moves.
  for (let time = 0; time < times; time++) await writer.transaction((tx) => action({ ...known, tx }));
}

/** Changes of one row, which may join the change before them. */
const edits: readonly Work[] = [
  ({ tx, news }) => tx.create(customers, { name: String(news) }),
  async (shop) => {
    const customer = await one(shop, customers);
    const name = shop.random.chance(0.5) ? { name: String(shop.news) } : {};
    // An empty name object leaves the name alone, so half of these updates change only the notes.
    if (customer) await shop.tx.update(customers, customer.id, { ...name, notes: String(shop.news) });
  },
  async (shop) => {
    // Deletes in only three draws of ten, while the first edit creates a customer each time, so
    // the customers do not run out.
    const customer = shop.random.chance(0.3) && (await one(shop, customers));
    if (customer) await shop.tx.delete(customers, customer.id);
  },
  async (shop) => {
    const repair = await one(shop, cases);
    if (repair) await shop.tx.update(cases, repair.id, { intakeNotes: String(shop.news) });
  },
  async (shop) => {
    const repair = await one(shop, cases);
    if (repair) await shop.tx.create(caseNotes, { caseId: repair.id, body: String(shop.news) });
  },
  async (shop) => {
    const repair = await one(shop, cases);
    if (!repair) return;
    const { id: caseId, customerId } = repair;
    const outcome = shop.random.pick(['reached', 'no_answer']);
    const contact = { channel: 'call', outcome, occurredAt: shop.now } as const;
    await shop.tx.create(caseContacts, { ...contact, caseId, customerId });
  },
];

/** What belongs together, and reaches the server whole or not at all. */
const actions: readonly Work[] = [
  ...[takeIn, moveOn, moveOn, moveOn, moveOn, pay, pay],
  deletePayment,
  usePart,
  sell,
  voidSale,
  runRegister,
  spend,
  count,
  quote,
];
