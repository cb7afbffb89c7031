/*
 * Works out the buttons and menu entries of a repair's page from its status, its balance and the
 * member's permissions. `useCaseActions` puts together the parts: the next step, the main actions
 * and the rarer ones for the overflow menu. The helpers are hooks that watch their providers, so
 * the offer changes when a permission or a balance does. Each of them calls its hooks before it
 * can return early, because React needs the same hooks in the same order on every render.
 */
import {
  mdiAccountWrenchOutline,
  mdiCancel,
  mdiCashPlus,
  mdiContentDuplicate,
  mdiDelete,
  mdiHistory,
  mdiLinkVariant,
  mdiMessageTextOutline,
  mdiPencilOutline,
  mdiSwapHorizontal,
  mdiWhatsapp,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { collectPayment, edit } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { openCaseMessage } from '#features/messages/index.ts';
import { caseBalanceProvider, collectOnCase } from '#features/payments/index.ts';
import { usePrintAction } from '#features/printing/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import type { CaseDetail } from '../../data/detail/case-detail.ts';
import { deletionBlocks } from '../../data/edits/case-edit-refused.ts';
import { deletionBlock } from '../../data/edits/delete-case.ts';
import { messageAbout } from '../../data/message-for-status.ts';
import { caseMovesProvider } from '../../data/workflow/case-moves.ts';
import { activeCasesPath } from '../../paths.ts';
import { changeStatus } from '../../texts.ts';
import { openAssignTechnician } from '../edits/assign-technician.tsx';
import { askToDeleteCase, replaceTrackingLink } from '../edits/case-record-actions.ts';
import { openEditCase } from '../edits/edit-case-dialog.tsx';
import { assign, deletion, newLink } from '../edits/texts.ts';
import { openCancel } from '../moves/cancel/cancel-dialog.tsx';
import { cancelRepair } from '../moves/cancel/texts.ts';
import { askWhereToMove } from '../moves/move-case.tsx';
import { duplicateCase } from './duplicate-case.ts';
import { useNextStep } from './next-step.ts';
import { showRelatedCases } from './related/related-cases-panel.tsx';
import { duplicate, history } from './texts.ts';

/**
 * The page spreads this object into its layout, so the names of the fields have to match the
 * layout's props.
 */
interface CaseActions {
  readonly nextStep: PageAction | undefined;
  readonly actions: readonly PageAction[];
  readonly overflow: readonly PageAction[];
}

/** What this member can do with a repair as it stands. */
export function useCaseActions(detail: CaseDetail): CaseActions {
  const { summary } = detail;
  const print = usePrintAction(summary.id);
  const collecting = useCollecting(summary);
  // The helpers return arrays, empty when there is nothing to offer, so they can be spread without
  // a check. Printing may be missing and is wrapped by hand.
  const others = [...useMoving(summary), ...(print ? [print] : [])];
  // With money owed and a move possible, a repair that is ready for pickup gives payment, move,
  // print. A pending one gives move, print, payment.
  return {
    nextStep: useNextStep(detail),
    // The first one stands in a phone's bar.
    actions: isDue(summary.status) ? [...collecting, ...others] : [...others, ...collecting],
    overflow: useRarerActions(detail),
  };
}

function useMoving(repair: CaseSummary): PageAction[] {
  const t = useText();
  const container = useContainer();
  const moves = useWatch(caseMovesProvider);
  // An open status can still be without moves, so both conditions are needed.
  if (isClosedStatus(repair.status) || !moves.leadFrom(repair.status)) return [];
  return [
    {
      label: t(changeStatus),
      icon: mdiSwapHorizontal,
      pinned: true,
      onPress: () => askWhereToMove(container, repair),
      testId: 'case-move',
    },
  ];
}

/** Whether the customer comes to pay: the work is done, or they have their device already. */
function isDue(status: CaseStatus): boolean {
  // Decides two things: whether payment comes first among the actions, and whether it is pinned.
  return status === 'ready_for_pickup' || isClosedStatus(status);
}

/** Offered as long as something is owed. */
function useCollecting({ id, demo, status }: CaseSummary): PageAction[] {
  const t = useText();
  const container = useContainer();
  const mayCollect = useWatch(currentPermissionsProvider).has('payments.create');
  // Until the balance has loaded it counts as 0, so the payment button appears once a debt is
  // known and not before.
  const balance = useWatch(caseBalanceProvider(id)).data?.balance ?? 0;
  // A balance below zero is treated like a settled one: 950 000 owed gives the button, 0 or −100
  // does not.
  if (demo || !mayCollect || balance <= 0) return [];
  return [
    {
      label: t(collectPayment),
      icon: mdiCashPlus,
      intent: 'positive',
      pinned: isDue(status),
      onPress: () => collectOnCase(container, id),
      testId: 'case-pay',
    },
  ];
}

/**
 * Lists the candidates in the order of the menu. Each condition leaves either an action or a value
 * such as false, and the last line drops whatever is not an action.
 */
function useRarerActions(detail: CaseDetail): PageAction[] {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary } = detail;
  const { status, demo } = summary;
  const mayEdit = permissions.has('cases.edit');
  const isOpen = !isClosedStatus(status);
  const mayWrite = mayEdit && !demo && summary.customerPhone !== null;
  // Returns the handler instead of running it: `write('sms')` is evaluated during the render, and
  // the message must open only on the press. The wording follows the status of that render.
  const write = (channel: 'sms' | 'whatsapp') => () =>
    openCaseMessage(container, summary.id, messageAbout(status), channel);
  // The history has no condition, so the menu has at least that entry. For a member without
  // `cases.edit`, the two messages, editing, assigning and the new link all fall away.
  const actions = [
    mayWrite && { label: 'WhatsApp', icon: mdiWhatsapp, onPress: write('whatsapp'), testId: 'case-whatsapp' },
    mayWrite && { label: 'SMS', icon: mdiMessageTextOutline, onPress: write('sms'), testId: 'case-sms' },
    mayEdit &&
      isOpen && {
        label: t(edit),
        icon: mdiPencilOutline,
        onPress: () => openEditCase(container, detail),
        testId: 'case-edit',
      },
    mayEdit &&
      isOpen && {
        label: t(assign),
        icon: mdiAccountWrenchOutline,
        onPress: () => openAssignTechnician(container, summary),
        testId: 'case-assign',
      },
    status === 'pending' &&
      permissions.has('cases.cancel') && {
        label: t(cancelRepair),
        icon: mdiCancel,
        intent: 'danger' as const,
        onPress: () => openCancel(container, summary),
        testId: 'case-cancel',
      },
    !demo &&
      permissions.has('cases.create') && {
        label: t(duplicate),
        icon: mdiContentDuplicate,
        onPress: () => duplicateCase(container, detail),
        testId: 'case-duplicate',
      },
    {
      label: t(history),
      icon: mdiHistory,
      onPress: () => showRelatedCases(container, summary.id),
      testId: 'case-history',
    },
    mayEdit && {
      label: t(newLink.label),
      icon: mdiLinkVariant,
      onPress: () => replaceTrackingLink(container, summary),
      testId: 'case-more-rotate',
    },
    useDeletion(detail),
  ];
  // `instanceof Object` removes false and undefined alike, and tells TypeScript that what remains
  // are actions.
  return actions.filter((action) => action instanceof Object);
}

/** Says why a repair has to stay that could otherwise be deleted. */
function useDeletion(detail: CaseDetail): PageAction | undefined {
  // Three results are possible: nothing, an entry that only explains, or an entry that deletes.
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const mayDelete = useWatch(currentPermissionsProvider).has('cases.delete');
  const { summary, isPaid, itemIdsWithParts } = detail;
  const block = deletionBlock({ status: summary.status, isPaid, hasParts: itemIdsWithParts.size > 0 });
  // A block by status is not explained, because such a repair is not offered for deletion at all.
  if (!mayDelete || block === 'status') return undefined;
  // `as const` keeps 'danger' as that exact word; as a plain string it would not fit the type of
  // `intent`.
  const action = { icon: mdiDelete, intent: 'danger', testId: 'case-more-delete' } as const;
  const label = t(deletion.label);
  // Without `onPress` there is nothing to run. The reason stands in the label itself, after the
  // dot.
  if (block) return { ...action, label: `${label} · ${t(deletionBlocks[block])}` };
  async function remove() {
    // A falsy answer means that the page stays open on the repair.
    if (!(await askToDeleteCase(container, summary))) return;
    // The page of a deleted repair has nothing left to show. With no page beneath it, as when it
    // was opened directly, there is nothing to go back to, so the list of active repairs takes its
    // place.
    if (navigator.canPop) navigator.pop();
    else navigator.leaveFor(activeCasesPath);
  }
  return { ...action, label, onPress: remove };
}
