/*
 * Describes the actions on a repair as plain data: a label, an icon, the permissions needed, the
 * repairs it fits and the function that runs it. One table works from the summary that a list has,
 * the other from the full detail of the repair's own page. Nothing here renders or calls a hook,
 * so each `run` gets the container and reaches the navigator and other services through it.
 * `satisfies` checks the entries but keeps their exact keys, so that callers can name them.
 */
import {
  mdiAccountConvertOutline,
  mdiAccountWrenchOutline,
  mdiCancel,
  mdiCashPlus,
  mdiContentDuplicate,
  mdiDelete,
  mdiHistory,
  mdiLinkVariant,
  mdiMessageTextOutline,
  mdiOpenInNew,
  mdiPencilOutline,
  mdiPhoneOutline,
  mdiReplay,
  mdiSwapHorizontal,
  mdiWhatsapp,
} from '@mdi/js';
import { isClosedStatus } from '#core/codes/cases.ts';
import { call, collectPayment, duplicate, edit, open } from '#core/l10n/messages.ts';
import { text } from '#core/l10n/text.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { callPhone } from '#core/phone/contact.ts';
import type { Container } from '#core/providers/index.ts';
import type { RecordAction } from '#core/ui/actions/record-actions.ts';
import { notifyCustomer, openCaseMessage } from '#features/messages/index.ts';
import { collectOnCase } from '#features/payments/index.ts';
import type { CaseSummary } from '../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../data/detail/case-detail.ts';
import { deletionBlocks } from '../data/edits/case-edit-refused.ts';
import { deletionBlock } from '../data/edits/delete-case.ts';
import { messageAbout } from '../data/message-for-status.ts';
import { mayReopen } from '../data/workflow/case-moves.ts';
import { casePath } from '../paths.ts';
import { changeStatus, changesMind, reopen } from '../texts.ts';
import { duplicateCase } from './case-detail/duplicate-case.ts';
import { showRelatedCases } from './case-detail/related/related-cases-panel.tsx';
import { history } from './case-detail/texts.ts';
import { openAssignTechnician } from './edits/assign-technician.tsx';
import { askToDeleteCase, replaceTrackingLink } from './edits/case-record-actions.ts';
import { openEditCase } from './edits/edit-case-dialog.tsx';
import { assign, deletion, newLink } from './edits/texts.ts';
import { openCancel } from './moves/cancel/cancel-dialog.tsx';
import { cancelRepair } from './moves/cancel/texts.ts';
import { openContact } from './moves/contact/open-contact.tsx';
import { askWhereToMove } from './moves/move-case.tsx';
import { openReopen } from './moves/reopen/reopen-dialog.tsx';

/**
 * The predicates take a summary, so the table for the detail page has to unwrap `summary` before
 * it uses them.
 */
const isOpen = ({ status }: CaseSummary) => !isClosedStatus(status);
const isReal = ({ demo }: CaseSummary) => !demo;
/**
 * Both `fits` and `blocked` of the deletion ask this one function, so they cannot disagree about a
 * repair. Parts count as soon as one item has some: a set with one id gives `hasParts: true`.
 */
const deletionBlockOf = ({ summary, isPaid, itemIdsWithParts }: CaseDetail) =>
  deletionBlock({ ...summary, isPaid, hasParts: itemIdsWithParts.size > 0 });
const canBeWritten = ({ demo, customerPhone }: CaseSummary) => !demo && customerPhone !== null;

/** Opens the message that fits how a repair stands. If it is gone, the message says so. */
async function writeAbout(container: Container, id: string, channel?: 'whatsapp' | 'sms') {
  // A list has just the summary, so the detail is loaded before the message is picked. Without a
  // detail the kind is 'custom'. If loading throws, no message is opened.
  const detail = await container.load(caseDetailProvider(id));
  return openCaseMessage(container, id, detail ? messageAbout(detail) : 'custom', channel);
}

/** What can be done with a repair, wherever it is listed. */
export const caseActions = {
  open: {
    label: open,
    icon: mdiOpenInNew,
    // The navigator is read at the moment of the press, because `useNavigator` works only inside a
    // component.
    run: (container, { id }) => void container.read(navigatorProvider).push(casePath(id)),
  },
  reopen: {
    label: reopen,
    icon: mdiReplay,
    fits: mayReopen,
    run: openReopen,
  },
  move: {
    label: changeStatus,
    icon: mdiSwapHorizontal,
    fits: isOpen,
    run: askWhereToMove,
  },
  changeAnswer: {
    label: changesMind,
    icon: mdiAccountConvertOutline,
    // No `fits` narrows this entry, so the code that offers it has to pick the repairs it suits.
    run: (container, repair) => openContact(container, repair, 'decision', { asksAgain: true }),
  },
  notify: {
    label: notifyCustomer,
    icon: mdiMessageTextOutline,
    needs: ['cases.edit'],
    fits: isReal,
    // No channel is passed, unlike the two entries below, which fix it to WhatsApp or SMS.
    run: (container, { id }) => writeAbout(container, id),
  },
  whatsapp: {
    label: text('WhatsApp', 'WhatsApp', 'WhatsApp'),
    icon: mdiWhatsapp,
    needs: ['cases.edit'],
    fits: canBeWritten,
    run: (container, { id }) => writeAbout(container, id, 'whatsapp'),
  },
  sms: {
    label: text('SMS', 'SMS', 'SMS'),
    icon: mdiMessageTextOutline,
    needs: ['cases.edit'],
    fits: canBeWritten,
    run: (container, { id }) => writeAbout(container, id, 'sms'),
  },
  call: {
    label: call,
    icon: mdiPhoneOutline,
    // `run` relies on this check: it asserts that the phone is there and does not test it again.
    fits: ({ customerPhone }) => Boolean(customerPhone),
    run: (container, { customerPhone }) => callPhone(container, customerPhone!),
  },
  collect: {
    label: collectPayment,
    icon: mdiCashPlus,
    intent: 'positive',
    needs: ['payments.create'],
    fits: isReal,
    run: (container, { id }) => collectOnCase(container, id),
  },
  assign: {
    label: assign,
    icon: mdiAccountWrenchOutline,
    needs: ['cases.edit'],
    fits: isOpen,
    run: openAssignTechnician,
  },
  cancel: {
    label: cancelRepair,
    icon: mdiCancel,
    intent: 'danger',
    needs: ['cases.cancel'],
    // Narrower than `isOpen`: a repair that is ready for pickup is still open, yet it does not get
    // this action.
    fits: ({ status }) => status === 'pending',
    run: openCancel,
  },
  history: {
    label: history,
    icon: mdiHistory,
    run: (container, { id }) => showRelatedCases(container, id),
  },
  newLink: {
    label: newLink.label,
    icon: mdiLinkVariant,
    needs: ['cases.edit'],
    fits: isReal,
    run: replaceTrackingLink,
  },
} satisfies Record<string, RecordAction<CaseSummary>>;

/** What can be done with a repair on its own page, where all its details are loaded. */
export const caseDetailActions = {
  edit: {
    label: edit,
    icon: mdiPencilOutline,
    needs: ['cases.edit'],
    fits: ({ summary }) => isOpen(summary),
    run: openEditCase,
  },
  duplicate: {
    label: duplicate,
    icon: mdiContentDuplicate,
    needs: ['cases.create'],
    fits: ({ summary }) => isReal(summary),
    run: duplicateCase,
  },
  remove: {
    label: deletion.label,
    icon: mdiDelete,
    intent: 'danger',
    needs: ['cases.delete'],
    // A block by status hides the deletion altogether. For another block it stays on offer, and
    // `blocked` supplies the reason.
    fits: (detail) => deletionBlockOf(detail) !== 'status',
    blocked(detail) {
      // Without a block the result is falsy, which leaves the deletion free to run. Otherwise the
      // block is the key of its explanation in `deletionBlocks`, so a new kind of block needs a
      // text there.
      const block = deletionBlockOf(detail);
      return block && deletionBlocks[block];
    },
    run: (container, { summary }) => askToDeleteCase(container, summary),
  },
} satisfies Record<string, RecordAction<CaseDetail>>;
