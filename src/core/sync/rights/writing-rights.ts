import type { Permission } from '#core/auth/permissions.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { commonProblems } from '#core/db/tables/common-problems.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { laborPriceList } from '#core/db/tables/labor-price-list.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import { messages } from '#core/db/tables/messages.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { type Asked, closed, only, open, rightsTo, type TableRights, type Who } from './asked.ts';
import {
  isOwnRow,
  isSentQuote,
  keepsAnswer,
  leavesDebts,
  refundsWithCare,
  sellsOnCredit,
  toOwnStatuses,
} from './exceptions.ts';
import { arrivalOf, isOfOwnIntake, isPaidAtOnce, stepOf } from './kinds.ts';
import {
  givesDiscounts,
  pricedAtTier,
  priceOfDevice,
  pricesOfSoldLine,
  setsPrices,
  specialPrices,
} from './price-rights.ts';

type AnyOf = readonly Permission[];

const always = (who: Who) => ({ create: who, update: who, delete: who });
const seesRepairs: AnyOf = ['cases.view_all', 'cases.view_assigned'];

/** These columns change when customers are merged or forgotten, which only the server does. */
const ofOtherCustomers = closed(
  'mergedIntoId',
  'mergedAt',
  'mergedBy',
  'anonymizedAt',
  'anonymizedBy',
  'anonymizationReason',
);

/** No button yet turns a quote into a repair or a sale. */
const ofConverted = closed('convertedCaseId', 'convertedSaleId');

const offersDevices = {
  who: ['quotes.manage'],
  columns: { discountAmount: ['discounts.apply'], discountPercentBp: givesDiscounts },
} as const;
const offersParts = {
  who: ['quotes.manage'],
  columns: {
    discountAmount: ['discounts.apply'],
    priceTier: pricedAtTier,
    priceOverridden: setsPrices,
  },
} as const;

/** No button changes these columns. Most of them decide what the customer pays for the repair. */
const billOfRepair = closed(
  'isDemo',
  'invoiceNumber',
  'warrantyUntil',
  'discountAmount',
  'discountPercentBp',
  'discountReason',
  'storageFee',
  'billingMode',
  'taxEnabled',
  'pricesIncludeTax',
);

const keepsParts = {
  who: ['parts.manage'],
  columns: {
    buyPrice: ['parts.view_buy_price'],
    marginBp: ['parts.view_buy_price'],
    ...open('sellPriceSemiWholesale', 'sellPriceWholesale', 'quality', 'brand', 'packQty', 'trackStock'),
  },
} as const;

/** A delivery is booked with its cost, which requires the right to see buying prices. */
const buysAtPrice = {
  who: ['parts.view_buy_price'],
  unless: ({ values }) => values.type !== 'purchase',
} as const satisfies Asked;

const bringsDevices = {
  kind: arrivalOf,
  rights: {
    intake: ['cases.create'],
    return: ['cases.reopen'],
    correction: ['cases.edit'],
  } satisfies Record<ReturnType<typeof arrivalOf>, Who>,
};

/**
 * Who may write which rows. It follows the buttons of the app: whoever may press one may write everything that it writes, even
 * if it arrives days later.
 *
 * An action can write several tables: taking in a repair can also create its customer. So each table names the rights of all
 * actions that reach it. What has no line here is closed, and so is a column that its table got later. Whoever adds a button
 * adds its right, and says why where that is not obvious. `npm run soak` notices a missing one.
 */
export const writingRights: ReadonlyMap<string, TableRights> = new Map([
  rightsTo(deviceCategories, always(['settings.manage'])),
  rightsTo(commonProblems, always(['settings.manage'])),
  rightsTo(laborPriceList, always(['settings.manage'])),
  rightsTo(messageTemplates, always(['settings.manage'])),

  rightsTo(customers, {
    create: { who: ['customers.manage', 'cases.create'], columns: ofOtherCustomers },
    update: { who: ['customers.manage'], columns: ofOtherCustomers },
    delete: ['customers.manage'],
  }),
  rightsTo(customerPhones, {
    create: ['customers.manage', 'cases.create'],
    update: { who: ['customers.manage'], columns: closed('customerId') },
    delete: ['customers.manage'],
  }),

  rightsTo(cases, {
    create: { who: ['cases.create'], columns: { ...billOfRepair, ...closed('extraFees', 'extraFeeLines') } },
    update: {
      who: ['cases.edit'],
      columns: {
        ...only('customerId', 'technicianId', 'priority', 'promisedAt', 'intakeNotes', 'trackingToken'),
        estimatedPrice: setsPrices,
        extraFees: setsPrices,
        extraFeeLines: setsPrices,
      },
    },
    delete: ['cases.delete'],
    transition: {
      who: {
        kind: stepOf,
        rights: {
          // The repair's page offers a diagnosis to whoever may edit it, even without the right to move repairs.
          diagnosis: ['cases.edit'],
          cancellation: ['cases.cancel'],
          return: ['cases.reopen'],
          move: ['cases.change_status'],
        } satisfies Record<ReturnType<typeof stepOf>, Who>,
      },
      columns: { status: toOwnStatuses },
      also: { ...refundsWithCare, also: leavesDebts },
    },
  }),
  rightsTo(caseCycles, {
    create: {
      who: bringsDevices,
      columns: { ...open('bill'), isWarranty: ['cases.reopen'], laborFree: ['cases.reopen'] },
    },
  }),
  rightsTo(caseItems, {
    create: {
      who: bringsDevices,
      columns: {
        ...priceOfDevice,
        ...open('checksIntake', 'checksHandover'),
        isWarrantyReturn: ['cases.reopen'],
        laborFree: ['cases.reopen'],
      },
    },
    update: {
      who: ['cases.edit', 'cases.change_status'],
      columns: {
        ...priceOfDevice,
        ...closed('cycle', 'caseCycleId', 'isWarrantyReturn', 'laborFree'),
        decision: { who: setsPrices, unless: keepsAnswer },
        // Columns that a step of the repair fills in.
        ...open('decisionAt', 'returnedAt', 'returnedBy', 'checksHandover'),
        checksIntake: ['cases.edit'],
        others: ['cases.edit'],
      },
    },
    delete: ['cases.edit'],
  }),
  rightsTo(caseContacts, { create: ['cases.edit', 'cases.change_status'] }),
  rightsTo(quoteVersions, {
    create: setsPrices,
    update: {
      who: ['cases.edit', 'cases.change_status'],
      columns: only('status', 'decidedAt', 'decidedVia', 'caseContactId'),
    },
  }),
  rightsTo(caseParts, {
    create: { who: ['cases.edit'], columns: closed('priceOverridden', 'warrantyFree') },
    update: { who: ['cases.edit'], columns: only('state') },
    delete: ['cases.edit'],
  }),
  rightsTo(caseNotes, {
    // Whoever reopens a repair keeps the remark of its last visit as a note.
    create: { who: 'everybody', also: { who: [...seesRepairs, 'cases.reopen'] } },
    update: { who: ['cases.edit'], columns: only('isPinned') },
    delete: { who: ['cases.delete'], unless: isOwnRow },
  }),
  rightsTo(messages, {
    create: 'everybody',
    update: {
      who: 'everybody',
      columns: {
        ...only('status', 'transport', 'offline', 'sentAt', 'userId'),
        // A waiting message is written when it is sent.
        ...open('channel', 'toAddress', 'body'),
      },
      // Everybody who sees the repairs may send the waiting messages.
      also: { who: seesRepairs, unless: isOwnRow },
    },
  }),
  // Files and unlock codes are sent by calls of their own.
  rightsTo(attachments, always('nobody')),
  rightsTo(itemSecrets, always('nobody')),

  rightsTo(partCategories, always(['parts.manage'])),
  rightsTo(suppliers, always(['parts.manage'])),
  rightsTo(parts, { create: keepsParts, update: keepsParts, delete: ['parts.manage'] }),
  rightsTo(stockMovements, {
    create: {
      who: {
        kind: 'type',
        rights: {
          purchase: ['parts.manage'],
          adjustment: ['stock.adjust'],
          case_use: ['cases.edit'],
          case_return: ['cases.edit'],
          sale: ['sales.create'],
          sale_return: ['sales.void'],
          initial: 'nobody',
          supplier_return: 'nobody',
          transfer_in: 'nobody',
          transfer_out: 'nobody',
        },
      },
      columns: open('inventoryCountId'),
      also: buysAtPrice,
    },
  }),
  rightsTo(inventoryCounts, { create: ['stock.adjust'], update: ['stock.adjust'] }),
  rightsTo(inventoryCountLines, { create: ['stock.adjust'], update: ['stock.adjust'] }),

  rightsTo(payments, {
    create: {
      who: {
        kind: 'type',
        rights: {
          deposit: ['payments.create'],
          partial: ['payments.create'],
          final: ['payments.create'],
          // A device reverses the payment of a voided sale. Any other money is refunded or written off by the server.
          reversal: ['sales.void'],
          refund: 'nobody',
          write_off: 'nobody',
        },
      },
      unless: isPaidAtOnce,
      columns: open('saleId'),
    },
    delete: ['payments.delete'],
  }),
  rightsTo(paymentAllocations, {
    create: {
      who: {
        kind: 'kind',
        rights: {
          payment: ['payments.create'],
          credit_applied: ['payments.create'],
          release_to_credit: 'nobody',
          reversal: 'nobody',
        },
      },
      // Without a kind, it is a payment.
      unless: (change) => change.values.kind === undefined && isOfOwnIntake(change),
    },
  }),
  rightsTo(cashSessions, {
    create: { who: ['cash.manage'], columns: closed('status') },
    update: {
      who: ['cash.manage'],
      columns: only('status', 'closedBy', 'closedAt', 'countedCash', 'denominations', 'note'),
    },
  }),
  rightsTo(expenses, {
    create: { who: ['expenses.manage'], columns: closed('voidedAt', 'voidReason') },
    update: {
      who: ['expenses.manage'],
      columns: only('category', 'amount', 'method', 'note', 'cashSessionId', 'receiptAttachmentId'),
    },
    delete: ['expenses.manage'],
  }),

  rightsTo(sales, {
    create: {
      who: ['sales.create'],
      columns: { ...specialPrices, ...closed('status', 'voidedAt', 'voidedBy', 'voidReason') },
      also: sellsOnCredit,
    },
    update: { who: ['sales.void'], columns: only('status', 'voidedAt', 'voidedBy', 'voidReason') },
  }),
  rightsTo(saleLines, {
    create: {
      who: ['sales.create'],
      columns: pricesOfSoldLine,
    },
  }),
  rightsTo(quotes, {
    create: {
      who: ['quotes.manage'],
      columns: { ...specialPrices, ...ofConverted, ...closed('status') },
    },
    update: { who: ['quotes.manage'], unless: isSentQuote, columns: { ...specialPrices, ...ofConverted } },
    delete: ['quotes.manage'],
  }),
  rightsTo(quoteItems, { create: offersDevices, update: offersDevices, delete: ['quotes.manage'] }),
  rightsTo(quoteLines, { create: offersParts, update: offersParts, delete: ['quotes.manage'] }),
  rightsTo(usedDevices, {
    create: {
      who: ['used_devices.manage'],
      columns: {
        ...closed('saleLineId', 'soldAt', 'sellerDataPurgedAt', 'sellerIdAttachmentId', 'sellerSignatureId'),
      },
    },
    update: { who: ['used_devices.manage'], columns: only('askingPrice') },
    transition: ['used_devices.manage'],
  }),
]);
