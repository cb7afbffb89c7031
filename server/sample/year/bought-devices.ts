/*
 * Adds a used device to the sample year on every 24th opening day, starting with index 7, together
 * with the expense that paid for it. Both records share the time, price and branch, and the
 * expense comes first because the device keeps its id.
 */
import { expenses } from '#core/db/tables/expenses.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { HOUR } from '#core/time/durations.ts';
import { deviceModels } from './catalogue.ts';
import { familyNames, firstNames } from './names.ts';
import { serialNumber } from './owned-devices.ts';
import type { Workshop } from './workshop.ts';

/** Phones that the shop bought from people who no longer wanted them, and means to sell again. */
export function addBoughtDevices({ book, prices }: Workshop, openings: readonly number[]): void {
  const { random, now, shop } = book;
  const branchId = shop.branches[0]!.id;
  for (const [day, opening] of openings.entries()) {
    const purchasedAt = opening + 4 * HOUR;
    // Days 7, 31, 55 and so on pass, unless the purchase would lie in the future. Skipped days
    // draw no random numbers.
    if (day % 24 !== 7 || purchasedAt > now) continue;
    const { category, brand, model, screen } = random.pickWeighted(deviceModels);
    // A screen of 4500 gives 18 × 100,000 = 1,800,000. The asking price below then becomes 26 ×
    // 100,000 = 2,600,000, since 1,800,000 / 70,000 rounds to 26.
    const purchasePrice = Math.round(screen / 250) * 100_000;
    const paid = {
      category: 'used_device_purchase',
      amount: purchasePrice,
      currency: 'DZD',
      branchId,
    } as const;
    const expenseId = book.add(expenses, purchasedAt, {
      ...paid,
      method: 'bank_transfer',
      spentAt: purchasedAt,
      userId: shop.staff.owner,
    });
    book.add(usedDevices, purchasedAt, {
      brand,
      model,
      purchasePrice,
      purchasedAt,
      expenseId,
      branchId,
      currency: 'DZD',
      reference: book.numberAt('OCC', purchasedAt),
      deviceCategoryId: prices.categoryIds[category],
      serialImei: serialNumber(random, category),
      condition: JSON.stringify([random.pick(['good', 'scratches'])]),
      askingPrice: Math.round(purchasePrice / 70_000) * 100_000,
      purchasedBy: shop.staff.owner,
      sellerName: `${random.pick(firstNames)[0]} ${random.pick(familyNames)[0]}`,
      sellerIdType: 'national_id',
      sellerIdNumber: String(random.between(100_000_000, 999_999_999)),
    });
  }
}
