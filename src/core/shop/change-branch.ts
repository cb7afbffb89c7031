import { syncSessionProvider, workingBranchProvider } from '#core/auth/session.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { type Container, service } from '#core/providers/index.ts';

/** Asks about unsaved input that belongs to no page. The app overrides it. */
export const mayLeaveBranchProvider = service('mayLeaveBranch', () => async (_container: Container) => true);

/**
 * Moves the signed-in member to another branch, where every page starts afresh. If they would lose unsaved input, they are
 * asked first.
 */
export async function changeBranch(container: Container, branchId: string): Promise<void> {
  const session = container.read(syncSessionProvider);
  if (!session || session.branchId === branchId) return;
  if (!(await container.read(mayLeaveBranchProvider)(container))) return;
  await container
    .read(navigatorProvider)
    .beginAnew(() => container.set(workingBranchProvider, { ...session, branchId }));
}
