/*
 * Builds the printable sheet of a customer's account over a period. The balances and totals arrive
 * already worked out and are printed as given: nothing here adds up the entries or compares them
 * with the closing balance. Each entry becomes one table row between a bold opening row and a bold
 * closing row. The closing balance appears again below the table, without its sign, under a title
 * that tells who is owed. Amounts are in centimes, since they go to the money format unchanged.
 */
import { type Text, text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import { docBlocks, docFigure, docRow, docTable, docText } from '../blocks.ts';
import type { PrintDocument } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { printDocument } from '../print-document.ts';
import type { DocumentPrintSettings } from '../print-settings.ts';
import { type DocumentShop, footerBlocks } from '../shared-blocks.ts';
import { customer } from '../texts.ts';

export const statementTexts = {
  title: text('Relevé de compte', 'Account statement', 'كشف الحساب'),
  period: text('Période', 'Period', 'الفترة'),
  date: words.date,
  reference: text('Référence', 'Reference', 'المرجع'),
  debit: text('Débit', 'Debit', 'مدين'),
  credit: text('Crédit', 'Credit', 'دائن'),
  balance: words.balance,
  opening: text("Solde d'ouverture", 'Opening balance', 'الرصيد الافتتاحي'),
  closing: text('Solde de clôture', 'Closing balance', 'الرصيد الختامي'),
  totalDue: text('Total dû', 'Total due', 'إجمالي المستحق'),
  /** Replaces the total due. It can be a deposit, which is no credit that they could spend. */
  inFavour: text('En faveur du client', "In the customer's favour", 'لصالح الزبون'),
  nothing: text(
    'Aucun mouvement sur la période.',
    'No entries in this period.',
    'لا توجد حركات خلال هذه الفترة.',
  ),
  cycle: text('Cycle {number}', 'Cycle {number}', 'الدورة {number}'),
  inProgress: text('en cours', 'in progress', 'جارٍ'),
};

/** The kinds of movements on a customer's account. */
export const statementKinds: Readonly<Record<string, Text>> = {
  repair: text('Réparation', 'Repair', 'إصلاح'),
  sale: words.sale,
  void: text('Vente annulée', 'Sale voided', 'بيع ملغى'),
  payment: text('Paiement', 'Payment', 'دفعة'),
  write_off: text('Passage en perte', 'Write-off', 'شطب الدين'),
  refund: text('Remboursement', 'Refund', 'استرداد'),
  reversal: text('Contre-passation', 'Reversal', 'عكس العملية'),
};

export interface StatementEntry {
  /**
   * Either a plain day such as `2026-03-31` or a full timestamp; the two are told apart by their
   * length.
   */
  readonly date: string;
  /**
   * A key of `statementKinds`. Another value is printed as it stands.
   */
  readonly kind: string;
  readonly reference: string | undefined;
  /**
   * Printed only from 2 upwards, so a first cycle stays unmarked.
   */
  readonly cycle: number;
  readonly pending: boolean;
  readonly debit: number;
  readonly credit: number;
  readonly balance: number;
}

/** What a customer owed at the start of a period, every change, and what they owe at the end. */
export interface Statement {
  /** The first and last day, in the server's format: `2026-03-31` */
  readonly from: string;
  readonly to: string;
  readonly openingBalance: number;
  readonly entries: readonly StatementEntry[];
  readonly totalDebit: number;
  readonly totalCredit: number;
  readonly closingBalance: number;
}

interface StatementData extends Statement {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly customerName: string;
}

/** The name of the final balance: owed by the customer, or in their favour. */
export function closingBalanceTitle({ closingBalance }: Pick<Statement, 'closingBalance'>): Text {
  // Zero counts as due. The title carries the sign: a balance of -50000 is printed as 500 in the
  // customer's favour.
  return closingBalance < 0 ? statementTexts.inFavour : statementTexts.totalDue;
}

/** A customer's account statement for a period, on a sheet. */
export function customerStatement(data: StatementData, settings: DocumentPrintSettings): PrintDocument {
  const reference = `${data.customerName} ${data.from} ${data.to}`;
  return printDocument('customer_statement', reference, { settings, ...data }, (page) => {
    const { t } = page;
    const money = (amount: number) => t.money(amount, data.currency);
    // Leaves a cell empty where nothing moved, so that a debit row shows no zero credit. Balances
    // use `money` instead, because a balance of zero is information.
    const moved = (amount: number) => (amount === 0 ? '' : money(amount));
    // A plain day is read as noon UTC, because midnight UTC would still be the day before in zones
    // west of Greenwich. `2026-03-31` becomes 13:00 on 31 March in a zone one hour ahead.
    // Timestamps are parsed unchanged and shown as the shop's day.
    const day = (date: string) => t.date(Date.parse(date.length === 10 ? `${date}T12:00:00Z` : date));
    const entries = data.entries.map(({ date, kind, cycle, pending, ...entry }) => {
      const words = [
        statementKinds[kind] ? t.join(statementKinds[kind]) : kind,
        entry.reference,
        cycle > 1 && t.join(statementTexts.cycle, { number: cycle }),
        pending && t.join(statementTexts.inProgress),
      ];
      // Drops the parts that do not apply, which are undefined, false or empty by now. A pending
      // repair `R-12` in its second cycle reads `Réparation · R-12 · Cycle 2 · en cours` in
      // French.
      const label = words.filter(Boolean).join(' · ');
      return { cells: [day(date), label, moved(entry.debit), moved(entry.credit), money(entry.balance)] };
    });
    // The column title is renamed to `label` because `reference` already names the document's
    // reference above.
    const { opening, closing, date, reference: label, debit, credit, balance } = statementTexts;
    return docBlocks(
      letterhead(page, data.shop, statementTexts.title),
      docRow(t.join(customer), data.customerName, { style: 'bold' }),
      docFigure(t.join(statementTexts.period), `${day(data.from)} – ${day(data.to)}`),
      docTable({
        header: [date, label, debit, credit, balance].map((words) => t.join(words)),
        weights: [3, 7, 4, 4, 4],
        endAligned: [2, 3, 4],
        rows: [
          { cells: [day(data.from), t.join(opening), '', '', money(data.openingBalance)], bold: true },
          ...entries,
          {
            cells: [
              day(data.to),
              t.join(closing),
              moved(data.totalDebit),
              moved(data.totalCredit),
              money(data.closingBalance),
            ],
            bold: true,
          },
        ],
      }),
      entries.length === 0 && docText(t.join(statementTexts.nothing), { style: 'small' }),
      docFigure(t.join(closingBalanceTitle(data)), money(Math.abs(data.closingBalance)), { style: 'title' }),
      footerBlocks(settings.footerText),
    );
  });
}
