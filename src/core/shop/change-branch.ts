import { syncSessionProvider, workingBranchProvider } from '#core/auth/session.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { type Container, service } from '#core/providers/index.ts';

/** Asks about what stands on no page and goes with the branch all the same. The app names it. */
export const mayLeaveBranchProvider = service('mayLeaveBranch', () => async (_container: Container) => true);

/**
 * Has the signed-in member work in another branch, where every page begins anew. Who would lose by that what they have typed
 * is asked first, and may stay.
 */
export async function changeBranch(container: Container, branchId: string): Promise<void> {
  const session = container.read(syncSessionProvider);
  if (!session || session.branchId === branchId) return;
  if (!(await container.read(mayLeaveBranchProvider)(container))) return;
  await container
    .read(navigatorProvider)
    .beginAnew(() => container.set(workingBranchProvider, { ...session, branchId }));
}
