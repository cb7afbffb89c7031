import type { QuoteStatus } from '#core/codes/sales.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { addDays, type Day } from '#core/time/day.ts';

/** For how many days a new quote is valid. */
export const validityDaysSetting = setting('quotes.validity_days', (stored) => {
  const days = typeof stored === 'number' ? Math.trunc(stored) : 15;
  return Math.min(Math.max(days, 1), 180);
});

interface Expiring {
  readonly status: QuoteStatus;
  /** The last day on which the customer can accept. */
  readonly validUntil: Day;
}

/**
 * The status that a quote has today. It is expired as soon as its last day has passed, even if the server has not said
 * so yet.
 */
export function shownQuoteStatus({ status, validUntil }: Expiring, today: Day): QuoteStatus {
  return isOpen(status) && validUntil < today ? 'expired' : status;
}

/** Whether the customer should be asked for their answer soon, as a quote is about to expire or just has. */
export function expiresSoon({ status, validUntil }: Expiring, today: Day): boolean {
  return isOpen(status) && validUntil <= addDays(today, SOON_DAYS);
}

export const SOON_DAYS = 2;

function isOpen(status: QuoteStatus): boolean {
  return status === 'draft' || status === 'sent';
}
