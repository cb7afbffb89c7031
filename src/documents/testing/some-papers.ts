/*
 * Holds one sample each of a sale, a payment, a cash session, a quote and a purchase slip, and the
 * shop they share. Each paper spreads `here`, so they agree on shop, zone and currency. The
 * figures inside a sample depend on each other, so changing one amount means changing the sums
 * that contain it.
 */
import { text } from '#core/l10n/text.ts';
import type { ZReportData } from '../cash-register/z-report.ts';
import type { CustomerPayment } from '../payments/customer-payment-receipt.ts';
import type { QuoteDocumentData } from '../quotes/quote-document.ts';
import type { SaleReceiptData } from '../sales/sale-receipt.ts';
import type { DocumentShop } from '../shared-blocks.ts';
import type { PurchaseSlipData } from '../used-devices/purchase-slip.ts';

// Sample documents for tests and the gallery.

const morning = Date.parse('2026-03-03T08:05:00Z');
/**
 * Both times are UTC. Algiers is one hour ahead, so the drawer opens at 09:05 and closes at 19:40
 * on the same day.
 */
const evening = Date.parse('2026-03-03T18:40:00Z');

/**
 * Without a logo and an email, `shopHeaderBlocks` leaves out both of those blocks.
 */
export const someShop: DocumentShop = {
  name: 'Atelier Benali',
  address: 'Alger-Centre',
  phones: ['0550 12 34 56'],
  email: undefined,
  logo: undefined,
  legal: [{ label: 'RC', value: '16/00-0123456' }],
};

/**
 * `as const` keeps the zone and currency as literal types. Without it they would widen to
 * `string`.
 */
const here = { shop: someShop, zone: 'Africa/Algiers', currency: 'DZD' } as const;

/**
 * The lines give 180_000 + 350_000 = 530_000. The discount of 1000 basis points is 10%, or 53_000,
 * which leaves 477_000. The cash payment covers 300_000 of that, so 177_000 is still open.
 */
export const someSale: SaleReceiptData = {
  ...here,
  id: 'sale',
  number: 'VTE-000042',
  soldAt: evening,
  isVoided: false,
  note: null,
  subtotal: 530_000,
  discountAmount: 53_000,
  discountPercentBp: 1000,
  total: 477_000,
  sellerName: 'Nadia',
  customerName: 'أمين بن علي',
  customerPhone: '+213555123456',
  lines: [
    { name: 'Coque A52', sku: 'COQ-A52', qty: 2, unitPrice: 90_000, lineTotal: 180_000 },
    { name: 'شاحن سريع 25W', sku: null, qty: 1, unitPrice: 350_000, lineTotal: 350_000 },
  ],
  payments: [
    {
      id: 'cash',
      type: 'partial',
      method: 'cash',
      reference: null,
      amount: 300_000,
      credited: 0,
      reversedPaymentId: null,
    },
  ],
};

/**
 * The amount is split in full: 500_000 to a repair, 100_000 to a sale and 400_000 to credit. The
 * stamp duty is outside this sum.
 */
export const somePayment: CustomerPayment = {
  ...here,
  number: 'PAY-000051',
  receivedAt: evening,
  amount: 1_000_000,
  stampDutyAmount: 10_000,
  method: 'cheque',
  reference: '0012345',
  note: null,
  receivedByName: 'Nadia',
  customerName: 'Entreprise Atlas',
  customerPhone: '+213555123456',
  credit: 400_000,
  allocations: [{ caseReference: 'ATL-000123', amount: 500_000 }],
  settledSales: [{ number: 'VTE-000042', amount: 100_000 }],
};

/**
 * Expected cash is 500_000 + 805_000 - 150_000 = 1_155_000. The counted pieces give 5 × 200_000 +
 * 30 × 5000 = 1_150_000, hence the difference of -5000.
 */
export const someDrawer: ZReportData = {
  ...here,
  now: evening,
  session: {
    number: 'CAI-000012',
    openedAt: morning,
    openedByName: 'Nadia',
    branchName: 'Bab Ezzouar',
    closedAt: evening,
    countedCash: 1_150_000,
    difference: -5000,
    note: 'Manque une pièce',
  },
  totals: {
    openingFloat: 500_000,
    cashIn: 805_000,
    cashOut: 150_000,
    expectedCash: 1_155_000,
    lateCash: 0,
    cashExpenses: 100_000,
    totalsByMethod: { cash: 750_000, card_tpe: 120_000, cheque: 0 },
    byType: [
      { type: 'refund', count: 1, amount: -50_000, stampDuty: -500 },
      { type: 'deposit', count: 2, amount: 805_000, stampDuty: 5000 },
    ],
  },
  expenses: [{ spentAt: evening, category: 'transport', note: 'Taxi', amount: 100_000 }],
  pieces: [
    { value: 200_000, pieces: 5 },
    { value: 5000, pieces: 30 },
  ],
};

/**
 * The device costs 150_000 + 450_000 - 10_000 = 590_000, and the counter line brings the subtotal
 * to 760_000. Less 10_050, plus 50 of rounding, that is 750_000. The tax is contained in it:
 * 750_000 × 19 / 119 = 119_748.
 */
export const someQuote: QuoteDocumentData = {
  ...here,
  number: 'DEV-000009',
  revision: 2,
  issuedAt: evening,
  validUntil: '2026-03-18',
  customerName: 'أمين بن علي',
  customerPhone: null,
  note: null,
  devices: [
    {
      itemIndex: 1,
      category: text('Smartphone', 'Smartphone', 'هاتف ذكي'),
      brand: 'Samsung',
      model: 'A52',
      laborPrice: 150_000,
      reportedProblem: 'Écran cassé',
      proposedRepair: null,
      discountAmount: 10_000,
      subtotal: 590_000,
      lines: [{ name: 'Écran A52', qty: 1, unitPrice: 450_000, lineTotal: 450_000 }],
    },
  ],
  counterLines: [{ name: 'Coque', qty: 2, unitPrice: 90_000, lineTotal: 170_000 }],
  subtotal: 760_000,
  discountAmount: 10_050,
  roundingAdjustment: 50,
  pricesIncludeTax: true,
  total: 750_000,
  taxes: [{ rateBp: 1900, amount: 119_748 }],
};

/**
 * The spaces and hyphen in the ID number exercise `maskIdNumber`, which turns it into `••••3210`.
 */
export const someSlip: PurchaseSlipData = {
  ...here,
  id: 'device',
  reference: 'OCC-000003',
  purchasedAt: evening,
  purchaserName: 'Nadia',
  label: 'iPhone 12 · Bleu',
  storage: '128 Go',
  serialImei: '356938035643809',
  note: null,
  condition: ['dent', 'scratches'],
  conditionLanguage: 'fr',
  checks: { touch: 'ok' },
  purchasePrice: 3_500_000,
  sellerName: 'يوسف حمدي',
  retention: 36,
  sellerData: {
    phone: '+213661123456',
    idType: 'national_id',
    idNumber: '1098 7654-3210',
    signature: undefined,
  },
};
