import { useState } from 'react';
import { syncSessionProvider } from '#core/auth/session.ts';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { save } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { workableBranchesProvider } from '#core/shop/workable-branches.ts';
import { confirm } from '../modal/confirm.tsx';

const saveInBranch = text(
  'Enregistrer dans la succursale {branch} ?',
  'Save in {branch}?',
  'الحفظ في {branch}؟',
);
const begunElsewhere = text(
  'Vous avez commencé cette saisie dans une autre succursale, qui ne vous est plus ouverte.',
  'You began this in another branch, which is no longer open to you.',
  'بدأت هذا الإدخال في فرع آخر لم يعد مفتوحًا لك.',
);

/**
 * While somebody fills in a form, their branch can be closed, or they can be moved to another. Asks once whether to save the
 * form in the new branch, and answers at once if there is nothing to ask.
 */
export function useBranchCheck(): () => true | Promise<boolean> {
  const container = useContainer();
  const branchNow = () => container.read(syncSessionProvider)?.branchId;
  const [begunIn, setBegunIn] = useState(branchNow);
  return () => {
    const branchId = branchNow();
    return begunIn === undefined || branchId === begunIn || ask(branchId);
  };

  async function ask(branchId: string | undefined): Promise<boolean> {
    const branch = (await container.load(workableBranchesProvider)).find(({ id }) => id === branchId);
    if (!branch) return true;
    const t = container.read(screenTextProvider);
    const isFine = await confirm(container, {
      title: t(saveInBranch, { branch: inOwnDirection(branch.name) }),
      message: t(begunElsewhere),
      confirmLabel: t(save),
    });
    if (isFine) setBegunIn(branchId);
    return isFine;
  }
}
