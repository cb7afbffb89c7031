import { type SyncSession, syncSessionProvider, workingBranchProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { service, state } from '#core/providers/index.ts';
import { workableBranchesProvider } from './workable-branches.ts';

/**
 * Tells a member that their branch was closed, and where they work now. `next` is missing if no other branch is open to them.
 */
interface ClosedBranch {
  readonly userId: string;
  readonly name: string;
  readonly next: string | undefined;
}

export const closedBranchProvider = state<ClosedBranch | undefined>('closedBranch', () => undefined);

/** Moves the member out of a branch that was closed, as nobody would see what they write there. */
export const closedBranchWatchProvider = service('closedBranchWatch', (ref) => {
  let lastOpen: string | undefined;

  async function check(): Promise<void> {
    const session = ref.read(syncSessionProvider);
    const workable = ref.read(workableBranchesProvider).data;
    if (!session || !workable) return;
    const { userId, branchId } = session;
    if (branchId === undefined) {
      // A branch is open again for a member who had none.
      if (workable.length > 0 && ref.read(workingBranchProvider)?.userId === userId) leave(undefined);
    } else if (workable.some(({ id }) => id === branchId)) {
      lastOpen = branchId;
    } else {
      const name = await nameOfClosed(ref.read(appDatabaseProvider), branchId);
      if (name === undefined || ref.read(syncSessionProvider) !== session) return;
      const [next] = workable;
      // Only members who were working there are told, not at every later start.
      const isNews = !next || lastOpen === branchId;
      leave({ ...session, branchId: next?.id });
      if (isNews) ref.set(closedBranchProvider, { userId, name, next: next?.name });
    }
  }

  function leave(place: SyncSession | undefined): void {
    ref.set(closedBranchProvider, undefined);
    ref.set(workingBranchProvider, place);
  }

  const checkAgain = () => void check().catch(() => {});
  ref.listen(workableBranchesProvider, checkAgain);
  ref.listen(syncSessionProvider, checkAgain);
  checkAgain();
});

/** Undefined for a branch that is open, or not on this device yet. */
async function nameOfClosed(read: Reader, id: string): Promise<string | undefined> {
  const closed = sql`id = ${id} AND (NOT is_active OR deleted_at IS NOT NULL)`;
  return (await read.first(sql`SELECT name FROM ${branches} WHERE ${closed}`, pick(branches, 'name')))?.name;
}
