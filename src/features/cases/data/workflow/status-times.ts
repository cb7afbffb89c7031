import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import type { PartialRow, Row, SyncedRow } from '#core/db/table.ts';
import type { cases } from '#core/db/tables/cases.ts';

/** The times that belong to a new status. Reopening a repair also clears what else its row told of the last visit. */
export function statusTimes(to: CaseStatus, at: number, userId: string | null): PartialRow<typeof cases> {
  if (to === 'inspected') return { inspectedAt: at };
  if (to === 'completed') return { completedAt: at };
  if (to === 'ready_for_pickup') return { readyAt: at };
  if (isClosedStatus(to)) return { closedAt: at, outcome: to, closedBy: userId };
  return to === 'pending' ? begunAnew() : {};
}

function begunAnew(): PartialRow<typeof cases> {
  const cleared = Object.entries(nextVisit).filter(([, fate]) => fate !== 'stays');
  return Object.fromEntries(cleared.map(([name, fate]) => [name, (fate as Begins<unknown>).begins]));
}

interface Begins<Value> {
  readonly begins: Value;
}

type Repair = Omit<Row<typeof cases>, keyof SyncedRow>;

/** What becomes of each column when a repair comes back: it stays, or begins anew. The compiler asks it of new ones. */
const nextVisit: { readonly [Name in keyof Repair]: 'stays' | Begins<Repair[Name]> } = {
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

  // Written by what reopens the repair.
  status: 'stays',
  subStatusKey: 'stays',
  statusChangedAt: 'stays',
  currentCycle: 'stays',
  currentCycleId: 'stays',
  reopenCount: 'stays',
  printCounts: 'stays',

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
