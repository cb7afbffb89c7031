import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { asAction, currency, type OpenShop, offeredTo, one } from './work.ts';

async function quote(shop: OpenShop): Promise<void> {
  const { tx, random, permissions, now, news } = shop;
  const known = random.chance(0.7) && (await one(shop, quotes));
  if (!known) {
    const head = { number: `DEV-${news}`, issuedAt: now, validUntil: '2026-12-31', currency, total: news };
    const quoteId = await tx.create(quotes, {
      ...head,
      ...(permissions.has('discounts.apply') && { discountPercentBp: 500 }),
    });
    const device = { itemIndex: 1, deviceCategoryId: 'phone', reportedProblem: 'Batterie', laborPrice: news };
    const quoteItemId = await tx.create(quoteItems, { ...device, quoteId });
    const line = { lineIndex: 1, name: 'Batterie', qty: 2, unitPrice: news, quoteId };
    await tx.create(quoteLines, { ...line, quoteItemId });
    await tx.create(quoteLines, line);
    return;
  }
  if (known.status === 'draft') {
    await tx.update(quotes, known.id, { status: 'sent' }, { meta: { action: 'sent' } });
  } else if (known.status === 'sent' && random.chance(0.5)) {
    await tx.update(quotes, known.id, { note: String(news), revision: known.revision + 1 });
  } else if (known.status === 'sent') {
    const decision = { status: random.pick(['accepted', 'refused']), decidedAt: now };
    await tx.update(quotes, known.id, decision, { meta: { action: 'decision' } });
  }
}

export const quoteWork = offeredTo(['quotes.manage'], asAction(quote));
