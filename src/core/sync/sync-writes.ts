import type { SyncSession } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { addToSample, areSample, someAreSample } from '#core/db/sample-rows.ts';
import { Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { type NewRow, type Operation, type PartialRow, sqlName, syncColumns } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { insert, update } from '#core/db/write.ts';
import { enqueue, type NewOperation, openCreatesOf } from './outbox.ts';
import { readStanding } from './row-standing.ts';
import type { SyncWrites, WriterContext } from './sync-writer.ts';
import { joinUnsent, withdrawUnsent } from './unsent-changes.ts';
import { changesForServer, referencesIn, type WireRow } from './wire.ts';

export interface Mark {
  /** What one action of a person writes, and travels together. */
  readonly groupId?: string;
  /** The rows are the server's already: they are not dirty, and nothing is queued. As little is of the sample's rows. */
  readonly serverData?: boolean;
}

/** Nobody is signed in, so nobody can have made the change. */
export class SyncSessionMissing extends Error {
  override name = 'SyncSessionMissing';
}

const pushOnlyEntities = ['audit_events'];

/** The writes of `SyncWriter` on an open transaction. */
export function syncWrites(context: WriterContext, tx: Transaction, mark: Mark): SyncWrites {
  const { clock } = context;
  const { groupId } = mark;

  function actor(): SyncSession {
    const session = context.session();
    if (!session) throw new SyncSessionMissing();
    return session;
  }

  /** An operation of an offline session says so, since the server has not seen its member sign in. */
  function metaOf(meta: WireRow | undefined): WireRow | undefined {
    return context.isOfflineSession() ? { ...meta, offline: true } : meta;
  }

  /** The server must have the row, and what it points to when it is made, before it hears of the operation. */
  async function queue(
    operation: Omit<NewOperation, 'userId' | 'serverTime' | 'now' | 'parents'>,
    references: readonly string[] = [operation.entityId],
    row?: Sql,
  ): Promise<void> {
    const parents = await openCreatesOf(tx, references);
    const queued = {
      groupId,
      ...operation,
      parents: parents.map(({ opId }) => opId),
      meta: metaOf(operation.meta),
      userId: actor().userId,
      serverTime: await clock.serverNow(tx),
      now: clock.now(),
    };
    await enqueue(tx, queued, row);
  }

  async function stored(table: SyncedTable, id: string) {
    const row = await readStanding(tx, table, sql`id = ${id} AND tenant_id = ${actor().tenantId}`);
    if (!row) throw new Error(`${table.name} ${id} not found in this shop`);
    const links = linksOf(table).map(([field, column]) => new Sql(`t.${sqlName(field, column)}`));
    const ofSample = someAreSample([sql`t.id`, ...links]);
    const isSample = sql`SELECT t.id FROM ${table} t WHERE t.id = ${id} AND ${ofSample}`;
    return { ...row, staysHere: mark.serverData || (await tx.first(isSample, { id: uuid() })) !== undefined };
  }

  /** What the server is not told does not wait for it either. */
  async function writeRow(table: SyncedTable, id: string, values: object, isTold = true): Promise<void> {
    const marks = { updatedAt: clock.now(), updatedBy: actor().userId, ...(isTold && { localDirty: true }) };
    await writeValues(table, id, { ...values, ...marks });
  }

  async function writeValues(table: SyncedTable, id: string, values: object): Promise<void> {
    const ofShop = sql`id = ${id} AND tenant_id = ${actor().tenantId}`;
    const found = await tx.run(update(table, values as PartialRow<SyncedTable>, ofShop));
    if (found === 0) throw new Error(`${table.name} ${id} not found in this shop`);
  }

  return {
    async create(table, values, { id = newId(clock.now()), meta } = {}) {
      refuse(table, 'create', values);
      const { tenantId, userId, branchId } = actor();
      const given = values as { branchId?: string | null };
      const branch = table.sync.branchless
        ? null
        : given.branchId !== undefined
          ? given.branchId
          : (branchId ?? null);
      const now = clock.now();
      const ofSample = mark.serverData ? undefined : await standingInSample(tx, table, values);
      const staysHere = mark.serverData || ofSample === 'belongs';
      // The shop never had what a sample part stands for: a real line is told, and kept, without it.
      if (ofSample === 'named') values = { ...values, partId: null };
      const row = {
        ...values,
        id,
        tenantId,
        branchId: branch,
        createdBy: userId,
        updatedBy: userId,
        createdAt: now,
        updatedAt: now,
        syncVersion: 0,
        originDeviceId: await context.deviceId(),
        localDirty: !staysHere,
      };
      const inserted = insert(table, row as unknown as NewRow<typeof table>);
      if (staysHere) {
        await tx.run(inserted);
        if (ofSample) await addToSample(tx, id);
        return id;
      }
      const changes = changesForServer(table, branch === null ? values : { ...values, branchId: branch });
      const operation = { entity: table.name, entityId: id, op: 'create', changes, meta } as const;
      await queue(operation, referencesIn(table, changes), inserted);
      return id;
    },

    async update(table, id, values, { meta } = {}) {
      refuse(table, 'update', values);
      if (!mark.serverData) refuseFixed(table, values);
      if (Object.values(values).every((value) => value === undefined)) return;
      const changes = changesForServer(table, values);
      // The server's data, and guesses at what it will work out, are no change that somebody made.
      if (Object.keys(changes).length === 0) return writeValues(table, id, values);
      const { syncVersion, staysHere } = await stored(table, id);
      if (staysHere) return writeValues(table, id, values);
      await writeRow(table, id, values);
      if (!groupId && !meta) {
        const author = { userId: actor().userId, meta: metaOf(undefined) };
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
        // The server takes changes of a device as part of an action only.
        groupId: groupId ?? (table.name === caseItems.name ? newId() : undefined),
      });
    },

    async transition(table, id, status, { meta } = {}) {
      refuse(table, 'transition', {});
      const { syncVersion, status: from, staysHere } = await stored(table, id);
      await writeRow(table, id, { status }, !staysHere);
      if (staysHere) return;
      const changes = { status };
      await queue({
        entity: table.name,
        entityId: id,
        op: 'transition',
        changes,
        meta: { from, ...meta },
        baseVersion: syncVersion,
      });
    },

    async delete(table, id, { reason, meta, rowChanges } = {}) {
      refuse(table, 'delete', {});
      const { syncVersion, staysHere } = await stored(table, id);
      if (staysHere) {
        // The rest of the sample is found by its repair.
        if (table.name === cases.name) await writeRow(table, id, { deletedAt: clock.now() }, false);
        else await tx.run(sql`DELETE FROM ${table} WHERE id = ${id}`);
        return;
      }
      const stays = rowChanges !== undefined && Object.keys(rowChanges).length > 0;
      if (!stays && (await withdrawUnsent(tx, table, id))) return;
      await writeRow(table, id, stays ? rowChanges : { deletedAt: clock.now() });
      const told = { ...(reason !== undefined && { reason }), ...meta };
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

/** Whether a new row belongs to the sample that a shop tries out, or only names one of its parts. */
async function standingInSample(
  tx: Transaction,
  table: SyncedTable,
  values: object,
): Promise<'belongs' | 'named' | undefined> {
  const given = values as Readonly<Record<string, unknown>>;
  const links = linksOf(table).map(([field]) => field);
  const areAmong = (fields: readonly string[]) =>
    areSample(
      tx,
      fields.map((field) => given[field]),
    );
  if (!(await areAmong(links))) return undefined;
  const namesPart = table.columns.partId?.nullable === true;
  const isReal = namesPart && !(await areAmong(links.filter((field) => field !== 'partId')));
  return isReal ? 'named' : 'belongs';
}

/** The columns that say to which other rows one belongs. */
function linksOf({ columns }: SyncedTable) {
  return Object.entries(columns).filter(([field, { kind }]) => kind === 'uuid' && !(field in syncColumns));
}

function refuse(table: SyncedTable, op: Operation, values: object): void {
  const { name, sync } = table;
  if (sync.operations.length === 0) throw new Error(`${name} is pulled only; it is never written`);
  if (!sync.operations.includes(op)) throw new Error(`${name} does not accept ${op} operations`);
  for (const field of Object.keys(values)) {
    const column = table.columns[field];
    if (!column || isKeptBySync(field)) {
      throw new RangeError(`${field}: not a writable column of ${name}`);
    }
    if (op === 'update' && column.policy === 'stateMachine' && sync.operations.includes('transition')) {
      throw new RangeError(`${field}: change it with transition`);
    }
  }
}

/** The server keeps what it has of these columns, so what a device wrote there would be gone after the next sync. */
function refuseFixed({ name, columns }: SyncedTable, values: object): void {
  for (const [field, value] of Object.entries(values)) {
    if (value !== undefined && columns[field]?.policy === 'immutable') {
      throw new RangeError(`${field}: fixed since its row of ${name} was made`);
    }
  }
}

/** Whether nobody but the sync writes the column: whose row it is, and when it was made and changed. */
export function isKeptBySync(field: string): boolean {
  return field in syncColumns && field !== 'branchId';
}
