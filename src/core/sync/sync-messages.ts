/*
 * Gives the sync protocol its types and turns the server's parsed JSON into them. What the device
 * sends keeps the field names of the wire, as in `op_id`; what it receives is renamed on the way
 * in, as in `opId`, though rows inside stay in wire form. The exported read functions begin with
 * `asObject` on an unknown value, then pick fields by name and kind. `listsOf`, `timeOf` and
 * `whole` hold the rules they share for tables of lists, server times and whole numbers.
 * `pullCursorVersion` stands apart and looks inside a cursor that is otherwise passed on as plain
 * text.
 */
import { isJsonObject, type JsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { OutboxState } from './outbox.ts';
import { instant, type WireRow } from './wire.ts';

// The sync protocol, message by message. An answer with a fault in it is refused as a whole.

export interface PushOperation {
  readonly op_id: string;
  readonly entity: string;
  readonly entity_id: string;
  readonly op: string;
  readonly changes: WireRow;
  readonly base_version: number | null;
  readonly client_ts: string;
  readonly device_id: string;
  readonly user_id: string;
  readonly meta: WireRow | null;
  readonly group_id: string | null;
  /** The operation was made on another device, and came here with its backup. */
  readonly from_backup?: boolean;
}

export interface ReservationUsage {
  readonly reservation_id: string;
  readonly used_up_to: number;
}

export interface PushRequest {
  readonly batch_id: string;
  readonly client_time: string;
  /** The operations have the server's time already, however long they are under way. */
  readonly clock_confirmed?: boolean;
  readonly app_version?: string;
  readonly outbox_size: number;
  readonly reservations?: readonly ReservationUsage[];
  readonly operations: readonly PushOperation[];
}

/** What became of one operation. */
export interface PushResult {
  readonly opId: string;
  /**
   * Taken from the outbox's own states, so a state renamed there no longer fits here and the
   * `states` table stops compiling.
   */
  readonly state: Extract<OutboxState, 'applied' | 'conflict' | 'resolved' | 'rejected'>;
  readonly syncVersion?: number | undefined;
  readonly code?: string | undefined;
  readonly detail?: string | undefined;
  readonly serverValues?: WireRow | undefined;
  readonly serverRow?: WireRow | undefined;
}

export interface PushAnswer {
  readonly results: readonly PushResult[];
  readonly serverTime?: number | undefined;
}

export interface PullPage {
  readonly nextCursor: string;
  readonly hasMore: boolean;
  readonly changes: Readonly<Record<string, readonly WireRow[]>>;
  readonly tombstones: Readonly<Record<string, readonly WireRow[]>>;
  /** Rows that this device may not see any more. */
  readonly evictions: Readonly<Record<string, readonly string[]>>;
  readonly serverTime?: number | undefined;
  /** What the signed-in member may see now. */
  readonly me?: WireRow | undefined;
  readonly issuesCount: number;
}

export interface ReferenceReservation {
  readonly reservationId: string;
  readonly sequence: string;
  readonly prefix: string;
  readonly padding: number;
  readonly rangeStart: number;
  readonly rangeEnd: number;
  readonly deviceCode: string;
  /** The last number that the server knows this device to have given out without a range. */
  readonly deviceLast: number;
}

export interface SnapshotInfo {
  readonly snapshotId: string;
  readonly status: string;
  readonly cursor?: string | undefined;
  readonly rowCounts: Readonly<Record<string, number>>;
  readonly sizeBytes?: number | undefined;
}

/** What somebody decided about a refused operation. For a retry it can bring new values. */
export interface IssueResolution {
  readonly resolution: 'keep_server' | 'retry' | 'discard';
  readonly changes?: WireRow;
  readonly base_version?: number;
  readonly meta?: WireRow;
}

/**
 * Translates the server's word into an outbox state. A `duplicate` counts as `applied`, because
 * the server has that operation already. `Partial` makes a lookup possibly undefined, which forces
 * the reader to deal with a word that is not listed.
 */
const states: Partial<Record<string, PushResult['state']>> = {
  applied: 'applied',
  duplicate: 'applied',
  conflict: 'conflict',
  resolved: 'resolved',
};

/**
 * Only `op_id` and `status` must be there. A status outside the `states` table does not fail the
 * answer: it reads as `rejected`, so the operation ends as refused and not as done.
 */
export function readPushResult(value: unknown): PushResult {
  const result = asObject(value);
  return {
    opId: required(result, 'op_id', 'text'),
    state: states[required(result, 'status', 'text')] ?? 'rejected',
    syncVersion: whole(optional(result, 'sync_version', 'number')),
    code: optional(result, 'code', 'text'),
    detail: optional(result, 'detail', 'text'),
    serverValues: optional(result, 'server_values', 'object') as WireRow | undefined,
    serverRow: optional(result, 'server_row', 'object') as WireRow | undefined,
  };
}

/**
 * One faulty result makes the whole `map` throw, so no caller sees half of the results. The
 * server's time is optional.
 */
export function readPushAnswer(value: unknown): PushAnswer {
  const answer = asObject(value);
  return { results: required(answer, 'results', 'list').map(readPushResult), serverTime: timeOf(answer) };
}

/**
 * The cursor and `has_more` must be there, since paging depends on them. Tables may be left out
 * and then read as empty, and a missing `issues_count` reads as 0. Changed rows and tombstones are
 * checked to be objects, but their columns are not looked at here. Evictions are plain ids, made
 * text whatever they came as: 12 becomes '12'.
 */
export function readPullPage(value: unknown): PullPage {
  const page = asObject(value);
  return {
    nextCursor: required(page, 'next_cursor', 'text'),
    hasMore: required(page, 'has_more', 'flag'),
    changes: listsOf(page.changes, asObject as (row: unknown) => WireRow),
    tombstones: listsOf(page.tombstones, asObject as (row: unknown) => WireRow),
    evictions: listsOf(page.evictions, String),
    serverTime: timeOf(page),
    me: optional(page, 'me', 'object') as WireRow | undefined,
    issuesCount: whole(optional(page, 'issues_count', 'number')) ?? 0,
  };
}

/**
 * A missing `device_last` reads as 0; every other field is required. The numbers are taken as they
 * come, without the cutting that `whole` does elsewhere.
 */
export function readReservation(value: unknown): ReferenceReservation {
  const answer = asObject(value);
  return {
    reservationId: required(answer, 'reservation_id', 'text'),
    sequence: required(answer, 'sequence', 'text'),
    prefix: required(answer, 'prefix', 'text'),
    padding: required(answer, 'padding', 'number'),
    rangeStart: required(answer, 'range_start', 'number'),
    rangeEnd: required(answer, 'range_end', 'number'),
    deviceCode: required(answer, 'device_code', 'text'),
    deviceLast: optional(answer, 'device_last', 'number') ?? 0,
  };
}

/**
 * Each table named in `row_counts` is read back through `required`, so a count that is not a
 * number is a fault of the answer and does not slip into `rowCounts`.
 */
export function readSnapshotInfo(value: unknown): SnapshotInfo {
  const answer = asObject(value);
  const counts = objectOf(answer.row_counts);
  return {
    snapshotId: required(answer, 'snapshot_id', 'text'),
    status: required(answer, 'status', 'text'),
    cursor: optional(answer, 'cursor', 'text'),
    rowCounts: Object.fromEntries(
      Object.keys(counts).map((table) => [table, required(counts, table, 'number')]),
    ),
    sizeBytes: whole(optional(answer, 'size_bytes', 'number')),
  };
}

/**
 * Applies `read` to each item of each table's list and keeps the table names as keys. Anything but
 * an object in place of the tables gives an empty result, while a table whose value is not a list
 * throws with the table's name in the message.
 */
function listsOf<T>(byTable: unknown, read: (item: unknown) => T): Record<string, T[]> {
  if (!isJsonObject(byTable)) return {};
  return Object.fromEntries(
    Object.entries(byTable).map(([table, list]) => {
      if (!Array.isArray(list)) throw new InvalidAnswerError(`${table}: expected a list`);
      return [table, list.map(read)];
    }),
  );
}

/**
 * A time that is missing or not text gives undefined and no error, so an answer stays usable
 * without it.
 */
function timeOf(answer: JsonObject): number | undefined {
  return typeof answer.server_time === 'string' ? instant(answer.server_time) : undefined;
}

/**
 * Cuts a fraction off towards zero: 7.9 becomes 7. Undefined passes through, which lets the caller
 * choose a default with `??`.
 */
function whole(value: number | undefined): number | undefined {
  return value === undefined ? undefined : Math.trunc(value);
}

/**
 * The version that a pull cursor stands for. It tells whether a nudge announces anything new. Undefined for an unknown form of
 * cursor.
 */
export function pullCursorVersion(cursor: string | undefined): number | undefined {
  try {
    // Cursors may use the URL form of base64, which `atob` does not accept, so `-` and `_` are
    // changed back first. For example, 'djE6NDI' decodes to 'v1:42', which gives 42.
    const text = atob((cursor ?? '').replaceAll('-', '+').replaceAll('_', '/'));
    return /^v1:\d+$/.test(text) ? Number(text.slice(3)) : undefined;
  } catch {
    // `atob` throws on text that is not base64. Such a cursor counts as an unknown form, not as an
    // error.
    return undefined;
  }
}
