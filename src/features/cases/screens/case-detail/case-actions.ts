import {
  mdiCancel,
  mdiCheck,
  mdiContentDuplicate,
  mdiHandCoinOutline,
  mdiKeyboardReturn,
  mdiPhoneOutline,
  mdiPlay,
  mdiReplay,
  mdiStethoscope,
  mdiSwapHorizontal,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses, isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { call } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { Intent } from '#core/ui/actions/intent-button.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { reopen } from '../../texts.ts';
import { openCancel } from '../moves/cancel/cancel-dialog.tsx';
import { cancelRepair } from '../moves/cancel/texts.ts';
import { caseMovesProvider, mayReopen } from '../moves/case-moves.ts';
import { askWhereToMove, moveCase } from '../moves/move-case.tsx';
import { openReopen } from '../moves/reopen/reopen-dialog.tsx';
import { duplicateCase } from './duplicate-case.ts';
import { changeStatus, duplicate, nextSteps } from './texts.ts';

interface NextStep {
  readonly to: CaseStatus;
  readonly label: Text;
  readonly icon: string;
  readonly intent?: Intent;
}

/** What usually happens next to a repair. */
const stepsFrom: Partial<Record<CaseStatus, NextStep>> = {
  pending: { to: 'inspected', label: nextSteps.diagnose, icon: mdiStethoscope },
  inspected: {
    to: 'quote_accepted',
    label: nextSteps.callAboutQuote,
    icon: mdiPhoneOutline,
    intent: 'communicate',
  },
  quote_accepted: { to: 'in_progress', label: nextSteps.start, icon: mdiPlay },
  waiting_parts: { to: 'in_progress', label: nextSteps.resume, icon: mdiPlay },
  in_progress: { to: 'completed', label: nextSteps.moveTo, icon: mdiCheck, intent: 'positive' },
  completed: { to: 'ready_for_pickup', label: nextSteps.moveTo, icon: mdiCheck, intent: 'positive' },
  ready_for_pickup: {
    to: 'delivered',
    label: nextSteps.handOver,
    icon: mdiHandCoinOutline,
    intent: 'positive',
  },
  quote_refused: {
    to: 'returned_unrepaired',
    label: nextSteps.giveBack,
    icon: mdiKeyboardReturn,
    intent: 'warning',
  },
};

interface CaseActions {
  readonly nextStep: PageAction | undefined;
  readonly actions: readonly PageAction[];
  readonly overflow: readonly PageAction[];
}

/** What this member can do with a repair as it stands. */
export function useCaseActions(detail: CaseDetail): CaseActions {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary } = detail;
  const { status, customerPhone: phone, demo } = summary;
  const moves = useWatch(caseMovesProvider);
  const isOnPhone = useFormFactor() === 'phone';

  const step = stepsFrom[status];
  const reopening: PageAction | undefined = mayReopen(status, permissions)
    ? {
        label: t(reopen),
        icon: mdiReplay,
        onPress: () => openReopen(container, summary),
        testId: 'case-reopen',
      }
    : undefined;
  const nextStep: PageAction | undefined =
    step && moves.allows(status, step.to)
      ? {
          label: t(step.label, { status: t(caseStatuses.labels[step.to]) }),
          icon: step.icon,
          intent: step.intent ?? 'primary',
          onPress: () => moveCase(container, summary, step.to),
          testId: 'case-next',
        }
      : reopening;

  const actions: PageAction[] = [];
  if (!isClosedStatus(status) && moves.leadFrom(status)) {
    actions.push({
      label: t(changeStatus),
      icon: mdiSwapHorizontal,
      pinned: true,
      onPress: () => askWhereToMove(container, summary),
      testId: 'case-move',
    });
  }
  // On a phone, the customer's card just below has the same button.
  if (phone && !isOnPhone) {
    actions.push({
      label: t(call),
      icon: mdiPhoneOutline,
      intent: 'communicate',
      pinned: true,
      onPress: () => callPhone(container, phone),
      testId: 'case-call',
    });
  }
  const overflow: PageAction[] = [];
  if (status === 'pending' && permissions.has('cases.cancel')) {
    overflow.push({
      label: t(cancelRepair),
      icon: mdiCancel,
      intent: 'danger',
      onPress: () => openCancel(container, summary),
      testId: 'case-cancel',
    });
  }
  if (!demo && permissions.has('cases.create')) {
    overflow.push({
      label: t(duplicate),
      icon: mdiContentDuplicate,
      onPress: () => duplicateCase(container, detail),
      testId: 'case-duplicate',
    });
  }
  return { nextStep, actions, overflow };
}
