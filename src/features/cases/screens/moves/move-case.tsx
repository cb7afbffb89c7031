import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { languageProvider } from '#core/l10n/language.ts';
import { textIn } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { type CaseSummary, caseDisplayReference } from '../../data/case-summary.ts';
import { findCaseTransition } from '../../data/workflow/case-transitions.ts';
import { moveCaseStatus } from '../../data/workflow/move-case-status.ts';
import { isMoveOffered, moveDialogs, transitionBlockedMessage } from './case-move.ts';
import { MoveCaseSheet } from './move-case-sheet.tsx';
import { moved, moveFailed } from './texts.ts';

/** Moves a repair to another status: at once, or through the dialog that the move needs. */
export async function moveCase(container: Container, repair: CaseSummary, to: CaseStatus): Promise<void> {
  if (to === repair.status) return;
  const t = textIn(container.read(languageProvider));
  const found = findCaseTransition(repair.status, to);
  // A hand-over that was written as a mere change of status would leave its money behind.
  if (found.kind !== 'direct' || !isMoveOffered(repair.status, to)) {
    showSnack(container, transitionBlockedMessage(t, repair.status, to) ?? t(moveFailed));
    return;
  }
  const dialog = moveDialogs[found.transition.command];
  if (dialog) {
    await dialog(container, repair, to);
    return;
  }
  try {
    const now = container.read(clockProvider)();
    await moveCaseStatus(container.read(syncWriterProvider), { caseId: repair.id, to, now });
    const status = t(caseStatuses.labels[to]);
    showSnack(container, t(moved, { reference: caseDisplayReference(repair), status }));
  } catch (error) {
    showFailure(container, error, moveFailed);
  }
}

/** Lets somebody choose where the repair goes, and moves it there. */
export async function askWhereToMove(container: Container, repair: CaseSummary): Promise<void> {
  const to = await showModal<CaseStatus>(container, <MoveCaseSheet repair={repair} />, { size: 's' });
  if (to) await moveCase(container, repair, to);
}
