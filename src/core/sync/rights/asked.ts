import type { Permission } from '#core/auth/permissions.ts';
import type { Column } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Operation, SyncedRow, SyncedTable } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { PushOperation } from '../sync-api.ts';

/** One of these rights is enough. What `nobody` may write, the server writes alone. */
export type Who = readonly Permission[] | 'everybody' | 'nobody';

/** Whoever stands behind a change: its author, and who sends it. */
export interface Writers {
  readonly userIds: readonly string[];
  readonly may: (permission: Permission) => boolean;
  /** In percent; nothing is no limit. */
  readonly highestDiscount: number | undefined;
  /** The statuses that they may move a repair to; nothing is any. */
  readonly statusTargets: readonly string[] | undefined;
}

/** A change as the server is told of it. */
export type ToldChange = Pick<PushOperation, 'entity' | 'entity_id' | 'op' | 'changes' | 'meta'>;

export interface Change {
  readonly read: Reader;
  readonly operation: ToldChange;
  /** All that was written at the same time, this too. */
  readonly action: readonly ToldChange[];
  /** The row as the server has it; nothing where the operation makes it. */
  readonly before: SyncedRow | undefined;
  /** What the row gets that it has not, by field. */
  readonly values: Readonly<Record<string, SqlValue>>;
  readonly writers: Writers;
}

/** Who may do something. */
export interface Asked {
  readonly who: Who;
  /** Lets those through who may not. `value` is what a column gets, where this stands for one. */
  readonly unless?: (change: Change, value?: SqlValue) => boolean | Promise<boolean>;
  /** What is asked for besides. */
  readonly also?: Asked;
  /** What the shop says where something else is wrong than a missing right. */
  readonly code?: string;
}

type Field<T extends SyncedTable> = keyof T['columns'] & string;

/** Who may write which kind of row, by a column that tells, or by what the change does. The compiler asks for each code. */
type ByKind<T extends SyncedTable> =
  | { [F in Field<T>]: { readonly kind: F; readonly rights: RightsOf<T['columns'][F]> } }[Field<T>]
  | { readonly kind: (change: Change) => string; readonly rights: Readonly<Record<string, Who>> };

type RightsOf<C> = C extends Column<infer Code> ? Readonly<Record<Code & string, Who>> : never;

/** What one kind of change asks for. */
export interface WritingRight<T extends SyncedTable = SyncedTable> extends Omit<Asked, 'who'> {
  readonly who: Who | ByKind<T>;
  /** What it asks for besides, where a column gets another value than it has. `others` are those without a line. */
  readonly columns?: Readonly<Partial<Record<Field<T> | 'others', Who | Asked>>>;
}

export type TableRights = Readonly<Partial<Record<Operation, Who | WritingRight>>>;

/** `rightsTo(expenses, { create: ['expenses.manage'] })`: what it does not name is closed to every device. */
export function rightsTo<T extends SyncedTable>(
  table: T,
  rights: Readonly<Partial<Record<Operation, Who | WritingRight<T>>>>,
): readonly [table: string, rights: TableRights] {
  return [table.name, rights as TableRights];
}

/** Columns that nobody writes: `columns: closed('invoiceNumber')`. */
export function closed<Field extends string>(...fields: readonly Field[]): Record<Field, 'nobody'> {
  return Object.fromEntries(fields.map((field) => [field, 'nobody'])) as Record<Field, 'nobody'>;
}

/** Columns that ask for nothing besides: `columns: { ...open('decision'), others: ['cases.edit'] }`. */
export function open<Field extends string>(...fields: readonly Field[]): Record<Field, 'everybody'> {
  return Object.fromEntries(fields.map((field) => [field, 'everybody'])) as Record<Field, 'everybody'>;
}

/** Nothing but these columns changes once the row is there. */
export function only<Field extends string>(
  ...fields: readonly Field[]
): Record<Field, 'everybody'> & { others: 'nobody' } {
  return { ...open(...fields), others: 'nobody' as const };
}
