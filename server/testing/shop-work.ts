/*
 * Lets a simulated device do random shop work, so that it builds up a history of repairs,
 * payments, sales and stock. Each call draws either an edit of one row, written directly, or an
 * action, written in a transaction so that its rows stay together. The steps look up live rows in
 * the device's own database, so they build on what earlier calls left, and where no row fits they
 * stop or create one. Beside the rows they write the figures derived from them, such as balances
 * and stock. Chance and time both come from the caller.
 */
import { caseStatuses } from '#core/codes/cases.ts';
import type { Database, Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row, SyncedTable } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { parts } from '#core/db/tables/parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { SyncWrites } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { caseTransitionTable } from '#features/cases/data/case-statuses.ts';
import type { Random } from '../sample/random.ts';
import type { SimulatedDevice } from './simulated-device.ts';

/** One thing that somebody does, written as the app writes it, with the app's own guess at the server's figures. */
type Work = (shop: Shop) => Promise<unknown>;

interface Shop {
  /**
   * Wide enough for a transaction, and for the database and writer merged into one object, so
   * edits and actions can share the same helpers.
   */
  readonly tx: Reader & SyncWrites & Pick<Database, 'run'>;
  readonly random: Random;
  readonly now: number;
  /** A text or amount that is seldom there already. */
  readonly news: number;
}

const currency = 'DZD';

/** Does something at random; often there is nothing to do it with. */
export async function workSomething(
  { writer, database }: Pick<SimulatedDevice, 'writer' | 'database'>,
  random: Random,
  now: number,
): Promise<void> {
  // Drawn once for each call, so all the moves of one repair run share the same text, amount and
  // time. The value lies between 0 and 999, so an amount of zero is possible.
  const known = { random, now, news: random.below(1000) };
  if (random.chance(0.3)) {
    // Edits run outside a transaction. The writer is spread last, so its methods win where both
    // objects have one of the same name.
    await random.pick(edits)({ ...known, tx: { ...database, ...writer } });
    return;
  }
  const action = random.pick(actions);
  // A repair takes many moves to its end.
  const times = action === moveOn ? 1 + random.below(5) : 1;
  // Each move has its own transaction and picks its repair anew, so the moves may go to different
  // repairs. If one fails, those before it stay written.
  for (let time = 0; time < times; time++) await writer.transaction((tx) => action({ ...known, tx }));
}

/** Changes of one row, which may join the change before them. */
const edits: readonly Work[] = [
  ({ tx, news }) => tx.create(customers, { name: String(news) }),
  async (shop) => {
    const customer = await one(shop, customers);
    // The notes change each time, the name only in half of the cases, so updates of the same
    // customer cover different sets of columns.
    const name = shop.random.chance(0.5) ? { name: String(shop.news) } : {};
    if (customer) await shop.tx.update(customers, customer.id, { ...name, notes: String(shop.news) });
  },
  async (shop) => {
    // Only three in ten of these draws look for a customer to delete; the others do nothing, which
    // keeps customers from running out quickly.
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
    const contact = { channel: 'call', outcome, occurredAt: shop.now };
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

async function takeIn({ tx, random, now, news }: Shop): Promise<void> {
  const reference = `MNT-${news}`;
  // Half of the time an existing customer is looked for. If the draw fails or there is none, a new
  // one is created in the same transaction.
  const known = random.chance(0.5) && (await one({ tx, random }, customers));
  const customerId = known ? known.id : await tx.create(customers, { name: String(news) });
  const times = { receivedAt: now, statusChangedAt: now };
  // The repair and its cycle point at each other, so neither can be complete at first: the repair
  // is created without a cycle, the cycle with the repair's id, and then the repair is given the
  // cycle's id.
  const caseId = await tx.create(cases, {
    ...times,
    reference,
    currency,
    trackingToken: reference,
    customerId,
  });
  const caseCycleId = await tx.create(caseCycles, { caseId, number: 1, openedAt: now });
  await tx.update(cases, caseId, { currentCycleId: caseCycleId });
  const device = { itemIndex: 1, labelCode: `${reference}-1`, reportedProblem: 'Écran cassé' };
  await tx.create(caseItems, { ...device, caseId, caseCycleId });
}

/** Mostly a move that the repair allows; the app refuses the others before it writes. */
async function moveOn(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const repair = await one(shop, cases);
  if (!repair) return;
  const next = caseTransitionTable.filter(({ from }) => from === repair.status);
  // Seven in ten moves follow the first transition in the table, which keeps repairs going.
  // Otherwise one is drawn from all of them plus `undefined`: with three transitions, 0.3 × 1/4
  // gives a 7.5% chance of no listed move.
  const move = random.chance(0.7) ? next[0] : random.pick([...next, undefined]);
  // Reached by that draw, or when the status has no transition at all. Any status may be tried
  // here, so the call can be refused and end the transaction.
  if (!move) return tx.transition(cases, repair.id, random.pick(caseStatuses.all));
  const { id: caseId, currentCycle: cycle } = repair;
  // Devices of earlier cycles keep their prices and decisions, so only those of the current one
  // are changed.
  const devices = await rows(shop, caseItems, (device) => device.caseId === caseId && device.cycle === cycle);
  // Prices and decisions are written before the status moves, in the same transaction, so the new
  // status finds them in place.
  for (const device of devices) {
    if (move.to === 'inspected')
      await tx.update(caseItems, device.id, { laborPrice: news, decision: 'pending' });
    if (move.to === 'quote_accepted') {
      await tx.update(caseItems, device.id, { decision: 'accepted', agreedPrice: news });
    }
    if (move.to === 'quote_refused') await tx.update(caseItems, device.id, { decision: 'refused' });
  }
  // Reopening needs rows that no other move does, so it is handled apart and returns early. From
  // cycle 1 it makes number 2 with the suffix `R1`, and a repair `MNT-42` gets a device labelled
  // `MNT-42-R1-1`.
  if (move.command === 'ReopenCase') {
    const number = cycle + 1;
    const caseCycleId = await tx.create(caseCycles, {
      caseId,
      number,
      labelSuffix: `R${cycle}`,
      openedAt: now,
    });
    const device = { itemIndex: 1, labelCode: `${repair.reference}-R${cycle}-1`, reportedProblem: 'Encore' };
    await tx.create(caseItems, { ...device, caseId, caseCycleId, cycle: number });
    // The transition carries the new cycle's id, so the cycle has to be created before it. The
    // repair's own pointers and counter follow afterwards.
    await tx.transition(cases, caseId, 'pending', { meta: { reopen: { cycle_id: caseCycleId } } });
    const reopenCount = repair.reopenCount + 1;
    await tx.update(cases, caseId, { currentCycle: number, currentCycleId: caseCycleId, reopenCount });
    return;
  }
  // Drawn for every move, even if only a cancellation uses it, so the number of random draws
  // doesn't depend on the target status.
  const handling = { payment_handling: random.pick(['refund', 'keep_as_credit']) };
  // Spreading `false` adds nothing, so each target gets only its own details and most moves send
  // an empty object. A return without repair charges 500 for each device of the cycle.
  const meta: WireRow = {
    ...(move.to === 'cancelled' && { cancel: { reason: 'duplicate', ...handling } }),
    ...(move.to === 'delivered' && { handover: { leave_debt: true } }),
    ...(move.to === 'returned_unrepaired' && {
      handover: { leave_debt: true, diagnosis_fees: devices.map(({ id }) => ({ item_id: id, amount: 500 })) },
    }),
  };
  await tx.transition(cases, caseId, move.to, { meta });
  await tx.update(cases, caseId, { statusChangedAt: now });
}

async function pay(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const repair = await one(shop, cases);
  // Read by id without a check for deletion, so a repair whose customer was deleted can still be
  // paid. Without a repair this is `undefined`, and the function ends below.
  const customer =
    repair && (await tx.first(sql`SELECT * FROM ${customers} WHERE id = ${repair.customerId}`, customers));
  if (!customer) return;
  const { id: caseId, customerId } = repair;
  const method = random.pick(['cash', 'card_tpe', 'customer_credit']);
  // Only cash belongs to a register session, and only if one is open; otherwise the payment is
  // written without a session.
  const session = method === 'cash' && (await one(shop, cashSessions, ({ status }) => status === 'open'));
  const received = { receivedAt: now, ...(session && { cashSessionId: session.id }) };
  const money = { number: `PAY-${news}`, amount: news, currency, type: 'partial', method };
  const paymentId = await tx.create(payments, { ...money, ...received, caseId, customerId });
  // In one case of five only half is put towards the repair, rounded down: of 501, 250 are
  // allocated and 251 are not.
  const amount = random.chance(0.8) ? news : Math.floor(news / 2);
  await tx.create(paymentAllocations, { paymentId, caseId, amount });
  const { paidTotal, balance } = repair;
  // The repair moves by the allocated part, while the customer's figures below move by the whole
  // payment. The two differ whenever only half was allocated.
  await tx.update(cases, caseId, { paidTotal: paidTotal + amount, balance: balance - amount });
  const { balanceCache, creditCache } = customer;
  // Paying with credit uses up the customer's credit, and any other method lowers what the
  // customer owes. Only one of the two caches changes.
  const figures =
    method === 'customer_credit'
      ? { creditCache: creditCache - news }
      : { balanceCache: balanceCache - news };
  await tx.update(customers, customerId, { ...figures, lastPaymentAt: now });
}

async function deletePayment(shop: Shop): Promise<void> {
  const { tx, now } = shop;
  // Payments of sales are written as `final` or `reversal`, so this leaves them to `voidSale`.
  const payment = await one(shop, payments, ({ type, isReversed }) => type === 'partial' && !isReversed);
  if (!payment) return;
  await tx.delete(payments, payment.id, { reason: 'Erreur de saisie' });
  // The allocations are marked through `run` and not through the synced writes. From then on
  // `rows` passes over them.
  await tx.run(sql`UPDATE ${paymentAllocations} SET deleted_at = ${now} WHERE payment_id = ${payment.id}`);
}

async function usePart(shop: Shop): Promise<void> {
  const { tx, random, now } = shop;
  const device = await one(shop, caseItems);
  const part = await one(shop, parts);
  // Both rows are looked up before this check, so a random draw may already be spent when nothing
  // is written.
  if (!device || !part) return;
  const { id: caseItemId, caseId, cycle } = device;
  const state = random.pick(['used', 'planned']);
  const price = { buyPrice: 500, sellPrice: 900, lineTotal: 900 };
  const casePartId = await tx.create(caseParts, {
    ...{ ...price, caseId, caseItemId, cycle, state },
    partId: part.id,
    name: part.name,
  });
  // A planned part is only noted on the repair; a used one also leaves the stock. The movement
  // names the new row, so that row has to be created first.
  if (state === 'used')
    await moveStock(shop, part, { type: 'case_use', qty: -1, casePartId, caseId, occurredAt: now });
}

/**
 * Writes a stock movement and brings the part's cached quantity in line with it. The caller gives
 * the sign: a quantity of 3 and a movement of -1 leave 2. Nothing stops at zero, so the cache can
 * become negative.
 */
async function moveStock(
  { tx }: Shop,
  { id: partId, qtyCache }: Row<typeof parts>,
  movement: Pick<Row<typeof stockMovements>, 'type' | 'qty' | 'occurredAt'> &
    Partial<Row<typeof stockMovements>>,
): Promise<void> {
  // The movement is spread after the default cost, so a caller may replace it, but not the part,
  // which comes last.
  await tx.create(stockMovements, { unitCost: 500, ...movement, partId });
  await tx.update(parts, partId, { qtyCache: qtyCache + movement.qty, lastMovementAt: movement.occurredAt });
}

async function sell(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const part = await one(shop, parts);
  const customer = random.chance(0.5) && (await one(shop, customers));
  if (!part) return;
  // A sale needs no customer. Then it is written with `null`, and so is its payment.
  const customerId = customer ? customer.id : null;
  const amounts = { subtotal: news, total: news, currency };
  const saleId = await tx.create(sales, { number: `VTE-${news}`, ...amounts, soldAt: now, customerId });
  const line = { name: part.name, qty: 1, unitPrice: news, unitCost: 500, lineTotal: news };
  await tx.create(saleLines, { ...line, saleId, partId: part.id });
  await moveStock(shop, part, { type: 'sale', qty: -1, occurredAt: now });
  // The sale is paid in full and in cash at once, so no debt arises and only the billed total of a
  // known customer grows below.
  const money = { number: `PAY-${news}`, amount: news, currency, type: 'final', method: 'cash' };
  await tx.create(payments, { ...money, receivedAt: now, saleId, customerId });
  if (customer)
    await tx.update(customers, customer.id, { totalBilledCache: customer.totalBilledCache + news });
}

async function voidSale(shop: Shop): Promise<void> {
  const { tx, now, news } = shop;
  // Only completed sales are taken, so a sale that was voided here isn't voided again and its part
  // returns to stock once.
  const sale = await one(shop, sales, ({ status }) => status === 'completed');
  if (!sale) return;
  await tx.update(sales, sale.id, { status: 'voided', voidedAt: now }, { meta: { action: 'void' } });
  // `sell` writes a single line for each sale, so the first is enough to know which part comes
  // back, with a quantity of 1.
  const [line] = await rows(shop, saleLines, ({ saleId }) => saleId === sale.id);
  const part = line && (await tx.first(sql`SELECT * FROM ${parts} WHERE id = ${line.partId}`, parts));
  if (part) await moveStock(shop, part, { type: 'sale_return', qty: 1, occurredAt: now });
  // Leaves out reversals themselves and payments that already have one, so no amount is given back
  // twice.
  const isOpen = ({ saleId, type, isReversed }: Row<typeof payments>) =>
    saleId === sale.id && type !== 'reversal' && !isReversed;
  // The list is read before the loop starts, so the reversals created inside it aren't visited.
  for (const { id, customerId, amount, method } of await rows(shop, payments, isOpen)) {
    // The reversal keeps the method and turns the amount round: 700 becomes -700, and the two add
    // up to 0.
    const money = { number: `PAY-${news}`, amount: -amount, currency, type: 'reversal', method };
    const reversal = { reversedPaymentId: id, saleId: sale.id, receivedAt: now, customerId };
    await tx.create(payments, { ...money, ...reversal });
    await tx.run(sql`UPDATE ${payments} SET is_reversed = 1 WHERE id = ${id}`);
  }
}

async function runRegister(shop: Shop): Promise<void> {
  const { tx, now, news } = shop;
  const session = await one(shop, cashSessions, ({ status }) => status === 'open');
  // A session is opened only if the device knows of no open one, and otherwise that one is closed.
  // Calls therefore take turns between opening and closing.
  if (!session) {
    await tx.create(cashSessions, {
      number: '',
      openedBy: 'amel',
      openedAt: now,
      currency,
      openingFloat: news,
    });
    return;
  }
  // The guess expects 0 in the drawer, so the difference equals what was counted: 420 less 0 is
  // 420.
  const count = { countedCash: news, expectedCash: 0, difference: news };
  const closing = { status: 'closed', closedAt: now, ...count };
  await tx.update(cashSessions, session.id, closing, { meta: { action: 'close' } });
}

async function spend(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const expense = random.chance(0.5) && (await one(shop, expenses, ({ voidedAt }) => voidedAt === null));
  if (expense) {
    const rowChanges = { voidedAt: now, voidReason: 'Doublon' };
    // Voiding is a deletion that also carries changes to the row. The reason is given twice, in
    // the details of the write and in the row's own column.
    await tx.delete(expenses, expense.id, { meta: { void: { reason: 'Doublon' } }, rowChanges });
    return;
  }
  // Any session will do, closed ones included, and without one the expense is written with `null`.
  const session = await one(shop, cashSessions);
  const cost = { category: 'transport', amount: news, currency, spentAt: now };
  await tx.create(expenses, { ...cost, cashSessionId: session?.id ?? null });
}

async function count(shop: Shop): Promise<void> {
  const { tx, random, now } = shop;
  // One call starts a count, later ones add lines to it, and one of them ends it, after which the
  // next call can start another.
  const open = await one(shop, inventoryCounts, ({ status }) => status === 'in_progress');
  const part = await one(shop, parts);
  if (!open) {
    await tx.create(inventoryCounts, { startedAt: now, zeroUncounted: random.chance(0.3) });
  } else if (part && random.chance(0.7)) {
    const countedQty = random.below(9);
    // The difference is counted less expected: 5 counted of 7 give -2. The part's stock isn't
    // changed here, even when the count is completed.
    const guess = { expectedQty: part.qtyCache, difference: countedQty - part.qtyCache };
    await tx.create(inventoryCountLines, {
      ...{ ...guess, countedQty, partId: part.id },
      inventoryCountId: open.id,
      countedAt: now,
    });
  } else await tx.update(inventoryCounts, open.id, { status: random.pick(['completed', 'cancelled']) });
}

async function quote(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const known = random.chance(0.7) && (await one(shop, quotes));
  if (!known) {
    const head = { number: `DEV-${news}`, issuedAt: now, validUntil: '2026-12-31', currency, total: news };
    // The head goes first because the device and the lines carry its id.
    const quoteId = await tx.create(quotes, { ...head, discountPercentBp: 500 });
    const device = { itemIndex: 1, deviceCategoryId: 'phone', reportedProblem: 'Batterie', laborPrice: news };
    const quoteItemId = await tx.create(quoteItems, { ...device, quoteId });
    const line = { lineIndex: 1, name: 'Batterie', qty: 2, unitPrice: news, quoteId };
    // The same line is written twice, once under the device and once under the quote alone, so
    // both kinds occur.
    await tx.create(quoteLines, { ...line, quoteItemId });
    await tx.create(quoteLines, line);
    return;
  }
  // A draft is always sent. A sent quote is revised or decided with equal chance, and a decided
  // one matches no branch and stays as it is.
  if (known.status === 'draft') {
    await tx.update(quotes, known.id, { status: 'sent' }, { meta: { action: 'sent' } });
  } else if (known.status === 'sent' && random.chance(0.5)) {
    await tx.update(quotes, known.id, { note: String(news), revision: known.revision + 1 });
  } else if (known.status === 'sent') {
    const decision = { status: random.pick(['accepted', 'refused']), decidedAt: now };
    await tx.update(quotes, known.id, decision, { meta: { action: 'decision' } });
  }
}

type Known = Pick<Shop, 'tx' | 'random'>;

async function rows<T extends SyncedTable>(
  { tx }: Pick<Shop, 'tx'>,
  table: T,
  fits: (row: Row<T>) => boolean = () => true,
): Promise<Row<T>[]> {
  // Ordering by id gives the rows a fixed order, so the same draw picks the same row from the same
  // data. Deleted rows are left out, which is how deletions end a row's part in later work.
  const live = await tx.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY id`, table);
  // The condition runs in memory after all live rows of the table were read, which is simple but
  // grows with the history.
  return (live as Row<T>[]).filter(fits);
}

async function one<T extends SyncedTable>(
  known: Known,
  table: T,
  fits?: (row: Row<T>) => boolean,
): Promise<Row<T> | undefined> {
  const live = await rows(known, table, fits);
  // No draw is made from an empty list, so how many random numbers are used depends on the data. A
  // change to a condition can therefore alter everything that follows from the same seed.
  return live.length > 0 ? known.random.pick(live) : undefined;
}
