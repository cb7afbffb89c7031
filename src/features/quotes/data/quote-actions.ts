import type { QuoteStatus } from '#core/codes/sales.ts';
import { addDays, type Day } from '#core/time/day.ts';
import type { QuoteSummary } from './read/quote-summary.ts';

/** In which statuses a quote can be edited, sent, answered and so on. */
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

/** What a quote says of its answer while there is none: reopening it leads back there, on the device and the server alike. */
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

/** Whether something can be done with a quote now: `offersQuoteAction(quote, 'extend', today)`. */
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

/** Its status today: one that nobody has answered in time has expired, also before the server says so. */
export function shownQuoteStatus(
  { status, validUntil }: Pick<Quote, 'status' | 'validUntil'>,
  today: Day,
): QuoteStatus {
  return isOpen(status) && validUntil < today ? 'expired' : status;
}

/** Whether somebody should ask for the answer soon: two days are left, or fewer, or none. */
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
