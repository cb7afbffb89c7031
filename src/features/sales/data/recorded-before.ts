/*
 * Makes it harmless to send the same sale twice, by looking for its id before anything is written.
 * `recordSale` calls `readRecordedSale` first and writes the sale if it gets undefined. If the
 * stored sale matches the cart, the earlier number is returned, and a cart that differs is
 * refused.
 */
import { sameValue } from '#core/data/same-value.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { NewSale } from './new-sale.ts';
import type { RecordedSale } from './record-sale.ts';

const recordedOtherwise = text(
  'Cette vente est déjà enregistrée sous {number}, sans vos derniers changements. Videz le panier.',
  'This sale is already recorded as {number}, without your last changes. Empty the cart.',
  'هذا البيع مسجّل مسبقًا برقم {number} دون تغييراتك الأخيرة. أفرغ السلة.',
);

/** The sale was recorded, but its answer was lost, and the cart was changed before the second attempt. */
export class SaleRecordedOtherwise extends ExplainedError {
  override name = 'SaleRecordedOtherwise';

  constructor(number: string) {
    super(`SaleRecordedOtherwise: ${number}`, recordedOtherwise, { number });
  }
}

/**
 * The keys picked here must be the same as those built from the cart in `readRecordedSale`. A
 * column added on one side alone would make an unchanged cart look changed.
 */
const line = pick(saleLines, 'partId', 'usedDeviceId', 'name', 'qty', 'unitPrice');
const tender = pick(payments, 'method', 'amount');

/**
 * Finds out whether a sale was recorded by an earlier attempt. Throws `SaleRecordedOtherwise` if the cart has changed
 * since.
 */
export async function readRecordedSale(
  tx: SyncTransaction,
  sale: NewSale & Pick<RecordedSale, 'total'>,
): Promise<RecordedSale | undefined> {
  const known = await readRow(tx, sales, tx.actor.tenantId, sale.id);
  if (!known) return undefined;
  const { id, number, total, customerId } = known;
  // The ids grow by a millisecond per line, so this order is the order of the cart, which the
  // comparison relies on.
  const lines = await tx.all(
    sql`SELECT * FROM ${saleLines} WHERE sale_id = ${id} ORDER BY created_at, id`,
    line,
  );
  const tenders = await tx.all(
    sql`SELECT * FROM ${payments} WHERE sale_id = ${id} AND type = 'final' ORDER BY received_at, id`,
    tender,
  );
  // The discount is compared through the total. A cart line may lack `usedDeviceId` where the row
  // holds null, hence the default.
  const isSame = sameValue(
    { total, customerId, lines, tenders },
    {
      total: sale.total,
      customerId: sale.customerId,
      lines: sale.lines.map(({ partId, usedDeviceId = null, name, qty, unitPrice }) => ({
        partId,
        usedDeviceId,
        name,
        qty,
        unitPrice,
      })),
      tenders: sale.tenders.map(({ method, amount }) => ({ method, amount })),
    },
  );
  if (!isSame) throw new SaleRecordedOtherwise(number);
  // Names of parts sold short are not read back, so a repeated attempt reports none.
  return { id, number, total, soldShort: [] };
}
