import { trimToNull } from '#core/data/trim-to-null.ts';
import { changedValues } from '#core/db/changed-values.ts';
import type { Row } from '#core/db/table.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { PriceSettings } from '#core/shop/price-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { taxRateOf } from '../draft/draft-totals.ts';
import type { QuoteDiscount, QuoteDraft, QuoteItemDraft, QuoteLineDraft } from '../draft/quote-draft.ts';
import type { ItemTotals, QuoteTotals } from '../quote-totals.ts';

interface Content {
  readonly totals: QuoteTotals;
  readonly settings: PriceSettings;
  /** What the quote holds already; nothing of a new one. */
  readonly stored?: Stored;
}

interface Stored {
  readonly items: readonly { readonly id: string }[];
  readonly lines: readonly { readonly id: string }[];
}

/** Writes the devices and lines of a quote, as far as they differ from those that are stored. */
export async function writeContent(
  tx: SyncTransaction,
  quote: QuoteDraft,
  { totals, settings, stored = { items: [], lines: [] } }: Content,
): Promise<void> {
  const { id: quoteId, devices, counterLines } = quote;
  const lines = [...devices.flatMap((device) => device.lines), ...counterLines];
  for (const { id } of without(stored.lines, lines)) await tx.delete(quoteLines, id);
  for (const { id } of without(stored.items, devices)) await tx.delete(quoteItems, id);

  const writeLine = async (line: QuoteLineDraft, columns: ReturnType<typeof lineColumns>) => {
    const row = stored.lines.find(({ id }) => id === line.id);
    if (row) return tx.update(quoteLines, line.id, changedValues<typeof quoteLines>(row, columns));
    const unitCost = line.unitCost ?? 0;
    await tx.create(quoteLines, { ...columns, quoteId, unitCost }, { id: line.id });
  };

  for (const [index, device] of devices.entries()) {
    const itemTotals = totals.devices[index]!;
    const taxRateBp = taxRateOf(device, settings);
    const columns = { ...itemColumns(device, itemTotals), itemIndex: index + 1, taxRateBp };
    const row = stored.items.find(({ id }) => id === device.id);
    if (row) await tx.update(quoteItems, device.id, changedValues<typeof quoteItems>(row, columns));
    else await tx.create(quoteItems, { ...columns, quoteId }, { id: device.id });
    for (const [place, line] of device.lines.entries()) {
      const lineTotal = itemTotals.lineTotals[place]!;
      // The device's rate, whatever the line's own was.
      const inItem = { quoteItemId: device.id, lineIndex: place + 1, taxRateBp, lineTotal };
      await writeLine(line, lineColumns(line, inItem));
    }
  }
  for (const [place, line] of counterLines.entries()) {
    const lineTotal = totals.counterLineTotals[place]!;
    const taxRateBp = taxRateOf(line, settings);
    await writeLine(
      line,
      lineColumns(line, { quoteItemId: null, lineIndex: place + 1, taxRateBp, lineTotal }),
    );
  }
}

function without<T extends { readonly id: string }>(
  stored: readonly T[],
  kept: readonly { readonly id: string }[],
): T[] {
  const ids = new Set(kept.map(({ id }) => id));
  return stored.filter(({ id }) => !ids.has(id));
}

function itemColumns(device: QuoteItemDraft, { discount, subtotal }: ItemTotals) {
  return {
    ...discountColumns(device, discount),
    // A device without a kind does not pass the checks.
    deviceCategoryId: device.deviceCategoryId!,
    brand: trimToNull(device.brand),
    model: trimToNull(device.model),
    reportedProblem: device.reportedProblem.trim(),
    proposedRepair: trimToNull(device.proposedRepair),
    laborPrice: numberIn(device.laborPrice) ?? 0,
    subtotal,
  };
}

type Place = Pick<Row<typeof quoteLines>, 'quoteItemId' | 'lineIndex' | 'taxRateBp' | 'lineTotal'>;

function lineColumns(line: QuoteLineDraft, place: Place) {
  const { kind, partId, name, sku, priceTier, givenPrice } = line;
  const unitPrice = numberIn(line.unitPrice) ?? 0;
  return {
    ...place,
    kind,
    partId,
    name: name.trim(),
    sku,
    qty: numberIn(line.qty) ?? 0,
    unitPrice,
    priceTier,
    priceOverridden: line.priceOverridden || (givenPrice !== null && unitPrice !== givenPrice),
    discountAmount: numberIn(line.discountAmount) ?? 0,
  };
}

/** What is really taken off. Where that is nothing, nobody had a reason for it. */
export function discountColumns({ discountPercentBp, discountReason }: QuoteDiscount, amount: number) {
  return {
    discountAmount: amount,
    discountPercentBp: amount > 0 ? discountPercentBp : null,
    discountReason: amount > 0 ? trimToNull(discountReason) : null,
  };
}
