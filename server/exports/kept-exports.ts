import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { insert } from '#core/db/write.ts';
import { DAY } from '#core/time/durations.ts';
import type { Member } from '../accounts/member.ts';
import type { ServerContext } from '../context.ts';
import { nameOf } from '../files/file-addresses.ts';
import { Refusal } from '../http/refusal.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import { backupReady, exportReady, fetchWithinDay } from '../notifications/texts.ts';
import { keptExports } from '../store/server-tables.ts';

/** How long a file can be fetched. */
const LIFETIME = DAY;

/** Keeps a file until its member fetches it. */
export async function keepExport(
  { database, files, now }: ServerContext,
  { tenantId, userId }: Member,
  about: Pick<Row<typeof keptExports>, 'type' | 'resource' | 'format'>,
  bytes: Uint8Array,
): Promise<void> {
  const id = newId();
  await files.write(nameOf({ tenantId, id }), bytes);
  await database.run(
    insert(keptExports, { ...about, id, tenantId, userId, fileSize: bytes.length, createdAt: now() }),
  );
  const place = { tx: database, tenantId, now: now() };
  const event = about.type === 'backup' ? 'backup_ready' : 'export_ready';
  const staff = await staffConcernedBy(place, event);
  await notify(
    place,
    staff.filter(({ user }) => user.id === userId),
    {
      event,
      subject: id,
      title: event === 'backup_ready' ? backupReady : exportReady,
      body: fetchWithinDay,
      link: { type: 'export', id },
    },
  );
}

/** The backups, or the other files, that the member asked for: newest first, as the app reads them. */
export async function listExports(
  { database, now }: ServerContext,
  member: Member,
  kind: 'backup' | 'other',
  limit: number,
) {
  const kept = await database.all(
    sql`SELECT * FROM ${keptExports} WHERE ${ownedBy(member)} AND (type = 'backup') = ${Number(kind === 'backup')}
        ORDER BY created_at DESC, id DESC LIMIT ${limit}`,
    keptExports,
  );
  return kept.map(({ id, type, resource, format, fileSize, createdAt }) => {
    const expired = createdAt + LIFETIME < now();
    return {
      id,
      type,
      resource,
      format,
      expired,
      status: 'completed',
      file_size: fileSize,
      download_url: expired ? null : `/api/v1/exports/${id}/file`,
      created_at: new Date(createdAt).toISOString(),
    };
  });
}

export async function readExport({ database, files, now }: ServerContext, member: Member, id: string) {
  const kept = await database.first(
    sql`SELECT * FROM ${keptExports} WHERE id = ${id} AND ${ownedBy(member)}`,
    keptExports,
  );
  const bytes = kept && kept.createdAt + LIFETIME >= now() && (await files.read(nameOf(kept)));
  if (!bytes) throw new Refusal(404, 'not_found');
  return bytes.slice();
}

/** Deletes the files that can no longer be fetched. */
export async function forgetOldExports({ database, files, now }: ServerContext): Promise<void> {
  const old = await database.all(
    sql`SELECT * FROM ${keptExports} WHERE created_at < ${now() - LIFETIME}`,
    keptExports,
  );
  for (const kept of old) await files.delete(nameOf(kept));
}

function ownedBy({ tenantId, userId }: Member) {
  return sql`tenant_id = ${tenantId} AND user_id = ${userId}`;
}
