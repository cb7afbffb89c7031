/*
 * Gives a simulated device named actions to try on one customer's money and repairs. Most of them
 * first read the current state from the device's own database and derive an amount or a target
 * from it. They then write in one of two ways: in a transaction on the device, or through `money`,
 * which needs the server. The two tables at the end split the actions by that difference. Earlier
 * actions change balances and statuses, so nothing is remembered from one to the next, and many
 * resolve to `false` when nothing fits.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { dayOf } from '#core/time/day.ts';
import { defaultZone } from '#core/time/zone.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { readCustomerMoney } from '#features/payments/data/case-balance.ts';
import type { ServerMoney } from '#features/payments/data/corrections/server-money.ts';
import { readCustomerCredit } from '#features/payments/data/customer-credit.ts';
import { canDeletePayment, deletePayment } from '#features/payments/data/delete-payment.ts';
import { readPaymentDetail } from '#features/payments/data/payment-detail.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { readRefundable } from '#features/payments/data/refundable.ts';
import { canReverse, reversalSeen } from '#features/payments/data/reversal.ts';
import { debtsToWriteOff } from '#features/payments/data/write-off.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { readMoneyBack } from '../read-money-back.ts';
import type { SimulatedDevice } from '../simulated-device.ts';

/** A customer with two repairs: one is ready and costs 5000, and the other was only taken in. */
export interface Customer {
  readonly id: string;
  /**
   * Named after the state it starts in. Other actions may hand it over or reopen it, so code that
   * depends on its status reads the row again.
   */
  readonly ready: string;
  readonly pending: string;
}

interface Counter {
  readonly device: SimulatedDevice;
  readonly money: ServerMoney;
}

/** One action with a customer's money or repairs. Resolves to `false` if the app does not offer it now. */
export type Action = (counter: Counter, customer: Customer) => Promise<unknown>;

type Actions = Readonly<Record<string, Action>>;

const reason = 'Erreur de caisse';

/**
 * The type follows from the balance on the device: with 5000 owed, 7000 and 5000 are `final` and
 * 2000 is `partial`. Once nothing is owed, any amount is `partial`, because `final` needs a
 * balance above zero. The repair must already be on the device, as the `!` takes for granted.
 */
const pay =
  (repair: 'ready' | 'pending', amount: number, method: PaymentMethod = 'cash'): Action =>
  async ({ device }, customer) => {
    const caseId = customer[repair];
    const { balance } = (await readRow(device.database, cases, 'shop', caseId))!;
    const type = balance > 0 && amount >= balance ? 'final' : 'partial';
    const payment = { id: newId(), caseId, amount, method, type } as const;
    return device.writer.transaction((tx) => recordCasePayment(tx, payment));
  };

/**
 * Spends at most 2000: a credit of 3500 gives 2000, one of 1200 gives 1200. What the repair still
 * owes does not limit the amount here.
 */
const spendCredit: Action = async ({ device }, { id, ready: caseId }) => {
  const amount = Math.min(2000, await readCustomerCredit(device.database, { tenantId: 'shop' }, id));
  if (amount === 0) return false;
  const payment = { id: newId(), caseId, amount, method: 'customer_credit', type: 'partial' } as const;
  return device.writer.transaction((tx) => recordCasePayment(tx, payment));
};

const leaveOnAccount: Action = ({ money }, { id: customerId, pending: caseId }) => {
  const payment = { customerId, amount: 3000, method: 'cash', reference: '', note: '' } as const;
  return money.takeFromCustomer({ ...payment, share: { caseId, amount: 3000 } }, newId());
};

/**
 * Unlike `leaveOnAccount`, this names no repair for the money. The 5500 is 500 more than the ready
 * repair costs at first.
 */
const payDebts: Action = ({ money }, { id: customerId }) => {
  const payment = { customerId, amount: 5500, method: 'cash', reference: '', note: '' } as const;
  return money.takeFromCustomer(payment, newId());
};

const buyOnCredit: Action = ({ device }, { id: customerId }) => {
  const tenders = [{ method: 'cash', amount: 300 }] as const;
  const sale = someSale({ id: newId(), customerId, lines: [{ unitPrice: 900 }], tenders });
  return device.writer.transaction(recordSale, sale);
};

const bringBack: Action = async ({ device: { database, writer } }, { id: customerId }) => {
  // Without an ORDER BY, the database decides which sale comes first when several are completed.
  const bought = sql`SELECT * FROM ${sales} WHERE customer_id = ${customerId} AND status = 'completed'`;
  const sale = await database.first(bought, sales);
  return sale !== undefined && writer.transaction(voidSale, { id: sale.id, reason, zone: defaultZone });
};

const refundRepair: Action = async ({ device, money }, { id: customerId, ready: caseId }) => {
  const amount = await readRefundable(device.database, caseId);
  const { balance } = (await readRow(device.database, cases, 'shop', caseId))!;
  // Tells the server which figures the device based the refund on. They are read before the
  // request, so the server's own may differ by then.
  const seen = { refundable: amount, balance };
  const refund = { customerId, caseId, amount, method: 'cash', reason, reference: '', seen } as const;
  return amount > 0 && money.refund(refund, newId());
};

const refundCredit: Action = async ({ device, money }, { id: customerId }) => {
  const amount = await readCustomerCredit(device.database, { tenantId: 'shop' }, customerId);
  const seen = { credit: amount };
  // No repair is named, so `seen` holds the customer's credit in place of a repair's refundable
  // amount and balance.
  const refund = { customerId, caseId: null, amount, method: 'cash', reason, reference: '', seen } as const;
  return amount > 0 && money.refund(refund, newId());
};

/** The latest payments first, each with what is left of it. */
export async function paymentsOf(read: Reader, customerId: string) {
  // The `id` settles the order of payments received at the same moment. `reverse` and `remove`
  // rely on this order: index 0 is the latest payment and index -1 the oldest.
  const rows = await read.all(
    sql`SELECT * FROM ${payments} WHERE customer_id = ${customerId} AND deleted_at IS NULL
        ORDER BY received_at DESC, id DESC`,
    payments,
  );
  const details = await Promise.all(rows.map(({ id }) => readPaymentDetail(read, { tenantId: 'shop' }, id)));
  return details.filter((detail) => detail !== undefined);
}

/**
 * Filters before it picks, so `first` means the oldest payment that can still be reversed and has
 * something left, not the oldest of all. With C, B and A offered, newest to oldest, `last` takes C
 * and `first` takes A. With only one offered, both take the same, and with none the action gives
 * `false`.
 */
const reverse =
  (which: 'first' | 'last'): Action =>
  async ({ device, money }, { id }) => {
    const known = await paymentsOf(device.database, id);
    const offered = known.filter((payment) => canReverse(payment) && payment.held.amount !== 0);
    const payment = offered.at(which === 'last' ? 0 : -1);
    if (!payment) return false;
    return money.reverse(payment.id, reason, newId(), reversalSeen(payment, payment.held));
  };

/**
 * Looks only at the latest cheque. If that one cannot be reversed or has nothing left, no older
 * cheque is tried.
 */
const bounceCheque: Action = async ({ device, money }, { id }) => {
  const cheque = (await paymentsOf(device.database, id)).find(({ method }) => method === 'cheque');
  if (!cheque || !canReverse(cheque) || cheque.held.amount === 0) return false;
  return money.reverse(cheque.id, reason, newId(), reversalSeen(cheque, cheque.held));
};

/**
 * Picks like `reverse`, but needs no server: the device's own time decides whether a payment may
 * still be deleted, and the deletion is written on the device.
 */
const remove =
  (which: 'first' | 'last'): Action =>
  async ({ device }, { id }) => {
    const known = await paymentsOf(device.database, id);
    const offered = known.filter((payment) => canDeletePayment(payment, device.now(), defaultZone));
    const payment = offered.at(which === 'last' ? 0 : -1);
    if (!payment) return false;
    const mistake = { id: payment.id, reason };
    return device.writer.transaction((tx) => deletePayment(tx, mistake));
  };

/**
 * The balance goes along twice, as the amount to write off and as the figure the device saw. Zero
 * or less leaves nothing to write off.
 */
const writeOff: Action = async ({ device, money }, { ready }) => {
  const { balance } = (await readRow(device.database, cases, 'shop', ready))!;
  return balance > 0 && money.writeOff(ready, balance, reason, newId(), { balance });
};

/**
 * The total and the ids come from one reading of the debts, so they belong together. Debts of 5000
 * and 600 send 5600 with two ids.
 */
const writeOffAll: Action = async ({ device, money }, { id }) => {
  const debts = debtsToWriteOff(await readCustomerMoney(device.database, { tenantId: 'shop' }, id));
  const amount = sumOf(debts, ({ owed }) => owed);
  const listed = debts.map((debt) => debt.id);
  return amount > 0 && money.writeOffAll(id, reason, newId(), { amount, listed });
};

/**
 * Gives at most one id, that of an item in the highest `cycle`, so items of earlier cycles are
 * left out. A repair without items gives an empty array.
 */
export async function deviceIdsOf(read: Reader, caseId: string): Promise<string[]> {
  const newest = sql`SELECT * FROM ${caseItems} WHERE case_id = ${caseId} ORDER BY cycle DESC LIMIT 1`;
  return (await read.all(newest, caseItems)).map(({ id }) => id);
}

/** Offers a price of 9000. A customer who refuses it only owes the diagnosis. */
const answerPrice =
  (isAccepted: boolean): Action =>
  async ({ device }, { pending: caseId }) => {
    const itemIds = await deviceIdsOf(device.database, caseId);
    const found = { diagnosis: 'Oxydé', proposedRepair: '', laborPrice: null, proposedPrice: 9000 };
    const repairable = { notRepairable: false, notRepairableReason: '' };
    const diagnoses = itemIds.map((itemId) => ({ ...found, ...repairable, itemId }));
    // Saved in a transaction of its own before the decision, so that there is a price to answer.
    // If recording the decision fails, the diagnosis stays.
    await device.writer.transaction(saveDiagnosis, { caseId, entries: diagnoses, canSetPrice: true });
    const answers = itemIds.map((itemId) => ({ itemId, isAccepted }));
    return device.writer.transaction(recordCustomerDecision, { caseId, entries: answers });
  };

const giveBack =
  (repair: 'ready' | 'pending', fee: number): Action =>
  async ({ device }, customer) => {
    const caseId = customer[repair];
    const diagnosisFees = new Map((await deviceIdsOf(device.database, caseId)).map((id) => [id, fee]));
    const now = device.now();
    // The balance is not read first, so the customer may still owe something here. `leavesDebt` is
    // therefore set whatever the balance is.
    return device.writer.transaction(handOverCase, {
      caseId,
      leavesDebt: true,
      diagnosisFees,
      today: dayOf(now),
    });
  };

const cancel =
  (paymentHandling: 'refund' | 'keep_as_credit'): Action =>
  async ({ device }, { ready, pending }) => {
    // The ready repair is chosen only while its status is `pending`, as after a reopening.
    // Otherwise the other repair is cancelled, and its status is not read here.
    const isBack = (await readRow(device.database, cases, 'shop', ready))!.status === 'pending';
    const caseId = isBack ? ready : pending;
    const seen = await readMoneyBack(device.database, caseId);
    return device.writer.transaction(cancelCase, { caseId, reason: 'duplicate', paymentHandling, seen });
  };

/**
 * Does not check whether the repair was handed over, so `reopenCase` has to deal with one that is
 * still open.
 */
const reopen: Action = async ({ device }, { ready: caseId }) => {
  const itemIds = await deviceIdsOf(device.database, caseId);
  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  const now = device.now();
  return device.writer.transaction(reopenCase, { caseId, itemIds, ...because, today: dayOf(now) });
};

/** Charges a fee on a repair that is not finished yet. */
const chargeFee: Action = async ({ device }, { ready, pending }) => {
  const { status } = (await readRow(device.database, cases, 'shop', ready))!;
  // The ready repair comes first as long as it is open. Once it is closed, the fee goes to the
  // other one.
  const caseId = isClosedStatus(status) ? pending : ready;
  const fee = { id: newId(), type: 'delivery', label: 'Taxi', amount: 800 } as const;
  return device.writer.transaction(setExtraFees, caseId, [fee], []);
};

/** Actions that work without a connection. */
export const offlineActions: Actions = {
  'pay a part': pay('ready', 2000),
  'pay too much': pay('ready', 7000),
  'pay with a cheque': pay('ready', 5000, 'cheque'),
  'leave a deposit': pay('pending', 2000),
  'spend credit': spendCredit,
  'delete the first payment': remove('first'),
  'delete the last payment': remove('last'),
  'charge a fee': chargeFee,
  'accept the price': answerPrice(true),
  'refuse the price': answerPrice(false),
  'return without a fee': giveBack('pending', 0),
  'hand over': giveBack('ready', 0),
  'cancel for credit': cancel('keep_as_credit'),
  'cancel for money': cancel('refund'),
  reopen,
  'buy on credit': buyOnCredit,
  'bring it back': bringBack,
};

/**
 * Everything added here goes through `money` and so needs a connection. An action that only writes
 * on the device belongs in `offlineActions`, from where it is included here too.
 */
export const actions: Actions = {
  ...offlineActions,
  'leave money on account': leaveOnAccount,
  'pay debts': payDebts,
  refund: refundRepair,
  'refund the credit': refundCredit,
  'reverse the first payment': reverse('first'),
  'reverse the last payment': reverse('last'),
  'bounce the cheque': bounceCheque,
  'write off': writeOff,
  'write off all debts': writeOffAll,
};
