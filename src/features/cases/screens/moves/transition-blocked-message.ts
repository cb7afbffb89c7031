import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import type { Text, Translate } from '#core/l10n/text.ts';
import { findCaseTransition } from '../../data/workflow/case-transitions.ts';
import { goThroughFirst, notPossibleFrom } from './texts.ts';

/** Why a repair cannot move directly from one status to another. Undefined if it can. */
export function transitionBlockedMessage(t: Translate, from: CaseStatus, to: CaseStatus): string | undefined {
  const found = findCaseTransition(from, to);
  if (found.kind === 'direct') return undefined;
  const [message, status]: [Text, CaseStatus] =
    found.kind === 'through' ? [goThroughFirst, found.status] : [notPossibleFrom, from];
  return t(message, { status: t(caseStatuses.labels[status]) });
}
