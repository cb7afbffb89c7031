import { type PartialRow, type Row, type SyncedRow, sqlName } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';

interface Begins<Value> {
  readonly begins: Value;
}

type Repair = Omit<Row<typeof cases>, keyof SyncedRow>;

/** What becomes of each column when a repair comes back: it stays, moves on, or begins anew. The compiler asks it of new ones. */
const nextVisit: { readonly [Name in keyof Repair]: 'stays' | 'movesOn' | Begins<Repair[Name]> } = {
  promisedAt: { begins: null },
  inspectedAt: { begins: null },
  completedAt: { begins: null },
  readyAt: { begins: null },
  closedAt: { begins: null },
  closedBy: { begins: null },
  outcome: { begins: null },
  estimatedPrice: { begins: null },
  extraFeeLines: { begins: null },
  extraFees: { begins: 0 },
  storageFee: { begins: 0 },
  discountAmount: { begins: 0 },
  discountPercentBp: { begins: null },
  discountReason: { begins: null },
  priority: { begins: 'normal' },
  intakeNotes: { begins: null },

  reference: 'stays',
  referenceSeq: 'stays',
  legacyReference: 'stays',
  invoiceNumber: 'stays',
  relatedCaseId: 'stays',
  customerId: 'stays',
  technicianId: 'stays',
  receivedBy: 'stays',
  receivedAt: 'stays',
  createdOffline: 'stays',
  isDemo: 'stays',
  trackingToken: 'stays',
  trackingEnabled: 'stays',
  trackingViews: 'stays',
  consentAccepted: 'stays',
  consentAcceptedAt: 'stays',
  intakeSignatureId: 'stays',
  pickupSignatureId: 'stays',
  lastContactAt: 'stays',
  lastContactChannel: 'stays',
  lastContactOutcome: 'stays',
  needsContact: 'stays',
  cancelReason: 'stays',
  cancelNote: 'stays',
  isWarrantyReturn: 'stays',
  warrantyUntil: 'stays',
  currency: 'stays',
  billingMode: 'stays',
  taxEnabled: 'stays',
  pricesIncludeTax: 'stays',

  status: 'movesOn',
  subStatusKey: 'movesOn',
  statusChangedAt: 'movesOn',
  currentCycle: 'movesOn',
  currentCycleId: 'movesOn',
  reopenCount: 'movesOn',
  printCounts: 'movesOn',

  // Worked out from all visits.
  agreedTotal: 'stays',
  actualTotal: 'stays',
  costTotal: 'stays',
  diagnosisFeesTotal: 'stays',
  taxTotal: 'stays',
  billedTotal: 'stays',
  paidTotal: 'stays',
  balance: 'stays',
  roundingAdjustment: 'stays',
  overrunFlag: 'stays',
};

/** The values with which a repair begins its next visit, in place of those of the last one. */
export function begunAnew(): PartialRow<typeof cases> {
  const begun = Object.entries(nextVisit).flatMap(([name, fate]) =>
    typeof fate === 'string' ? [] : [[name, fate.begins]],
  );
  return Object.fromEntries(begun);
}

/** The columns of a repair, as they are named in SQL, that differ from its last visit once it has come back. */
export const columnsOfVisit: readonly string[] = Object.entries(nextVisit).flatMap(([name, fate]) =>
  fate === 'stays' ? [] : [sqlName(name, cases.columns[name as keyof typeof cases.columns])],
);
