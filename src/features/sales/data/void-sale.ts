import { readRow, requireRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { requireAsSeen } from '#core/seen/changed-meanwhile.ts';
import { readTenantSettings, type TenantSettings } from '#core/shop/tenant-settings.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { dayOf } from '#core/time/day.ts';
import type { Zone } from '#core/time/zone.ts';
import { placeOf, whereBooked } from '#features/cash-register/data/index.ts';
import { moveStock } from '#features/parts/data/index.ts';
import { followCustomerMoney, type MoneyBack } from '#features/payments/data/index.ts';
import { openBeforeCash } from '../texts.ts';
import { lossesOfSale, readHeldTenders, readTakenPieces, returnedFor, reversalOf } from './held-by-sale.ts';
import { voidSameDaySetting } from './sales-settings.ts';
import { hasUsedDevice, markBack } from './sold-devices.ts';

type Sale = Row<typeof sales>;

const refusals = {
  isVoided: text('Cette vente est déjà annulée.', 'This sale is already voided.', 'هذا البيع ملغى مسبقًا.'),
  isTooLate: text(
    "Cette vente n'est plus annulable : seules les ventes du jour le sont.",
    "This sale can no longer be voided: only today's sales can.",
    'لم يعد بالإمكان إلغاء هذا البيع: لا تُلغى إلا مبيعات اليوم.',
  ),
} satisfies Record<string, Text>;

export type VoidLock = keyof typeof refusals;

/** The sale cannot be voided, for instance because a colleague has just done so. */
export class SaleNotVoidable extends ExplainedError {
  override name = 'SaleNotVoidable';

  constructor(lock: VoidLock) {
    super(`SaleNotVoidable: ${lock}`, refusals[lock]);
  }
}

interface Voidable extends Pick<Sale, 'status' | 'soldAt'> {
  /** Such a sale can be voided on any day: nothing else brings back a device that was sold by mistake. */
  readonly hasUsedDevice: boolean;
}

interface Moment {
  readonly settings: TenantSettings;
  readonly now: number;
  /** The shop's time zone, which decides when its day ends. */
  readonly zone: Zone;
}

/** Why a sale cannot be voided now. Undefined if it can. */
export function voidLock(
  { status, soldAt, hasUsedDevice }: Voidable,
  { settings, now, zone }: Moment,
): VoidLock | undefined {
  if (status === 'voided') return 'isVoided';
  const isOver = voidSameDaySetting.of(settings) && dayOf(soldAt, zone) !== dayOf(now, zone);
  return isOver && !hasUsedDevice ? 'isTooLate' : undefined;
}

/**
 * Whether what a customer owes for a sale can be written off. On its own day, the sale is voided instead. Later, they may have
 * kept even a used device without paying.
 */
export function canWriteOffSale(
  sale: Pick<Sale, 'status' | 'soldAt' | 'customerId'> & { readonly owed: number },
  moment: Moment,
): boolean {
  const isOver = voidLock({ ...sale, hasUsedDevice: false }, moment) === 'isTooLate';
  return isOver && sale.customerId !== null && sale.owed > 0;
}

interface Voiding extends Pick<Moment, 'zone'> {
  readonly id: string;
  readonly reason: string;
  /** What the member was told to give back. */
  readonly seen?: MoneyBack | undefined;
}

/**
 * Voids a sale: its parts return to the stock, its payments are given back, and the customer owes nothing for it. The
 * sale stays in the books. Throws `SaleNotVoidable`, or `CashRegisterClosed` if cash cannot be given back now.
 *
 *     await writer.transaction(voidSale, { id, reason, zone });
 */
export async function voidSale(tx: SyncTransaction, { id, reason, zone, seen }: Voiding): Promise<void> {
  const { tenantId, userId } = tx.actor;
  const sale = await requireRow(tx, sales, tenantId, id);
  const settings = await readTenantSettings(tx, tenantId);
  const voidable = { ...sale, hasUsedDevice: await hasUsedDevice(tx, id) };
  const lock = voidLock(voidable, { settings, now: tx.now, zone });
  if (lock) throw new SaleNotVoidable(lock);
  const voidReason = reason.trim();
  await followCustomerMoney(tx, sale.customerId, async () => {
    const marks = { status: 'voided', voidedAt: tx.now, voidedBy: userId, voidReason } as const;
    await tx.update(sales, id, marks, { meta: { action: 'void' } });
    await returnPieces(tx, sale);
    await markBack(tx, id);
    await returnMoney(tx, id, { reason: voidReason, seen });
    // The server deletes them itself when the void arrives.
    await tx.run(sql`UPDATE ${payments} SET deleted_at = ${tx.now} WHERE ${lossesOfSale(id)}`);
  });
}

async function returnPieces(tx: SyncTransaction, { id: batchId, number: documentRef }: Sale): Promise<void> {
  for (const pieces of await readTakenPieces(tx, batchId)) {
    const { partId, qty, unitCost } = pieces;
    const part = await readRow(tx, parts, tx.actor.tenantId, partId);
    if (!part?.trackStock) continue;
    const movement = { type: 'sale_return', qty, unitCost, batchId, documentRef } as const;
    await moveStock(tx, part, { ...movement, occurredAt: tx.now });
  }
}

async function returnMoney(
  tx: SyncTransaction,
  saleId: string,
  { reason, seen }: Pick<Voiding, 'reason' | 'seen'>,
): Promise<void> {
  const { tenantId, userId } = tx.actor;
  const held = await readHeldTenders(tx, tenantId, saleId);
  if (seen) requireAsSeen(seen, returnedFor(held));
  for (const payment of held) {
    const { method } = payment;
    const movement = { method, reverses: payment, refusal: openBeforeCash };
    await tx.create(payments, {
      ...reversalOf(payment),
      ...(await whereBooked(tx, placeOf(tx), movement)),
      number: await nextReference(tx, 'payment_number'),
      reason,
      receivedAt: tx.now,
      receivedBy: userId,
    });
    // The server sets this column itself when the reversal arrives.
    await tx.run(sql`UPDATE ${payments} SET is_reversed = 1 WHERE id = ${payment.id}`);
  }
}
