import { newId } from '#core/data/new-id.ts';
import { boolean } from '#core/db/column.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { insert, update } from '#core/db/write.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import type { Member } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { Refusal } from '../http/refusal.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import {
  backupFailed,
  backupReady,
  exportReady,
  fetchWithinDay,
  keptUntilNext,
  startBackupAgain,
} from '../notifications/texts.ts';
import { keptExports } from '../store/server-tables.ts';

/** How long a file can be downloaded. The shop's latest backup stays until there is a newer one. */
const LIFETIME = DAY;
/** How long a file stays in the list, and the latest backup at most. */
const LISTED = 30 * DAY;

type KeptExport = Row<typeof keptExports>;

/**
 * Makes a file in the background, and keeps it until the member downloads it. `made` resolves to whether the file was
 * made. Errors go to the log.
 *
 *     const { id } = await makeExport(context, member, about, () => writeAccounts(…));
 *
 * `write` gives the whole file, or for a large one its pieces.
 */
export async function makeExport(
  context: ServerContext,
  { tenantId, userId }: Pick<Member, 'tenantId' | 'userId'>,
  about: Pick<KeptExport, 'type' | 'resource' | 'format'>,
  write: () => Promise<Uint8Array> | AsyncIterable<Uint8Array>,
): Promise<{ id: string; made: Promise<boolean> }> {
  const { database, files, now, background } = context;
  const id = newId();
  const kept = { ...about, id, tenantId, userId, status: 'running', fileSize: 0, createdAt: now() } as const;
  await database.run(insert(keptExports, kept));

  async function writeFile(): Promise<number> {
    let size = 0;
    async function* measured() {
      const content = write();
      for await (const piece of content instanceof Promise ? [await content] : content) {
        size += piece.length;
        yield piece;
      }
    }
    await files.writePieces(nameOf(kept), measured());
    return size;
  }

  async function make(): Promise<boolean> {
    const fileSize = await writeFile().catch(console.error);
    const isThere = fileSize !== undefined;
    await endExport(context, kept, isThere ? { status: 'completed', fileSize } : { status: 'failed' });
    return isThere;
  }

  return { id, made: background.add(make()) };
}

type Asked = Pick<KeptExport, 'id' | 'tenantId' | 'userId' | 'type'>;

async function endExport(
  context: ServerContext,
  asked: Asked,
  outcome: { status: 'completed'; fileSize: number } | { status: 'failed' },
): Promise<void> {
  await context.database.run(update(keptExports, outcome, sql`id = ${asked.id}`));
  // The file's outcome stands even if the notification fails.
  await tellOfEnd(context, asked, outcome.status === 'completed').catch(console.error);
}

async function tellOfEnd(
  { database, now }: ServerContext,
  { id, tenantId, userId, type }: Asked,
  isThere: boolean,
): Promise<void> {
  const isBackup = type === 'backup';
  // Only failed backups send a notification. Other failures show in the list, where the member waits for the file.
  if (!isThere && !isBackup) return;
  const event = isBackup ? (isThere ? 'backup_ready' : 'backup_failed') : 'export_ready';
  const place = { tx: database, tenantId, now: now() };
  const staff = await staffConcernedBy(place, event);
  await notify(
    place,
    staff.filter(({ user }) => user.id === userId),
    {
      event,
      // Whoever tries again on a full disk hears of it once a day.
      subject: isThere ? id : dayOf(now()),
      title: { backup_ready: backupReady, backup_failed: backupFailed, export_ready: exportReady }[event],
      body: { backup_ready: keptUntilNext, backup_failed: startBackupAgain, export_ready: fetchWithinDay }[
        event
      ],
      link: { type: 'export', id },
    },
  );
}

/** Marks files as failed that were not finished when the server stopped. */
export async function endInterruptedExports(context: ServerContext): Promise<void> {
  const interrupted = sql`SELECT * FROM ${keptExports} WHERE status = 'running'`;
  for (const kept of await context.database.all(interrupted, keptExports)) {
    await endExport(context, kept, { status: 'failed' });
  }
}

/** The shop's backups, or the member's other files, newest first, as the app reads them. */
export async function listExports(
  { database, now }: ServerContext,
  member: Member,
  kind: 'backup' | 'other',
  limit: number,
) {
  const kept = await database.all(
    sql`SELECT *, ${isOver(now())} AS is_over FROM ${keptExports} e
        WHERE ${openTo(member)} AND (type = 'backup') = ${Number(kind === 'backup')}
        ORDER BY created_at DESC, id DESC LIMIT ${limit}`,
    { ...keptExports.columns, isOver: boolean() },
  );
  return kept.map(({ id, type, resource, format, status, fileSize, createdAt, isOver }) => {
    const isThere = status === 'completed';
    const expired = isThere && isOver;
    return {
      id,
      type,
      resource,
      format,
      expired,
      status,
      file_size: isThere ? fileSize : null,
      download_url: isThere && !expired ? `/api/v1/exports/${id}/file` : null,
      created_at: new Date(createdAt).toISOString(),
    };
  });
}

/** The file piece by piece, with its size. Without a member, somebody else has found out that it may be read. */
export async function openExport({ database, files, now }: ServerContext, id: string, member?: Member) {
  const mayRead = member ? openTo(member) : sql`1`;
  const kept = await database.first(
    sql`SELECT * FROM ${keptExports} e WHERE id = ${id} AND ${mayRead} AND NOT ${isOver(now())}`,
    keptExports,
  );
  const content = kept && (await files.open(nameOf(kept)));
  if (!content) throw new Refusal(404, 'not_found');
  return { content, size: kept.fileSize, format: kept.format };
}

/** Deletes files that can no longer be downloaded. Their entries stay in the list for longer. */
export async function forgetOldExports({ database, files, now }: ServerContext): Promise<void> {
  const old = await database.all(
    sql`SELECT * FROM ${keptExports} e WHERE ${isOver(now())} AND NOT is_deleted`,
    keptExports,
  );
  for (const kept of old) {
    await files.delete(nameOf(kept));
    await database.run(update(keptExports, { isDeleted: true }, sql`id = ${kept.id}`));
  }
  await database.run(sql`DELETE FROM ${keptExports} WHERE created_at < ${now() - LISTED}`);
}

/** Whether a file `e` can no longer be downloaded. */
function isOver(now: number): Sql {
  const newer = sql`SELECT 1 FROM ${keptExports} WHERE tenant_id = e.tenant_id AND type = 'backup'
    AND status = 'completed' AND (created_at, id) > (e.created_at, e.id)`;
  const isReplaced = sql`(type <> 'backup' OR status <> 'completed' OR EXISTS (${newer}))`;
  return sql`(created_at < ${now - LISTED} OR created_at < ${now - LIFETIME} AND ${isReplaced})`;
}

/**
 * All owners see all backups, as the server makes some by itself. Other files belong to the member who asked for them.
 */
function openTo({ tenantId, userId, isOwner }: Member) {
  return sql`tenant_id = ${tenantId} AND iif(type = 'backup', ${Number(isOwner)}, user_id = ${userId})`;
}
