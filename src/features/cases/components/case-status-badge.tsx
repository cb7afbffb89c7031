/*
 * Maps each repair status to a colour tone and shows it as a labelled badge. The Record type keeps
 * the map complete: a new CaseStatus without a tone fails type checking.
 */
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { StatusBadge, type StatusTone } from '#core/ui/feedback/status-badge.tsx';

/** The colours of each status, on badges and on the board. */
export const statusTones: Record<CaseStatus, StatusTone> = {
  pending: 'pending',
  inspected: 'inspected',
  quote_accepted: 'accepted',
  waiting_parts: 'waitingParts',
  in_progress: 'inProgress',
  completed: 'completed',
  ready_for_pickup: 'ready',
  quote_refused: 'refused',
  delivered: 'delivered',
  returned_unrepaired: 'returned',
  cancelled: 'cancelled',
};

/**
 * Tone and label are both looked up by the same status code.
 */
export function CaseStatusBadge({ status, size = 's' }: { status: CaseStatus; size?: 's' | 'm' }) {
  const t = useText();
  return <StatusBadge tone={statusTones[status]} label={t(caseStatuses.labels[status])} size={size} />;
}
