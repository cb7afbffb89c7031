import { nullable, string, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { type PendingFields, pendingLocalFields } from '../pending-fields.ts';

/** What this device works out ahead of the server. */
const figures = {
  bill: [
    'agreed_total',
    'actual_total',
    'diagnosis_fees_total',
    'tax_total',
    'rounding_adjustment',
    'billed_total',
  ],
  paid: ['paid_total'],
  account: ['balance_cache', 'total_billed_cache', 'total_paid_cache', 'debt_total', 'credit_cache'],
  stock: ['qty_cache', 'branch_qty_cache', 'reserved_qty_cache'],
} as const;

/**
 * By row id, the columns that a page must not replace: what was changed here, and the figures that follow from changes of which
 * the server has never heard. It sends the rows with these figures again when it answers (`resendGuesses`), also if it refuses.
 * So only rows are listed that the change itself names.
 */
export async function valuesToKeep(read: Reader): Promise<PendingFields> {
  const neverSent = sql`SELECT entity_id FROM ${outboxOps} WHERE state = 'pending' AND attempts = 0`;
  // Of the bill only fees count, as they are often added last: any later change of the repair works it out anew.
  const [changed, ahead] = await Promise.all([
    pendingLocalFields(read),
    read.all(
      sql`SELECT id, 'bill' AS kind FROM ${cases} WHERE id IN (${neverSent} AND changes ->> 'extra_fees' IS NOT NULL)
          UNION SELECT case_id, 'paid' FROM ${payments} WHERE id IN (${neverSent})
          UNION SELECT customer_id, 'account' FROM ${payments} WHERE id IN (${neverSent})
          UNION SELECT customer_id, 'account' FROM ${sales} WHERE id IN (${neverSent})
          UNION SELECT part_id, 'stock' FROM ${stockMovements} WHERE id IN (${neverSent})`,
      { id: nullable(uuid()), kind: string() },
    ),
  ]);
  const kept = new Map(changed);
  for (const { id, kind } of ahead) {
    if (id !== null)
      kept.set(id, new Set([...(kept.get(id) ?? []), ...figures[kind as keyof typeof figures]]));
  }
  return kept;
}
