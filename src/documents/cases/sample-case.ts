/*
 * Holds fixed example values for one repair: a phone, its deposit and the repair that contains
 * both, plus a tablet that the repair does not list. The amounts belong together, so a change to
 * one of them has to be carried through the device, the payment and the totals of the repair.
 */
import type { CaseDocumentsData, DocumentedDevice, DocumentedPayment } from './case-documents-data.ts';

// A repair for the gallery and tests.

export const day = (date: string) => Date.parse(`${date}T09:30:00Z`);

/**
 * The price adds up: one part at 450,000 and labour at 150,000 make the billable 600,000, which is
 * also the amount of the offer.
 */
export const phone: DocumentedDevice = {
  ...{ id: 'phone', cycle: 1, itemIndex: 1, label: 'Samsung A52 · Noir', serialImei: '356938035643809' },
  ...{ accessories: ['charger', 'sim'], condition: ['cracked_screen'], conditionNote: 'coin gauche' },
  ...{ reportedProblem: 'Écran cassé', diagnosis: null, proposedRepair: "Remplacement de l'écran" },
  ...{ checksIntake: { touch: 'fail', wifi: 'ok' }, checksHandover: { touch: 'ok' }, decision: 'accepted' },
  ...{ laborPrice: 150_000, extraFees: 0, billableAmount: 600_000, taxRateBp: 0, taxAmount: 0 },
  ...{
    parts: [{ name: 'Écran A52', qty: 1, amount: 450_000 }],
    warrantyDays: 90,
    warrantyUntil: '2026-06-01',
  },
  offer: { amount: 600_000, laborPrice: 150_000 },
};

/**
 * Starts as a copy of the phone, so whatever is not set again below, such as the cycle, the labour
 * price and the tax, follows the phone. The spread has to stay first, or it would overwrite the
 * tablet's own values.
 */
export const tablet: DocumentedDevice = {
  ...{
    ...phone,
    id: 'tablet',
    itemIndex: 2,
    label: 'iPad Air',
    serialImei: null,
    accessories: [],
    condition: [],
  },
  ...{
    conditionNote: null,
    reportedProblem: 'Ne charge plus',
    proposedRepair: 'Connecteur de charge',
    parts: [],
  },
  ...{ checksIntake: {}, checksHandover: {}, decision: 'refused', billableAmount: 50_000 },
  ...{ warrantyDays: null, warrantyUntil: null, offer: { amount: 900_000, laborPrice: 900_000 } },
};

/**
 * Counted as `paidTotal` in the repair below.
 */
export const deposit: DocumentedPayment = {
  ...{ id: 'deposit', number: 'PAY-000007', receivedAt: day('2026-03-01'), method: 'cash', type: 'deposit' },
  ...{ amount: 200_000, stampDutyAmount: 0, receivedByName: 'نادية' },
};

/**
 * Billed 600,000 less the deposit of 200,000 leaves the balance of 400,000. It is still open:
 * `closedAt` and `invoiceNumber` are null.
 */
export const repair: CaseDocumentsData = {
  shop: {
    ...{ name: 'Atelier Benali', address: 'Alger-Centre', phones: ['0550 12 34 56'], email: undefined },
    ...{ logo: undefined, legal: [{ label: 'RC', value: '16/00-0123456' }] },
  },
  ...{ id: 'case', tenantId: 'shop' },
  ...{ zone: 'Africa/Algiers', now: day('2026-03-03'), currency: 'DZD', reference: 'ATL-000123' },
  ...{ customerName: 'أمين بن علي', customerPhone: '+213555123456', receivedByName: 'Nadia' },
  ...{ technicianName: 'Karim', priority: 'urgent', intakeNotes: null, createdOffline: true },
  ...{ receivedAt: day('2026-03-01'), promisedAt: day('2026-03-04'), closedAt: null, currentCycle: 1 },
  ...{ devices: [phone], fees: 0, discountAmount: 0, discountPercentBp: null, roundingAdjustment: 0 },
  ...{ taxEnabled: false, pricesIncludeTax: true, estimatedPrice: 650_000, billedTotal: 600_000 },
  ...{
    paidTotal: 200_000,
    balance: 400_000,
    payments: [deposit],
    paymentsTakenBack: 0,
    quoteVersion: 2,
    invoiceNumber: null,
  },
  ...{ printCounts: '{}', trackingLink: 'http://shop/t/abc' },
};
