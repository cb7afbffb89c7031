// For the data and screens of other features, and for the server. No screen loads with it.

// Also used by the server.

export { shownQuoteStatus } from './expiry.ts';
export {
  isPartlyConverted,
  isQuoteActionAllowed,
  noAnswer,
  type QuoteAction,
  quoteActions,
} from './quote-actions.ts';
export { keptTerms, termsOf } from './quote-terms.ts';
export { computeQuoteTotals } from './quote-totals.ts';
