import { setImmediate } from 'node:timers/promises';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type SyncedRow, type SyncedTable } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { PackedContent } from '#core/zip/packed-content.ts';
import type { Member } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { rowsForMember } from '../sync/visible-rows.ts';
import { Archive } from './archive.ts';
import { makeExport } from './kept-exports.ts';
import { zipLock } from './zip-lock.ts';

type Bytes = Uint8Array<ArrayBuffer>;

const ROWS_AT_ONCE = 1000;

interface BackupOptions {
  readonly includePhotos: boolean;
  /** Without a password anybody can open the archive. */
  readonly password: string | undefined;
}

/**
 * Everything in a shop's database, one line of JSON a row, and its photos. Unlock codes of customers' devices are left
 * out.
 */
export function makeBackup(context: ServerContext, member: Member, options: BackupOptions) {
  const about = { type: 'backup', resource: null, format: 'zip' };
  return makeExport(context, member, about, () => writeBackup(context, member, options));
}

async function* writeBackup(
  { database, files }: ServerContext,
  member: Member,
  { includePhotos, password }: BackupOptions,
): AsyncGenerator<Bytes> {
  const archive = new Archive(password ? zipLock(password) : undefined);
  // All rows are read as they are at one moment, so that no payment comes without what it paid. Packed, they need little memory.
  const { rows, photos } = await database.snapshot(async (read) => ({
    rows: await packedRows(read, member, archive),
    photos: await read.all(
      sql`SELECT * FROM ${attachments} WHERE ${liveRowsOf(member.tenantId)}`,
      pick(attachments, 'id', 'tenantId', 'mime'),
    ),
  }));
  yield* rows;
  for (const photo of includePhotos ? photos : []) {
    const bytes = await files.read(nameOf(photo));
    if (!bytes) continue;
    const extension = /^\w+\/(\w+)/.exec(photo.mime)?.[1] ?? 'bin';
    const content = await PackedContent.create(false);
    await content.add(bytes.slice());
    yield* await archive.file(`attachments/${photo.id}.${extension}`, content);
  }
  yield await archive.end();
}

async function packedRows(read: Reader, member: Member, archive: Archive): Promise<Bytes[]> {
  const packed: Bytes[] = [];
  for (const table of syncedTables.filter(({ name }) => name !== itemSecrets.name)) {
    const content = await PackedContent.create(true);
    for await (const rows of portionsOf(read, table, member.tenantId)) {
      const lines = rows.map(rowsForMember(member, table)).map((row) => `${JSON.stringify(row)}\n`);
      await content.add(new TextEncoder().encode(lines.join('')));
    }
    packed.push(...(await archive.file(`data/${table.name}.jsonl`, content)));
  }
  return packed;
}

/** Reads a table in portions, so that devices of the shop never wait for long. */
async function* portionsOf(read: Reader, table: SyncedTable, tenantId: string): AsyncGenerator<SyncedRow[]> {
  for (let last = ''; ; ) {
    const rows = (await read.all(
      sql`SELECT * FROM ${table} WHERE ${liveRowsOf(tenantId)} AND id > ${last} ORDER BY id LIMIT ${ROWS_AT_ONCE}`,
      asStored(table),
    )) as SyncedRow[];
    if (rows.length === 0) return;
    last = rows.at(-1)!.id;
    yield rows;
    await setImmediate();
  }
}
