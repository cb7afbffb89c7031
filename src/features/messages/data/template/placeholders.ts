import type { MessageEvent } from '#core/codes/contacts.ts';

/** The placeholders in templates, with their French names. */
const aliases = {
  customer: 'client',
  ref: undefined,
  device: 'appareil',
  status: 'statut',
  shop: 'atelier',
  shop_phone: 'telephone_atelier',
  tracking_link: 'lien_suivi',
  amount: 'montant',
  balance: 'reste',
  days: 'jours',
  promised_date: 'date_promise',
  payment_number: 'numero_paiement',
  payment_link: undefined,
  document_link: 'lien_document',
} as const;

export type Placeholder = keyof typeof aliases;

const names = Object.keys(aliases) as Placeholder[];

const common: readonly Placeholder[] = [
  'customer',
  'ref',
  'device',
  'status',
  'shop',
  'shop_phone',
  'tracking_link',
];

/** The placeholders that each kind of message can use. */
export const placeholdersOf: Readonly<Record<MessageEvent, readonly Placeholder[]>> = {
  case_received: [...common, 'promised_date', 'document_link'],
  quote_ready: [...common, 'amount', 'promised_date', 'document_link'],
  ready_for_pickup: [...common, 'balance', 'document_link'],
  uncollected_reminder: [...common, 'balance', 'days', 'document_link'],
  payment_received: [...common, 'amount', 'balance', 'payment_number'],
  waiting_parts: common,
  not_repairable: common,
  custom: [],
};

/** Finds a placeholder by either of its names: `{Client}` and `{customer}` mean the same. */
export function placeholderNamed(written: string): Placeholder | undefined {
  const name = written.toLowerCase();
  return names.find((one) => one === name || aliases[one] === name);
}
