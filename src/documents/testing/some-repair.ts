/*
 * Describes one repair in three states: open with a deposit, collected and paid, and reopened.
 * Each state spreads the one before it and replaces just what changed, so an edit to `phone`,
 * `deposit` or `stay` carries through to the later ones. The reopened state keeps the old device
 * and adds a second one in cycle 2, whose `reopenedFromItemId` points back to the first. The dates
 * come from `day`, which sets 09:30 UTC, so they fall on the same date in Algiers.
 */
import type {
  CaseDocumentsData,
  DocumentedCycle,
  DocumentedDevice,
  DocumentedPayment,
} from '../cases/case-documents-data.ts';
import { someShop } from './some-papers.ts';

// A repair for tests and the gallery.

export const day = (date: string) => Date.parse(`${date}T09:30:00Z`);

/**
 * Labour of 150_000 and a part of 450_000 make the billable 600_000, which equals the offer. The
 * touch check fails at intake and passes at hand-over, so the two lists can be told apart.
 */
export const phone: DocumentedDevice = {
  id: 'phone',
  cycle: 1,
  itemIndex: 1,
  label: 'Samsung A52 · Noir',
  serialImei: '356938035643809',
  accessories: ['charger', 'sim'],
  condition: ['cracked_screen'],
  conditionNote: 'coin gauche',
  reportedProblem: 'Écran cassé',
  diagnosis: null,
  proposedRepair: "Remplacement de l'écran",
  checksIntake: { touch: 'fail', wifi: 'ok' },
  checksHandover: { touch: 'ok' },
  decision: 'accepted',
  decisionAt: day('2026-03-01'),
  laborPrice: 150_000,
  extraFees: 0,
  discountAmount: 0,
  billableAmount: 600_000,
  taxRateBp: 0,
  taxAmount: 0,
  parts: [{ name: 'Écran A52', qty: 1, amount: 450_000, isUsed: true }],
  warrantyDays: 90,
  warrantyUntil: '2026-06-01',
  reopenedFromItemId: null,
  offer: { amount: 600_000, laborPrice: 150_000 },
  offers: [],
};

/**
 * A refused device that still bills 50_000, far from its offer of 900_000. Fields that are not
 * replaced come from `phone`, among them `decisionAt` and `laborPrice`. None of the three repairs
 * includes this device.
 */
export const tablet: DocumentedDevice = {
  ...phone,
  id: 'tablet',
  itemIndex: 2,
  label: 'iPad Air',
  serialImei: null,
  accessories: [],
  condition: [],
  conditionNote: null,
  reportedProblem: 'Ne charge plus',
  proposedRepair: 'Connecteur de charge',
  parts: [],
  checksIntake: {},
  checksHandover: {},
  decision: 'refused',
  billableAmount: 50_000,
  warrantyDays: null,
  warrantyUntil: null,
  offer: { amount: 900_000, laborPrice: 900_000 },
};

/**
 * `delivered` copies this payment for its final one, so a new field here appears in both.
 */
export const deposit: DocumentedPayment = {
  id: 'deposit',
  number: 'PAY-000007',
  receivedAt: day('2026-03-01'),
  method: 'cash',
  type: 'deposit',
  amount: 200_000,
  credited: 0,
  isReversed: false,
  reversedPaymentId: null,
  stampDutyAmount: 0,
  receivedByName: 'نادية',
};

/**
 * Tax is off although a default rate of 1900 is set, which matches the zero tax on `phone`. A null
 * `closedAt` marks the cycle as open.
 */
export const stay: DocumentedCycle = {
  number: 1,
  openedAt: day('2026-03-01'),
  openedByName: 'Nadia',
  closedAt: null,
  billedTotal: 0,
  terms: { taxEnabled: false, pricesIncludeTax: true, defaultTaxRate: 1900, roundTotalTo: 100 },
  besides: { fees: 0, discountAmount: 0, discountPercentBp: null },
};

/**
 * The balance is 600_000 - 200_000 = 400_000. After the final payment of 400_000 it is 0. The
 * estimate of 650_000 differs from the billed total, so a document that mixes them up shows it.
 */
export const repair: CaseDocumentsData = {
  shop: someShop,
  id: 'case',
  tenantId: 'shop',
  zone: 'Africa/Algiers',
  now: day('2026-03-03'),
  currency: 'DZD',
  reference: 'ATL-000123',
  customerName: 'أمين بن علي',
  customerPhone: '+213555123456',
  technicianName: 'Karim',
  priority: 'urgent',
  intakeNotes: null,
  createdOffline: true,
  promisedAt: day('2026-03-04'),
  currentCycle: 1,
  cycles: [stay],
  devices: [phone],
  estimatedPrice: 650_000,
  billedTotal: 600_000,
  paidTotal: 200_000,
  balance: 400_000,
  payments: [deposit],
  besidesOffer: stay.besides,
  quoteVersion: 2,
  invoiceNumber: null,
  printCounts: '{}',
  trackingLink: 'http://shop/t/abc',
};

/** The sample repair after it was paid and collected. */
export const delivered: CaseDocumentsData = {
  ...repair,
  cycles: [{ ...stay, closedAt: day('2026-03-04'), billedTotal: 600_000 }],
  invoiceNumber: 'FAC-000009',
  payments: [
    deposit,
    {
      ...deposit,
      id: 'final',
      number: 'PAY-000008',
      type: 'final',
      amount: 400_000,
      receivedAt: day('2026-03-04'),
    },
  ],
  paidTotal: 600_000,
  balance: 0,
};

/** The sample repair after it was reopened, five weeks later. */
export const reopened: CaseDocumentsData = {
  ...delivered,
  now: day('2026-04-10'),
  currentCycle: 2,
  cycles: [...delivered.cycles, { ...stay, number: 2, openedAt: day('2026-04-10'), openedByName: 'Karim' }],
  promisedAt: null,
  estimatedPrice: null,
  quoteVersion: 1,
  devices: [
    phone,
    {
      ...phone,
      id: 'again',
      cycle: 2,
      reopenedFromItemId: 'phone',
      reportedProblem: 'Écran noir',
      proposedRepair: null,
      checksIntake: {},
      checksHandover: {},
      decision: 'pending',
      billableAmount: 0,
      parts: [],
      warrantyDays: null,
      warrantyUntil: null,
      offer: undefined,
    },
  ],
};
