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

/** The answer to a sale was lost, and somebody has changed the cart before they pressed again. */
export class SaleRecordedOtherwise extends ExplainedError {
  override name = 'SaleRecordedOtherwise';

  constructor(number: string) {
    super(`SaleRecordedOtherwise: ${number}`, recordedOtherwise, { number });
  }
}

const line = pick(saleLines, 'partId', 'usedDeviceId', 'name', 'qty', 'unitPrice');
const tender = pick(payments, 'method', 'amount');

/** A sale that is in the books already. Throws `SaleRecordedOtherwise` where it is not what is being sold now. */
export async function readRecordedSale(
  tx: SyncTransaction,
  sale: NewSale & Pick<RecordedSale, 'total'>,
): Promise<RecordedSale | undefined> {
  const known = await readRow(tx, sales, tx.actor.tenantId, sale.id);
  if (!known) return undefined;
  const { id, number, total, customerId } = known;
  const lines = await tx.all(
    sql`SELECT * FROM ${saleLines} WHERE sale_id = ${id} ORDER BY created_at, id`,
    line,
  );
  const tenders = await tx.all(
    sql`SELECT * FROM ${payments} WHERE sale_id = ${id} AND type = 'final' ORDER BY received_at, id`,
    tender,
  );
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
  return { id, number, total, soldShort: [] };
}
