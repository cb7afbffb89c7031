// For the data and screens of other features, and for the server. No screen loads with it.

// The server runs these too.

export {
  isPartlyConverted,
  isQuoteActionAllowed,
  noAnswer,
  type QuoteAction,
  quoteActions,
  shownQuoteStatus,
} from './quote-actions.ts';
export { computeQuoteTotals } from './quote-totals.ts';
