import type { QuoteStatus } from '#core/codes/sales.ts';
import { addDays, type Day } from '#core/time/day.ts';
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

/**
 * The status that a quote has today. It is expired as soon as its last day has passed, even if the server has not said
 * so yet.
 */
export function shownQuoteStatus(
  { status, validUntil }: Pick<Quote, 'status' | 'validUntil'>,
  today: Day,
): QuoteStatus {
  return isOpen(status) && validUntil < today ? 'expired' : status;
}

/** Whether the customer should be asked for their answer soon, as a quote is about to expire or just has. */
export function expiresSoon(
  { status, validUntil }: Pick<Quote, 'status' | 'validUntil'>,
  today: Day,
): boolean {
  return isOpen(status) && validUntil <= addDays(today, SOON_DAYS);
}

export const SOON_DAYS = 2;

function isOpen(status: QuoteStatus): boolean {
  return status === 'draft' || status === 'sent';
}
