import type { QuoteStatus } from '#core/codes/sales.ts';

/** In which statuses a quote can be edited, sent, answered and so on. */
export const quoteActions = {
  edit: ['draft', 'sent'],
  send: ['draft'],
  decide: ['draft', 'sent'],
  reopen: ['refused'],
  extend: ['expired', 'draft', 'sent'],
  cancel: ['draft', 'sent', 'accepted'],
  delete: ['draft'],
} as const satisfies Record<string, readonly QuoteStatus[]>;

export type QuoteAction = keyof typeof quoteActions;

export function isQuoteActionAllowed(action: QuoteAction, status: QuoteStatus): boolean {
  return (quoteActions[action] as readonly QuoteStatus[]).includes(status);
}
