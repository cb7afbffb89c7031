import { inOwnDirection } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { changeBranch } from '#core/shop/change-branch.ts';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { showSnack } from '../feedback/snack.ts';
import { continueThere, draftElsewhere } from './draft-texts.ts';

/** When a form opens empty, tells its author that they have a draft in another branch, and offers to continue there. */
export async function tellOfDraftIn(container: Container, branchId: string | undefined): Promise<void> {
  if (branchId === undefined) return;
  const branch = (await container.load(workableBranchesProvider)).find(({ id }) => id === branchId);
  if (!branch) return;
  const t = container.read(screenTextProvider);
  showSnack(container, t(draftElsewhere, { branch: inOwnDirection(branch.name) }), {
    duration: 10_000,
    action: { label: t(continueThere), onPress: () => changeBranch(container, branchId) },
  });
}
