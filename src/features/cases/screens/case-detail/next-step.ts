import {
  mdiCheck,
  mdiHandCoinOutline,
  mdiKeyboardReturn,
  mdiPhoneOutline,
  mdiPlay,
  mdiReplay,
  mdiStethoscope,
  mdiTagOutline,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { Intent } from '#core/ui/actions/intent-button.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { type CaseDetail, isUnrepairable } from '../../data/detail/case-detail.ts';
import { caseMovesProvider, mayReopen } from '../../data/workflow/case-moves.ts';
import { awaitsAnswer } from '../../data/workflow/case-transitions.ts';
import { lacksLateDiagnosis, lacksOnlyPrice } from '../../data/workflow/save-diagnosis.ts';
import { reopen } from '../../texts.ts';
import { openDiagnosis } from '../diagnosis/open-diagnosis.tsx';
import { devicesToDecide } from '../moves/contact/contact-form.ts';
import { moveCase } from '../moves/move-case.tsx';
import { openReopen } from '../moves/reopen/reopen-dialog.tsx';
import { nextSteps } from './texts.ts';

interface NextStep {
  readonly to: CaseStatus;
  readonly label: Text;
  readonly icon: string;
  readonly intent?: Intent;
}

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

/** Nothing can be repaired, so there is no price to talk about. */
const telling: NextStep = { ...stepsFrom.inspected!, label: nextSteps.tellUnrepairable };
const pricing: NextStep = { to: 'inspected', label: nextSteps.setPrice, icon: mdiTagOutline };

/** The usual next step of a repair. Undefined if this member may not take it. */
export function useNextStep(detail: CaseDetail): PageAction | undefined {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const moves = useWatch(caseMovesProvider);
  const { summary: repair } = detail;
  if (mayReopen(repair, permissions)) {
    return {
      label: t(reopen),
      icon: mdiReplay,
      onPress: () => openReopen(container, repair),
      testId: 'case-reopen',
    };
  }
  const maySetPrice = permissions.has('cases.set_price');
  const lacksPrice = lacksOnlyPrice(detail);
  const isUnfinished = lacksPrice || lacksLateDiagnosis(detail);
  // Until every device has its diagnosis and its price, the repair goes on as a new one does.
  const status = isUnfinished ? 'pending' : repair.status;
  // A colleague without a connection added a device after the customer had answered for the others. It needs a
  // price, too.
  const hasLateDevice = !awaitsAnswer(status) && devicesToDecide(detail).length > 0;
  const needsPrice = isUnfinished ? maySetPrice : hasLateDevice && moves.allows(status, 'inspected');
  const isHopeless = status === 'inspected' && isUnrepairable(detail);
  const step = needsPrice ? pricing : isHopeless ? telling : stepsFrom[status];
  if (!step || !moves.allows(status, step.to)) return undefined;
  // Members who may only change statuses find this move in the menu of moves.
  if (awaitsAnswer(status) && !permissions.has('cases.edit')) return undefined;
  if (lacksPrice && !maySetPrice) return undefined;
  return {
    label: t(step.label, { status: t(caseStatuses.labels[step.to]) }),
    icon: step.icon,
    intent: step.intent ?? 'primary',
    onPress: () => (isUnfinished ? openDiagnosis(container, repair) : moveCase(container, repair, step.to)),
    testId: 'case-next',
  };
}
