/*
 * Carries out a change of status from the request to the final message. `moveCase` loads the
 * repair afresh, looks up the transition and checks that the member may make it, then hands over
 * to a dialog or writes the status at once. A dialog from the table does its own writing, while
 * `moveAtOnce` runs the transaction and confirms it. Refusals are explained in a snack, and errors
 * from any of these steps come together in `moveCase`.
 */
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { cases } from '#core/db/tables/cases.ts';
import { errorTexts } from '#core/l10n/error-texts.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { confirm } from '#core/l10n/messages.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { askReason } from '#core/ui/modal/ask-reason.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { caseDetailProvider } from '../../data/detail/case-detail.ts';
import { caseMovesProvider } from '../../data/workflow/case-moves.ts';
import {
  type CaseCommand,
  type CaseTransition,
  findCaseTransition,
} from '../../data/workflow/case-transitions.ts';
import { InvalidTransition, moveCaseStatus } from '../../data/workflow/move-case-status.ts';
import { openDiagnosis } from '../diagnosis/open-diagnosis.tsx';
import { openCancel } from './cancel/cancel-dialog.tsx';
import { openContact } from './contact/open-contact.tsx';
import { openHandOver } from './hand-over/hand-over-dialog.tsx';
import { MoveCaseSheet } from './move-case-sheet.tsx';
import { openReopen } from './reopen/reopen-dialog.tsx';
import { openRequote } from './requote/requote-dialog.tsx';
import { tellingNews } from './telling-news.ts';
import * as texts from './texts.ts';
import { transitionBlockedMessage } from './transition-blocked-message.ts';

/** A dialog for a move that needs more than the new status. It also carries the move out. */
type MoveDialog = (container: Container, repair: CaseSummary) => Promise<unknown>;

/**
 * The type demands an entry for every command except the plain transition, so a new command does
 * not compile until it has a dialog. Both ways of giving a device back share one.
 */
const dialogs: Record<Exclude<CaseCommand, 'TransitionCaseStatus'>, MoveDialog> = {
  SaveDiagnosis: openDiagnosis,
  // Wrapped because `beginMove` passes the new status as a third argument. Without the wrapper,
  // `openContact` would receive that status where it expects 'decision'.
  RecordCustomerDecision: (container, repair) => openContact(container, repair, 'decision'),
  RequoteCase: openRequote,
  HandOverCase: openHandOver,
  ReturnCaseUnrepaired: openHandOver,
  CancelCase: openCancel,
  ReopenCase: openReopen,
};

/**
 * The plain transition is the one command whose dialog depends on the target: ready for pickup
 * opens the contact dialog. `undefined` means that no dialog is registered and the caller falls
 * back to `moveAtOnce`.
 */
function dialogOf({ command, to }: CaseTransition): MoveDialog | undefined {
  if (command !== 'TransitionCaseStatus') return dialogs[command];
  if (to === 'ready_for_pickup') return (container, repair) => openContact(container, repair, 'ready');
  return undefined;
}

/**
 * Moves a repair to another status, at once or through the dialog that this move needs. If it is not possible, it says
 * why.
 */
export async function moveCase(container: Container, shown: CaseSummary, to: CaseStatus): Promise<void> {
  // Errors become a message here, so callers need not handle a failed move. A move to the status
  // already shown ends silently.
  try {
    if (to !== shown.status) await beginMove(container, shown, to);
  } catch (error) {
    showFailure(container, error, texts.moveFailed);
  }
}

async function beginMove(container: Container, shown: CaseSummary, to: CaseStatus): Promise<void> {
  // What the screen showed may be out of date, so from here on the loaded summary decides. `shown`
  // serves only to detect that the status has changed since.
  const detail = await container.load(caseDetailProvider(shown.id));
  if (!detail) throw new RowMissing(cases, shown.id);
  const { summary: repair } = detail;
  const found = findCaseTransition(repair.status, to);
  // Two separate conditions: the workflow must know a direct transition, and this member must be
  // allowed to make it. Both use the loaded status, so a move that is still possible after a
  // colleague's change goes ahead.
  if (found.kind === 'direct' && container.read(caseMovesProvider).allows(repair.status, to)) {
    const move = dialogOf(found.transition) ?? moveAtOnce;
    await move(container, repair, to);
    return;
  }
  // A colleague has moved the repair since the screen showed it.
  if (repair.status !== shown.status) throw new InvalidTransition(repair.status, to);
  // Reached only if the screen was up to date, so the reason lies in the move itself or in the
  // member's permissions.
  sayWhyNot(container, repair.status, to);
}

/**
 * If the workflow has no objection to the move, there is no blocked message, and what is missing
 * is the permission.
 */
function sayWhyNot(container: Container, from: CaseStatus, to: CaseStatus): void {
  const t = container.read(screenTextProvider);
  showSnack(container, transitionBlockedMessage(t, from, to) ?? t(errorTexts['errors.forbidden']));
}

async function moveAtOnce(container: Container, repair: CaseSummary, to: CaseStatus): Promise<void> {
  const t = container.read(screenTextProvider);
  const reference = caseDisplayReference(repair);
  // An empty string means that no note is needed, `undefined` that the dialog was dismissed. The
  // next line must therefore compare with `undefined`: a test for a falsy value would also stop
  // moves to other statuses.
  const note = to === 'waiting_parts' ? await askForMissingPart(container, repair) : '';
  if (note === undefined) return;
  const moved = { caseId: repair.id, to, note };
  // The write is passed as a function, so that `tellingNews` decides when it runs and can act
  // around it. If the transaction fails, the error skips the message below and reaches `moveCase`.
  await tellingNews(container, repair.id, () =>
    container.read(syncWriterProvider).transaction(moveCaseStatus, moved),
  );
  showSnack(container, t(texts.moved, { reference, status: t(caseStatuses.labels[to]) }));
}

/** Asks which part is missing, so that it is noted with the repair. */
function askForMissingPart(container: Container, repair: CaseSummary): Promise<string | undefined> {
  // Resolves to the text entered, or to `undefined` if the member backs out, which leaves the
  // repair as it was.
  const t = container.read(screenTextProvider);
  return askReason(container, {
    of: `missing-part ${repair.id}`,
    title: t(texts.changeStatusOf, { reference: isolate(caseDisplayReference(repair)) }),
    message: t(texts.missingPart.explained),
    label: t(texts.missingPart.name),
    tooShort: texts.missingPart.tooShort,
    confirmLabel: t(confirm),
    required: true,
    testIds: { field: 'waiting-parts-note', primary: 'waiting-parts-confirm' },
  });
}

/** Lets a member choose the new status of a repair, and moves it. */
export async function askWhereToMove(container: Container, repair: CaseSummary): Promise<void> {
  // Dismissing the sheet gives no status, and nothing happens. The summary from before the sheet
  // opened is good enough to pass on, because `moveCase` loads the repair again.
  const to = await showModal<CaseStatus>(container, <MoveCaseSheet repair={repair} />, { size: 's' });
  if (to) await moveCase(container, repair, to);
}
