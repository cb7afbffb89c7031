/*
 * Decides which actions a repair's page offers and where: the next step, the bar, or the overflow
 * menu. Two functions from `useRecordActions` turn the keys asked for into page actions, one for
 * the summary and one for the whole detail. A falsy value under a key stands for an action that is
 * not wanted now. The order in which the results are joined is the order within each list.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { trackingSetting } from '#core/shop/tracking-link.ts';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { caseBalanceProvider } from '#features/payments/data/index.ts';
import { usePrintAction } from '#features/printing/index.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { caseMovesProvider, mayChangeAnswer } from '../../data/workflow/case-moves.ts';
import { decidedDevices } from '../../data/workflow/change-decision.ts';
import { activeCasesPath } from '../../paths.ts';
import { caseActions, caseDetailActions } from '../case-actions.ts';
import { useNextStep } from './next-step.ts';

interface CaseActions {
  readonly nextStep: PageAction | undefined;
  readonly actions: readonly PageAction[];
  readonly overflow: readonly PageAction[];
}

/**
 * The actions that this member has on a repair's page. `isBrief` leaves out the rare ones, for the summary beside the
 * list.
 */
export function useCaseActions(detail: CaseDetail, { isBrief = false } = {}): CaseActions {
  const { summary } = detail;
  const navigator = useNavigator();
  const offer = useRecordActions(caseActions);
  const offerOfAll = useRecordActions(caseDetailActions);
  // A demo repair hands over no id. If there is no print action, the bar below simply has one
  // entry less.
  const print = usePrintAction(summary.demo ? undefined : summary.id);
  const moves = useWatch(caseMovesProvider);
  const mayAskAgain = decidedDevices(detail).length > 0 && mayChangeAnswer(summary.status, moves);
  const hasLinks = useWatch(trackingSetting);
  // Until the balance is loaded it counts as 0, so the payment is offered only once a debt is
  // known.
  const owes = (useWatch(caseBalanceProvider(summary.id)).data?.balance ?? 0) > 0;
  // Customers pay when their device is ready, or after they have collected it.
  const isDue = summary.status === 'ready_for_pickup' || isClosedStatus(summary.status);

  // Used after a deletion, when this page has no repair left to show. If there is no page to go
  // back to, the list of active repairs takes its place.
  function leave(): void {
    if (navigator.canPop) navigator.pop();
    else navigator.leaveFor(activeCasesPath);
  }

  // The deletion reports its outcome to `done`, and only a true one leaves the page.
  function rare(): PageAction[] {
    return [
      ...offerOfAll(detail, { duplicate: 'case-duplicate' }),
      ...offer(summary, { history: 'case-history', newLink: hasLinks && 'case-more-rotate' }),
      ...offerOfAll(detail, {
        remove: { testId: 'case-more-delete', done: (isDeleted) => isDeleted && leave() },
      }),
    ];
  }

  // Kept apart from the other actions because its place in the bar depends on `isDue`, as does its
  // being pinned.
  const collect = offer(summary, { collect: owes && { testId: 'case-pay', pinned: isDue } });
  const others = [
    ...offer(summary, { move: moves.leadFrom(summary.status) && { testId: 'case-move', pinned: true } }),
    ...(print ? [print] : []),
  ];
  // `useNextStep` is a hook called within the result, so no early return may be put before this
  // point.
  return {
    nextStep: useNextStep(detail),
    // A phone shows only the first action in its bar, so the payment comes first when it is due.
    actions: isDue ? [...collect, ...others] : [...others, ...collect],
    overflow: [
      ...offer(summary, { changeAnswer: mayAskAgain && 'case-change-answer' }),
      ...offer(summary, { whatsapp: 'case-whatsapp', sms: 'case-sms' }),
      ...offerOfAll(detail, { edit: 'case-edit' }),
      ...offer(summary, { assign: 'case-assign', cancel: 'case-cancel' }),
      ...(isBrief ? [] : rare()),
    ],
  };
}
