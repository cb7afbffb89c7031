import {
  mdiCheck,
  mdiContentDuplicate,
  mdiHandCoinOutline,
  mdiKeyboardReturn,
  mdiPhoneOutline,
  mdiPlay,
  mdiStethoscope,
  mdiSwapHorizontal,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { call } from '#core/l10n/messages.ts';
import type { Text } from '#core/l10n/text.ts';
import { callPhone } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { Intent } from '#core/ui/actions/intent-button.tsx';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { hasMoves, isMoveOffered } from '../moves/case-move.ts';
import { askWhereToMove, moveCase } from '../moves/move-case.tsx';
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
  const mayMove = permissions.has('cases.change_status');
  const isOnPhone = useFormFactor() === 'phone';

  const step = stepsFrom[status];
  // Whoever diagnoses a device or hears the customer's answer writes that into the repair.
  const isEdit = status === 'pending' || status === 'inspected';
  const mayStep = mayMove && (!isEdit || permissions.has('cases.edit'));
  const nextStep: PageAction | undefined =
    step && mayStep && isMoveOffered(status, step.to)
      ? {
          label: t(step.label, { status: t(caseStatuses.labels[step.to]) }),
          icon: step.icon,
          intent: step.intent ?? 'primary',
          onPress: () => moveCase(container, summary, step.to),
          testId: 'case-next',
        }
      : undefined;

  const actions: PageAction[] = [];
  if (mayMove && hasMoves(status)) {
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
