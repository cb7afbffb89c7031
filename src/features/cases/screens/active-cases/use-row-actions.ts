import { mdiMessageTextOutline, mdiOpenInNew, mdiPhoneOutline, mdiReplay, mdiSwapHorizontal } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { call, open as openLabel } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { notifyCustomer, openCaseMessage } from '#features/messages/index.ts';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { messageAbout } from '../../data/message-for-status.ts';
import { caseMovesProvider, mayReopen } from '../../data/workflow/case-moves.ts';
import { casePath } from '../../paths.ts';
import { reopen } from '../../texts.ts';
import { askWhereToMove } from '../moves/move-case.tsx';
import { openReopen } from '../moves/reopen/reopen-dialog.tsx';
import { moveTo } from './texts.ts';

/** What can be done with a repair from a list. */
export function useRowActions() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const moves = useWatch(caseMovesProvider);
  const permissions = useWatch(currentPermissionsProvider);

  const open = (repair: CaseSummary) => void navigator.push(casePath(repair.id));

  function showActions(repair: CaseSummary, at?: { x: number; y: number }): void {
    const { customerPhone: phone } = repair;
    const actions = [
      {
        label: t(openLabel),
        icon: mdiOpenInNew,
        onPress: () => open(repair),
        testId: 'case-context-open',
      },
      mayReopen(repair.status, permissions) && {
        label: t(reopen),
        icon: mdiReplay,
        onPress: () => openReopen(container, repair),
        testId: 'case-context-reopen',
      },
      !isClosedStatus(repair.status) &&
        moves.leadFrom(repair.status) && {
          label: t(moveTo),
          icon: mdiSwapHorizontal,
          onPress: () => askWhereToMove(container, repair),
          testId: 'case-context-move',
        },
      permissions.has('cases.edit') && {
        label: t(notifyCustomer),
        icon: mdiMessageTextOutline,
        onPress: () => openCaseMessage(container, repair.id, messageAbout(repair.status)),
        testId: 'case-context-notify',
      },
      phone && {
        label: t(call),
        icon: mdiPhoneOutline,
        onPress: () => callPhone(container, phone),
        testId: 'case-context-call',
      },
    ];
    showMenu(container, {
      title: caseDisplayReference(repair),
      actions: actions.filter((action) => action instanceof Object),
      at,
    });
  }

  return { open, showActions };
}
