/*
 * Simulates the sales counter: one piece of work records a random sale and another voids one. The
 * sale is built from the local tables first (customer, lines, total, ways of paying) and then
 * written by recordSale in one transaction. Rights decide along the way which discounts, price
 * tiers and credit may occur, so that a member tries only what they are allowed to do. The
 * exported list ties each piece of work to the permission it needs.
 */
import type { PriceTier } from '#core/codes/sales.ts';
import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { defaultZone } from '#core/time/zone.ts';
import { tierPrice } from '#features/sales/data/cart/tier-price.ts';
import type { NewSaleLine } from '#features/sales/data/new-sale.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { saleAmounts } from '#features/sales/data/sale-amounts.ts';
import { SaleNotVoidable, voidSale } from '#features/sales/data/void-sale.ts';
import { isForSale } from '#features/used-devices/data/stock/for-sale.ts';
import { currency, offeredTo, one, type Shop, type Work } from './work.ts';

const sell: Work = async (shop) => {
  const { writer, database, random, now, news, permissions } = shop;
  // Gives false when no customer is wanted and undefined when there is none, so both end as a null
  // customerId below.
  const customer = random.chance(0.5) && (await one({ tx: database, random }, customers));
  const priceTier = permissions.has('sales.use_price_tiers')
    ? random.pick<PriceTier>(['retail', 'wholesale'])
    : 'retail';
  const lines = await someLines(shop, priceTier);
  // The discount of 100 stays below the total: whoever may give it also has lines priced at 200
  // plus news, and there is at least one line.
  const discountAmount = permissions.has('discounts.apply') && random.chance(0.3) ? 100 : 0;
  const discount = { discountAmount, discountPercentBp: null };
  const { total } = saleAmounts(lines, { ...discount, currency });
  // The total is split in turn into credit, card and cash. With a total of 700, owed 300 and
  // byCard 150, cash takes the remaining 250. Credit needs a customer to owe it, so without one
  // the whole total is paid.
  const owed = customer && permissions.has('sales.on_credit') && random.chance(0.5) ? random.below(total) : 0;
  const byCard = random.chance(0.3) ? random.below(total - owed) : 0;
  const tenders = [
    { method: 'cash', amount: total - owed - byCard },
    { method: 'card_tpe', amount: byCard },
  ] as const;
  // The id is made once, before both transactions below, which is what makes the second one a
  // repeat of the same sale instead of a new one.
  const sale = {
    ...discount,
    id: newId(now),
    customerId: customer ? customer.id : null,
    priceTier,
    currency,
    lines,
    tenders: tenders.filter(({ amount }) => amount > 0),
  } as const;
  const { number } = await writer.transaction(recordSale, sale);
  // People who get no answer press the button again.
  const again = await writer.transaction(recordSale, sale);
  // A repeat must give back the number of the first sale. A different one means that a second sale
  // was booked, and the error stops the work.
  if (again.number !== number) throw new Error(`Sale ${number} was sold twice, at ${news}`);
};

/** Parts from the stock, sometimes one of them at two prices, a used device, and a product that is not in stock. */
async function someLines({ database, random, news, permissions }: Shop, priceTier: PriceTier) {
  const lines: NewSaleLine[] = [];
  const device = random.chance(0.2) && (await one({ tx: database, random }, usedDevices, isForSale));
  const price = { priceTier, priceOverridden: false, unitPrice: 200 + news };
  const mayLowerPrices = permissions.has('discounts.apply');
  if (device) lines.push({ ...price, partId: null, usedDeviceId: device.id, name: device.reference, qty: 1 });
  // Runs one to three times, so a sale has at least one line even without a device.
  for (let count = 1 + random.below(3); count > 0; count--) {
    const part = random.chance(0.8) && (await one({ tx: database, random }, parts));
    // The order of the spreads matters, as later ones win. A member who may lower prices keeps the
    // invented price, marked as overridden; others get the part's own price for the tier. Without
    // a part nothing is spread last, and the invented price stands.
    lines.push({
      partId: part ? part.id : null,
      name: part ? part.name : 'Adaptateur',
      qty: 1 + random.below(3),
      ...price,
      ...(part && (mayLowerPrices ? { priceOverridden: true } : { unitPrice: tierPrice(part, priceTier) })),
    });
  }
  return lines;
}

/** Voids a sale. Two members may do that for the same customer. */
const takeBack: Work = async ({ writer, database, random }) => {
  const sale = await one({ tx: database, random }, sales);
  if (!sale) return;
  const voiding = { id: sale.id, reason: 'Erreur de saisie', zone: defaultZone };
  // The sale is picked without regard to its state, so it may be voided already. Only that refusal
  // is expected here; other errors are thrown on.
  await writer.transaction(voidSale, voiding).catch((error) => {
    if (!(error instanceof SaleNotVoidable)) throw error;
  });
};

export const salesWork = [
  ...offeredTo(['sales.create'], sell),
  ...offeredTo(['sales.void'], takeBack, takeBack),
];
