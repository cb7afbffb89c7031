import type { PaymentMethod } from '#core/codes/payments.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import { type Discount, discountOf } from '#core/money/discount.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { nextReference } from '#core/sync/references.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { cashSessionForNow, openCashSessionId } from '#features/cash-register/data/index.ts';
import { customerToServe } from '#features/customers/data/index.ts';
import { costMethodSetting, moveStock, requirePart, unitCostOf } from '#features/parts/data/index.ts';
import { followCustomerMoney } from '#features/payments/data/index.ts';
import { openBeforeCash } from '../texts.ts';
import { readRecordedSale } from './recorded-before.ts';
import { allowNegativeStockSetting } from './sales-settings.ts';
import { markSold } from './sold-devices.ts';

/** What the counter sells to one customer at one time. Amounts are in centimes. */
export interface NewSale extends Discount {
  /** Made with the cart: however often it is saved, it is sold once. */
  readonly id: string;
  readonly customerId: string | null;
  readonly priceTier: PriceTier;
  readonly currency: Currency;
  readonly lines: readonly NewSaleLine[];
  /** What was paid in each way. The rest is the customer's debt. */
  readonly tenders: readonly NewTender[];
}

export interface NewSaleLine {
  /** The part that is sold; nothing for what is no part of the shop. */
  readonly partId: string | null;
  /** The used device that is sold. There is one of it. */
  readonly usedDeviceId?: string;
  readonly name: string;
  readonly qty: number;
  /** What the customer was told that one costs. */
  readonly unitPrice: number;
  readonly priceTier: PriceTier;
  /** Whether somebody typed another price than the part has. */
  readonly priceOverridden: boolean;
}

interface NewTender {
  readonly method: PaymentMethod;
  readonly amount: number;
}

/** A sale as it stands in the books. */
export interface RecordedSale {
  readonly id: string;
  readonly number: string;
  readonly total: number;
  /** The parts of which more were sold than there were. */
  readonly soldShort: readonly string[];
}

const customerRequired = text(
  'Une vente à crédit doit être rattachée à un client.',
  'A sale on credit needs a customer.',
  'البيع بالدين يجب أن يُربط بزبون.',
);
const notEnoughStock = text(
  'Stock insuffisant : {part}. La vente sous zéro est désactivée.',
  'Not enough stock: {part}. Selling below zero is turned off.',
  'مخزون غير كافٍ: {part}. البيع تحت الصفر معطّل.',
);

/** Part of the sale is not paid, and nobody is known to owe it. */
export class SaleNeedsCustomer extends ExplainedError {
  override name = 'SaleNeedsCustomer';

  constructor() {
    super('SaleNeedsCustomer', customerRequired);
  }
}

/** The shop sells nothing that it does not have, and somebody else took the last ones. */
export class NotEnoughStock extends ExplainedError {
  override name = 'NotEnoughStock';

  constructor(part: string) {
    super('NotEnoughStock', notEnoughStock, { part });
  }
}

/**
 * What a sale comes to: `saleAmounts([{ qty: 2, unitPrice: 500 }], { ...discount, currency })`. Nobody pays or gives back
 * centimes of a dinar: a percentage of whole dinars takes off whole dinars, and never more than it says.
 */
export function saleAmounts(
  lines: readonly Pick<NewSaleLine, 'qty' | 'unitPrice'>[],
  { currency, ...discount }: Discount & { readonly currency: Currency },
): { readonly subtotal: number; readonly discountAmount: number; readonly total: number } {
  const subtotal = sumOf(lines, ({ qty, unitPrice }) => qty * unitPrice);
  const exact = discountOf(subtotal, discount);
  const isPayable = currency !== 'DZD' || discount.discountPercentBp === null || subtotal % 100 !== 0;
  const discountAmount = isPayable ? exact : exact - (exact % 100);
  return { subtotal, discountAmount, total: subtotal - discountAmount };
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
  // What is written within a millisecond keeps its order by its ids.
  const idOf = (index: number) => ({ id: newId(tx.now + index) });
  // All at once: a long sale would else wait for each line in turn.
  await Promise.all(
    lines.map(async ({ unitCost, ...line }, index) => {
      const lineTotal = line.qty * line.unitPrice;
      const sold = { ...line, saleId: id, unitCost: unitCost ?? 0, lineTotal };
      const lineId = await tx.create(saleLines, sold, idOf(index));
      const { usedDeviceId, name } = line;
      if (usedDeviceId && !isTrial) await markSold(tx, { id: lineId, usedDeviceId, name });
    }),
  );
  const soldShort = isTrial ? [] : await takeFromStock(tx, { id, number }, lines);
  for (const [index, { method, amount }] of tenders.entries()) {
    const payment = {
      number: await nextReference(tx, 'payment_number'),
      customerId,
      saleId: id,
      amount,
      currency,
      method,
      type: 'final',
      receivedAt: tx.now,
      receivedBy: userId,
      cashSessionId: takesCash && method === 'cash' ? cashSessionId : null,
    } as const;
    await tx.create(payments, payment, idOf(index));
  }
  return { id, number, total, soldShort };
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

/** The lines with what the shop knows of their parts and devices; nothing is known to cost where the member may not see it. */
async function withCosts(tx: SyncTransaction, lines: readonly NewSaleLine[]) {
  const { tenantId } = tx.actor;
  const costMethod = costMethodSetting.of(await readTenantSettings(tx, tenantId));
  return Promise.all(
    lines.map(async (line) => {
      if (line.usedDeviceId) {
        const { purchasePrice } = await requireRow(tx, usedDevices, tenantId, line.usedDeviceId);
        return { ...line, sku: null, unitCost: purchasePrice };
      }
      const part = line.partId === null ? undefined : await requirePart(tx, tenantId, line.partId);
      return { ...line, sku: part?.sku ?? null, unitCost: part ? unitCostOf(part, costMethod) : 0 };
    }),
  );
}

/** Gives the names of the parts that there were too few of. */
async function takeFromStock(
  tx: SyncTransaction,
  { id: batchId, number: documentRef }: { readonly id: string; readonly number: string },
  lines: Awaited<ReturnType<typeof withCosts>>,
): Promise<string[]> {
  const { tenantId } = tx.actor;
  const maySellShort = allowNegativeStockSetting.of(await readTenantSettings(tx, tenantId));
  const short = new Set<string>();
  async function take(partId: string, sold: typeof lines): Promise<void> {
    // A part may stand in several lines, at several prices.
    for (const { qty, unitCost } of sold) {
      const part = await requirePart(tx, tenantId, partId);
      if (!part.trackStock) return;
      const left = part.qtyCache - qty;
      if (!maySellShort && left < part.reservedQtyCache) throw new NotEnoughStock(part.name);
      if (left < 0) short.add(part.name);
      await moveStock(tx, part, {
        type: 'sale',
        qty: -qty,
        unitCost,
        occurredAt: tx.now,
        batchId,
        documentRef,
      });
    }
  }
  const byPart = groupBy(lines, ({ partId }) => partId);
  await Promise.all(Array.from(byPart, ([partId, sold]) => take(partId, sold)));
  return [...short];
}
