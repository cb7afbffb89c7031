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

/** How a change of the column meets a change made on another device. */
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
  /** The schema version that added the column to a table that was there before. */
  readonly since?: number;
  /** Where it differs from the table's own. */
  readonly policy?: ConflictPolicy;
  /** The name in SQL, where that is not the field's in snake case. */
  readonly name?: string;
  readonly constraint?: 'UNIQUE' | 'PRIMARY KEY AUTOINCREMENT';
}

/** `Required` tells whether an insert must give a value. */
export interface Column<V = unknown, Required extends boolean = boolean> extends ColumnOptions {
  readonly kind: ColumnKind;
  readonly nullable: boolean;
  /** The schema version from which the column may hold NULL, where it was stricter before. */
  readonly nullableSince?: number;
  /** The codes that the server knows. A code outside the list is stored all the same. */
  readonly codes?: readonly string[];
  readonly type?: { value: V; required: Required };
}

type Filled<O> = O extends { default: unknown } | { constraint: 'PRIMARY KEY AUTOINCREMENT' } ? false : true;

function column<V>(kind: ColumnKind) {
  return <const O extends ColumnOptions>(options?: O): Column<V, Filled<O>> => ({
    kind,
    nullable: false,
    ...options,
  });
}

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
/** JSON text as it is stored; the lenient reader of `#core/data` opens it. */
export const json = column<string>('json');
export const secret = column<LockSecretValue>('secret');

/** One of a set of codes, with their labels, or of a list that no screen names. */
export function code<const O extends ColumnOptions>(
  codes: readonly string[] | { readonly all: readonly string[] },
  options?: O,
): Column<string, Filled<O>> {
  return { kind: 'code', nullable: false, codes: 'all' in codes ? codes.all : codes, ...options };
}

/** The same column, empty where there is nothing to say: `nullable(uuid())`. */
export function nullable<V>(column: Column<V>, options?: { since: number }): Column<V | null, false> {
  const { type: _, ...rest } = column;
  return { ...rest, nullable: true, ...(options && { nullableSince: options.since }) };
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
