import type { Reader, Writer } from '#core/db/database.ts';
import { syncedTables } from '#core/db/schema.ts';
import { readNames, writeNames } from '../sync-state.ts';
import type { Json, WireRow } from '../wire.ts';

// Tables to fetch again from the start, because this device may now see more or less of them.

/** The tables that a change of the member's rights or branches touches. For single values, see `valuesOfRights`. */
export function tablesToReshape(before: WireRow | '' | undefined, after: WireRow): string[] {
  if (!before) return [];
  const changed = changedPermissions(before, after);
  const [hid, hides] = [tablesHiddenHere(before), tablesHiddenHere(after)];
  const byRight = syncedTables.filter(
    ({ name, columns, sync: { permissions = [], readPermissions = [] } }) => {
      if (hid && hides && readPermissions.length > 0) return hid.has(name) !== hides.has(name);
      if (changed === 'unknown') return permissions.length + readPermissions.length > 0;
      const ofValues = Object.values(columns).flatMap(({ shownTo = [] }) => shownTo);
      const ofRows = permissions.filter((permission) => !ofValues.includes(permission));
      return [...ofRows, ...readPermissions].some((permission) => changed.has(permission));
    },
  );
  const [were, are] = [branchesHere(before), branchesHere(after)];
  const branchesChanged = were !== undefined && are !== undefined && difference(were, are).size > 0;
  const byBranch = branchesChanged ? syncedTables.filter(({ sync }) => sync.scope !== 'tenant') : [];
  return [...new Set([...byRight, ...byBranch].map(({ name }) => name))];
}

/** The branches whose rows the server sends to this device. A device that members share keeps those of all of them. */
function branchesHere(me: WireRow): ReadonlySet<string> | undefined {
  const told = me.kept_branch_scope ?? me.branch_scope;
  return told === undefined ? undefined : (namesIn(told) ?? new Set());
}

/** The tables that the server keeps from this device. One that members share has those that any of them may see. */
export function tablesHiddenHere(me: WireRow): ReadonlySet<string> | undefined {
  return namesIn(me.hidden_tables);
}

/** Whether the member may see a table that this device was not sent for the one before. */
export function getsMoreTables(before: WireRow, after: WireRow): boolean {
  const hidden = tablesHiddenHere(before);
  if (!hidden) return tablesToReshape(before, { permissions: after.permissions! }).length > 0;
  const rights = namesIn(after.permissions);
  return syncedTables.some(
    ({ name, sync }) => hidden.has(name) && sync.readPermissions?.some((right) => rights?.has(right)),
  );
}

/** Whether the member works in branches whose rows this device was not sent for the one before. */
export function getsMoreBranches(before: WireRow, after: WireRow): boolean {
  const [were, are] = [branchesHere(before), namesIn(after.branch_scope)];
  // No branches means all of them.
  if (!were?.size || !are) return false;
  return are.size === 0 || [...are].some((branch) => !were.has(branch));
}

export function readReshapeTables(read: Reader): Promise<string[]> {
  return readNames(read, 'reshape_tables');
}

export async function addReshapeTables(write: Writer, names: readonly string[]): Promise<void> {
  if (names.length === 0) return;
  await writeNames(write, 'reshape_tables', [...(await readReshapeTables(write)), ...names]);
}

/** Once refused changes are settled, the rows that were kept for them may have to go: their tables are fetched again. */
export async function reshapeSettledTables(write: Writer): Promise<void> {
  const kept = await readNames(write, 'reshape_once_settled');
  if (kept.length === 0) return;
  await addReshapeTables(write, kept);
  await writeNames(write, 'reshape_once_settled', []);
}

function changedPermissions(before: WireRow, after: WireRow): ReadonlySet<string> | 'unknown' {
  const old = namesIn(before.permissions);
  const current = namesIn(after.permissions);
  if (old && current) return difference(old, current);
  return before.permissions_version === after.permissions_version ? new Set() : 'unknown';
}

export function namesIn(value: Json | undefined): ReadonlySet<string> | undefined {
  return Array.isArray(value) ? new Set(value.map(String)) : undefined;
}

function difference(a: ReadonlySet<string>, b: ReadonlySet<string>): ReadonlySet<string> {
  return new Set([...a, ...b].filter((item) => a.has(item) !== b.has(item)));
}
