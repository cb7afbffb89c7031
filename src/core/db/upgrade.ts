import type { SqlCall, SqlEngine } from '#platform/sql-engine.ts';
import { columnSql, createIndex, createTable, existsAt, tablesAt } from './ddl.ts';
import { schemaVersion } from './schema.ts';
import { sqlName, type Table } from './table.ts';

/** The file was written by a newer version of the app, and only that can read it. */
export class NewerDatabaseException extends Error {
  override name = 'NewerDatabaseException';
}

/**
 * Brings the file to the current schema: creates a new one, or upgrades version by version. Each step is one transaction that
 * also stores the new version number, so after a crash the next start goes on from there.
 */
export async function prepareSchema(engine: SqlEngine): Promise<void> {
  const stored = Number(await single(engine, 'PRAGMA user_version'));
  if (stored > schemaVersion) {
    throw new NewerDatabaseException(`No migration from schema v${stored} to v${schemaVersion}`);
  }
  if (stored < 0) throw new RangeError(`Unknown migration from ${stored}`);
  if (stored === 0) await reach(engine, schemaVersion, createSchema(schemaVersion));
  else {
    for (let version = stored + 1; version <= schemaVersion; version++) {
      await reach(engine, version, [...upgradeTo(version), ...(await markForRefetch(engine, version))]);
    }
  }
  await engine.execute([{ sql: 'PRAGMA foreign_keys = ON' }]);
}

/** The statements that create every table and index of a version. */
export function createSchema(version: number): string[] {
  const present = tablesAt(version);
  return [
    ...present.map((table) => createTable(table, version)),
    ...present.flatMap((table) =>
      table.indexes.filter(({ since }) => since <= version).map((index) => createIndex(table, index)),
    ),
  ];
}

async function reach(
  engine: SqlEngine,
  version: number,
  steps: readonly (string | SqlCall)[],
): Promise<void> {
  const calls = steps.map((step) => (typeof step === 'string' ? { sql: step } : step));
  await engine.execute([...calls, { sql: `PRAGMA user_version = ${version}` }], { atomic: true });
}

function upgradeTo(version: number): string[] {
  if (version === 2) return createSchema(2);
  const steps = tablesAt(version).flatMap((table) => {
    const newIndexes = table.indexes.filter(({ since }) => since === version);
    if (table.since === version)
      return [createTable(table, version), ...newIndexes.map((index) => createIndex(table, index))];
    if (Object.values(table.columns).some(({ nullableSince }) => nullableSince === version))
      return rebuild(table, version);
    return [
      ...Object.entries(table.columns)
        .filter(([, { since }]) => since === version)
        .map(
          ([field, column]) => `ALTER TABLE "${table.name}" ADD COLUMN ${columnSql(field, column, version)};`,
        ),
      ...newIndexes.map((index) => createIndex(table, index)),
    ];
  });
  return [...steps, ...dataStepsTo(version)];
}

const dataSteps: Record<number, readonly string[]> = {
  10: [
    'INSERT INTO outbox_op_parents (op_id, parent_op_id) SELECT op_id, depends_on FROM outbox_ops WHERE depends_on IS NOT NULL',
  ],
};

function dataStepsTo(version: number): string[] {
  return [
    ...(dataSteps[version] ?? []),
    ...tablesAt(version).flatMap((table) => forgetUntold(table, version)),
  ];
}

/**
 * Columns that could not be NULL before hold 0 where the server kept the value from this device's member. That was so if the
 * member has none of the rights, or if the table is still to be fetched again for somebody who has.
 */
function forgetUntold(table: Table, version: number): string[] {
  const isMarked = `EXISTS (SELECT 1 FROM sync_state WHERE key = 'reshape_tables' AND ',' || value || ',' LIKE '%,${table.name},%')`;
  return Object.entries(table.columns)
    .filter(([, { isNullIfHidden, nullableSince }]) => isNullIfHidden && nullableSince === version)
    .map(([field, column]) => {
      const name = `"${sqlName(field, column)}"`;
      const rights = column.shownTo!.map((right) => `'${right}'`).join(', ');
      return `UPDATE "${table.name}" SET ${name} = NULL WHERE ${name} = 0 AND (${isMarked} OR EXISTS (
        SELECT 1 FROM sync_state me WHERE key = 'me' AND json_type(value, '$.permissions') = 'array'
          AND NOT EXISTS (SELECT 1 FROM json_each(me.value, '$.permissions') WHERE value IN (${rights}))))`;
    });
}

/**
 * For rows of an older version that are put into the present tables: the steps that they still need, and the tables that have
 * changed since.
 */
export function upgradeOfRows(from: number): { steps: readonly string[]; changed: readonly string[] } {
  const versions = Array.from({ length: Math.max(0, schemaVersion - from) }, (_, index) => from + index + 1);
  return {
    steps: versions.flatMap(dataStepsTo),
    changed: versions.flatMap(changedTables),
  };
}

/**
 * SQLite cannot make a column nullable, so the table is copied. Its indexes are created again, as they go with the old table.
 */
function rebuild(table: Table, version: number): string[] {
  const copy = `tmp_for_copy_${table.name}`;
  const kept = Object.entries(table.columns)
    .filter(([, column]) => existsAt(column, version - 1))
    .map(([field, column]) => `"${sqlName(field, column)}"`)
    .join(', ');
  return [
    createTable(table, version, copy),
    `INSERT INTO "${copy}" (${kept}) SELECT ${kept} FROM "${table.name}"`,
    `DROP TABLE "${table.name}"`,
    `ALTER TABLE "${copy}" RENAME TO "${table.name}"`,
    ...table.indexes.filter(({ since }) => since <= version).map((index) => createIndex(table, index)),
  ];
}

/** Has new tables and columns fetched in full: other devices may have filled them before this one knew of them. */
async function markForRefetch(engine: SqlEngine, version: number): Promise<SqlCall[]> {
  const changed = changedTables(version);
  if (changed.length === 0 || !(await single(engine, "SELECT 1 FROM sync_state WHERE key = 'pull_cursor'")))
    return [];
  const marked = await single(engine, "SELECT value FROM sync_state WHERE key = 'reshape_tables'");
  const names = new Set([
    ...String(marked ?? '')
      .split(',')
      .filter(Boolean),
    ...changed,
  ]);
  return [
    {
      sql: 'INSERT OR REPLACE INTO sync_state (key, value) VALUES (?, ?)',
      values: ['reshape_tables', [...names].sort().join(',')],
    },
  ];
}

function changedTables(version: number): string[] {
  return tablesAt(version)
    .filter((table) => table.sync && version > 2 && changedAt(table, version))
    .map(({ name }) => name);
}

function changedAt(table: Table, version: number): boolean {
  return table.since === version || Object.values(table.columns).some(({ since }) => since === version);
}

async function single(engine: SqlEngine, sql: string) {
  const [result] = await engine.execute([{ sql }]);
  return result?.rows[0]?.[0];
}
