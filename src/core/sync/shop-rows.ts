import type { SyncSession } from '#core/auth/session.ts';
import type { Transaction } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow, SyncedRow, SyncedTable } from '#core/db/table.ts';
import { update } from '#core/db/write.ts';
import { requireAsSeen, type Seen } from '#core/seen/changed-meanwhile.ts';
import { isOfSample } from './sample-standing.ts';
import type { WriterContext } from './sync-writer.ts';

/** Nobody is signed in, so nobody can have made the change. */
export class SyncSessionMissing extends Error {
  override name = 'SyncSessionMissing';
}

export function authorOf({ session }: Pick<WriterContext, 'session'>): SyncSession {
  const author = session();
  if (!author) throw new SyncSessionMissing();
  return author;
}

/** Reads and changes the rows of the author's shop on this device. What the server is told is up to `syncWrites`. */
export function shopRows(context: WriterContext, tx: Transaction, isServerData = false) {
  const { clock } = context;
  const withId = (id: string) => sql`id = ${id} AND tenant_id = ${authorOf(context).tenantId}`;

  /** Where the row stands before a change. Throws if it is gone, or is not as its author saw it. */
  async function requireStanding(table: SyncedTable, id: string, seen: Seen | undefined, given: object = {}) {
    const found = await tx.first(sql`SELECT * FROM ${table} WHERE ${withId(id)}`, asStored(table));
    const row = found as (SyncedRow & { readonly status?: string | null }) | undefined;
    if (!row) throw new Error(`${table.name} ${id} not found in this shop`);
    if (seen) requireAsSeen(seen, row, { table: table.name, given: { ...given } });
    if (!isServerData) context.willChange?.(row);
    const { syncVersion, status = null } = row;
    return { row, syncVersion, status, staysHere: isServerData || (await isOfSample(tx, table, id)) };
  }

  async function marksOfNew(madeAt: number) {
    const { tenantId, userId } = authorOf(context);
    const now = madeAt + (await clock.error(tx));
    return {
      tenantId,
      createdBy: userId,
      updatedBy: userId,
      createdAt: now,
      updatedAt: now,
      syncVersion: 0,
      originDeviceId: await context.deviceId(),
    };
  }

  /** Marks the row as waiting for the server, unless the server is not told of the change. */
  async function writeRow(table: SyncedTable, id: string, values: object, isTold = true): Promise<void> {
    const marks = {
      updatedAt: clock.now() + (await clock.error(tx)),
      updatedBy: authorOf(context).userId,
      ...(isTold && { localDirty: true }),
    };
    await writeValues(table, id, { ...values, ...marks });
  }

  async function writeValues(table: SyncedTable, id: string, values: object): Promise<void> {
    const found = await tx.run(update(table, values as PartialRow<SyncedTable>, withId(id)));
    if (found === 0) throw new Error(`${table.name} ${id} not found in this shop`);
  }

  return { requireStanding, marksOfNew, writeRow, writeValues };
}
