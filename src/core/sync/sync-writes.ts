import type { SyncSession } from '#core/auth/session.ts';
import { readJson } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import type { Transaction } from '#core/db/database.ts';
import { addToSample } from '#core/db/sample-rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type NewRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { insert } from '#core/db/write.ts';
import type { Seen } from '#core/seen/changed-meanwhile.ts';
import { enqueue, type NewOperation, openCreatesOf } from './outbox.ts';
import { linksIn, standingInSample } from './sample-standing.ts';
import { authorOf, shopRows } from './shop-rows.ts';
import type { SyncWrites, WriterContext } from './sync-writer.ts';
import { joinUnsent, withdrawUnsent } from './unsent-changes.ts';
import { changesForServer, foundationsIn, type Json, type WireRow, wireValues } from './wire.ts';
import { refuseFixed, refuseUnwritable } from './writable.ts';

export interface Mark {
  /** All that one action writes has the same group, and is sent together. */
  readonly groupId?: string;
  /** The rows are the server's own: they are not marked as changed here, and nothing is queued. */
  readonly serverData?: boolean;
}

const pushOnlyEntities = ['audit_events'];

/** The methods of `SyncWriter` within an open transaction. */
export function syncWrites(context: WriterContext, tx: Transaction, mark: Mark): SyncWrites {
  const { clock, created = new Map<string, string>() } = context;
  const { groupId } = mark;
  const rows = shopRows(context, tx, mark.serverData);

  /** Marks an operation of an offline session, since the server has not seen this member sign in. */
  function metaOf(meta: WireRow | undefined): WireRow | undefined {
    return context.isOfflineSession() ? { ...meta, offline: true } : meta;
  }

  /** Queues the operation behind those that create the rows it needs: its own, and for a new row the ones it points to. */
  async function queue(
    operation: Omit<NewOperation, 'userId' | 'serverTime' | 'now' | 'parents'>,
    creates?: readonly string[],
    row?: Sql,
  ): Promise<string> {
    const parents = creates ?? (await creating([operation.entityId]));
    const queued = {
      groupId,
      ...operation,
      parents,
      meta: metaOf(operation.meta),
      userId: authorOf(context).userId,
      serverTime: await clock.serverNow(tx),
      now: clock.now(),
    };
    return enqueue(tx, queued, row);
  }

  /** The operations that create these rows and have not reached the server, the newest first. */
  async function creating(ids: readonly string[]): Promise<string[]> {
    return (await openCreatesOf(tx, ids)).map(({ opId }) => opId);
  }

  /** What a new row builds on: the sample data, and rows that the server has yet to create. */
  async function basisOf(table: SyncedTable, given: object, references: readonly string[]) {
    const { userId, branchId } = authorOf(context);
    const others = [...references, ...linksIn(table, given)].filter((id) => id !== userId && id !== branchId);
    // An intake or a sale writes many rows that only point to each other, and to who writes them. Nothing to look up then.
    if (others.every((id) => created.has(id))) {
      const creates = [...created].filter(([id]) => others.includes(id)).map(([, opId]) => opId);
      return [undefined, creates.reverse()] as const;
    }
    return Promise.all([standingInSample(tx, table, given), creating(references)]);
  }

  return {
    async create(table, given, { id = newId(clock.now()), meta } = {}) {
      // Rows that are written together keep the order in which they were asked for, whatever has to be looked up for each.
      const madeAt = clock.now();
      refuseUnwritable(table, 'create', given);
      const branchId = branchOf(table, given, authorOf(context));
      const told = changesForServer(table, branchId === null ? given : { ...given, branchId });
      const [ofSample, creates] = mark.serverData
        ? []
        : await basisOf(table, given, foundationsIn(table, told));
      const staysHere = mark.serverData || ofSample === 'belongs';
      // A real sale or repair can name a part of the sample data. It is written without that part, which the shop never had.
      const isWithoutPart = ofSample === 'named';
      const values = isWithoutPart ? { ...given, partId: null } : given;
      const row = { ...values, ...(await rows.marksOfNew(madeAt)), id, branchId, localDirty: !staysHere };
      const inserted = insert(table, row as unknown as NewRow<typeof table>);
      if (staysHere) {
        await tx.run(inserted);
        if (ofSample) await addToSample(tx, id);
        return id;
      }
      const changes = isWithoutPart ? { ...told, ...changesForServer(table, { partId: null }) } : told;
      const operation = { entity: table.name, entityId: id, op: 'create', changes, meta } as const;
      created.set(id, await queue(operation, creates, inserted));
      return id;
    },

    async update(table, id, values, { meta: given, seen } = {}) {
      refuseUnwritable(table, 'update', values);
      if (!mark.serverData) refuseFixed(table, values);
      if (Object.values(values).every((value) => value === undefined)) return;
      const changes = changesForServer(table, values);
      // What is left are values that the server works out: its own, or this device's guesses. Nobody made a change.
      if (Object.keys(changes).length === 0) return rows.writeValues(table, id, values);
      const { row, syncVersion, staysHere } = await rows.requireStanding(table, id, seen, values);
      const meta = withSeen(table, withLists(table, given, { row, changes }), seen);
      if (staysHere) return rows.writeValues(table, id, values);
      await rows.writeRow(table, id, values);
      if (!groupId && !meta) {
        const author = { userId: authorOf(context).userId, meta: metaOf(undefined) };
        const edit = { table, id, changes, baseVersion: syncVersion, ...author };
        if (await joinUnsent(tx, clock, edit)) return;
      }
      await queue({
        entity: table.name,
        entityId: id,
        op: 'update',
        changes,
        meta,
        baseVersion: syncVersion,
        // The server accepts changes of a repair's device only as part of an action.
        groupId: groupId ?? (table.name === caseItems.name ? newId() : undefined),
      });
    },

    async transition(table, id, status, { meta, seen } = {}) {
      refuseUnwritable(table, 'transition', {});
      const { syncVersion, status: from, staysHere } = await rows.requireStanding(table, id, seen);
      await rows.writeRow(table, id, { status }, !staysHere);
      if (staysHere) return;
      const changes = { status };
      await queue({
        entity: table.name,
        entityId: id,
        op: 'transition',
        changes,
        meta: { from, ...withSeen(table, meta, seen) },
        baseVersion: syncVersion,
      });
    },

    async delete(table, id, { reason, meta, rowChanges, seen, keepsTrace } = {}) {
      refuseUnwritable(table, 'delete', {});
      const { syncVersion, staysHere } = await rows.requireStanding(table, id, seen);
      if (staysHere) {
        // `removeSample` finds the rest of the sample by its repair, which therefore stays as a deleted row.
        if (table.name === cases.name) await rows.writeRow(table, id, { deletedAt: clock.now() }, false);
        else await tx.run(sql`DELETE FROM ${table} WHERE id = ${id}`);
        return;
      }
      const stays = rowChanges !== undefined && Object.keys(rowChanges).length > 0;
      if (!stays && !keepsTrace && (await withdrawUnsent(tx, table, id))) return;
      await rows.writeRow(table, id, stays ? rowChanges : { deletedAt: clock.now() });
      const told = { ...(reason !== undefined && { reason }), ...withSeen(table, meta, seen) };
      await queue({
        entity: table.name,
        entityId: id,
        op: 'delete',
        changes: {},
        meta: Object.keys(told).length > 0 ? told : undefined,
        baseVersion: syncVersion,
      });
    },

    async recordPushOnly(entity, entityId, changes) {
      if (!pushOnlyEntities.includes(entity)) throw new RangeError(`${entity}: not a push-only entity`);
      await queue({ entity, entityId, op: 'create', changes, groupId: undefined });
    },
  };
}

/** The branch of a new row: the one that its values name, otherwise the one where its author works. */
function branchOf(table: SyncedTable, values: object, author: SyncSession): string | null {
  if (table.sync.branchless) return null;
  const { branchId = author.branchId ?? null } = values as { branchId?: string | null };
  return branchId;
}

/** Sends what the changed lists were before. By that the server tells what was added and removed, and keeps what others added. */
function withLists(
  { columns }: SyncedTable,
  meta: WireRow | undefined,
  { row, changes }: { readonly row: object; readonly changes: WireRow },
): WireRow | undefined {
  const before = Object.entries(row).flatMap(([field, value]): [string, Json][] => {
    const name = sqlName(field, columns[field]);
    return columns[field]?.kind === 'json' && name in changes
      ? [[name, (readJson(value) ?? null) as Json]]
      : [];
  });
  return before.length > 0 ? { ...meta, before: Object.fromEntries(before) } : meta;
}

/** Sends what the author saw, so that the server can compare it too: it may know of later changes. */
function withSeen(
  table: SyncedTable,
  meta: WireRow | undefined,
  seen: Seen | undefined,
): WireRow | undefined {
  return seen ? { ...meta, seen: wireValues(table, seen) } : meta;
}
