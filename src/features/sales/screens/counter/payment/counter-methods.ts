import type { PaymentMethod } from '#core/codes/payments.ts';

/** The ways to pay at the counter, in the order of their keys: 1 is cash. */
export const counterMethods = [
  'cash',
  'card_tpe',
  'ccp_baridimob',
  'bank_transfer',
  'cheque',
] as const satisfies readonly PaymentMethod[];
