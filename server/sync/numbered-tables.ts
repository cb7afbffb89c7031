import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import type { ReferenceSequence } from '#core/sync/reference-numbers.ts';

export interface Numbering {
  readonly sequence: ReferenceSequence;
  readonly table: SyncedTable;
  /** The field with the number, which is called like its column. */
  readonly field: 'number' | 'reference';
  readonly column: Sql;
}

const byNumber = { field: 'number', column: sql`number` } as const;
const byReference = { field: 'reference', column: sql`reference` } as const;

/** The tables whose rows bear a number that stands on papers. */
export const numbered: readonly Numbering[] = [
  { sequence: 'case_reference', table: cases, ...byReference },
  { sequence: 'payment_number', table: payments, ...byNumber },
  { sequence: 'sale', table: sales, ...byNumber },
  { sequence: 'quote', table: quotes, ...byNumber },
  { sequence: 'used_device', table: usedDevices, ...byReference },
];

/** How the rows of a table are numbered. Undefined if they are not. */
export function numberingOf({ name }: SyncedTable): Numbering | undefined {
  return numbered.find(({ table }) => table.name === name);
}
