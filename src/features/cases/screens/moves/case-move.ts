import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import type { CaseSummary } from '../../data/case-summary.ts';
import { type CaseCommand, findCaseTransition } from '../../data/workflow/case-transitions.ts';
import { openDiagnosis } from '../diagnosis/open-diagnosis.tsx';
import { goThroughFirst, notPossibleFrom } from './texts.ts';

/** Opens what a move needs to be told; it carries the move out itself. */
export type MoveDialog = (container: Container, repair: CaseSummary, to: CaseStatus) => Promise<unknown>;

/** A move that needs more than the new status is offered once its dialog is named here. */
export const moveDialogs: Partial<Record<CaseCommand, MoveDialog>> = { SaveDiagnosis: openDiagnosis };

/** Whether somebody can make this move from a list or the board. */
export function isMoveOffered(from: CaseStatus, to: CaseStatus): boolean {
  const found = findCaseTransition(from, to);
  if (found.kind !== 'direct') return false;
  const { command } = found.transition;
  return command === 'TransitionCaseStatus' || command in moveDialogs;
}

/** Whether a repair can be moved at all from where it stands. */
export function hasMoves(from: CaseStatus): boolean {
  return caseStatuses.all.some((to) => isMoveOffered(from, to));
}

/** Why a repair cannot go straight from one status to another; nothing when it can. */
export function transitionBlockedMessage(t: Translate, from: CaseStatus, to: CaseStatus): string | undefined {
  const found = findCaseTransition(from, to);
  if (found.kind === 'direct') return undefined;
  const [message, status]: [Text, CaseStatus] =
    found.kind === 'through' ? [goThroughFirst, found.status] : [notPossibleFrom, from];
  return t(message, { status: t(caseStatuses.labels[status]) });
}
