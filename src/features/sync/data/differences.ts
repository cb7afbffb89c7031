import { readObject } from '#core/data/json.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { ColumnKind } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { codesOf, fieldNames } from '#core/seen/field-names.ts';
import type { OutboxOperation } from '#core/sync/outbox.ts';
import { storedFields, type WireRow } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { findLabel } from './record-label.ts';

/** A value in a refused action, next to the value in the shop. */
export interface Difference {
  readonly id: string;
  /** The name of the record. Only set if the action changed several records of the same kind. */
  readonly record: string | undefined;
  /** The server's name for the field, which is one of `fieldNames`. */
  readonly field: string;
  readonly kind: ColumnKind;
  /** The words for the values, if they are codes. */
  readonly codes?: ReturnType<typeof codesOf>;
  readonly given: SqlValue;
  /** Null if the record is new or the field was empty. */
  readonly standing: SqlValue;
}

/**
 * Tables that repeat values from other rows of the same action, such as a device's price or the amount of a payment.
 */
const repeating: readonly SyncedTable[] = [quoteVersions, paymentAllocations];

/** What a sale or a repair takes from the stock is in its lines, too. */
const withLines: readonly string[] = [sales.name, caseParts.name];

/**
 * The differences between a refused action and the shop's current data, limited to fields that have a name for users.
 */
export async function differencesOf(
  read: Reader,
  operations: readonly OutboxOperation[],
): Promise<Difference[]> {
  const differences: Difference[] = [];
  const hasLines = operations.some(({ entity }) => withLines.includes(entity));
  for (const { opId, op, entity, entityId, changes, meta } of operations) {
    const table = syncedTableNamed(entity);
    if (!table || repeating.includes(table) || (hasLines && table === stockMovements)) continue;
    const found = await read.first(sql`SELECT * FROM ${table} WHERE id = ${entityId}`, asStored(table));
    const row = found as Readonly<Record<string, SqlValue>> | undefined;
    const told = JSON.parse(changes) as WireRow;
    // Includes the values that the member saw when they decided, because those may have changed as well.
    const seen = objectOf(readObject(meta).seen) as WireRow;
    const isOneOfSeveral = operations.some((other) => other.entity === entity && other.entityId !== entityId);
    const label = await findLabel(read, row, told);
    const record = isOneOfSeveral ? label : undefined;
    // Without a label, only its contents tell which note or expense somebody has deleted.
    const deleted = op === 'delete' && label === undefined ? row : undefined;
    for (const [name, given] of Object.entries({
      ...deleted,
      ...storedFields(table, { ...seen, ...told }),
    })) {
      const column = table.columns[name]!;
      const field = sqlName(name, column);
      const standing = row?.[name] || null;
      const codes = codesOf(entity, field);
      const isNamed = fieldNames[field] !== undefined && (!codes || codes.has(given));
      // Null, an empty text and 0 all mean that nothing was entered.
      const isSame = (given || null) === standing;
      if (!isNamed || (isSame && !(deleted && standing))) continue;
      const difference = { id: `${opId} ${field}`, record, field, kind: column.kind, codes, given };
      differences.push({ ...difference, standing: isSame ? null : standing });
    }
  }
  return differences;
}
