/*
 * Writes rows to a test database and checks what the two loaders make of them before any paper is
 * drawn. `testWriter` supplies the database, `someRow` prepares a row from the few columns that
 * matter to a case, and `deviceOf` wraps the database for the loaders, with a permission if one is
 * named. `toMatchObject` ignores further properties, but a list must have exactly the expected
 * length, so a payment too many fails the test.
 */
import { expect, it } from 'vitest';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { loadSaleReceipt } from './sales/load-sale-receipt.ts';
import { deviceOf } from './testing/device-of.ts';
import { loadPurchaseSlip } from './used-devices/load-purchase-slip.ts';

it('reads a sale with the payments that still stand, and who it was for', async () => {
  const { db } = testWriter();
  // Shared by the payments that name the sale. Payment `e` lacks `saleId`, since it was made by
  // the customer and not for one sale.
  const paid = { saleId: 's', amount: 500, type: 'final' } as const;
  const later = { customerId: 'c', amount: 500, receivedAt: 9 };
  await db.batch([
    someRow(customers, { id: 'c', name: 'Amel', primaryPhone: '0555' }),
    someRow(sales, {
      id: 's',
      number: 'VTE-1',
      soldAt: 1,
      customerId: 'c',
      customerName: ' ',
    }),
    someRow(saleLines, {
      id: 'l',
      saleId: 's',
      name: 'Coque',
      qty: 1,
      unitPrice: 500,
      lineTotal: 500,
    }),
    someRow(payments, { ...paid, id: 'a', number: 'P1', isReversed: true }),
    someRow(payments, { ...paid, id: 'b', number: 'P2', amount: -500, reversedPaymentId: 'a' }),
    someRow(payments, { ...paid, id: 'd', number: 'P3', reference: 'X' }),
    // Later, the customer paid the rest of what they owed by card.
    someRow(payments, { ...later, id: 'e', number: 'P4', type: 'final', method: 'card_tpe' }),
    someRow(payments, { ...later, ...paid, id: 'f', number: 'P5', method: 'customer_credit' }),
  ]);
  // Payments `a` and `b` cancel each other and both disappear. `d` stays as it is. `f` used credit
  // on the sale, but is shown with `card_tpe`, the method of payment `e`. The blank name on the
  // sale gives way to the customer's own, Amel.
  expect(await loadSaleReceipt(deviceOf(db), 's')).toMatchObject({
    customerName: 'Amel',
    customerPhone: '0555',
    isVoided: false,
    lines: [{ name: 'Coque' }],
    payments: [
      { reference: 'X', amount: 500 },
      { amount: 500, method: 'card_tpe' },
    ],
  });
  // An unknown id gives undefined and does not throw.
  expect(await loadSaleReceipt(deviceOf(db), 'none')).toBeUndefined();
});

it('tells of a seller until their data are erased, and only whom it may', async () => {
  const { db } = testWriter();
  const bought = { purchasePrice: 1, purchasedAt: 1, deviceCategoryId: 'phone' };
  const seller = { sellerName: 'Yacine', sellerPhone: ' 0661 ', sellerIdNumber: '123456' };
  await db.batch([
    someRow(deviceCategories, { id: 'phone', name: 'Smartphone' }),
    someRow(usedDevices, { ...bought, ...seller, id: 'd', reference: 'OCC-1', condition: '["dent"]' }),
    someRow(usedDevices, { ...bought, ...seller, id: 'old', reference: 'OCC-0', sellerDataPurgedAt: 9 }),
  ]);
  // The permission decides whether the loader reveals the seller. The same row is read again below
  // without it.
  const manager = deviceOf(db, 'used_devices.manage');
  // With no name of its own, the device is labelled by its category. The condition is stored as
  // JSON text and comes back as a list, and the phone loses its surrounding spaces.
  expect(await loadPurchaseSlip(manager, 'd')).toMatchObject({
    label: 'Smartphone',
    condition: ['dent'],
    retention: 36,
    sellerData: { phone: '0661', idNumber: '123456' },
  });
  // Once `sellerDataPurgedAt` is set, there is no `sellerData` at all, even for someone who may
  // see it.
  expect(await loadPurchaseSlip(manager, 'old')).toMatchObject({ sellerData: undefined });
  // Without the permission, `sellerData` still exists but has no values. That keeps "not allowed
  // to see" apart from "erased".
  expect(await loadPurchaseSlip(deviceOf(db), 'd')).toMatchObject({
    sellerName: null,
    sellerPhone: null,
    sellerData: { phone: undefined, idNumber: null },
  });
});
