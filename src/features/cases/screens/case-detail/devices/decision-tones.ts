/*
 * Gives each decision about a device its badge tone. Through `Record`, a decision without a tone
 * fails to compile.
 */
import type { ItemDecision } from '#core/codes/cases.ts';
import type { StatusTone } from '#core/ui/feedback/status-badge.tsx';

export const decisionTones: Record<ItemDecision, StatusTone> = {
  pending: 'pending',
  accepted: 'accepted',
  refused: 'refused',
  not_repairable: 'cancelled',
};
