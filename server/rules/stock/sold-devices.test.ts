import { expect, it } from 'vitest';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { openCounter } from '../../testing/open-counter.ts';

it('takes a used device out of the stock with its sale, and back when that is voided', async () => {
  const counter = await openCounter();
  const currency = 'DZD';
  const usedDeviceId = await counter.stock((shop) =>
    shop.create(usedDevices, { reference: 'OCC-1', purchasePrice: 9000, currency, purchasedAt: 1 }),
  );
  const saleId = await counter.act(async (tx) => {
    const saleId = await tx.create(sales, {
      number: 'VTE-1',
      subtotal: 12_000,
      total: 12_000,
      currency,
      soldAt: counter.now(),
    });
    const line = { name: 'Galaxy A54', qty: 1, unitPrice: 12_000, lineTotal: 12_000 };
    await tx.create(saleLines, { ...line, saleId, usedDeviceId });
    return saleId;
  });
  const { soldAt } = await counter.read(sales, saleId);
  expect(await counter.read(usedDevices, usedDeviceId)).toMatchObject({ status: 'sold', soldAt });
  await counter.act((tx) => tx.update(sales, saleId, { status: 'voided' }, { meta: { action: 'void' } }));
  expect(await counter.read(usedDevices, usedDeviceId)).toMatchObject({ status: 'in_stock', soldAt: null });
});
