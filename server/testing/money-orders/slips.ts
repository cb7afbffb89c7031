/*
 * Pairs mistakes made at the counter with the actions that take them back. `doing` gives the
 * action that makes a mistake, and `slips` lists its ways back in the order in which they are to
 * be tried. An action that returns false counts as not offered, and the caller goes on to the
 * next. Actions hand nothing to each other: what a mistake wrote is looked up afresh in the
 * device's database, often by the customer's id, which was put into a text field such as the
 * part's name, the expense's note or the phone's model.
 */
import { newId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { defaultZone } from '#core/time/zone.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { recordExpense, voidExpense } from '#features/cash-register/data/expenses/record-expense.ts';
import { closeCount, recordCounted, startCount } from '#features/parts/data/counts/write-count.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { removeCasePart } from '#features/parts/data/repair/change-case-part.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { takeBackDelivery } from '#features/parts/data/stock/take-back-delivery.ts';
import { canDeletePayment, deletePayment } from '#features/payments/data/delete-payment.ts';
import { canReverse } from '#features/payments/data/reversal.ts';
import { listUnpaidSales } from '#features/payments/data/unpaid-sales.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { moveDevice } from '#features/used-devices/data/stock/move-device.ts';
import { isMoveOffered } from '#features/used-devices/data/stock/status-moves.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { type Action, actions, type Customer, deviceIdsOf, paymentsOf } from './actions.ts';

const currency = 'DZD';
const reason = 'Erreur de saisie';

/** Whoever goes on meanwhile, and is asked by those who may not put something right themselves. */
export const colleague = 'amel';

/** The part that is kept for one customer, so that its stock tells of them alone. */
const partOf = async ({ device: { database } }: Parameters<Action>[0], { id }: { readonly id: string }) =>
  (await database.first(sql`SELECT * FROM ${parts} WHERE name = ${id}`, parts))!;

/**
 * Hands over an empty list in place of the repair's fees, so it need not know which fee was the
 * mistake.
 */
const dropFees: Action = ({ device }, { ready }) =>
  device.writer.transaction((tx) => setExtraFees(tx, ready, []));

/**
 * Puts five pieces of the customer's own part into the first device of the ready repair. `takeOut`
 * later removes the line as a whole, so the number needs no second mention there.
 */
const buildIn: Action = async (counter, customer) => {
  const { id: partId } = await partOf(counter, customer);
  const [caseItemId] = await deviceIdsOf(counter.device.database, customer.ready);
  const added = { caseId: customer.ready, caseItemId: caseItemId!, parts: [{ partId, qty: 5 }] };
  return counter.device.writer.transaction(addCaseParts, { ...added, state: 'used' });
};

/**
 * Looks for a line on the ready repair that is not deleted yet. Without one it returns false,
 * which tells the caller that there was nothing to take out.
 */
const takeOut: Action = async ({ device: { database, writer } }, { ready }) => {
  const used = sql`SELECT * FROM ${caseParts} WHERE case_id = ${ready} AND deleted_at IS NULL`;
  const line = await database.first(used, caseParts);
  return line !== undefined && writer.transaction(removeCasePart, line);
};

/**
 * Makes an action that receives so many pieces of the customer's part at a unit cost. It serves as
 * a mistake here, and also as an ordinary delivery that comes between a mistake and its
 * correction.
 */
export const deliver =
  (qty: number, unitCost: number): Action =>
  async (counter, customer) => {
    const { id: partId } = await partOf(counter, customer);
    const lines = [{ partId, qty, unitCost }];
    return counter.device.writer.transaction(receiveStock, { lines });
  };

/**
 * The price doubles as the mark by which `takeBackWrong` finds the delivery, so no other delivery
 * of the part may use it.
 */
const WRONG_PRICE = 7000;

/**
 * Finds the stock movement by its wrong price and takes back the batch it belongs to. A later
 * delivery at 900 is left alone, because its unit cost is not 7000. Without such a movement, or
 * without a batch on it, the result is false.
 */
const takeBackWrong: Action = async (counter, customer) => {
  const { id: partId } = await partOf(counter, customer);
  const { database, writer } = counter.device;
  const wrong = sql`SELECT * FROM ${stockMovements} WHERE part_id = ${partId} AND unit_cost = ${WRONG_PRICE}`;
  const batchId = (await database.first(wrong, stockMovements))?.batchId;
  return !!batchId && writer.transaction(takeBackDelivery, { partId, batchId });
};

/**
 * Changes the stock by a signed number of pieces. It looks for no earlier mistake, so the number
 * must be the exact opposite of what went wrong: -50 answers a delivery of fifty, and 3 answers a
 * correction by -3.
 */
const adjust =
  (by: number): Action =>
  async (counter, customer) => {
    const { id: partId } = await partOf(counter, customer);
    return counter.device.writer.transaction(adjustStock, { partId, change: { by }, reason: 'other' });
  };

/**
 * The note holds the customer's id, which is how `unspend` finds the expense again and how the
 * sums of one customer are told from those of another.
 */
const spend: Action = ({ device }, { id: note }) =>
  device.writer.transaction((tx) =>
    recordExpense(tx, { id: newId(), amount: 700, category: 'other', method: 'card_tpe', currency, note }),
  );

/**
 * Voids the expense that carries the customer's id as its note, or returns false if this device
 * knows of none.
 */
const unspend: Action = async ({ device: { database, writer } }, { id }) => {
  const spent = await database.first(sql`SELECT * FROM ${expenses} WHERE note = ${id}`, expenses);
  return spent !== undefined && writer.transaction(voidExpense, { id: spent.id, reason });
};

/** Counts so many pieces more than the shop knows of. */
const countBeside =
  (by: number): Action =>
  async (counter, customer) => {
    // The stock is read before the count starts, and the total is worked out from it. With 9
    // pieces known, -5 records a count of 4, and a later 5 records 9 again. If 5 pieces were
    // delivered in between, the second count goes from 9 to 14, so the delivery is kept.
    const { id: partId, qtyCache } = await partOf(counter, customer);
    const total = qtyCache + by;
    const { writer } = counter.device;
    const countId = await writer.transaction(startCount, false);
    await writer.transaction(recordCounted, { countId, partId, counted: { total } });
    return writer.transaction(closeCount, countId, 'completed');
  };

/**
 * A phone bought from the customer is found by its model, while `phoneOf` goes by color. That
 * keeps it apart from the phone that was in stock for them from the start.
 */
const purchaseOf = async ({ device: { database } }: Parameters<Action>[0], { id }: Customer) =>
  database.first(sql`SELECT * FROM ${usedDevices} WHERE model = ${id}`, usedDevices);

const buyPhone: Action = ({ device }, { id: model }) => {
  const purchase = somePurchase({ id: newId(), model, serialImei: '', purchasePrice: 8000 });
  return device.writer.transaction(buyDevice, purchase);
};

/**
 * Returns the bought phone for the same 8000 that `buyPhone` paid. The offer is checked against
 * the phone's present status, so a phone that was never bought, or can no longer go back to its
 * seller, gives false.
 */
const returnPhone: Action = async (counter, customer) => {
  const phone = await purchaseOf(counter, customer);
  const refund = { amount: 8000, method: 'cash' } as const;
  if (!phone || !isMoveOffered(phone.status, 'returned_to_seller')) return false;
  return counter.device.writer.transaction(moveDevice, {
    id: phone.id,
    move: 'returnToSeller',
    reason: '',
    refund,
  });
};

/**
 * Opens a further repair for the customer, with 1500 paid in cash. Its id is not passed on, so
 * `cancelIntake` has to find the case by other means.
 */
const takeIn: Action = ({ device }, { id }) => {
  const repair = {
    id: newId(),
    customer: { id },
    devices: [{ problem: 'Autre client' }],
    priority: 'normal',
  } as const;
  const deposit = { amount: 1500, method: 'cash' } as const;
  return device.writer.transaction(saveIntake, { ...repair, deposit }, { currency, isOffline: false });
};

/**
 * The case that is neither the ready nor the pending one must be the one from `takeIn`. This holds
 * as long as nothing else opens a case for the customer. Its deposit is refunded along with the
 * cancellation.
 */
const cancelIntake: Action = async ({ device: { database, writer } }, { id, ready, pending }) => {
  const taken = await database.first(
    sql`SELECT * FROM ${cases} WHERE customer_id = ${id} AND id NOT IN ${[ready, pending]}`,
    cases,
  );
  if (!taken) return false;
  return writer.transaction(cancelCase, { caseId: taken.id, reason: 'duplicate', paymentHandling: 'refund' });
};

/** The payment that was a mistake, and none that a colleague has taken since. */
async function wrongPayment({ device: { database } }: Parameters<Action>[0], { id }: Customer) {
  // The first match counts, in the order in which `paymentsOf` gives them. Payments without a
  // receiver are passed over.
  const made = await paymentsOf(database, id);
  return made.find(({ receivedBy }) => receivedBy !== null && receivedBy !== colleague);
}

/**
 * Whether a payment may still be deleted depends on the device's clock and the time zone. When it
 * may not, false lets the caller go on to `reverseIt`.
 */
const deleteIt: Action = async (counter, customer) => {
  const { device } = counter;
  const payment = await wrongPayment(counter, customer);
  if (!payment || !canDeletePayment(payment, device.now(), defaultZone)) return false;
  return device.writer.transaction(deletePayment, { id: payment.id, reason });
};

const reverseIt: Action = async (counter, customer) => {
  const payment = await wrongPayment(counter, customer);
  // A payment that holds nothing any more leaves nothing to reverse, so it counts as not offered.
  const isOffered = payment && canReverse(payment) && payment.held.amount !== 0;
  return isOffered ? counter.money.reverse(payment.id, reason, newId()) : false;
};

/** Gives back what was paid at once, and writes off the rest. */
const writeOffSale: Action = async (counter, customer) => {
  // The reversal has to come first: it makes the sale owe what had been paid, and the write-off
  // below then covers that together with the rest. If there is no payment to reverse, nothing is
  // written off either.
  if (!(await reverseIt(counter, customer))) return false;
  const { money, device } = counter;
  const { id } = customer;
  // The first unpaid sale is taken, so the customer should owe for no other. The amount and the
  // listed sale come from the same row and therefore agree.
  const [sale] = await listUnpaidSales(device.database, { tenantId: 'shop' }, id);
  if (!sale) return false;
  return money.writeOffAll(id, reason, newId(), { amount: sale.owed, listed: [sale.saleId] });
};

/**
 * The 900 in cash meets the price of 900.
 */
const sellPart: Action = async (counter, customer) => {
  const { id: partId, name } = await partOf(counter, customer);
  const tenders = [{ method: 'cash', amount: 900 }] as const;
  const sale = someSale({
    id: newId(),
    customerId: customer.id,
    lines: [{ partId, name, unitPrice: 900 }],
    tenders,
  });
  return counter.device.writer.transaction(recordSale, sale);
};

/** The phone that is kept for one customer. */
export const phoneOf = (read: Reader, { id }: { readonly id: string }) =>
  read.first(sql`SELECT * FROM ${usedDevices} WHERE color = ${id}`, usedDevices);

/**
 * Of the 12000, 5000 is paid in cash and 7000 stays owed, so bringing the phone back has to settle
 * both money and debt.
 */
const sellPhone: Action = async ({ device }, customer) => {
  const { id: usedDeviceId } = (await phoneOf(device.database, customer))!;
  const lines = [{ usedDeviceId, name: 'Galaxy A54', unitPrice: 12_000 }];
  const tenders = [{ method: 'cash', amount: 5000 }] as const;
  const sale = someSale({ id: newId(), customerId: customer.id, lines, tenders });
  return device.writer.transaction(recordSale, sale);
};

/** On another day, the money goes back and the piece is found again. */
const takePartBack: Action = async (counter, customer) =>
  (await writeOffSale(counter, customer)) !== false && adjust(1)(counter, customer);

/**
 * Deleting is tried before reversing, so a reversal is booked when the payment can no longer be
 * deleted.
 */
const takeMoneyBack = [deleteIt, reverseIt];

/** Mistakes, each with what puts them right: the first of these that the app offers. */
export const slips = {
  'pay a part': takeMoneyBack,
  'pay too much': takeMoneyBack,
  'pay with a cheque': takeMoneyBack,
  'leave a deposit': takeMoneyBack,
  'spend credit': takeMoneyBack,
  'leave money on account': takeMoneyBack,
  'pay debts': takeMoneyBack,
  refund: takeMoneyBack,
  'refund the credit': takeMoneyBack,
  'write off': takeMoneyBack,
  'write off all debts': takeMoneyBack,
  'buy on credit': [actions['bring it back']!, writeOffSale],
  'sell a part': [actions['bring it back']!, takePartBack],
  'sell a phone': [actions['bring it back']!],
  'charge a fee': [dropFees],
  'build in five parts': [takeOut],
  'receive fifty pieces': [adjust(-50)],
  'receive five at a wrong price': [takeBackWrong],
  'correct the stock': [adjust(3)],
  'count the stock': [countBeside(5)],
  'note an expense': [unspend],
  'buy a phone': [returnPhone],
  'take in a repair': [cancelIntake],
} satisfies Readonly<Record<string, readonly Action[]>>;

/**
 * The mistakes that `doing` does not find among the shared actions. Numbers here belong with those
 * in `slips`: if -3 became -4 for the stock correction, its way back would have to become 4.
 */
const more: Readonly<Record<string, Action>> = {
  'sell a part': sellPart,
  'sell a phone': sellPhone,
  'build in five parts': buildIn,
  'receive fifty pieces': deliver(50, 700),
  'receive five at a wrong price': deliver(5, WRONG_PRICE),
  'correct the stock': adjust(-3),
  'count the stock': countBeside(-5),
  'note an expense': spend,
  'buy a phone': buyPhone,
  'take in a repair': takeIn,
};

/**
 * The keys stay exact because `slips` is checked with `satisfies`; a type annotation of Record
 * would widen them to string.
 */
export type Slip = keyof typeof slips;

/**
 * Shared actions win over those in `more`. A new slip needs an entry in one of the two, because
 * the exclamation mark hides a missing one from the type checker until the action is called.
 */
export const doing = (slip: Slip): Action => (actions[slip] ?? more[slip])!;
