import type { QuoteStatus } from '#core/codes/sales.ts';
import type { Day } from '#core/time/day.ts';
import { shownQuoteStatus } from './expiry.ts';
import type { QuoteSummary } from './read/quote-summary.ts';

/** In which statuses each action on a quote is possible. */
export const quoteActions = {
  edit: ['draft', 'sent'],
  send: ['draft'],
  answer: ['draft', 'sent'],
  reopen: ['refused'],
  extend: ['expired', 'draft', 'sent'],
  cancel: ['draft', 'sent', 'accepted'],
  delete: ['draft'],
} as const satisfies Record<string, readonly QuoteStatus[]>;

export type QuoteAction = keyof typeof quoteActions;

/** The columns of a quote without an answer. Reopening a quote resets them, on the device and on the server. */
export const noAnswer = {
  decidedAt: null,
  decidedBy: null,
  decisionChannel: null,
  refusalReason: null,
} as const;

export function isQuoteActionAllowed(action: QuoteAction, status: string): boolean {
  return (quoteActions[action] as readonly string[]).includes(status);
}

type Quote = Pick<
  QuoteSummary,
  'status' | 'validUntil' | 'printCount' | 'convertedCaseId' | 'convertedSaleId'
>;

/** Whether an action on a quote is possible today: `offersQuoteAction(quote, 'extend', today)`. */
export function offersQuoteAction(quote: Quote, action: QuoteAction, today: Day): boolean {
  if (!isQuoteActionAllowed(action, quote.status)) return false;
  const isExpired = shownQuoteStatus(quote, today) === 'expired';
  switch (action) {
    case 'edit':
    case 'answer':
      return !isExpired;
    case 'extend':
      return isExpired;
    case 'cancel':
      return !isPartlyConverted(quote);
    case 'delete':
      return quote.printCount === 0;
    default:
      return true;
  }
}

export function isPartlyConverted(quote: Pick<Quote, 'convertedCaseId' | 'convertedSaleId'>): boolean {
  return quote.convertedCaseId !== null || quote.convertedSaleId !== null;
}
