import { isClosedStatus } from '#core/codes/cases.ts';
import type { PaymentMethod, PaymentType } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { placeOf, whereBooked } from '#features/cash-register/data/index.ts';
import { followCustomerMoney } from './follow-customer-money.ts';
import { takenFrom } from './money-back.ts';
import { readLosses, release } from './surplus.ts';

/** A payment for a repair, with amounts in centimes. */
export interface CasePayment {
  /** Made when the form opens. Saving it twice still makes one payment. */
  readonly id: string;
  readonly caseId: string;
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly type: PaymentType;
  /** The stamp duty that the customer pays on top. */
  readonly stampDuty?: number;
  readonly reference?: string | null;
  readonly note?: string | null;
}

const nothingToPay = text(
  'Cette réparation est déjà payée.',
  'This repair is already paid.',
  'تم دفع ثمن هذا الإصلاح بالفعل.',
);

/** The repair is closed and fully paid, so the customer's credit must not be spent on it. */
export class NothingToPay extends ExplainedError {
  override name = 'NothingToPay';

  constructor() {
    super('NothingToPay', nothingToPay);
  }
}

/**
 * Records a payment for a repair and updates what remains to be paid. Returns the payment's number. Throws
 * `CashRegisterClosed` if no cash can be taken now.
 *
 *     await writer.transaction(recordCasePayment, payment);
 */
export async function recordCasePayment(tx: SyncTransaction, payment: CasePayment): Promise<string> {
  const { id, caseId } = payment;
  const [repair, known] = await Promise.all([
    requireRow(tx, cases, tx.actor.tenantId, caseId),
    tx.first(sql`SELECT number FROM ${payments} WHERE id = ${id}`, pick(payments, 'number')),
  ]);
  if (known) return known.number;
  return followCustomerMoney(tx, repair.customerId, () => writePayment(tx, repair, payment));
}

async function writePayment(
  tx: SyncTransaction,
  repair: Row<typeof cases>,
  payment: CasePayment,
): Promise<string> {
  const { id, caseId, method, type } = payment;
  const { customerId, currency, balance, paidTotal } = repair;
  const [losses, booked, number] = await Promise.all([
    readLosses(tx, repair),
    // Money for a sample repair is not real, so no drawer holds it.
    repair.isDemo ? {} : whereBooked(tx, placeOf(tx), { method }),
    nextReference(tx, 'payment_number'),
  ]);
  const givenUp = sumOf(losses, (loss) => loss.amount);
  const owed = Math.max(0, balance);
  // A closed repair uses only what is still owed, including what was written off. The rest of the payment becomes credit.
  const used = isClosedStatus(repair.status) ? Math.min(payment.amount, owed + givenUp) : payment.amount;
  const isCredit = method === 'customer_credit';
  const amount = isCredit ? used : payment.amount;
  if (amount === 0) throw new NothingToPay();

  await tx.create(
    payments,
    {
      ...booked,
      number,
      customerId,
      caseId,
      amount,
      currency,
      method,
      type,
      stampDutyAmount: payment.stampDuty ?? 0,
      reference: trimToNull(payment.reference),
      note: trimToNull(payment.note),
      receivedAt: tx.now,
      receivedBy: tx.actor.userId,
    },
    { id },
  );

  if (used > 0) {
    const kind = isCredit ? 'credit_applied' : 'payment';
    const paidAfterAll = Math.min(givenUp, Math.max(0, used - owed));
    const settled = used - paidAfterAll;
    await release(tx, caseId, takenFrom(losses, paidAfterAll));
    await Promise.all([
      tx.create(paymentAllocations, { paymentId: id, caseId, amount: used, kind }),
      tx.update(cases, caseId, { paidTotal: paidTotal + settled, balance: balance - settled }),
    ]);
  }
  return number;
}
