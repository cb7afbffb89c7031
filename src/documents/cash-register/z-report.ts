import {
  type ExpenseCategory,
  expenseCategories,
  type PaymentMethod,
  paymentMethods,
} from '#core/codes/payments.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import { docBlocks, docDivider, docFigure, docRow, docSignatures, docSpacer, docText } from '../blocks.ts';
import type { DocBlock, PrintDocument } from '../document.ts';
import { type DocumentPage, type PrintOptions, printDocument } from '../print-document.ts';
import { type DocumentShop, documentTitleBlock, footerBlocks, shopHeaderBlocks } from '../shared-blocks.ts';

const title = text('RAPPORT Z — CLÔTURE DE CAISSE', 'Z REPORT — REGISTER CLOSING', 'تقرير Z — إقفال الصندوق');
const provisional = text(
  'PROVISOIRE — caisse ouverte',
  'PROVISIONAL — register open',
  'مؤقت — الصندوق مفتوح',
);
const noNumberYet = text(
  'Numéro attribué à la synchronisation',
  'Number assigned at sync',
  'يُمنح الرقم عند المزامنة',
);
const opened = text('Ouverte le', 'Opened on', 'فُتح في');
const closed = text('Clôturée le', 'Closed on', 'أُقفل في');
const openingFloat = text('Fond de caisse', 'Opening float', 'الرصيد الافتتاحي');
const cash = text('Espèces', 'Cash', 'النقد');
const noCashPayment = text('Aucun paiement en espèces', 'No cash payment', 'لا توجد دفعات نقدية');
const ofWhichStampDuty = text('dont droit de timbre', 'of which stamp duty', 'منها حق الطابع');
const cashIn = text('Entrées espèces', 'Cash in', 'المداخيل النقدية');
const expenses = text('Dépenses', 'Expenses', 'المصاريف');
const noExpense = text('Aucune dépense', 'No expense', 'لا توجد مصاريف');
const totalExpenses = text('Total dépenses', 'Total expenses', 'إجمالي المصاريف');
const cashOut = text('Sorties espèces', 'Cash out', 'المبالغ النقدية المُخرجة');
const expectedCash = text('Espèces attendues', 'Expected cash', 'النقد المتوقع');
const countedCash = text('Espèces comptées', 'Counted cash', 'النقد المعدود');
const difference = text('Écart', 'Difference', 'الفارق');
const notesAndCoins = text('Billets et pièces', 'Notes and coins', 'الأوراق والقطع النقدية');
const otherMethods = text('Autres moyens (information)', 'Other methods (information)', 'وسائل أخرى (للعلم)');
const cashier = text('Caissier', 'Cashier', 'أمين الصندوق');
const manager = text('Responsable', 'Manager', 'المدير');
const printedOn = text('Édité le', 'Printed on', 'حُرّر في');

/** In the order of the report. */
const paymentTypes: Readonly<Record<string, Text>> = {
  deposit: text('Acomptes', 'Deposits', 'العربون'),
  partial: text('Paiements partiels', 'Partial payments', 'الدفعات الجزئية'),
  final: text('Soldes', 'Final payments', 'تسويات الرصيد'),
  refund: text('Remboursements', 'Refunds', 'المبالغ المستردة'),
  reversal: text('Contre-passations', 'Reversals', 'إلغاء الدفعات'),
  write_off: text('Abandons de créance', 'Write-offs', 'شطب الديون'),
};

/** What went through the drawer from its opening to its closing, or until now. */
export interface ZReportData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly printedAt: number;
  /** Empty until the server has given one. */
  readonly number: string;
  readonly openedAt: number;
  readonly openedByName: string | null;
  /** Nothing while the drawer is open. What was counted and noted then counts for nothing yet. */
  readonly closing:
    | {
        readonly closedAt: number | null;
        readonly countedCash: number | null;
        /** As it was written down when the drawer was closed. */
        readonly difference: number | null;
      }
    | undefined;
  readonly note: string | null;
  readonly openingFloat: number;
  readonly cashIn: number;
  readonly cashOut: number;
  readonly expectedCash: number;
  readonly cashExpenses: number;
  readonly stampDuty: number;
  readonly byType: Readonly<Record<string, { readonly amount: number; readonly count: number }>>;
  readonly byMethod: Readonly<Record<string, number>>;
  readonly expenses: readonly {
    readonly spentAt: number;
    readonly category: ExpenseCategory;
    readonly note: string | null;
    readonly amount: number;
  }[];
  /** The most valuable first. */
  readonly pieces: readonly { readonly value: number; readonly pieces: number }[];
}

export function buildZReport(
  data: ZReportData,
  options: Omit<PrintOptions, 'zone' | 'printCount'>,
): PrintDocument {
  return printDocument('z_report', data.number || 'Z', { ...options, zone: data.zone }, (page) =>
    zReport(data, page),
  );
}

function zReport(data: ZReportData, page: DocumentPage): DocBlock[] {
  const { t, settings } = page;
  const money = (amount: number) => t.money(amount, data.currency);
  const openedBy = [t.dateTime(data.openedAt), data.openedByName].filter(Boolean).join(' · ');
  const closedAt = data.closing?.closedAt ?? null;
  return docBlocks(
    shopHeaderBlocks(data.shop, { showLogo: settings.showLogo }),
    docDivider(),
    documentTitleBlock(t.join(title)),
    !data.closing && docText(t.join(provisional), { style: 'bold', align: 'center', boxed: true }),
    docText(data.number || t.join(noNumberYet), { style: 'bold', align: 'center', ltr: data.number !== '' }),
    docRow(t.join(opened), openedBy),
    closedAt !== null && docFigure(t.join(closed), t.dateTime(closedAt)),
    docDivider(),
    docFigure(t.join(openingFloat), money(data.openingFloat)),
    paymentRows(data, page),
    expenseRows(data, page),
    docFigure(t.join(cashOut), money(data.cashOut)),
    docDivider(),
    countedRows(data, page),
    otherMethodRows(data, page),
    data.note?.trim() && [docSpacer(2), docText(data.note, { style: 'small' })],
    docSignatures([t.join(cashier), t.join(manager)]),
    docText(`${t.join(printedOn)} ${t.dateTime(data.printedAt)}`, { style: 'small', align: 'center' }),
    footerBlocks(settings.footerText),
  );
}

function paymentRows(
  { byType, stampDuty, cashIn: total, currency }: ZReportData,
  { t }: DocumentPage,
): DocBlock[] {
  const types = new Set([...Object.keys(paymentTypes), ...Object.keys(byType)]);
  const rows = [...types].flatMap((type) => {
    const { amount, count } = byType[type] ?? { amount: 0, count: 0 };
    const label = paymentTypes[type] ? t.join(paymentTypes[type]) : type;
    return count > 0 ? [docFigure(`${label} (${count})`, t.money(amount, currency))] : [];
  });
  return docBlocks(
    docText(t.join(cash), { style: 'bold' }),
    rows.length > 0 ? rows : docFigure(t.join(noCashPayment), '—'),
    stampDuty !== 0 &&
      docFigure(t.join(ofWhichStampDuty), t.money(stampDuty, currency), { style: 'small', indent: 1 }),
    docFigure(t.join(cashIn), t.money(total, currency)),
  );
}

function expenseRows(data: ZReportData, { t }: DocumentPage): DocBlock[] {
  const rows = data.expenses.map(({ spentAt, category, note, amount }) => {
    const label = [t.time(spentAt), t.join(expenseCategories.labels[category]), note?.trim()];
    return docFigure(label.filter(Boolean).join(' · '), t.money(amount, data.currency));
  });
  return docBlocks(
    docText(t.join(expenses), { style: 'bold' }),
    rows.length > 0 ? rows : docFigure(t.join(noExpense), '—'),
    docFigure(t.join(totalExpenses), t.money(data.cashExpenses, data.currency)),
  );
}

/** What should be in the drawer, and what was there. */
function countedRows(data: ZReportData, { t }: DocumentPage): DocBlock[] {
  const money = (amount: number) => t.money(amount, data.currency);
  const counted = data.closing?.countedCash ?? null;
  const over = counted === null ? 0 : (data.closing?.difference ?? counted - data.expectedCash);
  return docBlocks(
    docFigure(t.join(expectedCash), money(data.expectedCash), { style: 'bold' }),
    counted !== null && [
      docFigure(t.join(countedCash), money(counted), { style: 'bold' }),
      docFigure(t.join(difference), (over > 0 ? '+' : '') + money(over), { style: 'title' }),
    ],
    data.pieces.length > 0 && docText(t.join(notesAndCoins), { style: 'bold' }),
    data.pieces.map(({ value, pieces }) => docFigure(`${money(value)} × ${pieces}`, money(value * pieces))),
  );
}

function otherMethodRows({ byMethod, currency }: ZReportData, { t }: DocumentPage): DocBlock[] {
  const others = Object.entries(byMethod).filter(([method, amount]) => method !== 'cash' && amount !== 0);
  const labelOf = (method: string) =>
    paymentMethods.has(method) ? t.join(paymentMethods.labels[method as PaymentMethod]) : method;
  return docBlocks(
    others.length > 0 && docText(t.join(otherMethods), { style: 'bold' }),
    others.map(([method, amount]) => docFigure(labelOf(method), t.money(amount, currency))),
  );
}
