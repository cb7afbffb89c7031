/*
 * Compares the status of used devices with the lines of completed sales and reports the
 * contradictions in both directions.
 */
import { string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';

/** Used devices that are both sold and in stock, or neither. */
export async function misheldDevices(read: Reader): Promise<string[]> {
  // This fragment refers to d, so it works only inside a query that gives used devices that alias.
  const standing = sql`SELECT l.id FROM ${saleLines} l JOIN ${sales} s ON s.id = l.sale_id
    WHERE l.used_device_id = d.id AND s.status = 'completed'`;
  // A sold device must point to one of its own completed sale lines. IS NOT 1 also reports a
  // device without a sale line, where IN can give null.
  const misheld = await read.all(
    sql`SELECT d.reference, d.status FROM ${usedDevices} d
        WHERE d.status = 'sold' AND (d.sale_line_id IN (${standing})) IS NOT 1
          OR d.status IN ('in_stock', 'reserved') AND EXISTS (${standing})`,
    { reference: string(), status: string() },
  );
  return misheld.map(({ reference, status }) => `used device ${reference} is ${status}`);
}
