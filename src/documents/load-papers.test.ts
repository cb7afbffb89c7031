import { expect, it } from 'vitest';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert } from '#core/db/write.ts';
import { testShop } from '#core/sync/test-shop.ts';
import { loadSaleReceipt } from './sales/load-sale-receipt.ts';
import { deviceOf } from './testing/device-of.ts';
import { loadPurchaseSlip } from './used-devices/load-purchase-slip.ts';

const row = { tenantId: 'shop', createdAt: 1, updatedAt: 1 };

it('reads a sale with the payments that still stand, and who it was for', async () => {
  const { db } = testShop();
  const paid = { ...row, saleId: 's', amount: 500, currency: 'DZD', type: 'final', receivedAt: 1 } as const;
  await db.batch([
    insert(customers, { ...row, id: 'c', name: 'Amel', primaryPhone: '0555' }),
    insert(sales, {
      ...row,
      id: 's',
      number: 'VTE-1',
      currency: 'DZD',
      soldAt: 1,
      customerId: 'c',
      customerName: ' ',
    }),
    insert(saleLines, {
      ...row,
      id: 'l',
      saleId: 's',
      name: 'Coque',
      qty: 1,
      unitPrice: 500,
      lineTotal: 500,
    }),
    insert(payments, { ...paid, id: 'a', number: 'P1', isReversed: true }),
    insert(payments, { ...paid, id: 'b', number: 'P2', amount: -500, reversedPaymentId: 'a' }),
    insert(payments, { ...paid, id: 'd', number: 'P3', reference: 'X' }),
  ]);
  expect(await loadSaleReceipt(deviceOf(db), 's')).toMatchObject({
    customerName: 'Amel',
    customerPhone: '0555',
    isVoided: false,
    lines: [{ name: 'Coque' }],
    payments: [{ reference: 'X', amount: 500 }],
  });
  expect(await loadSaleReceipt(deviceOf(db), 'none')).toBeUndefined();
});

it('tells nothing of a seller whose data were erased', async () => {
  const { db } = testShop();
  const bought = { ...row, purchasePrice: 1, currency: 'DZD', purchasedAt: 1, deviceCategoryId: 'phone' };
  const seller = { sellerName: 'Yacine', sellerPhone: ' 0661 ', sellerIdNumber: '123456' };
  await db.batch([
    insert(deviceCategories, { ...row, id: 'phone', name: 'Smartphone' }),
    insert(usedDevices, { ...bought, ...seller, id: 'd', reference: 'OCC-1', condition: '["dent"]' }),
    insert(usedDevices, { ...bought, ...seller, id: 'old', reference: 'OCC-0', sellerDataPurgedAt: 9 }),
  ]);
  expect(await loadPurchaseSlip(deviceOf(db), 'd')).toMatchObject({
    label: 'Smartphone',
    condition: ['dent'],
    retention: 36,
    sellerData: { phone: '0661', idNumber: '123456' },
  });
  expect(await loadPurchaseSlip(deviceOf(db), 'old')).toMatchObject({ sellerData: undefined });
});
