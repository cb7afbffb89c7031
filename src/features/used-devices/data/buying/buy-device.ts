import type { SellerIdType } from '#core/codes/used-devices.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { readRow } from '#core/db/read-rows.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import type { SealedSellerDocument } from '#core/files/records/seller-documents.ts';
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { type FunctionalChecks, functionalChecksJson } from '#features/cases/data/index.ts';
import { cashSessionForNow, placeOf } from '#features/cash-register/data/index.ts';

/** A used device that the shop buys, and its seller. Amounts are in centimes. */
export interface NewPurchase {
  /** Made with the empty form. Saving it twice still buys and pays the device once. */
  readonly id: string;
  readonly deviceCategoryId: string | null;
  readonly brand: string;
  readonly model: string;
  readonly color: string;
  readonly storage: string;
  readonly serialImei: string;
  readonly condition: readonly string[];
  readonly checks: FunctionalChecks;
  readonly purchasePrice: number;
  readonly askingPrice: number | null;
  readonly currency: Currency;
  readonly note: string;
  readonly sellerName: string;
  readonly sellerPhone: string;
  readonly sellerIdType: SellerIdType;
  readonly sellerIdNumber: string;
  /** The photos of the seller's identity document, and their signature. */
  readonly papers: readonly SealedSellerDocument[];
}

const openBeforeBuying = text(
  'Ouvrez la caisse avant de payer le vendeur en espèces.',
  'Open the cash register before paying the seller in cash.',
  'افتح الصندوق قبل الدفع للبائع نقدًا.',
);

/**
 * Buys a used device: adds it to the stock, pays the seller out of the drawer and attaches the papers, all or nothing.
 * Returns the device's id. Throws `CashRegisterClosed` if no cash can be paid now.
 *
 *     const id = await writer.transaction(buyDevice, purchase);
 */
export async function buyDevice(tx: SyncTransaction, purchase: NewPurchase): Promise<string> {
  const { id, purchasePrice, currency, papers } = purchase;
  const { tenantId, userId } = tx.actor;
  if (await readRow(tx, usedDevices, tenantId, id)) return id;

  const cashSessionId = await cashSessionForNow(tx, placeOf(tx), openBeforeBuying);
  const reference = await nextReference(tx, 'used_device');
  // The server creates the same expense, with this id, when the purchase arrives.
  const expenseId = await tx.asServerData().create(expenses, {
    category: 'used_device_purchase',
    amount: purchasePrice,
    currency,
    method: 'cash',
    spentAt: tx.now,
    userId,
    cashSessionId,
    reference,
  });
  const device = {
    reference,
    purchasePrice,
    currency,
    cashSessionId,
    expenseId,
    deviceCategoryId: purchase.deviceCategoryId,
    brand: trimToNull(purchase.brand),
    model: trimToNull(purchase.model),
    color: trimToNull(purchase.color),
    storage: trimToNull(purchase.storage),
    serialImei: serialOf(purchase.serialImei),
    condition: JSON.stringify(purchase.condition),
    checks: functionalChecksJson(purchase.checks),
    askingPrice: purchase.askingPrice,
    sellerName: purchase.sellerName.trim(),
    sellerPhone: trimToNull(purchase.sellerPhone),
    sellerIdType: purchase.sellerIdType,
    sellerIdNumber: purchase.sellerIdNumber.trim(),
    purchasedAt: tx.now,
    purchasedBy: userId,
    note: trimToNull(purchase.note),
  };
  await tx.create(usedDevices, device, {
    id,
    meta: { seller_declaration_accepted: true, method: 'cash' },
  });
  for (const paper of papers) await paper.attach(tx, id);
  return id;
}

/** An IMEI or serial number without blanks, as it is stored. */
function serialOf(typed: string): string {
  return typed.replace(/\s/g, '');
}
