/*
 * Prints the closing report of a cash register session in three parts: the session, the movements
 * of cash, and the count. The totals arrive already calculated. This code sorts the rows into
 * money in and money out by their sign, and works out only the stamp duty of each side, the value
 * of the notes and coins, and the expected cash or difference of a closed session. An open session
 * goes through the same steps, but shows no count.
 */
import { type ExpenseCategory, expenseCategories, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { sumOf } from '#core/data/group-by.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { branch, difference } from '#core/l10n/words.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import { docBlocks, docDivider, docFigure, docRow, docSignatures, docSpacer, docText } from '../blocks.ts';
import type { DocBlock, PrintDocument } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { type DocumentPage, printDocument } from '../print-document.ts';
import type { DocumentPrintSettings } from '../print-settings.ts';
import { type DocumentShop, footerBlocks } from '../shared-blocks.ts';

const texts = {
  title: text('RAPPORT Z — CLÔTURE DE CAISSE', 'Z REPORT — REGISTER CLOSING', 'تقرير Z — إقفال الصندوق'),
  provisional: text('PROVISOIRE — caisse ouverte', 'PROVISIONAL — register open', 'مؤقت — الصندوق مفتوح'),
  noNumber: text(
    'Numéro attribué à la synchronisation',
    'Number assigned at sync',
    'يُمنح الرقم عند المزامنة',
  ),
  branch,
  opened: text('Ouverte le', 'Opened on', 'فُتح في'),
  closed: text('Clôturée le', 'Closed on', 'أُقفل في'),
  openingFloat: text('Fond de caisse', 'Opening float', 'الرصيد الافتتاحي'),
  cash: text('Espèces', 'Cash', 'النقد'),
  noPayment: text('Aucun paiement en espèces', 'No cash payment', 'لا توجد دفعات نقدية'),
  stampDuty: text('dont droit de timbre', 'of which stamp duty', 'منها حق الطابع'),
  cashIn: text('Entrées espèces', 'Cash in', 'المداخيل النقدية'),
  expenses: text('Dépenses', 'Expenses', 'المصاريف'),
  noExpense: text('Aucune dépense', 'No expense', 'لا توجد مصاريف'),
  totalExpenses: text('Total dépenses', 'Total expenses', 'إجمالي المصاريف'),
  cashOut: text('Sorties espèces', 'Cash out', 'المبالغ النقدية المُخرجة'),
  expected: text('Espèces attendues', 'Expected cash', 'النقد المتوقع'),
  lateCash: text(
    "dont encaissées avant l'ouverture",
    'of which taken before the opening',
    'منها ما حُصّل قبل فتح الصندوق',
  ),
  counted: text('Espèces comptées', 'Counted cash', 'النقد المعدود'),
  difference,
  pieces: text('Billets et pièces', 'Notes and coins', 'الأوراق والقطع النقدية'),
  otherMethods: text('Autres moyens (information)', 'Other methods (information)', 'وسائل أخرى (للعلم)'),
  cashier: text('Caissier', 'Cashier', 'أمين الصندوق'),
  manager: text('Responsable', 'Manager', 'المدير'),
  printedOn: text('Édité le {date}', 'Printed on {date}', 'حُرّر في {date}'),
};

/** The names of the totals by type of payment, in the order of the report. */
const typeTotals: Readonly<Record<string, Text>> = {
  deposit: text('Acomptes', 'Deposits', 'العربون'),
  partial: text('Paiements partiels', 'Partial payments', 'الدفعات الجزئية'),
  final: text('Soldes', 'Final payments', 'تسويات الرصيد'),
  refund: text('Remboursements', 'Refunds', 'المبالغ المستردة'),
  reversal: text('Contre-passations', 'Reversals', 'إلغاء الدفعات'),
  write_off: text('Abandons de créance', 'Write-offs', 'شطب الديون'),
};

/** A session of the cash register with everything on its report. */
export interface ZReportData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  /**
   * The time of printing, shown at the bottom. It plays no part in the figures.
   */
  readonly now: number;
  readonly currency: Currency;
  readonly session: {
    /** Empty until the server has numbered the session. */
    readonly number: string;
    readonly openedAt: number;
    readonly openedByName: string | null;
    /** Null in a shop with a single branch. */
    readonly branchName: string | null;
    /** Null while the session is open. */
    readonly closedAt: number | null;
    /**
     * Ignored while `closedAt` is null.
     */
    readonly countedCash: number | null;
    /**
     * Counted less expected cash, so a shortage is negative. If it is null for a counted session,
     * `countBlocks` calculates it.
     */
    readonly difference: number | null;
    readonly note: string | null;
  };
  /**
   * Printed as given and not added up again from the rows, so the rows and these totals have to
   * come from the same set of payments and expenses.
   */
  readonly totals: {
    readonly openingFloat: number;
    readonly cashIn: number;
    readonly cashOut: number;
    /**
     * The present figure. For a closed session with a stored difference, the report derives the
     * expected cash from the count instead.
     */
    readonly expectedCash: number;
    /** What came in after the last count, but before this session was opened. */
    readonly lateCash: number;
    readonly cashExpenses: number;
    /**
     * By code of the method. Cash may be among them, but is not listed with the other methods.
     */
    readonly totalsByMethod: Readonly<Record<string, number>>;
    /**
     * Can come in any order, since the report sorts the types itself.
     */
    readonly byType: readonly {
      /**
       * A plain string, so that a type without a name in `typeTotals` can still be printed, by its
       * code.
       */
      readonly type: string;
      readonly count: number;
      /**
       * The sign decides the side: zero or more is listed as money in, less than zero as money
       * given back.
       */
      readonly amount: number;
      readonly stampDuty: number;
    }[];
  };
  readonly expenses: readonly {
    readonly spentAt: number;
    readonly category: ExpenseCategory;
    readonly note: string | null;
    /**
     * Positive for money spent, negative for money that came back. The report prints it without
     * the sign.
     */
    readonly amount: number;
  }[];
  /** The counted notes and coins, the highest value first. */
  readonly pieces: readonly { readonly value: number; readonly pieces: number }[];
}

/**
 * The report of a session: the cash at the start, what came in and went out, and the count. Marked as provisional while
 * the session is open.
 */
export function zReport(data: ZReportData, settings: DocumentPrintSettings): PrintDocument {
  const { number } = data.session;
  // A session without a number has an empty text, so `||` is needed here to fall back to `Z`. With
  // `??` the empty text would be kept.
  return printDocument('z_report', number || 'Z', { settings, zone: data.zone }, (page) =>
    docBlocks(
      letterhead(page, data.shop, texts.title),
      sessionBlocks(data, page),
      docDivider(),
      movementBlocks(data, page),
      docDivider(),
      countBlocks(data, page),
      docSignatures([page.t.join(texts.cashier), page.t.join(texts.manager)]),
      docText(page.t.join(texts.printedOn, { date: page.t.dateTime(data.now) }), {
        style: 'small',
        align: 'center',
      }),
      footerBlocks(settings.footerText),
    ),
  );
}

function sessionBlocks({ session }: ZReportData, { t }: DocumentPage): DocBlock[] {
  const { number, openedAt, openedByName, branchName, closedAt } = session;
  // Shared by the mark for an open session and the number, which stand in the middle below the
  // letterhead.
  const inMiddle = { style: 'bold', align: 'center' } as const;
  // Without a number, a sentence in the user's language takes its place. Only a real number is
  // forced to run from left to right, since the sentence may be Arabic.
  return docBlocks(
    closedAt === null && docText(t.join(texts.provisional), { ...inMiddle, boxed: true }),
    docText(number || t.join(texts.noNumber), { ...inMiddle, ltr: number !== '' }),
    branchName !== null && docRow(t.join(texts.branch), branchName),
    docRow(t.join(texts.opened), [t.dateTime(openedAt), openedByName].filter(Boolean).join(' · ')),
    closedAt !== null && docFigure(t.join(texts.closed), t.dateTime(closedAt)),
  );
}

function movementBlocks({ totals, expenses, currency }: ZReportData, { t }: DocumentPage) {
  const money = (amount: number) => t.money(amount, currency);
  const heading = (words: Text) => docText(t.join(words), { style: 'bold' });
  // Named types come first in their fixed order, then those without a name as they appear. The set
  // keeps a named type from being listed twice.
  const types = [...new Set([...Object.keys(typeTotals), ...totals.byType.map(({ type }) => type)])];
  // Puts the totals in that order. A type without payments adds no row, and several totals of one
  // type all stay.
  const moved = types.flatMap((known) => totals.byType.filter(({ type }) => type === known));
  const movedRows = (payments: typeof moved) => {
    // Summed with its signs and only then made positive, so that the duty on money given back also
    // shows as a plain amount. It gets a row of its own on each side, and none if it is zero.
    const stampDuty = Math.abs(sumOf(payments, (one) => one.stampDuty));
    return docBlocks(
      payments.map(({ type, count, amount }) => {
        // Undefined for a type without a name, although the type of the record does not say so.
        const words = typeTotals[type];
        // The heading and the total below already tell the direction, so the sign is dropped: two
        // refunds of -50,000 in all are printed with the count 2 and 50,000.
        return docFigure(`${words ? t.join(words) : type} (${count})`, money(Math.abs(amount)));
      }),
      stampDuty > 0 && docFigure(t.join(texts.stampDuty), money(stampDuty), { style: 'small', indent: 1 }),
    );
  };
  // Cash that came in and cash that went out have a total each, so that both columns add up.
  const paid = movedRows(moved.filter(({ amount }) => amount >= 0));
  // Zero belongs to the other side, so each total lands on exactly one of them.
  const givenBack = movedRows(moved.filter(({ amount }) => amount < 0));
  const expenseRow = ({ spentAt, category, note, amount }: (typeof expenses)[number]) => {
    // Only the time of day is shown, not the date.
    const words = [t.time(spentAt), t.join(expenseCategories.labels[category])];
    // A missing or blank note is filtered out, so that no separator is left at the end of the row.
    return docFigure([...words, note?.trim()].filter(Boolean).join(' · '), money(Math.abs(amount)));
  };
  const spent = expenses.filter(({ amount }) => amount >= 0).map(expenseRow);
  // Negative expenses are money that came in: a seller took their used device back and repaid the shop.
  const cameBack = expenses.filter(({ amount }) => amount < 0).map(expenseRow);
  // Returned expenses stand above the total of cash in, and payments given back above the total of
  // cash out, because each of them counts towards the total below it. If there is nothing to list,
  // a dash shows that the part was not forgotten.
  return docBlocks(
    docFigure(t.join(texts.openingFloat), money(totals.openingFloat)),
    heading(texts.cash),
    paid.length > 0 ? paid : docRow(t.join(texts.noPayment), '—'),
    cameBack,
    docFigure(t.join(texts.cashIn), money(totals.cashIn)),
    heading(texts.expenses),
    spent.length > 0 ? spent : docRow(t.join(texts.noExpense), '—'),
    docFigure(t.join(texts.totalExpenses), money(totals.cashExpenses)),
    givenBack,
    docFigure(t.join(texts.cashOut), money(totals.cashOut)),
  );
}

function countBlocks({ session, totals, pieces, currency }: ZReportData, { t }: DocumentPage): DocBlock[] {
  const money = (amount: number) => t.money(amount, currency);
  const heading = (words: Text) => docText(t.join(words), { style: 'bold' });
  // Null means that there is no count to show. A count of 0 is a real one, which is why the checks
  // below compare with null.
  const counted = session.closedAt === null ? null : session.countedCash;
  // The difference of a closed session was fixed when it was counted, even if payments arrived later.
  const difference = counted === null ? 0 : (session.difference ?? counted - totals.expectedCash);
  // Worked back from the count, so that the three printed figures agree. With 980,000 counted and
  // a fixed difference of -20,000, it shows 1,000,000, even if a late payment has since raised
  // `expectedCash` to 1,050,000.
  const expected = counted === null ? totals.expectedCash : counted - difference;
  // Cash has its own part above, and customer credit is not listed here either. Methods whose
  // total is zero are dropped.
  const others = Object.entries(totals.totalsByMethod).filter(
    ([method, amount]) => method !== 'cash' && method !== 'customer_credit' && amount !== 0,
  );
  // Each kind of note or coin gets a row with its value times its number, such as 3 pieces of 200
  // for 600. The sum of these rows is not compared with the counted cash. The session's note is
  // trimmed only to see whether it is blank, and is printed as it was written.
  return docBlocks(
    docFigure(t.join(texts.expected), money(expected), { style: 'bold' }),
    totals.lateCash !== 0 &&
      docFigure(t.join(texts.lateCash), money(totals.lateCash), { style: 'small', indent: 1 }),
    counted !== null && [
      docFigure(t.join(texts.counted), money(counted), { style: 'bold' }),
      docFigure(t.join(texts.difference), t.difference(difference, currency), {
        style: 'title',
      }),
    ],
    pieces.length > 0 && [
      heading(texts.pieces),
      ...pieces.map((one) => docFigure(`${money(one.value)} × ${one.pieces}`, money(one.value * one.pieces))),
    ],
    others.length > 0 && [
      heading(texts.otherMethods),
      ...others.map(([method, amount]) =>
        docFigure(nameOfCode(t.join, paymentMethods, method), money(amount)),
      ),
    ],
    session.note?.trim() && [docSpacer(2), docText(session.note, { style: 'small' })],
  );
}
