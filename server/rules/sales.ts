import { groupBy, sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { takenFrom } from '#features/payments/data/index.ts';
import {
  hasUsedDevice,
  lossesOfSale,
  readHeldTenders,
  readTakenPieces,
  reversalOf,
  voidLock,
} from '#features/sales/data/index.ts';
import { book } from '../exports/bookings.ts';
import { Refusal } from '../http/refusal.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { Step } from '../sync/apply-operation.ts';
import { Conflict } from '../sync/conflict.ts';
import { madeAtOf } from '../sync/server-time.ts';
import { nextNumber } from './document-numbers.ts';
import { putInDrawer } from './money/put-in-drawer.ts';
import { type Rule, through } from './settle.ts';
import { readZone } from './shop-zone.ts';

type Sale = Row<typeof sales>;

/** A sale can only be voided once. A second void would return the stock and the money twice. */
export const saleStep: Step = async (shop, operation, _, before) => {
  if (!before || !('status' in operation.changes)) return;
  const settings = await readTenantSettings(shop.tx, shop.tenantId);
  const sold = before as Sale;
  // A void that was refused is dated anew when it is tried again, but its goods and money had gone back before.
  const { voidedAt } = (await shop.read(sales, sold.id))!;
  const madeAt = Math.min(voidedAt ?? shop.now, madeAtOf(operation, shop));
  // Near midnight, a slightly wrong clock may still have shown the day of the sale.
  const now = Math.max(sold.soldAt, madeAt - WRONG_CLOCK_MS);
  const voidable = { ...sold, hasUsedDevice: await hasUsedDevice(shop.tx, sold.id) };
  const lock = voidLock(voidable, { settings, now, zone: await readZone(shop) });
  if (lock === 'isVoided') throw new Conflict('sale_already_voided');
  if (lock === 'isTooLate') throw new Refusal(422, 'sale_void_window_closed');
};

export const saleMargins: Rule = {
  follows: [through(sales, 'id'), through(saleLines, 'saleId')],
  async bringUpToDate(shop, ids) {
    const lines = groupBy(await shop.find(saleLines, sql`sale_id IN ${ids}`), ({ saleId }) => saleId);
    for (const sale of await shop.find(sales, sql`id IN ${ids}`)) {
      const costTotal = sumOf(lines.get(sale.id) ?? [], ({ qty, unitCost }) => qty * unitCost);
      await shop.updateIfChanged(sales, sale, { costTotal, margin: sale.total - costTotal });
    }
  },
};

/** Returns the pieces and the money of a voided sale. The device that voided it may not have known of all payments. */
export const voidedSales: Rule = {
  follows: [through(sales, 'id')],
  async bringUpToDate(shop, ids) {
    for (const sale of await shop.find(sales, sql`id IN ${ids} AND status = 'voided'`)) {
      await returnPieces(shop, sale);
      await countHandedOut(shop, sale);
      await returnPayments(shop, sale);
      for (const { id } of await shop.find(payments, lossesOfSale(sale.id))) await shop.delete(payments, id);
    }
  },
};

async function returnPieces(shop: ShopWriter, { id, number, branchId, voidedAt, voidedBy }: Sale) {
  for (const { partId, qty, unitCost } of await readTakenPieces(shop.tx, id)) {
    const part = await shop.read(parts, partId);
    if (!part?.trackStock) continue;
    await shop.create(stockMovements, {
      partId,
      type: 'sale_return',
      qty,
      qtyAfter: part.qtyCache + qty,
      unitCost,
      batchId: id,
      documentRef: number,
      branchId,
      userId: voidedBy,
      occurredAt: voidedAt ?? shop.now,
    });
  }
}

/**
 * Whoever voided the sale may have handed out a payment that others had corrected before. That money comes out of what the customer
 * has paid instead, which is always by credit.
 */
async function countHandedOut(shop: ShopWriter, { id: saleId }: Sale) {
  const held = await readHeldTenders(shop.tx, shop.tenantId, saleId);
  const paidInstead = sumOf(
    held.filter(({ method }) => method === 'customer_credit'),
    ({ amount }) => amount,
  );
  if (paidInstead === 0) return;
  const handedOut = await shop.tx.all(
    sql`SELECT id, -amount AS amount FROM ${payments} WHERE sale_id = ${saleId} AND type = 'reversal'
          AND method <> 'customer_credit' AND deleted_at IS NOT NULL`,
    pick(payments, 'id', 'amount'),
  );
  for (const { id, amount } of takenFrom(handedOut, paidInstead)) {
    await shop.update(payments, id, { amount: -amount, reversedPaymentId: null, deletedAt: null });
  }
}

/**
 * Gives back the payments that the device did not know of. Nobody has handed them out, so they become the customer's credit. Who has no
 * account is paid at the counter.
 */
async function returnPayments(shop: ShopWriter, { id: saleId, voidedAt, voidedBy, voidReason }: Sale) {
  const { tenantId } = shop;
  for (const payment of await readHeldTenders(shop.tx, tenantId, saleId)) {
    const holder = { tenantId, deviceId: payment.originDeviceId ?? '' };
    await shop.update(payments, payment.id, { isReversed: true });
    const id = await shop.create(payments, {
      ...reversalOf(payment),
      ...(payment.customerId !== null && { method: 'customer_credit' }),
      number: await nextNumber(shop, holder, 'payment_number'),
      branchId: payment.branchId,
      originDeviceId: payment.originDeviceId,
      reason: voidReason,
      receivedAt: voidedAt ?? shop.now,
      receivedBy: voidedBy,
    });
    await book(shop, id);
    await putInDrawer(shop, sql`m.id = ${id}`);
  }
}
