import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { syncState } from '#core/db/tables/sync-state.ts';
import { upsert } from '#core/db/write.ts';

/** What the sync remembers on this device, text by key. */
export type SyncStateKey =
  | 'pull_cursor'
  | 'snapshot_status'
  | 'snapshot_id'
  /** Some rows of that snapshot are on this device. */
  | 'snapshot_begun'
  | 'last_pull_at'
  | 'last_push_at'
  | 'last_success_at'
  | 'clock_offset_ms'
  /** When the server last told the time. */
  | 'server_time'
  | 'server_issues_count'
  | 'me'
  | 'permissions_version'
  | 'reshape_tables'
  /** Tables of which only some values are fetched again, because the member may see them now. */
  | 'reveal_tables'
  /** Tables to fetch again once somebody has settled the refused changes that keep rows of them here. */
  | 'reshape_once_settled'
  | 'tenant_id'
  | `unanswered_call.${string}`
  | 'photo_cache_mb'
  /** The last operation that came with a backup. Later ones were made on this device. */
  | 'restored_seq'
  | 'onboarding.sample_ids'
  /** Who has had the guided tour, and whether the server knows of it. */
  | `onboarding.tour_done.${string}`
  | `device_seq.${string}`;

export async function readState(read: Reader, key: SyncStateKey): Promise<string | undefined> {
  return (await read.first(sql`SELECT * FROM ${syncState} WHERE key = ${key}`, syncState))?.value;
}

/** A stored whole number; undefined for anything else. */
export async function readStateNumber(read: Reader, key: SyncStateKey): Promise<number | undefined> {
  const value = await readState(read, key);
  return value !== undefined && /^-?\d+$/.test(value) ? Number(value) : undefined;
}

/** Stored names, such as those of tables. */
export async function readNames(read: Reader, key: SyncStateKey): Promise<string[]> {
  return ((await readState(read, key)) ?? '').split(',').filter(Boolean);
}

export async function writeNames(write: Writer, key: SyncStateKey, names: Iterable<string>): Promise<void> {
  await writeState(write, key, [...new Set(names)].sort().join(',') || undefined);
}

/** Stores the value. Without one it forgets the key. */
export async function writeState(
  write: Writer,
  key: SyncStateKey,
  value: string | number | undefined,
): Promise<void> {
  await writeStates(write, { [key]: value });
}

/** Stores several values in one call to the database. */
export function writeStates(
  write: Writer,
  values: Readonly<Partial<Record<SyncStateKey, string | number | undefined>>>,
): Promise<void> {
  return write.batch(
    Object.entries(values).map(([key, value]) =>
      value === undefined
        ? sql`DELETE FROM ${syncState} WHERE key = ${key}`
        : upsert(syncState, { key, value: String(value) }),
    ),
  );
}
