// The codes that several tables share, as the server knows them.

export const caseStatuses = [
  'pending',
  'inspected',
  'quote_accepted',
  'waiting_parts',
  'in_progress',
  'completed',
  'ready_for_pickup',
  'quote_refused',
  'delivered',
  'returned_unrepaired',
  'cancelled',
] as const;

/**
 * `as const` keeps the exact codes in the type, from which `code` derives a column's values;
 * otherwise it would be just `string[]`.
 */
export const contactChannels = ['call', 'sms', 'whatsapp', 'visit', 'email'] as const;

export const contactOutcomes = [
  'reached',
  'no_answer',
  'voicemail',
  'call_back',
  'wrong_number',
  'agreed',
  'refused',
] as const;

export const paymentMethods = [
  'cash',
  'card_tpe',
  'ccp_baridimob',
  'bank_transfer',
  'cheque',
  'chargily',
  'stripe',
  'paypal',
  'customer_credit',
] as const;

export const priceTiers = ['retail', 'semi_wholesale', 'wholesale'] as const;

export const messageEvents = [
  'case_received',
  'quote_ready',
  'ready_for_pickup',
  'uncollected_reminder',
  'payment_received',
  'waiting_parts',
  'not_repairable',
  'custom',
] as const;

/**
 * Each of these is also in `caseStatuses`. `statusIn` gives an earlier cycle's outcome in place of
 * a status, so a code added only here could turn up as a status which that list lacks.
 */
export const caseOutcomes = ['delivered', 'returned_unrepaired', 'cancelled'] as const;
