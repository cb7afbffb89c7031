import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { cashSessionForNow, openCashSessionId } from '#features/cash-register/data/index.ts';
import { customerToServe } from '#features/customers/data/index.ts';
import { followCustomerMoney } from '#features/payments/data/index.ts';
import { openBeforeCash } from '../texts.ts';
import type { NewSale, NewSaleLine } from './new-sale.ts';
import { readRecordedSale } from './recorded-before.ts';
import { saleAmounts } from './sale-amounts.ts';
import { SaleNeedsCustomer } from './sale-refused.ts';
import { markSold } from './sold-devices.ts';
import { takeFromStock, withCosts } from './sold-stock.ts';

/** A sale as it stands in the books. */
export interface RecordedSale {
  readonly id: string;
  readonly number: string;
  readonly total: number;
  /** The parts of which more were sold than there were. */
  readonly soldShort: readonly string[];
}

/**
 * Sells something at the counter: writes the sale, takes its parts out of the stock, puts the money into the till and the
 * rest on the customer's account. Throws an `ExplainedError`, such as `CashRegisterClosed`, and writes nothing, where that
 * cannot be.
 *
 *     const { number } = await writer.transaction(recordSale, sale);
 */
export async function recordSale(tx: SyncTransaction, given: NewSale): Promise<RecordedSale> {
  const samples = await sampleRowIds(tx);
  // Who tries the app out sells nothing that is really there, and nobody counts that money in the drawer.
  const isTrial = given.customerId !== null && samples.has(given.customerId);
  const sale = isTrial ? given : { ...given, lines: given.lines.map((line) => withoutSample(line, samples)) };
  const known = await readRecordedSale(tx, { ...sale, total: saleAmounts(sale.lines, sale).total });
  return known ?? followCustomerMoney(tx, sale.customerId, () => writeSale(tx, sale, isTrial));
}

/** A sample part that is really sold is none of the shop's: the sale stands without it. */
function withoutSample(line: NewSaleLine, samples: ReadonlySet<string>): NewSaleLine {
  return line.partId !== null && samples.has(line.partId) ? { ...line, partId: null } : line;
}

async function writeSale(tx: SyncTransaction, sale: NewSale, isTrial: boolean): Promise<RecordedSale> {
  const { id, customerId, priceTier, discountPercentBp, currency, tenders } = sale;
  const { tenantId, userId, branchId = null } = tx.actor;
  const { total, ...amounts } = saleAmounts(sale.lines, sale);
  const paid = sumOf(tenders, ({ amount }) => amount);
  refuseUnsound(sale, paid - total);
  if (paid < total && customerId === null) throw new SaleNeedsCustomer();
  const customer = customerId === null ? null : await customerToServe(tx, tenantId, customerId);

  const place = { tenantId, branchId, deviceId: tx.deviceId };
  const takesCash = !isTrial && tenders.some(({ method }) => method === 'cash');
  const cashSessionId = await (takesCash
    ? cashSessionForNow(tx, place, openBeforeCash)
    : openCashSessionId(tx, place));
  const lines = await withCosts(tx, sale.lines);
  const costTotal = sumOf(lines, ({ qty, unitCost }) => qty * (unitCost ?? 0));
  const number = await nextReference(tx, 'sale');
  await tx.create(
    sales,
    {
      ...amounts,
      number,
      customerId,
      customerName: customer?.name ?? null,
      customerPhone: customer?.primaryPhone ?? null,
      priceTier,
      discountPercentBp,
      total,
      costTotal,
      margin: total - costTotal,
      currency,
      soldBy: userId,
      soldAt: tx.now,
      cashSessionId: isTrial ? null : cashSessionId,
    },
    { id },
  );
  await writeLines(tx, { id, isTrial }, lines);
  const soldShort = isTrial ? [] : await takeFromStock(tx, { id, number }, lines);
  await writeTenders(tx, sale, takesCash ? cashSessionId : null);
  return { id, number, total, soldShort };
}

/** What is written within a millisecond keeps its order by its ids. */
const idInOrder = (tx: SyncTransaction, index: number) => ({ id: newId(tx.now + index) });

/** All at once: a long sale would else wait for each line in turn. */
async function writeLines(
  tx: SyncTransaction,
  sale: { readonly id: string; readonly isTrial: boolean },
  lines: Awaited<ReturnType<typeof withCosts>>,
): Promise<void> {
  const write = async ({ unitCost, ...line }: (typeof lines)[number], index: number) => {
    const lineTotal = line.qty * line.unitPrice;
    const sold = { ...line, saleId: sale.id, unitCost: unitCost ?? 0, lineTotal };
    const id = await tx.create(saleLines, sold, idInOrder(tx, index));
    const { usedDeviceId, name } = line;
    if (usedDeviceId && !sale.isTrial) await markSold(tx, { id, usedDeviceId, name });
  };
  await Promise.all(lines.map(write));
}

/** Cash lies in the drawer of that session; nothing is in one while the app is tried out. */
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

/** The cart lets none of this through; here it would falsify the books. */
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
