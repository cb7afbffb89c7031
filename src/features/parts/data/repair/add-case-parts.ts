import { liveRowsOf } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { askedPrice } from '#core/money/asked-price.ts';
import { currencyOf } from '#core/money/currency.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase } from '#features/cases/data/index.ts';
import { requirePart } from '../stock/move-stock.ts';
import { readUnitCosts } from '../stock/unit-cost.ts';
import { moveCasePart } from './move-case-part.ts';

export interface AddedPart {
  readonly partId: string;
  readonly qty: number;
  /** The price of one piece, if the part has no fixed one. Otherwise the part's own price counts. */
  readonly sellPrice?: number | undefined;
}

export interface AddedParts {
  readonly caseId: string;
  /** The device of the repair that gets the parts. */
  readonly caseItemId: string;
  readonly parts: readonly AddedPart[];
  /** Planned parts stay in the stock until they are used. */
  readonly state: 'planned' | 'used';
}

const priceRequired = text(
  'Saisissez le prix de cette pièce.',
  'Enter the price of this part.',
  'أدخل سعر هذه القطعة.',
);

/** The part has no fixed price, and none was typed. */
export class PartPriceRequired extends ExplainedError {
  override name = 'PartPriceRequired';

  constructor(partId: string) {
    super(`PartPriceRequired: ${partId}`, priceRequired);
  }
}

/**
 * Adds parts to a device of a repair, all or none. After the hand-over this corrects the stock and the costs; the invoice stays.
 * Trying again after a failure takes nothing out of the stock twice.
 */
export function addCaseParts(
  tx: SyncTransaction,
  { caseId, caseItemId, parts, state }: AddedParts,
): Promise<void> {
  return changeCase(tx, caseId, async ({ currency }) => {
    const { tenantId } = tx.actor;
    const device = await tx.first(
      sql`SELECT * FROM ${caseItems} WHERE id = ${caseItemId} AND case_id = ${caseId} AND ${liveRowsOf(tenantId)}`,
      caseItems,
    );
    if (!device) throw new RowMissing(caseItems, caseItemId);
    const costOf = await readUnitCosts(tx, tenantId);
    for (const { partId, qty, sellPrice: asked } of parts) {
      const part = await requirePart(tx, tenantId, partId);
      const sellPrice = part.priceMode === 'open' ? asked : askedPrice(part.sellPrice, currencyOf(currency));
      if (sellPrice === undefined) throw new PartPriceRequired(partId);
      const unitCost = costOf(part);
      const line = {
        caseId,
        caseItemId,
        cycle: device.cycle,
        partId,
        name: part.name,
        sku: part.sku,
        qty,
        sellPrice,
        lineTotal: sellPrice * qty,
        buyPrice: unitCost,
      };
      const usedAt = state === 'used' ? tx.now : null;
      const id = await tx.create(caseParts, { ...line, state, usedAt });
      if (state === 'used') await moveCasePart(tx, part, { ...line, id, unitCost }, 'case_use', tx.now);
    }
  });
}
