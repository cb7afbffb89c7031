/*
 * Offers the workable branches as a menu with the session's branch checked, and a choice goes to
 * `changeBranch`. Nothing is drawn without a session or if the member has no choice of branch.
 */
import { mdiStorefrontOutline } from '@mdi/js';
import { syncSessionProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { branch } from '#core/l10n/words.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { changeBranch } from '#core/shop/change-branch.ts';
import { choosesBranchProvider, workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';

/** The branch where the member works now. Only shown to members with several branches. */
export function BranchPicker() {
  const t = useText();
  const container = useContainer();
  // Until the branches have loaded, the list is empty.
  const branches = useWatch(workableBranchesProvider).data ?? [];
  const session = useWatch(syncSessionProvider);
  // The hook must stay on the left of `||`. After `!session` it would be skipped in some renders,
  // and React needs the same hooks in each.
  if (!useWatch(choosesBranchProvider) || !session) return null;
  return (
    <MenuButton
      label={t(branch)}
      icon={mdiStorefrontOutline}
      actions={branches.map(({ id, name }) => ({
        label: name,
        checked: id === session.branchId,
        onPress: () => changeBranch(container, id),
        testId: `tenancy.branch.${id}`,
      }))}
      testId="tenancy.branch.switcher"
    />
  );
}
