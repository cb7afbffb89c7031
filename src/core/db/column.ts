import type { Permission } from '#core/auth/permissions.ts';
import type { Codes } from '#core/data/codes.ts';
import type { LockSecretValue } from '#core/data/lock-secret-value.ts';

/** What a column means. It decides how the value is stored, sent to the server and read back. */
export type ColumnKind =
  | 'uuid'
  | 'string'
  | 'code'
  | 'currency'
  | 'money'
  | 'integer'
  | 'real'
  | 'boolean'
  | 'timestamp'
  | 'date'
  | 'json'
  | 'secret';

/** What happens when two devices change the column before they hear of each other. */
export type ConflictPolicy =
  | 'serverOwned'
  | 'fieldLww'
  | 'serverComputed'
  | 'immutable'
  | 'stateMachine'
  | 'createOnly'
  | 'appendOnly'
  | 'createDelete';

export interface ColumnOptions {
  /** Stored when an insert leaves the column out. */
  readonly default?: string | number | boolean;
  /** The schema version that added the column to an existing table. */
  readonly since?: number;
  /** Where the column's policy differs from the table's. */
  readonly policy?: ConflictPolicy;
  /** The name in SQL, where it is not simply the field's name in snake case. */
  readonly name?: string;
  readonly constraint?: 'UNIQUE' | 'PRIMARY KEY AUTOINCREMENT';
  /** A time that people choose, such as when a repair is promised. All other times say when something was done. */
  readonly isChosen?: boolean;
}

/**
 * `Required` tells whether an insert must include the column. `Whole` is its value on the server, which knows what devices may
 * not be told.
 */
export interface Column<V = unknown, Required extends boolean = boolean, Whole = V> extends ColumnOptions {
  readonly kind: ColumnKind;
  readonly nullable: boolean;
  /** The schema version since which the column may be NULL. */
  readonly nullableSince?: number;
  /** How a stored code is read. A code that this version does not know stays in the row, and reads as the fallback. */
  readonly readCode?: (stored: string) => V | undefined;
  /** Only members with one of these rights are told the value. */
  readonly shownTo?: readonly Permission[];
  /** The column is NULL only where a device was not told its value. The server always has one. */
  readonly isNullIfHidden?: boolean;
  readonly type?: { value: V; required: Required; whole: Whole };
}

type Filled<O> = O extends { default: unknown } | { constraint: 'PRIMARY KEY AUTOINCREMENT' } ? false : true;

function column<V>(kind: ColumnKind) {
  return <const O extends ColumnOptions>(options?: O): Column<V, Filled<O>> => ({
    kind,
    nullable: false,
    ...options,
  });
}

// The kinds of columns that a table is declared with: `brand: nullable(string()), qty: integer({ default: 1 })`.

export const uuid = column<string>('uuid');
export const string = column<string>('string');
export const currency = column<string>('currency');
/** Centimes. */
export const money = column<number>('money');
export const integer = column<number>('integer');
export const real = column<number>('real');
export const boolean = column<boolean>('boolean');
/** Milliseconds since the epoch. */
export const timestamp = column<number>('timestamp');
/** A calendar day of the shop, such as 2026-03-31. */
export const date = column<string>('date');
/** JSON as text, in the form in which it is stored. Read it with `readJson` of `#core/data`. */
export const json = column<string>('json');
export const secret = column<LockSecretValue>('secret');

/**
 * A code out of a fixed set. A stored code that the set does not contain reads as its fallback, or as null where it has none,
 * but stays in the row until somebody changes it. See `asStored`.
 */
export function code<const Code extends string, const O extends ColumnOptions, Fallback = undefined>(
  codes: Codes<Code, Fallback> | readonly Code[],
  options?: O,
): Column<Code | (Fallback extends string ? never : null), Filled<O>> {
  const readCode = 'read' in codes ? codes.read : (stored: string) => codes.find((known) => known === stored);
  return {
    kind: 'code',
    nullable: false,
    readCode: readCode as (stored: string) => Code | undefined,
    ...options,
  };
}

/** A column that may be NULL: `nullable(uuid())`. */
export function nullable<V>(column: Column<V>, options?: { since: number }): Column<V | null, false> {
  const { type: _, ...rest } = column;
  return { ...rest, nullable: true, ...(options && { nullableSince: options.since }) };
}

/**
 * A column whose value the server tells only to members with one of these rights. Devices are shared, so for others, and until
 * it has arrived, it is null: not known here, which is not 0. `since` is the schema version that allowed that.
 *
 *     unitCost: shownTo(['parts.view_buy_price'], money({ default: 0 }), { since: 15 })
 */
export function shownTo<V, R extends boolean>(
  rights: readonly Permission[],
  column: Column<V, R>,
  options?: { since: number },
): Column<V | null, R, V> {
  const { type: _, ...rest } = column;
  if (rest.nullable) return { ...rest, shownTo: rights };
  return {
    ...rest,
    nullable: true,
    isNullIfHidden: true,
    shownTo: rights,
    ...(options && { nullableSince: options.since }),
  };
}

export const sqlTypes: Record<ColumnKind, 'TEXT' | 'INTEGER' | 'REAL'> = {
  uuid: 'TEXT',
  string: 'TEXT',
  code: 'TEXT',
  currency: 'TEXT',
  money: 'INTEGER',
  integer: 'INTEGER',
  real: 'REAL',
  boolean: 'INTEGER',
  timestamp: 'INTEGER',
  date: 'TEXT',
  json: 'TEXT',
  secret: 'TEXT',
};
