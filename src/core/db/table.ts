import type { Permission } from '#core/auth/permissions.ts';
import { boolean, type Column, type ConflictPolicy, integer, nullable, timestamp, uuid } from './column.ts';

export type Columns = Readonly<Record<string, Column>>;

/** A row as the app handles it: plain data, one field a column. */
type RowOf<C extends Columns> = {
  [Field in keyof C]: C[Field] extends Column<infer V> ? V : never;
};

/** A row of a table: `Row<typeof cases>`. */
export type Row<T extends Table> = RowOf<T['columns']>;

/** A row as the server has it, which knows what it tells only some members. */
export type WholeRow<T extends Table> = {
  [Field in keyof T['columns']]: T['columns'][Field] extends Column<unknown, boolean, infer V> ? V : never;
};

/** Some of a row's values, for an update. A field that is absent stays as it is; null writes NULL. */
export type PartialRow<T extends Table> = Partial<Row<T>>;

type RequiredField<C extends Columns> = {
  [Field in keyof C]: C[Field] extends Column<unknown, true> ? Field : never;
}[keyof C];

/** The values of a new row. Columns without a default are required. */
export type NewRow<T extends Table> = PartialRow<T> & Pick<Row<T>, RequiredField<T['columns']>>;

export type Operation = 'create' | 'update' | 'delete' | 'transition';

/** How a table is exchanged with the server. */
export interface SyncRules {
  /** The table's place in the order of all tables, in which parents come before their children. */
  readonly order: number;
  /** What devices may write. A table without operations is only read. */
  readonly operations: readonly Operation[];
  /** What devices may write while they are offline. */
  readonly offline: readonly Operation[];
  /**
   * Which rows a member of some branches gets: those of the whole shop, of their own branches, or those whose parent row they
   * get.
   */
  readonly scope: 'tenant' | 'own' | { readonly via: string; readonly parent: string };
  readonly policy: ConflictPolicy;
  /** Permissions that change which rows of the table the server sends. */
  readonly permissions?: readonly Permission[];
  /** Members without any of these permissions get no rows of the table. */
  readonly readPermissions?: readonly Permission[];
  /** On the server, the table has no branch column. */
  readonly branchless?: boolean;
}

export interface Table<C extends Columns = Columns> {
  readonly name: string;
  readonly columns: C;
  readonly key: readonly string[];
  readonly indexes: readonly Index[];
  /** The schema version that created the table. */
  readonly since: number;
  readonly order: number;
  readonly sync?: SyncRules;
}

export type SyncedTable<C extends Columns = Columns> = Table<C> & { readonly sync: SyncRules };

export interface Index {
  readonly columns: readonly string[];
  readonly since: number;
  readonly name?: string;
  /** An SQL condition, for an index of the few rows that meet it. */
  readonly where?: string;
}

interface Declaration<C extends Columns, Field = string> {
  readonly since?: number;
  readonly columns: C;
  /** Lists of fields, or `{ columns, since, name }` for an index that was added later or has a name of its own. */
  readonly indexes?: readonly (
    | readonly Field[]
    | { columns: readonly Field[]; since?: number; name?: string; where?: string }
  )[];
}

/** The columns with which every synced table begins. `SyncWriter` and the pull fill them. */
export const syncColumns = {
  id: uuid(),
  tenantId: uuid(),
  branchId: nullable(uuid()),
  createdBy: nullable(uuid()),
  updatedBy: nullable(uuid()),
  createdAt: timestamp(),
  updatedAt: timestamp(),
  deletedAt: nullable(timestamp()),
  syncVersion: integer({ default: 0 }),
  originDeviceId: nullable(uuid()),
  localDirty: boolean({ default: false, name: '_local_dirty' }),
  localRejected: boolean({ default: false, name: '_local_rejected' }),
} as const;

/** The columns that the rows of all synced tables share. */
export type SyncedRow = RowOf<typeof syncColumns>;

/**
 * Declares a table that the shop's devices share. Nothing else is needed for it to exist: the schema, its older
 * versions, its row type and its part in the sync all come from here.
 *
 *     export const caseNotes = syncedTable('case_notes', {
 *       sync: { order: 23, operations: ['create', 'update'], offline: [], scope: 'tenant', policy: 'fieldLww' },
 *       columns: { body: string(), caseId: nullable(uuid()) },
 *       indexes: [['caseId']],
 *     });
 */
export function syncedTable<C extends Columns>(
  name: string,
  declaration: Declaration<C, keyof (typeof syncColumns & C) & string> & { readonly sync: SyncRules },
): SyncedTable<typeof syncColumns & C> {
  const columns = { ...syncColumns, ...declaration.columns };
  return {
    ...common(name, declaration),
    columns,
    key: ['id'],
    order: declaration.sync.order,
    sync: declaration.sync,
  };
}

/** Declares a table that stays on this device. */
export function localTable<C extends Columns>(
  name: string,
  declaration: Declaration<C, keyof C & string> & {
    readonly order: number;
    readonly key: readonly (keyof C & string)[];
  },
): Table<C> {
  const { columns, key, order } = declaration;
  return { ...common(name, declaration), columns, key, order };
}

/** The oldest files that can still be opened have version 2. Most tables have existed since. */
const FIRST_VERSION = 2;

function common(name: string, { since = FIRST_VERSION, indexes = [] }: Declaration<Columns>) {
  return {
    name,
    since,
    indexes: indexes.map((index) => ({ since, ...('columns' in index ? index : { columns: index }) })),
  };
}

/**
 * Some columns of a table, as the shape of a query's rows.
 *
 *     read.all(sql`SELECT id, name FROM ${users}`, pick(users, 'id', 'name'))
 *
 * In a join, `namesOf` selects them. Other columns are added to the shape.
 *
 *     const fields = pick(cases, 'id', 'reference', 'status');
 *     read.all(sql`SELECT ${namesOf(fields, 'c')}, cu.name AS customer FROM …`, { ...fields, customer: string() })
 */
export function pick<C extends Columns, Field extends keyof C & string>(
  { columns }: Table<C>,
  ...fields: readonly Field[]
): Pick<C, Field> {
  return Object.fromEntries(fields.map((field) => [field, columns[field]])) as Pick<C, Field>;
}

/** The column name of a field: `_local_dirty` for `localDirty`, `tenant_id` for `tenantId`. */
export function sqlName(field: string, column?: Column): string {
  if (column?.name) return column.name;
  const known = sqlNames.get(field);
  if (known) return known;
  const name = field.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
  sqlNames.set(field, name);
  return name;
}

/** Remembers the names, which are needed for every column of every written row. */
const sqlNames = new Map<string, string>();
