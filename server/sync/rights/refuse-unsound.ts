import type { StockMovementType } from '#core/codes/parts.ts';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { unallocatedAmount } from '#features/payments/data/index.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { Refusal } from '../../http/refusal.ts';
import { wrongNumbersOf } from '../../parts/wrong-numbers.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { numberingOf } from '../numbered-tables.ts';
import { isSetAside } from '../reference-ranges.ts';

/** The new values in a change, by field. Values that the row already has are left out. */
interface Written {
  readonly shop: ShopWriter;
  readonly values: Readonly<Record<string, SqlValue>>;
}

type Check = (written: Written) => boolean | Promise<boolean>;

/**
 * Checks for amounts that no app would ever send. Conflicts between honest devices are not refused here but settled by
 * the rules, for example when two members both collected the same balance.
 */
const checks: Readonly<Record<string, Check>> = {
  [payments.name]: soundPayment,
  [paymentAllocations.name]: withinPayment,
  [expenses.name]: soundExpense,
  [sales.name]: soundSale,
  [saleLines.name]: soundLine,
  [caseParts.name]: soundLine,
  [stockMovements.name]: soundMovement,
  [parts.name]: ({ values }) => wrongNumbersOf(values).length === 0,
};

/** Refuses changes that no unmodified app would make, whoever is signed in. */
export async function refuseUnsound(table: SyncedTable, op: string, written: Written): Promise<void> {
  const { shop, values } = written;
  const numbering = numberingOf(table);
  const number = numbering && values[numbering.field];
  // Numbers must come from ranges that the server has reserved.
  if (
    number !== undefined &&
    !(await isSetAside(shop.tx, shop.tenantId, numbering!.sequence, String(number)))
  ) {
    throw new Refusal(403, 'sync_field_not_writable');
  }
  // Deleting writes no values.
  if (op !== 'delete' && !((await checks[table.name]?.(written)) ?? true))
    throw new Refusal(403, 'amount_invalid');
}

/** Payments must be positive. Only voiding a sale returns money, and never more than was paid. */
async function soundPayment({ shop, values }: Written): Promise<boolean> {
  const { amount, stampDutyAmount, type, saleId, reversedPaymentId, method, customerId } = values;
  if (type !== 'reversal') {
    const isSomebodys = method !== 'customer_credit' || customerId !== undefined;
    return (
      reversedPaymentId === undefined &&
      isSomebodys &&
      Number(amount) > 0 &&
      Number(stampDutyAmount ?? 0) >= 0
    );
  }
  const reversed = await shop.read(payments, String(reversedPaymentId));
  if (saleId === undefined || reversed?.saleId !== saleId) return false;
  return Number(amount) <= 0 && -Number(amount) <= reversed.amount;
}

/** The parts of a payment must not add up to more than its amount. */
async function withinPayment({ shop, values: { amount, paymentId } }: Written): Promise<boolean> {
  const payment = await shop.read(payments, String(paymentId));
  if (!payment) return false;
  const allocations = await shop.find(paymentAllocations, sql`payment_id = ${payment.id}`);
  return Number(amount) > 0 && Number(amount) <= unallocatedAmount({ ...payment, allocations });
}

function soundExpense({ values: { amount } }: Written): boolean {
  return amount === undefined || Number(amount) > 0;
}

function soundSale({ values: { subtotal = 0, discountAmount = 0, total = 0 } }: Written): boolean {
  const discount = Number(discountAmount);
  return discount >= 0 && Number(total) >= 0 && Number(total) === Number(subtotal) - discount;
}

/** A line of a repair or a sale. Each used device exists only once. */
function soundLine({
  values: { qty = 1, unitPrice = 0, sellPrice = unitPrice, lineTotal = 0, usedDeviceId },
}: Written): boolean {
  if (usedDeviceId !== undefined && Number(qty) !== 1) return false;
  return Number(qty) > 0 && Number(sellPrice) >= 0 && Number(lineTotal) === Number(qty) * Number(sellPrice);
}

/** Whether pieces enter the stock (1) or leave it (-1). */
const ways: Partial<Record<StockMovementType, 1 | -1>> = {
  purchase: 1,
  case_use: -1,
  case_return: 1,
  sale: -1,
  sale_return: 1,
};

/** Pieces that a repair takes or returns must name its line, for `takenByRepairs`. */
async function soundMovement({ shop, values }: Written): Promise<boolean> {
  const { type, qty, casePartId } = values;
  const way = ways[type as StockMovementType];
  if (way !== undefined && Number(qty) * way <= 0) return false;
  if (type === 'case_use' || type === 'case_return') return casePartId !== undefined;
  return (type !== 'sale' && type !== 'sale_return') || (await isOfSale(shop, values));
}

/** A sale must not take more pieces than it sold, or return more than it took. */
async function isOfSale(
  { tx }: ShopWriter,
  { batchId, partId = null, qty }: Written['values'],
): Promise<boolean> {
  if (batchId === undefined) return false;
  const quantities = { sold: integer(), left: integer() };
  const { sold, left } = (await tx.first(
    sql`SELECT (SELECT coalesce(sum(qty), 0) FROM ${saleLines} WHERE sale_id = ${batchId} AND part_id = ${partId}) AS sold,
          (SELECT -coalesce(sum(qty), 0) FROM ${standingMovements} WHERE batch_id = ${batchId} AND part_id = ${partId}) AS left`,
    quantities,
  ))!;
  const taken = left - Number(qty);
  return taken >= 0 && taken <= sold;
}
