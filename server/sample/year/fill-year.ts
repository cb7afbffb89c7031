/*
 * Generates the shop's work in memory first and then stores it. The days are lived through in
 * order of time, and repairs, sales, quotes and expenses all draw on one workshop, whose parts
 * share the same book. In one transaction the rows are then written, the rules calculate their
 * figures, the remaining quotes are priced and the used document numbers are reserved.
 */
import type { Database } from '#core/db/database.ts';
import { referenceSequences } from '#core/sync/reference-numbers.ts';
import { dayOf, startOfDay } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';
import type { ServerContext } from '../../context.ts';
import { shopRules } from '../../rules/index.ts';
import { applyRules } from '../../rules/settle.ts';
import { ShopWriter } from '../../store/shop-writer.ts';
import { reserveRange } from '../../sync/reference-ranges.ts';
import { Random } from '../random.ts';
import { isSampleShopOpen, sampleShop, sampleStaff } from '../sample-shops.ts';
import { addBoughtDevices } from './bought-devices.ts';
import { addSale } from './counter.ts';
import { addOffers, priceOffers } from './offers.ts';
import { OpeningHours } from './opening-hours.ts';
import { addOverheads } from './overheads.ts';
import { OwnedDevices } from './owned-devices.ts';
import { PriceList } from './price-list.ts';
import { Regulars } from './regulars.ts';
import { addRepair } from './repairs.ts';
import { StockRoom } from './stock-room.ts';
import { Till } from './till.ts';
import type { Workshop } from './workshop.ts';
import { type SampleShop, YearBook } from './year-book.ts';

/** Fills the sample shop with a year of work, or as many days as given, unless it already has data. */
export async function addSampleYear({ database, now }: ServerContext, days?: number): Promise<void> {
  // Filling a shop that already has data would add a second year on top of the first.
  if (await isSampleShopOpen(database)) return;
  const { id, branches } = sampleShop;
  const { owner, technician, cashier, manager } = sampleStaff;
  const staff = { owner: owner.id, technician: technician.id, cashier: cashier.id, manager: manager.id };
  await fillYear(database, { id, branches, staff }, now(), { days });
}

/**
 * Generates a year of work up to now. The same seed gives the same year. The shop's own rules calculate the figures.
 */
export async function fillYear(
  database: Database,
  shop: SampleShop,
  now: number,
  { seed = 1, days = 364 }: { readonly seed?: number; readonly days?: number | undefined } = {},
): Promise<void> {
  const book = new YearBook(shop, new Random(seed), now);
  const repairs = liveThrough(book, days);
  await database.transaction(async (tx) => {
    const writer = new ShopWriter(tx, shop.id, now);
    await book.write(writer);
    // The rules work on stored rows, so they come after the write. Quotes are priced last, because
    // only those still without a total are picked up.
    await applyRules(writer, shopRules.rules);
    await priceOffers(writer);
    // New documents continue after the numbers used here.
    for (const [sequence, prefix] of Object.entries(referenceSequences)) {
      // Repairs get their number from the counter in liveThrough, so its result is used for them,
      // while the book counts the other documents by prefix.
      const count = sequence === 'case_reference' ? repairs : book.countOf(prefix);
      await reserveRange(tx, { tenantId: shop.id, deviceId: shop.id }, sequence, now, count);
    }
  });
}

/** Generates the work of each day. Returns the number of repairs. */
function liveThrough(book: YearBook, days: number): number {
  const { random, now, shop } = book;
  const hours = new OpeningHours(now, days);
  const openings = hours.until(now);
  // Today's opening always counts as reached, even before 9:00, so there is at least one. The
  // oldest dates the price list, the first customers and the stock.
  const since = openings[0]!;
  const workshop: Workshop = {
    book,
    hours,
    prices: new PriceList(book, since),
    regulars: new Regulars(book, since),
    owned: new OwnedDevices(random),
    stock: new StockRoom(book, since),
    till: new Till(book, hours),
  };
  let repairs = 0;
  for (const [day, opening] of openings.entries()) {
    // Business grows over the year. Today already has its customers, however early it is.
    const most = 8 + Math.round((4 * day) / openings.length);
    // Past days start at the opening. Today starts at most four hours before now, but not before
    // midnight: at 11:00 customers come from 7:00 on, at 2:00 from 0:00 on.
    const from = Math.max(startOfDay(dayOf(opening)), Math.min(opening, now - 4 * HOUR));
    // The last customer comes an hour before closing, at 17:30, or now if that is earlier.
    const until = Math.min(hours.closingOf(opening) - HOUR, now);
    const moments = Array.from({ length: random.between(5, most) }, () => random.between(from, until));
    // Regulars picks from the customers it has met so far. Out of order, somebody could buy
    // something before the moment they were added.
    for (const at of moments.sort((a, b) => a - b)) {
      // A shop with a single branch has nothing at index 1 and falls back to the first.
      const branch = shop.branches[random.chance(0.7) ? 0 : 1] ?? shop.branches[0]!;
      addRepair(workshop, at, branch.id, ++repairs);
      if (random.chance(0.5)) addSale(workshop, at, branch.id);
    }
  }
  // These calls draw from the same random source, so changing their order changes the year that a
  // seed gives.
  addOffers(workshop, openings);
  addBoughtDevices(workshop, openings);
  addOverheads(workshop, openings);
  // Quotes still ask for parts and overheads still spend from the till, so both are finished only
  // after them.
  workshop.stock.deliver(hours);
  workshop.till.close();
  return repairs;
}
