import { type Operation, type SyncedTable, syncColumns } from '#core/db/table.ts';

/** Throws for writes that no server would accept: a fault of the app, not of its user. */
export function refuseUnwritable(table: SyncedTable, op: Operation, values: object): void {
  const { name, sync } = table;
  if (sync.operations.length === 0) throw new Error(`${name} is pulled only; it is never written`);
  if (!sync.operations.includes(op)) throw new Error(`${name} does not accept ${op} operations`);
  for (const field of Object.keys(values)) {
    const column = table.columns[field];
    if (!column || isKeptBySync(field)) {
      throw new RangeError(`${field}: not a writable column of ${name}`);
    }
    if (op === 'update' && column.policy === 'stateMachine' && sync.operations.includes('transition')) {
      throw new RangeError(`${field}: change it with transition`);
    }
  }
}

/**
 * Throws for columns that are fixed once the row is there. The server would keep its value, and the next sync undo the change.
 */
export function refuseFixed({ name, columns }: SyncedTable, values: object): void {
  for (const [field, value] of Object.entries(values)) {
    if (value !== undefined && columns[field]?.policy === 'immutable') {
      throw new RangeError(`${field}: fixed since its row of ${name} was made`);
    }
  }
}

/** Whether only the sync writes the column, such as whose row it is and when it was made and changed. */
export function isKeptBySync(field: string): boolean {
  return field in syncColumns && field !== 'branchId';
}
