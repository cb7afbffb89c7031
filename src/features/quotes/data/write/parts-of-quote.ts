import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import type { Currency } from '#core/money/currency.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { readUnitCosts } from '#features/parts/data/index.ts';
import { quotedPrice } from '#features/sales/data/index.ts';
import type { QuoteDraft, QuoteLineDraft } from '../draft/quote-draft.ts';

/** The cost of one piece, by the line's id. */
export type KnownCosts = ReadonlyMap<string, number | null>;

/**
 * Adds to a quote what its parts cost, and whether its prices differ from theirs. Costs do not come from its form, as its
 * author may not see them. A stored line keeps its cost.
 */
export async function withPartPrices(
  tx: SyncTransaction,
  quote: QuoteDraft,
  known: KnownCosts = new Map(),
): Promise<QuoteDraft> {
  const { tenantId } = tx.actor;
  const costOf = await readUnitCosts(tx, tenantId);
  const found = await readPartsOf(tx, tenantId, quote);
  const costed = (line: QuoteLineDraft): QuoteLineDraft => {
    const part = found.get(line.partId ?? '');
    const unitCost = known.get(line.id) ?? (part ? costOf(part) : null);
    return { ...line, unitCost, priceOverridden: isPriceOverridden(line, part, quote.currency) };
  };
  return {
    ...quote,
    devices: quote.devices.map((device) => ({ ...device, lines: device.lines.map(costed) })),
    counterLines: quote.counterLines.map(costed),
  };
}

/** A price that nobody has touched stays as it was marked, even if the part has another one by now. */
function isPriceOverridden(
  { givenPrice, unitPrice, priceTier, priceOverridden }: QuoteLineDraft,
  part: Row<typeof parts> | undefined,
  currency: Currency,
): boolean {
  if (givenPrice === null || unitPrice === givenPrice) return priceOverridden;
  return !part || unitPrice !== quotedPrice(part, priceTier, currency);
}

/** The parts that a quote names, by their ids. */
export async function readPartsOf(
  read: Reader,
  tenantId: string,
  { devices, counterLines }: QuoteDraft,
): Promise<ReadonlyMap<string, Row<typeof parts>>> {
  const lines = [...devices.flatMap((device) => device.lines), ...counterLines];
  const ids = lines.flatMap(({ partId }) => partId ?? []);
  if (ids.length === 0) return new Map();
  const found = await read.all(
    sql`SELECT * FROM ${parts} WHERE id IN ${ids} AND ${liveRowsOf(tenantId)}`,
    parts,
  );
  return new Map(found.map((part) => [part.id, part]));
}
