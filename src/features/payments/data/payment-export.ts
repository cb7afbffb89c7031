/*
 * Describes how a listed payment becomes a row of an export table, with each column taking its
 * value from the item and codes turned into labels by the translator `t`.
 */
import { paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import type { ExportTable } from '#core/export/export-table.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { amount, columnTitles, reference, stampDuty, type } from '../texts.ts';
import type { PaymentListItem } from './list-payments.ts';

/**
 * Values are taken as the list gives them, so for rows from `listCasePayments` the amount can be
 * one repair's share and not the whole payment.
 */
export const paymentExport: ExportTable<PaymentListItem> = {
  name: 'paiements',
  columns: [
    { title: words.date, type: 'datetime', value: (payment) => payment.receivedAt },
    { title: text('N°', 'Number', 'الرقم'), value: (payment) => payment.number },
    { title: type, value: (payment, t) => t(paymentTypes.labels[payment.type]) },
    {
      title: text('Moyen', 'Method', 'طريقة الدفع'),
      // A payment can have no method; null is then passed on instead of being looked up as a
      // label.
      value: ({ method }, t) => method && t(paymentMethods.labels[method]),
    },
    { title: amount, type: 'money', value: (payment) => payment.amount },
    { title: stampDuty, type: 'money', value: (payment) => payment.stampDutyAmount },
    { title: words.repair, value: (payment) => payment.caseReference },
    { title: columnTitles.customer, value: (payment) => payment.customerName },
    { title: columnTitles.receivedBy, value: (payment) => payment.receivedByName },
    { title: reference, value: (payment) => payment.reference },
  ],
};
