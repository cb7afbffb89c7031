/*
 * Makes quotes in two stages. While the year is generated, each quote goes into the book with one
 * device and one part, without amounts. Once the rows are stored and the rules have run, the
 * quotes that still have a total of zero get their figures. The second stage therefore depends on
 * the write and on the rules before it.
 */
import { sql } from '#core/db/sql.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { writeFigures } from '../../rules/quotes/quote-figures.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { deviceModels, problems } from './catalogue.ts';
import type { Workshop } from './workshop.ts';

/**
 * In days, used both for the date on the quote and to decide which answers are possible.
 */
const VALID_FOR = 15;

/** Quotes for people who first wanted to know the price, about one a week. */
export function addOffers({ book, prices, regulars, stock }: Workshop, openings: readonly number[]): void {
  const { random, now, shop } = book;
  const branchId = shop.branches[0]!.id;
  for (const [day, opening] of openings.entries()) {
    const issuedAt = opening + 2 * HOUR;
    // Six open days make a week without its Friday, so the days 4, 10, 16 and so on get a quote.
    // Today's is left out until two hours after opening.
    if (day % 6 !== 4 || issuedAt > now) continue;
    const isOld = now - issuedAt > VALID_FOR * DAY;
    // A quote past its 15 days can no longer be a draft or wait for an answer. Among recent ones,
    // sent is listed twice to come up more often.
    const status = random.pick(
      isOld ? ['accepted', 'refused', 'expired'] : ['draft', 'sent', 'sent', 'accepted'],
    );
    // An answer comes a day after the quote, or now if that day is not over yet.
    const isDecided = status === 'accepted' || status === 'refused';
    const quoteId = book.add(quotes, issuedAt, {
      branchId,
      issuedAt,
      createdBy: day % 12 === 4 ? shop.staff.owner : shop.staff.manager,
      status,
      currency: 'DZD',
      number: book.numberAt('DEV', issuedAt),
      customerId: regulars.visitor(issuedAt),
      validUntil: addDays(dayOf(issuedAt), VALID_FOR),
      ...(random.chance(0.3) && { discountPercentBp: 500, discountReason: 'Client fidèle' }),
      ...(isDecided && { decidedAt: Math.min(issuedAt + DAY, now), decisionChannel: 'call' }),
    });
    const model = random.pickWeighted(deviceModels.filter(({ category }) => category !== 'console'));
    // Only problems that need a part are drawn, which is why the part can be relied on below.
    const problem = random.pick(problems.filter(({ part, of }) => part && of.includes(model.category)));
    // Catalogue labour is multiplied by 100 for storage: 1500 becomes 150000.
    const device = { brand: model.brand, model: model.model, itemIndex: 1, laborPrice: problem.labor * 100 };
    const quoteItemId = book.add(quoteItems, issuedAt, {
      ...device,
      quoteId,
      branchId,
      deviceCategoryId: prices.categoryIds[model.category],
      reportedProblem: problem.label.fr,
      proposedRepair: problem.repair,
    });
    // The line copies the part's name and prices. Nothing is taken from stock, as a quote uses no
    // part.
    const { id: partId, name, sku, sellPrice, buyPrice } = stock.partFor(model, problem.part!);
    const line = { lineIndex: 1, unitPrice: sellPrice, unitCost: buyPrice, partId, name, sku };
    book.add(quoteLines, issuedAt, { ...line, quoteId, quoteItemId, branchId });
  }
}

/** The rules do not calculate quotes that were answered, so their amounts are calculated here. */
export async function priceOffers(writer: ShopWriter): Promise<void> {
  for (const quote of await writer.find(quotes, sql`total = 0`)) {
    await writeFigures(writer, quote, priceSettingsOf({}, 'DZD'));
  }
}
