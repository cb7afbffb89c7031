import type { Permission } from '#core/auth/permissions.ts';
import type { Column } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Operation, SyncedRow, SyncedTable } from '#core/db/table.ts';
import type { ExplainedCode } from '#core/l10n/refusal-texts.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import type { PushOperation } from '../sync-messages.ts';

/** Having one of these permissions is enough. What `nobody` may write is left to the server. */
export type Who = readonly Permission[] | 'everybody' | 'nobody';

/** The people behind a change: its author, and the member who sends it. */
export interface Writers {
  readonly userIds: readonly string[];
  readonly may: (permission: Permission) => boolean;
  /** In percent; undefined for no limit. */
  readonly highestDiscount: number | undefined;
  /** The statuses to which they may move a repair; undefined for all. */
  readonly statusTargets: readonly string[] | undefined;
}

/** A change in the form in which the server is told of it. */
export type ToldChange = Pick<PushOperation, 'entity' | 'entity_id' | 'op' | 'changes' | 'meta'>;

export interface Change {
  readonly read: Reader;
  readonly operation: ToldChange;
  /** Everything that the same action wrote, including this change. */
  readonly action: readonly ToldChange[];
  /** The server's row before the change; undefined for a new one. */
  readonly before: SyncedRow | undefined;
  /** The values that differ from `before`, by field. */
  readonly values: Readonly<Record<string, SqlValue>>;
  readonly writers: Writers;
}

/** Who may do something. */
export interface Asked {
  readonly who: Who;
  /** Allows the change although the right is missing. `value` is the column's new value, where this guards a column. */
  readonly unless?: (change: Change, value?: SqlValue) => boolean | Promise<boolean>;
  /** A second condition, which must hold as well. */
  readonly also?: Asked;
  /** The error code to answer with, where `permission_denied` would not explain it. */
  readonly code?: ExplainedCode;
}

type Field<T extends SyncedTable> = keyof T['columns'] & string;

/**
 * The right depends on the kind of row, told by a column or a function. For a column of codes the compiler asks for each of
 * them.
 */
type ByKind<T extends SyncedTable> =
  | { [F in Field<T>]: { readonly kind: F; readonly rights: RightsOf<T['columns'][F]> } }[Field<T>]
  | { readonly kind: (change: Change) => string; readonly rights: Readonly<Record<string, Who>> };

type RightsOf<C> = C extends Column<infer Code> ? Readonly<Record<Code & string, Who>> : never;

/** What one kind of change requires. */
export interface WritingRight<T extends SyncedTable = SyncedTable> extends Omit<Asked, 'who'> {
  readonly who: Who | ByKind<T>;
  /** What the change of a column requires in addition. `others` stands for the columns that are not named. */
  readonly columns?: Readonly<Partial<Record<Field<T> | 'others', Who | Asked>>>;
}

export type TableRights = Readonly<Partial<Record<Operation, Who | WritingRight>>>;

/**
 * What devices may do with a table: `rightsTo(expenses, { create: ['expenses.manage'] })`. Operations that are not named are
 * closed to all.
 */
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

/** Columns that require no further right: `columns: { ...open('decision'), others: ['cases.edit'] }`. */
export function open<Field extends string>(...fields: readonly Field[]): Record<Field, 'everybody'> {
  return Object.fromEntries(fields.map((field) => [field, 'everybody'])) as Record<Field, 'everybody'>;
}

/** Only these columns may change once the row is there. */
export function only<Field extends string>(
  ...fields: readonly Field[]
): Record<Field, 'everybody'> & { others: 'nobody' } {
  return { ...open(...fields), others: 'nobody' as const };
}
