import { trimToNull } from '#core/data/trim-to-null.ts';
import { changedValues } from '#core/db/changed-values.ts';
import type { Row, SyncedTable } from '#core/db/table.ts';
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
  /** The rows that the quote has already. Absent for a new quote. */
  readonly stored?: Stored;
}

interface Stored {
  readonly items: readonly Row<typeof quoteItems>[];
  readonly lines: readonly { readonly id: string }[];
}

/** Writes the devices and lines of a quote. Rows that did not change are left alone. */
export async function writeContent(
  tx: SyncTransaction,
  quote: QuoteDraft,
  { totals, settings, stored = { items: [], lines: [] } }: Content,
): Promise<void> {
  const { id: quoteId, devices, counterLines } = quote;
  const lines = [...devices.flatMap((device) => device.lines), ...counterLines];

  async function writeItem(device: QuoteItemDraft, index: number): Promise<void> {
    const taxRateBp = taxRateOf(device, settings);
    const columns = { ...itemColumns(device, totals.devices[index]!), itemIndex: index + 1, taxRateBp };
    const row = stored.items.find(({ id }) => id === device.id);
    if (row) await writeChanges(tx, quoteItems, { row, columns });
    else await tx.create(quoteItems, { ...columns, quoteId }, { id: device.id });
  }

  async function writeLine(line: QuoteLineDraft, place: Place): Promise<void> {
    const columns = lineColumns(line, place);
    const row = stored.lines.find(({ id }) => id === line.id);
    if (row) return tx.update(quoteLines, line.id, changedValues<typeof quoteLines>(row, columns));
    await tx.create(quoteLines, { ...columns, quoteId, unitCost: line.unitCost }, { id: line.id });
  }

  // Rows are written together, as one after another would take long. Devices come first: their lines refer to them.
  await Promise.all(without(stored.lines, lines).map(({ id }) => tx.delete(quoteLines, id)));
  await Promise.all(without(stored.items, devices).map(({ id }) => tx.delete(quoteItems, id)));
  await Promise.all(devices.map(writeItem));
  await Promise.all([
    ...devices.flatMap((device, index) =>
      device.lines.map((line, place) =>
        writeLine(line, {
          quoteItemId: device.id,
          lineIndex: place + 1,
          // Lines of a device always have the device's tax rate.
          taxRateBp: taxRateOf(device, settings),
          lineTotal: totals.devices[index]!.lineTotals[place]!,
        }),
      ),
    ),
    ...counterLines.map((line, place) =>
      writeLine(line, {
        quoteItemId: null,
        lineIndex: place + 1,
        taxRateBp: taxRateOf(line, settings),
        lineTotal: totals.counterLineTotals[place]!,
      }),
    ),
  ]);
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
    ...discountColumns(device.discount, discount),
    // `checkQuote` refuses devices without a category.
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
  const { kind, partId, name, sku, priceTier, priceOverridden } = line;
  return {
    ...place,
    kind,
    partId,
    name: name.trim(),
    sku,
    qty: numberIn(line.qty) ?? 0,
    unitPrice: numberIn(line.unitPrice) ?? 0,
    priceTier,
    priceOverridden,
    discountAmount: numberIn(line.discountAmount) ?? 0,
  };
}

/**
 * Writes the changed columns of a quote or of one of its devices. A changed discount is written whole, so that the
 * server never mixes the discounts of two members. If only the amount of a percentage has changed, the server works
 * that out itself.
 */
export async function writeChanges(
  tx: SyncTransaction,
  table: SyncedTable,
  { row, columns, also }: Changes,
): Promise<void> {
  const { discountAmount, discountPercentBp, discountReason } = columns;
  const discount = { discountAmount, discountPercentBp, discountReason };
  const isOther =
    row.discountPercentBp !== discountPercentBp ||
    row.discountReason !== discountReason ||
    (discountPercentBp === null && row.discountAmount !== discountAmount);
  if (!isOther) await tx.asServerData().update(table, row.id, changedValues(row, { discountAmount }));
  await tx.update(table, row.id, {
    ...changedValues({ ...row, discountAmount }, columns),
    ...(isOther && discount),
    ...also,
  });
}

interface Changes {
  readonly row: Discounted & { readonly id: string };
  readonly columns: Discounted;
  /** Columns that are written even if they did not change. */
  readonly also?: object;
}

type Discounted = ReturnType<typeof discountColumns>;

/** The columns of a discount that takes `amount` off. A discount of 0 has neither percentage nor reason. */
export function discountColumns({ discountPercentBp, discountReason }: QuoteDiscount, amount: number) {
  return {
    discountAmount: amount,
    discountPercentBp: amount > 0 ? discountPercentBp : null,
    discountReason: amount > 0 ? trimToNull(discountReason) : null,
  };
}
