import type { Database, Snapshot } from '#core/db/database.ts';
import { sampleExclusionClause, sampleRowIds } from '#core/db/sample-rows.ts';
import { schemaVersion } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import type { AttachmentVault } from '#core/files/attachment-vault.ts';
import { closeWaiting } from '#core/sync/outbox.ts';
import type { SqlResult } from '#platform/sql-engine.ts';
import { backupTables, rowFile } from './backup-tables.ts';
import { manifestJson } from './format/manifest.ts';
import type { Packer } from './format/packer.ts';
import type { Sealing } from './format/sealer.ts';

/** With more rows at a time the page would freeze for a moment. */
const ROWS_AT_ONCE = 500;

interface BackupSource {
  readonly database: Database;
  readonly vault: AttachmentVault;
  readonly tenantId: string;
  readonly appVersion: string | undefined;
  readonly now: number;
}

/**
 * A sealed file with all of the shop's rows on this device, as they are at one moment, and its photos. The sample data is left
 * out.
 */
export async function writeBackup(source: BackupSource, packer: Packer, sealing: Sealing): Promise<Blob> {
  const { database, tenantId, appVersion, now } = source;
  await packer.tell({ sealing });
  // If this fails, as on a full disk, the backup is still worth having.
  await closeWaiting(database).catch(() => {});
  const { rowCounts, fileIds } = await database.snapshot((read) => packRows(read, packer));
  await packFiles(source, packer, fileIds);
  const manifest = manifestJson({ tenantId, schemaVersion, appVersion, createdAt: now, rowCounts });
  const file = await packer.tell({ manifest });
  return file!;
}

async function packRows(read: Snapshot, packer: Packer) {
  const samples = await sampleRowIds(read);
  const rowCounts: Record<string, number> = {};
  const fileIds: string[] = [];
  for (const table of backupTables) {
    const name = rowFile(table);
    // A table without rows gets an empty file.
    await packer.tell({ name, piece: '' });
    let count = 0;
    for await (const rows of portionsOf(read, table, samples)) {
      await packer.tell({ name, piece: asLines(rows) });
      count += rows.rows.length;
      if (table === attachments) fileIds.push(...rows.rows.map(([id]) => String(id)));
    }
    rowCounts[table.name] = count;
  }
  return { rowCounts, fileIds };
}

/**
 * The rows in the order in which they were written, in portions. The next portion is read while the last one is packed. An
 * extra last column holds the row's position.
 */
async function* portionsOf(
  read: Snapshot,
  table: Table,
  samples: ReadonlySet<string>,
): AsyncGenerator<SqlResult> {
  const columns = Object.entries(table.columns).map(([field, column]) => `"${sqlName(field, column)}"`);
  const kept = rowsOf(table, samples);
  const after = (place: number) => {
    const portion = read.stored(
      sql`SELECT ${new Sql(columns.join(', '))}, rowid AS "place" FROM ${table}
          WHERE rowid > ${place} AND ${kept} ORDER BY rowid LIMIT ${ROWS_AT_ONCE}`,
    );
    // If the backup breaks off, this promise is never awaited: its error must not count as unhandled.
    portion.catch(() => {});
    return portion;
  };
  for (let next = after(0); ; ) {
    const result = await next;
    const last = result.rows.at(-1);
    if (!last) return;
    next = after(Number(last.at(-1)));
    yield { ...result, columns: result.columns.slice(0, -1) };
  }
}

function rowsOf(table: Table, samples: ReadonlySet<string>): Sql {
  if (table === syncState) return sql`key != 'onboarding.sample_ids'`;
  return sampleExclusionClause(samples, table);
}

/** One JSON object a line, with the column names as keys. */
function asLines({ columns, rows }: SqlResult): string {
  const names = columns.map((name) => `${JSON.stringify(name)}:`);
  return rows
    .map((row) => `{${names.map((name, index) => name + JSON.stringify(row[index] ?? null)).join(',')}}\n`)
    .join('');
}

/** The files that are on this device, each after its thumbnail. Unreadable ones are left out. */
async function packFiles(
  { vault, tenantId }: BackupSource,
  packer: Packer,
  ids: readonly string[],
): Promise<void> {
  const here = await vault.idsOf(tenantId);
  const files = ids.flatMap((id) =>
    (['thumb', 'full'] as const)
      .filter((variant) => here[variant].has(id))
      .map((variant) => ({ id, variant })),
  );
  const read = (index: number) => {
    const file = files[index];
    const bytes = file && vault.read(tenantId, file.id, file.variant);
    bytes?.catch(() => {});
    return bytes;
  };
  let next = read(0);
  for (const [index, { id, variant }] of files.entries()) {
    const piece = await next;
    next = read(index + 1);
    if (piece) await packer.tell({ name: attachmentFile(id, variant), piece });
  }
}

const attachmentFile = (id: string, variant: 'thumb' | 'full') =>
  `attachments/${id}${variant === 'thumb' ? '_thumb' : ''}`;
