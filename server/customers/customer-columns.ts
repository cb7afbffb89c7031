import type { Row, SyncedRow } from '#core/db/table.ts';
import type { customers } from '#core/db/tables/customers.ts';

export type Customer = Row<typeof customers>;

type OwnColumn = Exclude<keyof Customer, keyof SyncedRow>;

interface Fate {
  /** When two records are merged, somebody chooses whose value stays, both are united, or the record that stays keeps its own. */
  readonly merged: 'chosen' | 'united' | 'own';
  /** What replaces a value that tells who the customer is, once they are anonymised. */
  readonly anonymised?: string | null;
}

/** What becomes of each column of a customer. The compiler asks it of new ones. */
export const customerColumns = {
  name: { merged: 'chosen', anonymised: '—' },
  // Follows the company's name, which only a business has.
  type: { merged: 'own' },
  companyName: { merged: 'chosen', anonymised: null },
  nif: { merged: 'chosen', anonymised: null },
  email: { merged: 'chosen', anonymised: null },
  address: { merged: 'chosen', anonymised: null },
  wilaya: { merged: 'chosen', anonymised: null },
  city: { merged: 'chosen', anonymised: null },
  smsLocale: { merged: 'chosen' },

  tags: { merged: 'united', anonymised: '[]' },
  notes: { merged: 'united', anonymised: null },
  isVip: { merged: 'united' },
  paysLate: { merged: 'united' },
  isBlacklisted: { merged: 'united' },
  blacklistReason: { merged: 'united', anonymised: null },
  blacklistedAt: { merged: 'united' },
  blacklistedBy: { merged: 'united' },
  marketingConsent: { merged: 'united' },
  marketingConsentAt: { merged: 'united' },

  // Worked out from the name, the numbers, the repairs and the payments.
  searchName: { merged: 'own', anonymised: null },
  primaryPhone: { merged: 'own', anonymised: null },
  balanceCache: { merged: 'own' },
  totalBilledCache: { merged: 'own' },
  totalPaidCache: { merged: 'own' },
  debtTotal: { merged: 'own' },
  creditCache: { merged: 'own' },
  averageTicket: { merged: 'own' },
  lastPaymentAt: { merged: 'own' },
  casesCount: { merged: 'own' },
  openCasesCount: { merged: 'own' },
  closedCasesCount: { merged: 'own' },
  reopenCount: { merged: 'own' },
  firstVisitAt: { merged: 'own' },
  lastVisitAt: { merged: 'own' },

  mergedIntoId: { merged: 'own' },
  mergedAt: { merged: 'own' },
  mergedBy: { merged: 'own' },
  anonymizedAt: { merged: 'own' },
  anonymizedBy: { merged: 'own' },
  anonymizationReason: { merged: 'own' },
} as const satisfies Record<OwnColumn, Fate>;

/** The columns with this fate in a merge. */
export type Merged<How extends Fate['merged']> = {
  [Name in OwnColumn]: (typeof customerColumns)[Name]['merged'] extends How ? Name : never;
}[OwnColumn];
