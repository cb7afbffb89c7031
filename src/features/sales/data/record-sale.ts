import { sumIfKnown, sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { readNumberToCall } from '#core/shop/number-to-call.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { cashSessionForNow, openCashSessionId, placeOf } from '#features/cash-register/data/index.ts';
import { customerToServe } from '#features/customers/data/index.ts';
import { followCustomerMoney } from '#features/payments/data/index.ts';
import { openBeforeCash } from '../texts.ts';
import type { NewSale, NewSaleLine } from './new-sale.ts';
import { readRecordedSale } from './recorded-before.ts';
import { saleAmounts } from './sale-amounts.ts';
import { SaleNeedsCustomer } from './sale-refused.ts';
import { markSold } from './sold-devices.ts';
import { takeFromStock, withCosts } from './sold-stock.ts';

/** A recorded sale with the number that it got. */
export interface RecordedSale {
  readonly id: string;
  readonly number: string;
  readonly total: number;
  /** The names of parts of which more were sold than the stock holds. */
  readonly soldShort: readonly string[];
}

/**
 * Records a sale at the counter: takes its parts out of the stock, puts the money into the drawer, and adds what is
 * not paid to the customer's debts. If that is not possible, it throws an `ExplainedError` such as
 * `CashRegisterClosed`, and writes nothing.
 *
 *     const { number } = await writer.transaction(recordSale, sale);
 */
export async function recordSale(tx: SyncTransaction, given: NewSale): Promise<RecordedSale> {
  const samples = await sampleRowIds(tx);
  // A sale to the sample customer is a trial. It moves neither the real stock nor the money in the drawer.
  const isTrial = given.customerId !== null && samples.has(given.customerId);
  const sale = isTrial ? given : { ...given, lines: given.lines.map((line) => withoutSample(line, samples)) };
  const known = await readRecordedSale(tx, { ...sale, total: saleAmounts(sale.lines, sale).total });
  return known ?? followCustomerMoney(tx, sale.customerId, () => writeSale(tx, sale, isTrial));
}

/** If a sample part is sold to a real customer, the line stays but names no part: the server does not know it. */
function withoutSample(line: NewSaleLine, samples: ReadonlySet<string>): NewSaleLine {
  return line.partId !== null && samples.has(line.partId) ? { ...line, partId: null } : line;
}

async function writeSale(tx: SyncTransaction, sale: NewSale, isTrial: boolean): Promise<RecordedSale> {
  const { id, customerId, priceTier, discountPercentBp, currency, tenders } = sale;
  const { tenantId, userId } = tx.actor;
  const { total, ...amounts } = saleAmounts(sale.lines, sale);
  const paid = sumOf(tenders, ({ amount }) => amount);
  refuseUnsound(sale, paid - total);
  if (paid < total && customerId === null) throw new SaleNeedsCustomer();
  const customer = customerId === null ? null : await customerToServe(tx, tenantId, customerId);

  const place = placeOf(tx);
  const takesCash = !isTrial && tenders.some(({ method }) => method === 'cash');
  const [cashSessionId, lines, number, customerPhone] = await Promise.all([
    takesCash ? cashSessionForNow(tx, place, openBeforeCash) : openCashSessionId(tx, place),
    withCosts(tx, sale.lines),
    nextReference(tx, 'sale'),
    customerId === null ? null : readNumberToCall(tx, customerId),
  ]);
  const costTotal = sumIfKnown(lines, ({ qty, unitCost }) => unitCost && qty * unitCost);
  await tx.create(
    sales,
    {
      ...amounts,
      number,
      customerId,
      customerName: customer?.name ?? null,
      customerPhone,
      priceTier,
      discountPercentBp,
      total,
      costTotal,
      margin: costTotal === null ? null : total - costTotal,
      currency,
      soldBy: userId,
      soldAt: tx.now,
      cashSessionId: isTrial ? null : cashSessionId,
    },
    { id },
  );
  const [soldShort] = await Promise.all([
    isTrial ? [] : takeFromStock(tx, { id, number }, lines),
    writeLines(tx, { id, isTrial }, lines),
    writeTenders(tx, sale, takesCash ? cashSessionId : null),
  ]);
  return { id, number, total, soldShort };
}

/** Ids begin with a time. A millisecond more for each row keeps rows that are written together in their order. */
const idInOrder = (tx: SyncTransaction, index: number) => ({ id: newId(tx.now + index) });

/** Writes all lines at once. One after another would take long for a long sale. */
async function writeLines(
  tx: SyncTransaction,
  sale: { readonly id: string; readonly isTrial: boolean },
  lines: Awaited<ReturnType<typeof withCosts>>,
): Promise<void> {
  const write = async (line: (typeof lines)[number], index: number) => {
    const sold = { ...line, saleId: sale.id, lineTotal: line.qty * line.unitPrice };
    const id = await tx.create(saleLines, sold, idInOrder(tx, index));
    const { usedDeviceId, name } = line;
    if (usedDeviceId && !sale.isTrial) await markSold(tx, { id, usedDeviceId, name });
  };
  await Promise.all(lines.map(write));
}

/** Writes the payments. `drawer` is the cash session that receives the cash, null for a trial. */
async function writeTenders(
  tx: SyncTransaction,
  { id: saleId, customerId, currency, tenders }: NewSale,
  drawer: string | null,
): Promise<void> {
  for (const [index, { method, amount }] of tenders.entries()) {
    const payment = {
      number: await nextReference(tx, 'payment_number'),
      customerId,
      saleId,
      amount,
      currency,
      method,
      type: 'final',
      receivedAt: tx.now,
      receivedBy: tx.actor.userId,
      cashSessionId: method === 'cash' ? drawer : null,
    } as const;
    await tx.create(payments, payment, idInOrder(tx, index));
  }
}

/** The cart already prevents all of this. Checked again, as such a sale would falsify the books. */
function refuseUnsound({ lines, tenders }: NewSale, overpaid: number): void {
  const isSound =
    lines.length > 0 &&
    lines.every(
      ({ qty, unitPrice, usedDeviceId }) => unitPrice >= 0 && (usedDeviceId ? qty === 1 : qty >= 1),
    ) &&
    tenders.every(({ method, amount }) => amount > 0 && method !== 'customer_credit') &&
    overpaid <= 0;
  if (!isSound) throw new Error('A sale does not add up');
}
