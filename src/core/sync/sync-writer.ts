import type { SyncSession } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { once } from '#core/data/once.ts';
import type { Database, Transaction } from '#core/db/database.ts';
import type { NewRow, PartialRow, SyncedRow, SyncedTable, syncColumns } from '#core/db/table.ts';
import type { Writers } from './rights/asked.ts';
import { authorOf } from './shop-rows.ts';
import type { SyncClock } from './sync-clock.ts';
import { type Mark, syncWrites } from './sync-writes.ts';
import type { WireRow } from './wire.ts';

type SystemField = Exclude<keyof typeof syncColumns, 'branchId'>;

/** The values of a new row. The sync fills in its own columns. */
export type NewValues<T extends SyncedTable> = Omit<NewRow<T>, SystemField>;
export type Values<T extends SyncedTable> = Omit<PartialRow<T>, SystemField>;

interface WriteOptions {
  /** Sent to the server along with the change, in no column of the row. */
  meta?: WireRow;
}

interface ChangeOptions<T extends SyncedTable> extends WriteOptions {
  /**
   * What the screen showed of the row when somebody decided on the change. If the row is different by now, here or on the
   * server, nothing is written, and `decidedOn` asks again.
   */
  seen?: PartialRow<T> | undefined;
}

interface DeleteOptions<T extends SyncedTable> extends ChangeOptions<T> {
  reason?: string;
  /** The server hears of the row even if it never knew it: that it was there, and who has deleted it why. */
  keepsTrace?: boolean;
  /** Written in place of the deletion mark: a voided row stays visible, with the reason. */
  rowChanges?: Values<T>;
}

/** Changes rows that the shop shares: writes them here, and queues the same for the server. */
export interface SyncWrites {
  create<T extends SyncedTable>(
    table: T,
    values: NewValues<T>,
    options?: WriteOptions & { id?: string },
  ): Promise<string>;
  update<T extends SyncedTable>(
    table: T,
    id: string,
    values: Values<T>,
    options?: ChangeOptions<T>,
  ): Promise<void>;
  /** Moves a row to another status. The server checks the status that it had before. */
  transition<T extends SyncedTable>(
    table: T,
    id: string,
    status: string,
    options?: ChangeOptions<T>,
  ): Promise<void>;
  delete<T extends SyncedTable>(table: T, id: string, options?: DeleteOptions<T>): Promise<void>;
  /** Tells the server of an event that no table holds. */
  recordPushOnly(entity: string, entityId: string, changes: WireRow): Promise<void>;
}

export interface SyncTransaction extends Transaction, SyncWrites {
  /** Who makes the change, and for which shop. */
  readonly actor: SyncSession;
  readonly deviceId: string;
  /** Part of the numbers that this device gives out by itself, so that they differ from those of other devices. */
  readonly deviceCode: string | undefined;
  /** When the changes are made, by the shop's time. It is the same moment for the whole transaction. */
  readonly now: number;
  /** The same transaction, but its rows count as the server's own: nothing is queued. */
  asServerData(): SyncTransaction;
  /** The same transaction, but its rows are a separate action: the server may refuse them and keep the rest. */
  asOwnAction(): SyncTransaction;
}

/**
 * The one way to change shared rows.
 *
 *     await writer.update(cases, id, { intakeNotes });
 *     await writer.transaction(async (tx) => {
 *       const customerId = await tx.create(customers, customer);
 *       await tx.create(cases, { ...repair, customerId });
 *     });
 *     await writer.transaction(openRegister, { openingFloat, currency }); // openRegister(tx, opening)
 *
 * The changes of one transaction reach the server together or not at all. Changes of the sample data stay on the device.
 */
export interface SyncWriter extends SyncWrites {
  transaction<T, A extends readonly unknown[]>(
    work: (tx: SyncTransaction, ...given: A) => Promise<T>,
    ...given: NoInfer<A>
  ): Promise<T>;
}

export interface WriterContext {
  readonly database: Database;
  readonly clock: SyncClock;
  readonly session: () => SyncSession | undefined;
  readonly deviceId: () => Promise<string>;
  readonly deviceCode: () => string | undefined;
  /** Whether the signed-in member was let in without the server. */
  readonly isOfflineSession: () => boolean;
  /** Who changes the rows, with what they may write. Without an author no rights are checked. */
  readonly author?: () => Writers | undefined;
  /** Called with each row before somebody's change of it is written. */
  readonly willChange?: (row: SyncedRow) => void;
  /** The rows that this transaction has created for the server, each with its operation. */
  readonly created?: Map<string, string>;
}

export function createSyncWriter(context: WriterContext): SyncWriter {
  /** Rights are checked with each write: the author may have lost one since the dialog was opened. */
  async function write<T>(work: (tx: Transaction, asked: WriterContext) => Promise<T>): Promise<T> {
    const author = context.author?.();
    const asked = { ...context, created: new Map<string, string>() };
    if (!author) return context.database.transaction((tx) => work(tx, asked));
    const { asAllowed } = await loadRights();
    return context.database.transaction((tx) =>
      asAllowed(tx, author, (willChange) => work(tx, { ...asked, willChange })),
    );
  }
  const alone = <T>(work: (writes: SyncWrites) => Promise<T>): Promise<T> =>
    write((tx, asked) => work(syncWrites(asked, tx, {})));
  return {
    create: (...args) => alone((writes) => writes.create(...args)),
    update: (...args) => alone((writes) => writes.update(...args)),
    transition: (...args) => alone((writes) => writes.transition(...args)),
    delete: (...args) => alone((writes) => writes.delete(...args)),
    recordPushOnly: (...args) => alone((writes) => writes.recordPushOnly(...args)),
    async transaction(work, ...given) {
      const actor = authorOf(context);
      const device = { deviceId: await context.deviceId(), deviceCode: context.deviceCode() };
      return write(async (tx, asked) => {
        const made = { ...device, actor, now: await context.clock.shopNow(tx) };
        return work(syncTransaction(asked, { ...tx, ...made }, { groupId: newId() }), ...given);
      });
    },
  };
}

/** Asked again, a browser gives even a loaded module after the next picture only, and a cashier would wait for that. */
const loadRights = once(() => import('./rights/as-allowed.ts'));

function syncTransaction(
  context: WriterContext,
  tx: Transaction & Pick<SyncTransaction, 'actor' | 'deviceId' | 'deviceCode' | 'now'>,
  mark: Mark,
): SyncTransaction {
  return {
    ...tx,
    ...syncWrites(context, tx, mark),
    asServerData: () => syncTransaction(context, tx, { ...mark, serverData: true }),
    asOwnAction: () => syncTransaction(context, tx, { ...mark, groupId: newId() }),
  };
}
